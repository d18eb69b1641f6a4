import { reactive } from 'vue'
import { pagesBeside, resolvePage } from '../../lib/pages'
import type { Row } from '../../lib/server'
import type { DetailsDefinition } from '../definitions/details'
import type { ListDefinition, RowCard } from '../definitions/list'
import { long, pairsFrom, show, told, type Told } from '../show'

/** The pages on which the user has unfolded what lies behind 更多: who needs it there once needs it each time. */
export const unfolded = reactive(new Set<string>())

/** How a list shows what the page under this path opens. */
export const rowLeadingTo = (path: string): RowCard | undefined =>
  pagesBeside(path)
    .map(({ definition }) => (definition ?? {}) as Partial<ListDefinition>)
    .find(({ row, opens, tabs = { '': '' } }) => {
      const openings = typeof opens === 'function' ? Object.values(tabs).map(tab => opens(tab, {})) : [opens]
      return row && openings.some(opening => opening && resolvePage(opening.page, path) === path)
    })?.row

const asPairs = (values: Told[]) => pairsFrom(values.map(value => [value.label, value]))
const isSame = (one: Told) => (other: Told) => one.shown === other.shown || one.label === other.label

/**
 * What the head of a page tells in sight, and what one tap away. The rows of its list tell already by what people
 * decide: so it stands here, under the names that the bill has for it. What somebody has written is to be read, too. The
 * `status` is that of the list, for a bill that doesn't tell its own.
 */
export function headOf(header: DetailsDefinition['header'], bill: Row, row?: RowCard, status?: string) {
  const inRow = told(row?.pairs, bill)
  const all = told(header, bill).map(each => {
    const same = inRow.find(isSame(each))
    const remark = each.shown === 'Remark' && long(each.shown)
    // In a row an amount has its unit.
    const value = same?.amount ? same.value : each.value
    return { ...same, ...each, ...remark, value, seen: !!same || !!remark || !!each.strong }
  })
  const besides = row?.ofLine ? [] : inRow.filter(each => !all.some(isSame(each)))
  const values = [...besides, ...all]
  const called = all.find(({ shown }) => row?.title.includes(shown)) ?? all[0]
  const standOut = values.filter(({ about }) => about)
  const about = standOut.length || !called ? standOut : [called]
  const rest = all.filter(each => each !== called && !each.about && !each.amount)
  const facts = rest.filter(({ seen }) => seen)
  const more = rest.filter(({ seen }) => !seen)
  // Two take no more room than 更多 itself.
  if (more.length < 3) facts.push(...more.splice(0))
  return {
    number: called && about.includes(called) ? undefined : called,
    badge: row?.badge && (show(row.badge, bill) || status),
    about,
    // A unit without its figure is none.
    amounts: values.filter(({ amount, value }) => amount && /\d/.test(value)),
    facts: asPairs(facts),
    more: asPairs(more),
  }
}

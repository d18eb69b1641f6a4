import type { Row } from '../../lib/server'
import type { RowCard } from '../definitions/list'
import { show, told, type Told } from '../show'

const isNone = ({ asideIfNone, value }: Told) => asideIfNone && Number(value) === 0
const isOwnDate = ({ shown, labelled }: Told) => shown === 'BillDate' && !labelled

/** A name says by itself what it is, and so does the document's own date; a code, a yes or 12 立方米 does not. */
export const speaks = (each: Told) =>
  isOwnDate(each) || (!each.labelled && !each.flag && /^(?![-\d.]+ )[^]*[\u2e80-\uffff]/.test(each.value))

/** What a row tells at its head, what stands out, what is small print, and what one tap away. */
export function rowOf(card: RowCard, row: Row) {
  const all = told(card.pairs, row)
  const about = all.filter(({ about }) => about)
  // Beside a bare number there is room for the date, also where letters are large.
  const date = about.length && !card.title.includes('{') ? all.find(isOwnDate) : undefined
  const rest = all.filter(each => !each.about && !each.amount && each !== date)
  return {
    title: show(card.title, row),
    date,
    badge: card.badge && show(card.badge, row),
    about,
    amounts: all.filter(({ amount }) => amount),
    rest: rest.filter(each => !isNone(each)),
    more: [...rest.filter(isNone), ...told(card.more, row)],
  }
}

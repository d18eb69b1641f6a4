import { expect, it } from 'vitest'
import { text } from './answers.ts'
import { definitionOf, fieldsIn, pages, rowsOf, tablesIn, type Definition } from './testing.ts'
import type { FormDefinition } from '../src/kit'
import { told, type PairRows, type Pairs } from '../src/kit/show'

/** People trust the word beside a figure: nobody notices that it belongs to another. */

type Any = Definition & Partial<Pick<FormDefinition, 'lines'>>
const definitions = [...pages].map(([path, page]) => [path, definitionOf(page) as Any] as const)

/** What stands together on a page: each field with its label. */
function card(...pairs: (Pairs | PairRows | undefined)[]) {
  const hasAll = new Proxy({}, { get: () => '1' })
  const values = told(
    pairs.flat().filter(some => !!some),
    hasAll,
  )
  return values.flatMap(({ label, shown }) =>
    fieldsIn(shown).flatMap(fields => fields.split('|').map(field => ({ field, label }))),
  )
}

const cardsOf = ({ row, header, sections = [], lines, saves }: Any) => [
  card(row?.pairs, row?.more),
  card(saves ? [] : header),
  ...sections.map(section => {
    if ('line' in section) return card(section.line.pairs)
    return 'pairs' in section ? card(section.pairs, section.figures) : []
  }),
  ...tablesIn({ lines }).map(({ pairs, fields }) =>
    card(pairs, ...fields.map(({ label, key }) => (label ? { [label]: key } : {}))),
  ),
]

it('tells a field under one label', () => {
  const twice = definitions.flatMap(([path, definition]) =>
    cardsOf(definition).flatMap(card => {
      const labels = new Map(card.map(({ field, label }) => [field, label]))
      return card.flatMap(({ field, label }) => (labels.get(field) === label ? [] : `${path} ${label}`))
    }),
  )
  // Units stand alone and behind a quantity, or behind two, and a task is completed on the day of its delivery.
  expect(twice).toEqual([
    'Production/SCPRCTaskDetails 单位',
    'Production/SCPickAppriseReferTask 交货日期',
    'Production/SCSimplifyTaskDetails 单位',
    'WorkShop/YZInOutAccount 入库数量',
    'WorkShop/YZInOutSumDetails 入库数量',
  ])
})

it('sums up the field whose name a total bears', () => {
  const others = definitions.flatMap(([path, definition]) => {
    const { sums, totals } = definition
    const told = cardsOf(definition).flat()
    const all = [sums, totals?.of, ...tablesIn(definition).map(({ totals }) => totals)]
    const isOther = ([label, total]: [string, unknown]) => {
      const named = told.filter(each => each.label === label)
      return named.length && !named.some(({ field }) => String(total).split(/\W/).includes(field))
    }
    return all
      .flatMap(some => Object.entries(some ?? {}))
      .filter(isOther)
      .map(([label]) => `${path} ${label}`)
  })
  expect(others).toEqual([])
})

it('calls a tab what its rows say', () => {
  const unlike = definitions.filter(([, definition]) => {
    const { status, tabs = {} } = definition
    return Object.entries(tabs).some(([name, code]) =>
      rowsOf(definition, { page: 1, [status + 'StatusCode']: code }).some(
        row => text(row[status + 'StatusName']) !== name,
      ),
    )
  })
  // Tasks stand under how far their material has come, reports under what is next, customers under what they are.
  expect(unlike.map(([path]) => path)).toEqual([
    'Production/SCPickAppriseReferTask',
    'Production/SCTaskOutput',
    'Sell/CRCustomer',
    'Sell/CRCustomerTouch',
  ])
})

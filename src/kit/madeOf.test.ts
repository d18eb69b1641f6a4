/*
 * Checks where the numbers of the documents behind a bill are told: once above its lines, on each
 * line, or nowhere because the page tells them already. The first table of cases goes through
 * withNumbers and headerOf of a details page, the second through documentsOf of a form. Both turn
 * the resulting pairs into words with inWords, where an empty string means that nothing is told.
 */
import { expect, it } from 'vitest'
import type { Row } from '../lib/server'
import type { BillLine, DetailsDefinition } from './definitions/details'
import { headerOf, newsOfDocument, withNumbers } from './details/reading'
import { shown } from './fields'
import { documentsOf } from './form/documents'
import { told, type PairRows, type Pairs } from './show'

/** The server knows the order by two names. */
const madeOf = [
  shown('OrderCode', '订单号'),
  shown('SellOrderCode', '销售订单号'),
  shown('ContractCode', '合同编号'),
]
const inWords = (pairs: Pairs | PairRows | undefined, row: Row) =>
  told(pairs, row)
    .map(({ label, value }) => `${label} ${value}`)
    .join(' ')

it.each([
  ['its one order, which only the lines name', {}, ['X1', 'X1'], '订单号 X1', ['', '']],
  ['which line is of which order', {}, ['X1', 'X2'], '', ['订单号 X1', '订单号 X2']],
  ['which line is of no order', {}, ['X1', ' '], '', ['订单号 X1', '']],
  ['nothing twice', { 销售订单: 'OrderCode' }, ['X1', 'X1'], '销售订单 X1', ['', '']],
  [
    'all orders by the name that the page has for them',
    { 销售订单: 'OrderCode' },
    ['X1', 'X2'],
    '销售订单 X1,X2',
    ['销售订单 X1', '销售订单 X2'],
  ],
])('a bill tells %s', (_what, header: Pairs, orders, above, each) => {
  // SellOrderCode repeats OrderCode and must not be told a second time. ContractCode stands in the
  // line's own pairs, so madeOf must not add it as 合同编号.
  const SubTable = orders.map(OrderCode => ({ OrderCode, SellOrderCode: OrderCode, ContractCode: 'H1' }))
  const line: BillLine = { title: '', pairs: [{ 单价: 'Price', 合同: 'ContractCode' }] }
  const definition: DetailsDefinition = {
    ...{ title: '', id: '', header, madeOf, actions: [] },
    sections: [{ title: '', table: 'SubTable', line }],
  }
  const document = { MainTable: [{ OrderCode: 'X1' }], SubTable }
  const page = withNumbers(definition, document)
  const [section] = page.sections as { line: BillLine }[]
  expect(inWords(page.header, headerOf(definition, document))).toBe(above)
  const told = SubTable.map(row => inWords(section!.line.pairs, row))
  expect(told).toEqual(each.map(order => ['合同 H1', order].filter(Boolean).join(' ')))

  // Once its order numbers are gone the document must count as changed, so what madeOf adds has to
  // take part in the comparison.
  const untold = { ...document, MainTable: [{}], SubTable: SubTable.map(() => ({ ContractCode: 'H1' })) }
  expect(newsOfDocument(definition, 'a/Details', document, untold), 'and misses it').not.toEqual([])
})

// Header texts are split at commas: X1 matches the one number of the lines and silences it, while
// X1 and X2 do not match the joined X1,X2, which therefore goes to each line.
it.each([
  ['once above its lines', '', ['X1', 'X1'], '订单号 X1', ['', '']],
  ['in its header alone, under whatever name', 'X1', ['X1', 'X1'], '', ['', '']],
  ['on each line where they differ', 'X1,X2', ['X1', 'X2'], '', ['订单号 X1', '订单号 X2']],
])('a form tells of what it is made %s', (_where, ReferBillCode, orders, above, each) => {
  const SubTable = orders.map(OrderCode => ({ OrderCode }))
  const table = { name: 'SubTable', definition: { title: '', fields: [], madeOf } }
  const header = [shown('ReferBillCode', '引用单号')]
  const documents = documentsOf(header, { ReferBillCode }, table, { SubTable })
  expect(inWords(documents.above, SubTable[0]!)).toBe(above)
  expect(SubTable.map(row => inWords(documents.pairs, row))).toEqual(each)
})

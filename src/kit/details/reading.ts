import { codeOf, rowsOf, textOf, type Row, type Tables } from '../../lib/server'
import type { BillLine, DetailsDefinition, Held } from '../definitions/details'
import type { Over } from '../definitions/table'
import { numbersOf } from '../madeOf'
import { asRow, linesOf, newsBetween, textsOf, type Reading } from '../reading'
import { told, withMore, yesNo } from '../show'
import { totalsOf } from '../totals'
import { rowLeadingTo } from './head'
import { STEP } from './road'

/** The fields that the header has from the lines, too. */
const saidByLines = ({ fromLines = [], madeOf = [] }: DetailsDefinition) => [
  ...fromLines,
  ...madeOf.map(({ key }) => key),
]

/** The header of a bill, with what its lines say of the fields that it has from them, too. */
export function headerOf(definition: DetailsDefinition, document: Tables = {}) {
  const main = document.MainTable?.[0]
  const rows = [main, ...rowsOf(document.SubTable)]
  /** Several numbers may stand in one text already. */
  const said = (key: string) => rows.flatMap(row => textOf(row?.[key]).split(',')).map(codeOf)
  const all = saidByLines(definition).map(key => [key, [...new Set(said(key))].filter(Boolean).join()])
  return { ...main, ...Object.fromEntries(all) } as Row
}

/** A bill of goods without codes. What the server has left out may have some. */
export const isUncoded = ({ SubTable, InOutBarTable }: Tables = {}) =>
  InOutBarTable !== undefined && !rowsOf(InOutBarTable).length && rowsOf(SubTable).length > 0

/** What the page of a bill shows: the documents of which it is made, too. */
export function withNumbers(definition: DetailsDefinition, document: Tables = {}): DetailsDefinition {
  const { header, sections, madeOf } = definition
  if (!madeOf) return definition
  const bill = headerOf(definition, document)
  const page = [header, ...sections.map(section => ('pairs' in section ? section.pairs : []))].flat()
  const onLine = sections.map(section => ('line' in section ? section.line.pairs : [])).flat()
  const { above, each } = numbersOf(madeOf, rowsOf(document.SubTable), told(page, bill), onLine)
  return {
    ...definition,
    header: [header, above].flat(),
    sections: sections.map(section =>
      'line' in section && section.table === 'SubTable'
        ? { ...section, line: { ...section.line, pairs: withMore(section.line.pairs, each) } }
        : section,
    ),
  }
}

export const titleOf = ({ title }: BillLine, bill: Row) => (typeof title === 'string' ? title : title(bill))

/** A row of a table with what the bill's header holds for all of them. */
export const ofBill = ({ ofHeader = [] }: BillLine, row: Row, bill: Row): Row => ({
  ...row,
  ...Object.fromEntries(ofHeader.map(field => [field, bill[field]])),
})

/** An id may come as a number here and as a text there. */
export const heldBy = ({ table, by }: Held, line: Row, rowsIn: (table: string) => Row[]) =>
  rowsIn(table).filter(row => by.every(key => codeOf(row[key]) === codeOf(line[key])))

const FILE: BillLine = { title: 'FullFileName', pairs: {} }

/** A document as its page under this path shows it, with what can be done to it. */
function readingOf(definition: DetailsDefinition, path: string, document: Tables): Reading {
  const { header, actions, beside, totals = { table: '', of: {} } } = definition
  // Lines come in any order.
  const bill = headerOf(definition, document)
  for (const key of saidByLines(definition)) bill[key] = textOf(bill[key]).split(',').sort().join()
  const sections = beside ? [...definition.sections, beside.section] : definition.sections
  const pairs = sections.flatMap(section =>
    'pairs' in section ? [section.pairs, section.figures ?? []] : [],
  )
  const offered = actions.filter(({ when }) => when(bill)).map(({ label }) => label)
  const rowsIn = (tables: string | readonly string[]) =>
    [tables].flat().flatMap(table => rowsOf(document[table]))

  /** What a line says, in one text also what the lines say that it holds. */
  function readLine(line: BillLine, row: Row, over?: Over) {
    const told = [
      // Another file may bear the same name.
      { '': titleOf(line, bill), 文件: '{FileCode|AttachmentGuid}' },
      line.pairs,
      over ? { [over.says]: yesNo(over.flag) } : [],
    ]
    const texts = textsOf(told.flat(), ofBill(line, row, bill))
    const { holds } = line
    if (holds) {
      const held = heldBy(holds, row, rowsIn).map(row => Object.values(readLine(holds.line, row)))
      const said = held.map(texts => texts.map(({ value }) => value).join(' '))
      texts[''] = { label: holds.title, value: said.sort().join('，') }
    }
    return texts
  }
  return [
    {
      // On one card each would take its field for a repetition of the other's, and neither would tell it.
      ...textsOf(asRow(rowLeadingTo(path)), bill),
      ...textsOf([header, pairs].flat(2), bill),
      ...Object.fromEntries(totalsOf(totals.of, rowsIn(totals.table)).map(sum => [sum.label, sum])),
      '': { label: '可用操作', value: offered.join('、') },
    },
    ...sections.flatMap(section => {
      if ('pairs' in section) return []
      const line: BillLine = 'line' in section ? section.line : section.shows === 'road' ? STEP : FILE
      const over = 'action' in section ? section.action?.over : undefined
      return linesOf(section.title, rowsIn(section.table), row => readLine(line, row, over), line.number)
    }),
  ]
}

/** What a page shows of its document that it did not show before. */
export function newsOfDocument(definition: DetailsDefinition, path: string, was: Tables, is: Tables) {
  // Reading hundreds of lines takes a phone a while.
  if (JSON.stringify(was) === JSON.stringify(is)) return []
  const SubTable = [...rowsOf(was.SubTable), ...rowsOf(is.SubTable)]
  const shown = withNumbers(definition, { ...is, SubTable })
  return newsBetween(readingOf(shown, path, was), readingOf(shown, path, is))
}

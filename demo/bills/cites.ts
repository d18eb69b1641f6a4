import { paged, Refusal, text, type Row } from '../answers.ts'
import { lists, named } from '../masters.ts'
import { rounded } from '../packages.ts'
import { daysAgo } from '../random.ts'
import type { Actions } from './actions.ts'
import { matching, rowsOf, type Book } from './book.ts'
import { goodsTable, words, type Bill, type BillKind, type Cite, type Table } from './kinds.ts'
import type { Save } from './saves.ts'
import { sumOf } from './shapes.ts'
import type { Firm } from './store.ts'

/** A document that can be cited, or one of its lines, as the row that is ticked. */
interface Source {
  /** Under which a bill notes that it has cited it. */
  key: string
  document: Bill
  lines: Row[]
  row: Row
}

const keyOf = ({ from, lines }: Cite, id: unknown, line: unknown) =>
  [from, text(id), ...(lines ? [text(line)] : [])].join(' ')

const firstTable = ({ tables = {} }: BillKind) => Object.entries(tables)[0]

/** How much of a document's line other bills have left to be cited; `own` is the one that asks. */
export function leftOf(book: Book, cite: Cite, upstream: Book, document: Bill, line: Row, own?: Bill) {
  const [, { id, quantity: given = '' }] = goodsTable(upstream.kind)!
  const [, { quantity: taken = '' }] = goodsTable(book.kind)!
  const { id: documentId, line: lineId = '' } = cite.origin!
  const citing = book.bills
    .filter(bill => bill !== own)
    .flatMap(book.goodsOf)
    .filter(row => text(row[documentId]) === document.id && text(row[lineId]) === text(line[id]))
  return Number((Number(line[given]) - sumOf(citing, taken)).toFixed(4))
}

function sourcesIn(book: Book, cite: Cite, upstream: Book, document: Bill): Source[] {
  if (!cite.lines)
    return [
      {
        key: keyOf(cite, document.id, ''),
        document,
        lines: upstream.goodsOf(document),
        row: upstream.listRow(document),
      },
    ]
  const [name = '', { id = '' } = {}] = firstTable(upstream.kind) ?? []
  return document.tables[name]!.map(line => ({
    key: keyOf(cite, document.id, line[id]),
    document,
    lines: [line],
    row: {
      ...upstream.headerRow(document),
      ...named(line),
      ...(cite.measured && { MayReferQuantity: leftOf(book, cite, upstream, document, line) }),
    },
  }))
}

/** Documents are open until a bill cites them, or line by line while something is left of it. */
export function openSources(book: Book, cite: Cite, firm: Firm): Source[] {
  const upstream = firm.book(cite.from)
  const { measured, state: open = Object.keys(upstream.kind.states)[1] } = cite
  const taken = new Set(book.bills.flatMap(bill => bill.cites))
  const isOpen = ({ key, row }: Source) =>
    measured ? Number(row.MayReferQuantity) > 0 && (!measured.flag || !!row[measured.flag]) : !taken.has(key)
  return upstream.bills
    .filter(({ state }) => state === open)
    .flatMap(document => sourcesIn(book, cite, upstream, document))
    .filter(isOpen)
}

/** What a save cites: by numbers in its header, or by the ids that its header and lines remember. */
export function citedBy({ kind }: Book, { header, tables }: Save, firm: Firm): string[] {
  const numbers = text(header.ReferBillCode).split(',')
  return (kind.cites ?? []).flatMap(cite => {
    const upstream = firm.book(cite.from)
    const { id = '', line = '' } = cite.origin ?? {}
    const remembered = [header, ...Object.values(tables).flat()].filter(row => text(row[id]))
    for (const row of remembered) upstream.find(row[id])
    if (cite.measured) return []
    const named = upstream.bills.filter(({ header }) => numbers.includes(text(header[upstream.kind.number])))
    return [
      ...remembered.map(row => keyOf(cite, row[id], row[line])),
      ...(cite.lines ? [] : named.map(document => keyOf(cite, document.id, ''))),
    ]
  })
}

/** Refuses lines that take more of a document's line than others have left. */
export function checkLeft(book: Book, bill: Bill, { tables }: Save, firm: Firm) {
  const [name = '', { quantity = '' } = {}] = goodsTable(book.kind) ?? []
  for (const cite of book.kind.cites?.filter(({ measured }) => measured) ?? []) {
    const upstream = firm.book(cite.from)
    const [, { id: lineId = '' } = {}] = goodsTable(upstream.kind) ?? []
    for (const [place, row] of (tables[name] ?? []).entries()) {
      if (!text(row[cite.origin!.id])) continue
      const document = upstream.find(row[cite.origin!.id])
      const cited = upstream
        .goodsOf(document)
        .find(line => text(line[lineId]) === text(row[cite.origin!.line!]))
      const left = cited ? leftOf(book, cite, upstream, document, cited, bill) : 0
      if (Number(row[quantity]) > left)
        throw new Refusal(`第${place + 1}行：数量超过${upstream.titleOf(document)}剩余的${left}`)
    }
  }
}

/** Fields that are called otherwise in the document; money of several documents is added up. */
const takenFrom = (rows: Row[], takes: Cite['takes'] = {}): Row =>
  Object.fromEntries(
    Object.entries(takes).map(([to, from]) => [
      to,
      from.endsWith('Money') ? sumOf(rows, from) : rows[0]![from],
    ]),
  )

/** The lines of a bill that cites these sources. */
export function citedLines({ kind }: Book, cite: Cite, sources: Source[], upstream: Book): Row[] {
  const [, table = { id: '' }] = firstTable(kind) ?? []
  if (table.each)
    return lists[table.each]!.map(({ code, more }, place) =>
      named({ [table.id]: place + 1, [table.each + 'Code']: code, ...more }),
    )
  if (cite.into) return sources.map(({ row }) => ({ ...row, ...takenFrom([row], cite.takes), [kind.id]: '' }))

  const [, cited = { id: '' }] = firstTable(upstream.kind) ?? []
  const { id, line: lineId, number } = cite.origin ?? {}
  return sources.flatMap(({ document, lines, row }) =>
    lines.map(line => {
      const proposed = {
        ...named(line),
        ...(id && { [id]: document.id }),
        ...(lineId && { [lineId]: line[cited.id] }),
        ...(number && { [number]: document.header[upstream.kind.number] }),
        ...(table.quantity && { [table.quantity]: line[cited.quantity ?? ''] }),
        ...(cite.measured && amountOf(Number(row.MayReferQuantity), line, table)),
        [table.id]: '',
        IsReferCreate: true,
        ClosedownFlag: false,
        ReferBarScanningInfo: upstream.goodsText(line),
      }
      return renamed(proposed, cite.renames)
    }),
  )
}

/** So much of a line, with its pieces and its money. */
const amountOf = (
  quantity: number,
  line: Row,
  { quantity: key = '', price: [price, money] = ['', ''] }: Table,
): Row => ({
  [key]: quantity,
  VisualUnitQuantity: line.IsExistVisualUnit ? rounded(quantity / Number(line.UnitBaseRate)) : '',
  ...(price && { [money]: rounded(quantity * Number(line[price])) }),
})

function renamed(row: Row, names: Cite['renames'] = {}): Row {
  const old = Object.values(names)
  return {
    ...Object.fromEntries(Object.entries(row).filter(([field]) => !old.includes(field))),
    ...Object.fromEntries(Object.entries(names).map(([name, from]) => [name, row[from]])),
  }
}

/** The header that the server proposes for a bill that cites these sources. */
function citedHeader({ kind, proposals }: Book, cite: Cite, sources: Source[], upstream: Book): Row {
  const rows = sources.map(({ row }) => row)
  const numbers = sources.map(({ document }) => document.header[upstream.kind.number])
  const ReferBillCode = [...new Set(numbers)].join()
  const id = cite.remembered ? String(90001 + proposals.size) : ''
  if (id) proposals.set(id, ReferBillCode)

  const origin = cite.lines ? Object.values(cite.origin!) : []
  const taken = [...words(kind.header), ...origin].filter(
    field => field in rows[0]! && !words(cite.asks).includes(field),
  )
  return named({
    ...Object.fromEntries(taken.map(field => [field, rows[0]![field]])),
    ...takenFrom(rows, cite.takes),
    [kind.id]: id,
    [kind.number]: '',
    BillDate: daysAgo(0),
    GenerationTypeNumber: 'ReferCreate',
    ReferBillCode,
  })
}

/** Lists what can be cited, and proposes the bill that cites it. */
export function citing(book: Book, cite: Cite, firm: Firm): Actions {
  const upstream = () => firm.book(cite.from)

  /** A ticked row comes back as the texts that it showed. */
  function chosen(ids: unknown): Source[] {
    const open = openSources(book, cite, firm)
    const hands = words(cite.hands ?? upstream().kind.id)
    const handedOver = ({ row }: Source) => {
      const shown = book.say(row)
      return hands.map(field => text(shown[field])).join()
    }
    return [ids ?? []].flat().map(id => {
      const source = open.find(source => handedOver(source) === text(id))
      if (!source) throw new Refusal(`所选${upstream().kind.title}已被引用或已撤回，请刷新后重试`)
      return source
    })
  }

  return {
    [cite.refer](body) {
      const searched = ({ document, row }: Source) => (cite.lines ? [row] : rowsOf(document))
      return paged(matching(openSources(book, cite, firm), body, searched), body.page, ({ row }) => row)
    },
    ...(cite.goods && {
      [cite.goods]: body => ({
        code: 200,
        data: { ReturnTable: upstream().goodsTexts(upstream().find(body.id), 'ReferSubMaterialInfo') },
      }),
    }),
    [cite.create](body) {
      const sources = chosen(body.id)
      if (!sources.length) throw new Refusal('请选择单据!')
      const MainTable = [citedHeader(book, cite, sources, upstream())]
      return { code: 200, data: { MainTable, SubTable: citedLines(book, cite, sources, upstream()) } }
    },
  }
}

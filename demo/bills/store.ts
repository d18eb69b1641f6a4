import { Refusal, text, type Row } from '../answers.ts'
import { linesFrom, packageRow, type Package } from '../packages.ts'
import type { Book } from './book.ts'
import { checkLeft, citedBy, citedLines, openSources } from './cites.ts'
import { goodsTable, stepsOf, type Bill, type Table } from './kinds.ts'
import { checkedLines, checkHeader, type Save } from './saves.ts'

/** What bills need of the rest of the firm. */
export interface Firm {
  book(controller: string): Book
  /** What was scanned into a batch, and the end of that batch. */
  packagesIn(batch: string): Package[]
  close(batch: string): void
}

/** Lines of goods bear ids, by which the server mostly tells those of all bills apart. */
function numbered(bill: Bill, stored: Row[], lines: Row[], { id, counted }: Table) {
  const known = new Set(stored.map(line => line[id]))
  let next = Math.max(counted ? 0 : Number(bill.id) * 100, ...[...known].map(Number))
  return lines.map(line => {
    if (!known.size || !text(line[id])) return { ...line, [id]: String(++next) }
    if (!known.has(line[id])) throw new Refusal('有货品行不属于此单据，请重新打开后再修改')
    return line
  })
}

/** The sent lines over what the server knows of them: the stored lines, and the documents they cite. */
function typedLines({ kind }: Book, firm: Firm, bill: Bill, name: string, { tables, header }: Save) {
  const table = kind.tables![name]!
  const stored = bill.tables[name] ?? []
  const cite = kind.cites?.find(({ into }) => into === name)
  const upstream = cite && firm.book(cite.from)
  const lines = checkedLines(kind, table, tables[name]!, header).map(line => ({
    ...upstream?.headerRow(upstream.find(line[cite!.origin!.id])),
    ...stored.find(known => known[table.id] === line[table.id]),
    ...line,
    ...(kind.id in line && { [kind.id]: bill.id }),
  }))
  return table.quantity ? numbered(bill, stored, lines, table) : lines
}

/** The goods of a scan batch; an empty batch leaves a bill those it has, or takes the cited ones over. */
function scannedLines(book: Book, firm: Firm, bill: Bill, batch: string, cites: string[]): Bill['tables'] {
  const [name, table] = goodsTable(book.kind)!
  if (batch) {
    const packages = firm.packagesIn(batch)
    return {
      [name]: numbered(bill, [], linesFrom(packages), table),
      BarDetailTable: packages.map(packageRow),
    }
  }
  if (bill.tables[name]?.length) return {}
  const takenOver = book.kind.cites!.flatMap(cite => {
    const sources = openSources(book, cite, firm).filter(({ key }) => cites.includes(key))
    return cite.asCited ? citedLines(book, cite, sources, firm.book(cite.from)) : []
  })
  if (!takenOver.length) throw new Refusal('请先扫描货品条码')
  return { [name]: numbered(bill, [], takenOver, table) }
}

/** Puts a save into a bill. Nothing of the bill changes unless all of it can be saved. */
export function store(book: Book, firm: Firm, bill: Bill, sent: Save) {
  const { kind, bills } = book
  const { batch } = sent
  const header = { ...bill.header, ...sent.header, [kind.number]: bill.header[kind.number] }
  checkHeader(kind, sent.header)
  const cites = citedBy(book, { ...sent, header }, firm)
  if (bills.some(other => other !== bill && other.cites.some(key => cites.includes(key))))
    throw new Refusal('所引用的单据已被引用，请刷新后重试')
  checkLeft(book, bill, sent, firm)

  const tables: Bill['tables'] = batch === undefined ? {} : scannedLines(book, firm, bill, batch, cites)
  for (const name of Object.keys(sent.tables)) tables[name] = typedLines(book, firm, bill, name, sent)
  const [goods] = goodsTable(kind) ?? []
  if (goods && !(tables[goods] ?? bill.tables[goods])?.length) throw new Refusal('单据没有货品，不能保存')

  if (batch) firm.close(batch)
  Object.assign(bill.header, header)
  Object.assign(bill.tables, tables)
  Object.assign(bill, { cites, state: stepsOf(kind).Check!.from })
}

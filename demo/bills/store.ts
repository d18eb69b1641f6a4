import type { Bill, BillKind, Book, Cite, Firm, Save, Table } from '../firm.ts'
import { Refusal, text, type Row } from '../answers.ts'
import { goodsOf, named } from '../masters.ts'
import { uncovered } from '../hidden.ts'
import { productRow } from '../recipes.ts'
import { linesFrom, packageRow, type Package } from '../packages.ts'
import {
  amountOf,
  checkLeft,
  citedBy,
  citedLines,
  keyOf,
  knownOf,
  openSources,
  partlyCited,
  picked,
  sameGoods,
  takenFrom,
  type Source,
} from './cites.ts'
import { goodsTable, openStates, stepsOf, words } from './kinds.ts'
import { checkedLines, checkHeader } from './saves.ts'
import { sumOf } from './shapes.ts'

type Cited = Source & { cite: Cite }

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

/** What the server knows of a sent line that cites a document or one of its lines. */
function citedRow({ kind }: Book, firm: Firm, name: string, line: Row, cited: Cited[]): Row | undefined {
  const table = kind.tables![name]!
  const cite = kind.cites?.find(({ into, lines }) => into === name || (lines && !table.each))
  if (!cite || table.quantity) return undefined
  const upstream = firm.book(cite.from)
  const document = upstream.find(line[cite.origin!.id])
  if (!cite.lines) {
    const row = upstream.headerRow(document)
    return { ...row, ...takenFrom([row], { takes: cite.lineTakes }) }
  }
  const source = cited.find(({ key }) => key === keyOf(cite, document.id, line[cite.origin!.line!]))
  return source && picked(table.fields, source.row)
}

/** The sent lines over what the server knows of them: the stored lines, and the documents they cite. */
function typedLines(book: Book, firm: Firm, bill: Bill, name: string, sent: Save, cited: Cited[]) {
  const { kind } = book
  const table = kind.tables![name]!
  const anew = table.counted === 'anew'
  const stored = anew ? [] : (bill.tables[name] ?? [])
  const lines = checkedLines(kind, table, sent.tables[name]!, sent.header, stored).map((line, place) => {
    const known: Row = {
      ...citedRow(book, firm, name, line, cited),
      ...stored.find(known => known[table.id] === line[table.id]),
    }
    return {
      ...known,
      // What is sent has the names that go with it now.
      ...named({ ...line, ...picked(table.fixed, known) }),
      ...(kind.id in line && { [kind.id]: bill.id }),
      ...(anew && { [table.id]: String(place + 1) }),
    }
  })
  const own = table.quantity || kind.cites?.some(({ lines }) => lines)
  return own && !anew ? numbered(bill, stored, lines, table) : lines
}

/** The lines that cited documents still offer to a bill. */
const offeredTo = (bill: Bill, book: Book, firm: Firm, cites: string[]) =>
  (book.kind.cites ?? []).flatMap(cite => {
    const sources = openSources(book, cite, firm, bill).filter(({ key }) => cites.includes(key))
    return citedLines(book, cite, sources, firm.book(cite.from))
  })

/** Packages come whole, so the last of some goods may hold more than is left of them. Any further one is refused. */
function checkWanted(packages: Package[], offered: Row[], { quantity = '' }: Table) {
  for (const goods of new Set(packages.map(({ goods }) => goods))) {
    const scanned = packages.filter(pack => pack.goods === goods).map(pack => pack.quantity)
    const left = sumOf(
      offered.filter(({ MatInCode }) => text(MatInCode) === goods),
      quantity,
    )
    const allButOne = scanned.reduce((sum, amount) => sum + amount, -Math.min(...scanned))
    if (allButOne >= left) throw new Refusal(`“${goodsOf(goods)!.name}”的扫描数量超过引用单据剩余的${left}`)
  }
}

/** The lines that packages make. Their goods cost what the cited document says, if there is one. */
const packedLines = (packages: Package[], offered: Row[], table: Table) =>
  linesFrom(packages, table).map(line => {
    const cited = offered.find(other => sameGoods(other, line)) ?? {}
    const priced = { ...line, ...picked(table.price?.[0], cited) }
    return { ...priced, ...amountOf(Number(line[table.quantity!]), priced, table) }
  })

/** The goods of a scan batch; an empty batch leaves a bill those it has, or takes the cited ones over. */
function scannedLines(book: Book, firm: Firm, bill: Bill, batch: string, cites: string[]): Bill['tables'] {
  const [name, table] = goodsTable(book.kind)!
  if (batch) {
    const packages = firm.packagesIn(batch)
    const [scanned, stored] = [packages.map(packageRow), bill.tables.BarDetailTable ?? []].map(codes =>
      codes.map(({ BasicBarcode }) => text(BasicBarcode)).sort(),
    )
    // Where no code has come or gone the goods stay as they are, with all that people have noted of them.
    if (String(scanned) === String(stored)) return {}
    const offered = offeredTo(bill, book, firm, cites)
    if (cites.length) checkWanted(packages, offered, table)
    return {
      [name]: numbered(bill, [], packedLines(packages, offered, table), table),
      BarDetailTable: packages.map(packageRow),
    }
  }
  if (bill.tables[name]?.length) return {}
  const takenOver = book.kind.cites?.some(({ asCited }) => asCited) ? offeredTo(bill, book, firm, cites) : []
  if (!takenOver.length) throw new Refusal('请先扫描货品条码')
  return { [name]: numbered(bill, [], takenOver, table) }
}

/** What a bill cites anew; each of these must still be open. */
function newlyCited(book: Book, firm: Firm, bill: Bill, keys: string[]): Cited[] {
  const added = keys.filter(key => !bill.cites.includes(key))
  const found = (book.kind.cites ?? []).flatMap(cite => {
    if (!added.some(key => key.startsWith(cite.from + ' '))) return []
    const open = openSources(book, cite, firm, bill).filter(({ key }) => added.includes(key))
    return open.map(source => ({ ...source, cite }))
  })
  if (added.some(key => !found.some(source => source.key === key)))
    throw new Refusal('所引用的单据已被引用或已撤回，请刷新后重试')
  return found
}

/** What no save sends of a header: it follows from the product and from the cited documents. */
function unsent(kind: BillKind, bill: Bill, sent: Row, [source]: Cited[]): Row {
  const changed = text(sent.MatInCode) && sent.MatInCode !== bill.header.MatInCode
  const product = changed ? picked(kind.known, productRow(sent.MatInCode)) : {}
  const cited: Row = source ? knownOf(kind, source.cite, source.row) : {}
  // A plan may be made for an order, but of another product.
  return sameGoods(cited, sent) ? { ...product, ...cited } : { ...cited, ...product }
}

/** The first citation brings a document into its next state. */
function moveOn({ document, cite }: Pick<Cited, 'document' | 'cite'>, firm: Firm) {
  const [first, next] = openStates(firm.book(cite.from).kind)
  if (next && document.state === first) document.state = next
}

/** Puts a save into a bill. Nothing of the bill changes unless all of it can be saved. */
export function store(book: Book, firm: Firm, bill: Bill, sent: Save) {
  const { kind } = book
  const { batch } = sent
  checkHeader(kind, sent.header)
  const reason = kind.refuses?.(sent, firm)
  if (reason) throw new Refusal(reason)
  const cites = citedBy(book, { ...sent, header: { ...bill.header, ...sent.header } }, firm)
  const cited = newlyCited(book, firm, bill, cites)
  checkLeft(book, bill, sent, firm)
  const header = {
    ...bill.header,
    ...unsent(kind, bill, sent.header, cited),
    ...uncovered(sent.header, bill.header),
    [kind.number]: bill.header[kind.number],
  }

  const tables: Bill['tables'] = batch === undefined ? {} : scannedLines(book, firm, bill, batch, cites)
  for (const name of Object.keys(sent.tables)) tables[name] = typedLines(book, firm, bill, name, sent, cited)
  const [goods = '', { follows = undefined, lies = 'WareHouseCode' } = {}] = goodsTable(kind) ?? []
  if (goods && !follows && !(tables[goods] ?? bill.tables[goods])?.length)
    throw new Refusal('单据没有货品，不能保存')
  const about = words(kind.about)
  if (about.length && !about.some(name => (tables[name] ?? bill.tables[name])?.length))
    throw new Refusal(`${kind.title}没有明细，不能保存`)

  // Goods that have been scanned for one warehouse have no location yet in another.
  if (batch && !tables[goods] && text(header[lies]) !== text(bill.header[lies]))
    tables[goods] = bill.tables[goods]!.map(line => ({ ...line, LocationCode: '', LocationName: '' }))

  if (batch) firm.close(batch)
  for (const source of [...cited, ...partlyCited(book, sent, firm)]) moveOn(source, firm)
  Object.assign(bill.header, header)
  Object.assign(bill.tables, tables)
  Object.assign(bill, { cites, state: stepsOf(kind).Check!.from })
}

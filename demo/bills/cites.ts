import type { Actions, Bill, BillKind, Book, Cite, Firm, Save, Table } from '../firm.ts'
import { paged, Refusal, text, type Row } from '../answers.ts'
import { goodsOf, goodsRow, lists, named } from '../masters.ts'
import { piecesOf, rounded } from '../packages.ts'
import { daysAgo, random } from '../random.ts'
import { productRow } from '../recipes.ts'
import { goodsTable, openStates, words } from './kinds.ts'
import { createRoad } from './road.ts'
import { matching, rowsOf } from './search.ts'
import { sumOf } from './shapes.ts'

/** A document that can be cited, or one of its lines, as the row that is ticked. */
export interface Source {
  /** Under which a bill notes that it has cited it. */
  key: string
  document: Bill
  lines: Row[]
  row: Row
}

export const keyOf = ({ from, lines }: Cite, id: unknown, line: unknown) =>
  [from, text(id), ...(lines ? [text(line)] : [])].join(' ')

export const firstTable = ({ tables = {} }: BillKind) => Object.entries(tables)[0]

function documentOrLines(cite: Cite, upstream: Book, document: Bill): Source[] {
  if (!cite.lines)
    return [
      {
        key: keyOf(cite, document.id, ''),
        document,
        lines: upstream.goodsOf(document),
        row: upstream.listRow(document),
      },
    ]
  const [, { id = '' } = {}] = firstTable(upstream.kind) ?? []
  return upstream.lineRows(document).map(({ line, row }) => ({
    key: keyOf(cite, document.id, line[id]),
    document,
    lines: [line],
    row,
  }))
}

/** Work of which so much is left reads as though no more had been asked for. */
function withLeft(source: Source, { lines, work }: Cite, { kind }: Book, amount: number): Source {
  const { whole, taken, left } = work!
  const told = lines && firstTable(kind)?.[1].worksOut?.({ ...source.row, [whole]: amount }, 0)
  const done = taken && { [taken]: rounded(Number(source.row[whole]) - amount, 4) }
  return { ...source, row: { ...source.row, ...told, ...done, [left]: amount } }
}

/** What a document offers to those who cite it, before anybody does: itself, or its lines. */
export function sourcesIn(cite: Cite, upstream: Book, document: Bill): Source[] {
  const sources = documentOrLines(cite, upstream, document)
  const { work } = cite
  if (!work) return sources
  return sources.map(source => withLeft(source, cite, upstream, Number(source.row[work.whole])))
}

const lineKey = (id: unknown, line: unknown) => `${text(id)} ${text(line)}`

/** How much of each line of a document stands on lines that name it, on all bills but `own`. */
export function citedOf(book: Book, { origin }: Cite, own?: Bill) {
  if (!origin) return () => 0
  const [, { quantity = '' } = {}] = goodsTable(book.kind) ?? []
  const { id, line = '' } = origin
  const cited = new Map<string, number>()
  for (const row of book.bills.filter(bill => bill !== own).flatMap(book.goodsOf)) {
    const key = lineKey(row[id], row[line])
    cited.set(key, rounded((cited.get(key) ?? 0) + Number(row[quantity] || 0), 4))
  }
  return (id: unknown, line: unknown) => cited.get(lineKey(id, line)) ?? 0
}

/** Takes an amount from the first that have something left. */
function take<Of>(left: Map<Of, number>, amount: number, [first, ...later]: Of[]): void {
  if (first === undefined) return
  const part = Math.min(amount, left.get(first) ?? 0)
  if (part) left.set(first, rounded(left.get(first)! - part, 4))
  take(left, amount - part, later)
}

export const sameGoods = (one: Row, other: Row) => text(one.MatInCode) === text(other.MatInCode)

/** What has been scanned is of a document, but of none of its lines: it is taken from those with the same goods. */
function takeScanned(left: Map<Row, number>, sources: Source[], book: Book, { origin }: Cite, own?: Bill) {
  const [, { quantity = '' } = {}] = goodsTable(book.kind) ?? []
  for (const bill of book.bills.filter(bill => bill !== own && bill.cites.length)) {
    const cited = sources.filter(({ key }) => bill.cites.includes(key)).flatMap(({ lines }) => lines)
    if (!cited.length) continue
    for (const row of book.goodsOf(bill).filter(row => !text(row[origin?.id ?? '']))) {
      const wanted = cited.filter(line => sameGoods(line, row))
      take(left, Number(row[quantity]), wanted)
    }
  }
}

/** What other bills have left of some documents, without those of which nothing is left. */
function leftOf(sources: Source[], book: Book, cite: Cite, upstream: Book, own?: Bill): Source[] {
  const [, { id = '', quantity = '' } = {}] = goodsTable(upstream.kind) ?? []
  const cited = citedOf(book, cite, own)
  const left = new Map<Row, number>()
  for (const { document, lines } of sources)
    // What has been scanned is of the lines that are open.
    for (const line of lines.filter(({ ClosedownFlag }) => cite.closed || !ClosedownFlag))
      left.set(line, Math.max(0, rounded(Number(line[quantity]) - cited(document.id, line[id]), 4)))
  takeScanned(left, sources, book, cite, own)
  /** Whoever takes goods looks for them, and not for the product that they are for. */
  const ofProduct = cite.lines ? '' : 'MaterialCode MaterialSortCode'
  return sources.flatMap(source => {
    const lines = source.lines
      .filter(line => left.get(line))
      .map(line => ({ ...line, [quantity]: left.get(line)!, MayReferQuantity: left.get(line)! }))
    const row = { ...without(ofProduct, source.row), MayReferQuantity: sumOf(lines, 'MayReferQuantity') }
    return lines.length ? [{ ...source, lines, row }] : []
  })
}

/** How much of a document's money stands on the bills that cite it, all but `own`. */
export function paidOf(firm: Firm, from: string, key: string, own?: Bill) {
  const amounts = firm.takers(from).map(([book, cite]) => {
    const citing = book.bills
      .filter(bill => bill !== own)
      .flatMap(bill => book.linesOf(bill, cite.into!))
      .filter(row => keyOf(cite, row[cite.origin!.id], '') === key)
    return sumOf(citing, cite.debt!.by)
  })
  return rounded(
    amounts.reduce((sum, amount) => sum + amount, 0),
    4,
  )
}

/** What is left of each piece of work; bills that do several do the first ones first. */
function workLeft(sources: Source[], { from, work }: Cite, firm: Firm, own?: Bill) {
  const left = new Map(sources.map(({ key, row }) => [key, Number(row[work!.whole])]))
  const takers = firm.takers(from).filter(([, cite]) => cite.work?.left === work!.left)
  for (const [book, cite] of takers)
    for (const bill of book.bills.filter(bill => bill !== own))
      for (const row of rowsOf(bill)) {
        const { id = '', line = '' } = cite.origin ?? {}
        const isLine = row !== bill.header && text(row[id])
        take(left, Number(row[cite.work!.by] ?? 0), isLine ? [keyOf(cite, row[id], row[line])] : bill.cites)
      }
  return left
}

/** What can be cited: documents in an open state, until a bill cites them, or while something is left of them. */
export function openSources(book: Book, cite: Cite, firm: Firm, own?: Bill): Source[] {
  const { again, measured, debt, work, flagged } = cite
  const upstream = firm.book(cite.from)
  const open = openStates(upstream.kind, cite)
  const sources = upstream.bills
    .filter(({ state }) => open.includes(state))
    .flatMap(document => sourcesIn(cite, upstream, document))
    .filter(({ row }) => !flagged || row[flagged])
  if (measured) return leftOf(sources, book, cite, upstream, own)
  if (debt) {
    const { money, taken = '', left } = debt
    return sources
      .map(source => {
        const paid = paidOf(firm, cite.from, source.key, own)
        const rest = rounded(Number(source.row[money]) - paid, 4)
        return { ...source, row: { ...source.row, ...(taken && { [taken]: paid }), [left]: rest } }
      })
      .filter(({ row }) => Number(row[left]) > 0)
  }
  if (work) {
    const rest = workLeft(sources, cite, firm, own)
    return sources
      .filter(({ key, row }) => rest.get(key)! > 0 && !row.ClosedownFlag)
      .map(source => withLeft(source, cite, upstream, rest.get(source.key)!))
  }
  const taken = new Set(again ? [] : book.bills.flatMap(bill => bill.cites))
  return sources.filter(({ key }) => !taken.has(key))
}

/** What a save cites: by numbers in its header, or by the ids that its header and lines remember. */
export function citedBy({ kind }: Book, { header, tables }: Save, firm: Firm): string[] {
  const numbers = text(header.ReferBillCode).split(',')
  return (kind.cites ?? []).flatMap(cite => {
    const upstream = firm.book(cite.from)
    const { id = '', line = '' } = cite.origin ?? {}
    const remembered = [header, ...Object.values(tables).flat()].filter(
      row => text(row[id]) && (!cite.lines || text(row[line])),
    )
    for (const row of remembered) upstream.find(row[id])
    if (cite.debt || (cite.measured && remembered.length)) return []
    const named = upstream.bills.filter(({ header }) => numbers.includes(text(header[upstream.kind.number])))
    return [
      ...remembered.map(row => keyOf(cite, row[id], row[line])),
      ...(cite.lines ? [] : named.map(document => keyOf(cite, document.id, ''))),
    ]
  })
}

/** The documents of which a save takes a part. */
export const partlyCited = ({ kind }: Book, { tables }: Save, firm: Firm) =>
  (kind.cites ?? []).flatMap(cite => {
    const id = (cite.measured && cite.origin?.id) || ''
    const citing = Object.values(tables).flatMap(rows => rows.filter(row => text(row[id])))
    return citing.map(row => ({ cite, document: firm.book(cite.from).find(row[id]) }))
  })

/** Refuses lines that take more of a document than other bills have left of it. */
export function checkLeft(book: Book, bill: Bill, { tables }: Save, firm: Firm) {
  const [goods = '', { quantity = '' } = {}] = goodsTable(book.kind) ?? []
  const told = book.kind.cites?.filter(({ measured, debt, origin }) => (measured || debt) && origin) ?? []
  for (const cite of told) {
    const { into = '', debt } = cite
    const [name, amount] = debt ? [into, debt.by] : [goods, quantity]
    const { id, line = '' } = cite.origin!
    const upstream = firm.book(cite.from)
    const [, { id: lineId = '' } = {}] = goodsTable(upstream.kind) ?? []
    // Documents of a kind may be offered in several lists.
    const offered = book.kind.cites!.filter(({ origin }) => origin?.id === id)
    const open = offered
      .flatMap(cite => openSources(book, cite, firm, bill))
      .flatMap(({ document, lines, row }) =>
        debt
          ? [[lineKey(document.id, ''), Number(row[debt.left])] as const]
          : lines.map(line => [lineKey(document.id, line[lineId]), Number(line.MayReferQuantity)] as const),
      )
    const left = new Map(open)
    for (const [place, row] of (tables[name] ?? []).entries()) {
      if (!text(row[id])) continue
      const key = lineKey(row[id], debt ? '' : row[line])
      const rest = left.get(key) ?? 0
      if (Number(row[amount]) > rest) {
        const document = upstream.titleOf(upstream.find(row[id]))
        throw new Refusal(`第${place + 1}行：${debt ? '金额' : '数量'}超过${document}剩余的${rest}`)
      }
      left.set(key, rounded(rest - Number(row[amount]), 4))
    }
  }
}

/** Fields that are called otherwise in the document; money of several documents is added up. */
export const takenFrom = (rows: Row[], { takes = {}, same }: Pick<Cite, 'takes' | 'same'>): Row =>
  Object.fromEntries(
    Object.entries(takes).map(([to, from]) => [
      to,
      (same ? /(Money|Quantity)$/ : /Money$/).test(from) ? sumOf(rows, from) : rows[0]![from],
    ]),
  )

/** Those of the named fields that a row has. */
export const picked = (fields: string | undefined, row: Row): Row =>
  Object.fromEntries(words(fields).flatMap(field => (field in row ? [[field, row[field]]] : [])))

export const without = (fields: string | undefined, row: Row): Row =>
  Object.fromEntries(Object.entries(row).filter(([field]) => !words(fields).includes(field)))

/** So much of a line, with its pieces and its money. */
export const amountOf = (quantity: number, line: Row, { quantity: field = '', price }: Table): Row => ({
  [field]: quantity,
  VisualUnitQuantity: piecesOf(line, quantity),
  ...(price && { [price[1]]: rounded(quantity * Number(line[price[0]])) }),
})

/** The lines of a bill that cites these sources. */
export function citedLines(
  { kind }: Pick<Book, 'kind'>,
  cite: Cite,
  sources: Source[],
  upstream: Book,
): Row[] {
  const [, table] = firstTable(kind) ?? []
  if (!table || table.follows) return []
  if (table.each)
    return lists[table.each]!.map(({ code, more }, place) =>
      named({ [table.id]: place + 1, [table.each + 'Code']: code, ...more }),
    )
  const { id, line: lineId, number } = cite.origin ?? {}
  const taken = (row: Row) => takenFrom([row], { takes: cite.lineTakes })
  if (cite.into)
    return sources.map(({ row }) => ({
      ...(table.quantity ? { ...goodsRow(goodsOf(row.MatInCode)!), ...picked(table.fields, row) } : row),
      ...taken(row),
      [kind.id]: '',
    }))
  if (cite.lines && table.fields)
    return sources.map(({ row }) =>
      named({
        ...picked(`${table.fields} ${Object.values(cite.origin!).join(' ')}`, row),
        ...taken(row),
        [table.id]: '',
      }),
    )

  const [, cited = { id: '' } as Table] =
    (!cite.lines && goodsTable(upstream.kind)) || (firstTable(upstream.kind) ?? [])
  /** What the goods cost by the document, whatever it calls that. */
  const priced = (line: Row): Row =>
    cited.price && table.price ? { ...line, [table.price[0]]: line[cited.price[0]] } : line
  return sources.flatMap(({ document, lines, row }) =>
    lines.map(priced).map(line =>
      without(cite.asks, {
        ...picked(table.fields, { IsPresent: false }),
        // The goods lie where the document says, which may not be where the bill's header will say.
        ...named({ ...picked('WareHouseCode', document.header), ...line }),
        ...(id && { [id]: document.id }),
        ...(lineId && { [lineId]: line[cited.id] }),
        ...(number && { [number]: document.header[upstream.kind.number] }),
        ...(table.quantity && amountOf(Number(line[cited.quantity ?? '']), line, table)),
        ...taken({ ...row, ...line }),
        [table.id]: '',
        IsReferCreate: true,
        ClosedownFlag: false,
        ReferBarScanningInfo: upstream.goodsText(line),
      }),
    ),
  )
}

/**
 * What a bill tells of a cited document without being told. It may say whose number that is: SellOrderCode is called
 * OrderCode in the document.
 */
export function knownOf({ known }: BillKind, { asks }: Cite, row: Row): Row {
  const there = without(asks, row)
  const numbers = Object.keys(there).filter(name => name.endsWith('Code'))
  const found = words(known).flatMap(field => {
    const name = field in there ? field : numbers.find(number => field.endsWith(number))
    return name ? [[field, there[name]]] : []
  })
  return Object.fromEntries(found) as Row
}

/** The header that the server proposes for a bill that cites these sources. */
function citedHeader({ kind, proposals }: Book, cite: Cite, sources: Source[], upstream: Book): Row {
  const rows = sources.map(({ row }) => row)
  const numbers = sources.map(({ document }) => document.header[upstream.kind.number])
  const ReferBillCode = [...new Set(numbers)].join()
  const id = cite.remembered ? String(90001 + proposals.size) : ''
  if (id) proposals.set(id, ReferBillCode)

  const origin = cite.lines ? Object.values(cite.origin!) : []
  const fields = [kind.header, ...origin].join(' ')
  return named({
    ...(rows[0]!.MatInCode ? picked(kind.known, productRow(rows[0]!.MatInCode)) : {}),
    ...knownOf(kind, cite, rows[0]!),
    ...picked(fields, without(cite.asks, rows[0]!)),
    ...picked(`${fields} ${kind.known}`, { [upstream.kind.number]: ReferBillCode }),
    ...takenFrom(rows, cite),
    [kind.id]: id,
    [kind.number]: '',
    BillDate: daysAgo(0),
    GenerationTypeNumber: 'ReferCreate',
    ReferBillCode,
  })
}

/** Nobody has to wait for approvers: what was handed in since the start has passed once somebody asks for it. */
function approve({ kind, bills }: Book) {
  const codes = Object.keys(kind.states)
  for (const bill of bills)
    if (bill.state !== bill.began && kind.states[bill.state]!.includes('审批')) {
      bill.state = codes[codes.indexOf(bill.state) + 1]!
      if (kind.road) bill.road = createRoad(bill.id, random(bill.id), 'end')
    }
}

/** In what documents must agree to become one bill: each is somebody's, and a transfer has one warehouse on either side. */
function mustAgree({ header }: BillKind) {
  const told = words(header)
  const places = told.includes('AimWareHouseCode') ? ['WareHouse', 'AimWareHouse'] : []
  return ['Bacc', ...places].filter(word => told.includes(word + 'Code'))
}

/** Lists what can be cited, and proposes the bill that cites it. */
export function citing(book: Book, cite: Cite, firm: Firm): Actions {
  const upstream = () => firm.book(cite.from)
  const { again, same, alone } = cite

  /** Whether something was never cited, is cited, or is done with; by the codes of the list's tabs. */
  function tabOf({ key }: Source) {
    const bills = book.bills.filter(({ cites }) => cites.includes(key))
    const last = Object.keys(book.kind.states).at(-1)
    return !bills.length ? '01' : bills.every(({ state }) => state === last) ? '03' : '02'
  }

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

  /** The goods that a document still offers. */
  function goodsIn(id: unknown): Row[] {
    const { find, goodsOf, goodsText } = upstream()
    const open = openSources(book, cite, firm).find(({ document }) => document.id === text(id))
    const lines = open?.lines ?? goodsOf(find(id))
    return lines.map(line => ({ ReferSubMaterialInfo: goodsText(line) }))
  }

  /** The tables of the proposed bill that follow from its header. */
  const following = (header: Row) =>
    Object.entries(book.kind.tables ?? {}).flatMap(([name, { follows }]) =>
      follows ? [[name, follows(header, 0)]] : [],
    )

  return {
    [cite.refer](body) {
      approve(upstream())
      const [lines = ''] = firstTable(upstream().kind) ?? []
      function searched({ document, row, lines: goods }: Source) {
        if (cite.lines) return [row]
        if (cite.measured) return [row, ...goods]
        return [row, ...rowsOf(document), ...upstream().linesOf(document, lines)]
      }
      const wanted = again && text(body[again.status + 'StatusCode'])
      const open = openSources(book, cite, firm).filter(source => !wanted || tabOf(source) === wanted)
      return paged(matching(open, body, searched), body.page, ({ row }) => row)
    },
    ...(again && {
      [again.counts]: () => {
        const tabs = openSources(book, cite, firm).map(tabOf)
        const data = ['01', '02', '03'].map(code => ({
          [again.status + 'StatusCode']: code,
          [again.status + 'StatusCount']: tabs.filter(tab => tab === code).length,
        }))
        return { code: 200, data }
      },
    }),
    ...(cite.goods && {
      [cite.goods]: body => ({ code: 200, data: { ReturnTable: goodsIn(body.id) } }),
    }),
    [cite.create](body) {
      const sources = chosen(body.id)
      if (!sources.length) throw new Refusal('请选择单据!')
      if (same && new Set(sources.map(({ row }) => row[same])).size > 1)
        throw new Refusal(`所选${upstream().kind.title}不能合并，请分别创建`)
      for (const word of same || alone ? [] : mustAgree(book.kind)) {
        const names = new Set(sources.map(({ row }) => text(row[word + 'Name'])))
        if (names.size > 1)
          throw new Refusal(`所选${upstream().kind.title}分属${[...names].join('、')}，请分别创建`)
      }
      const headers = (alone ? sources.map(source => [source]) : [sources]).map(together =>
        citedHeader(book, cite, together, upstream()),
      )
      const SubTable = citedLines(book, cite, sources, upstream())
      return {
        code: 200,
        data: { MainTable: headers, SubTable, ...Object.fromEntries(following(headers[0]!)) },
      }
    },
  }
}

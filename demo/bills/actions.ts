import { paged, Refusal, text, type Answer, type Row } from '../answers.ts'
import { named } from '../masters.ts'
import { linesFrom, packageOf, packageRow, type Package } from '../packages.ts'
import { daysAgo } from '../random.ts'
import type { User } from '../users.ts'
import { matching, type Book } from './book.ts'
import type { Bill, BillKind, Cite } from './kinds.ts'
import { billNumber } from './samples.ts'
import { checkedLines, checkHeader, readSave, type Save } from './saves.ts'

/** What bills need of the rest of the firm. */
export interface Firm {
  book(kind: string): Book
  /** What was scanned into a batch, and the end of that batch. */
  packagesIn(batch: string): Package[]
  close(batch: string): void
}

export type Actions = Record<string, (body: Row, user: User) => Answer>

const done: Answer = { code: 200 }

/** Everything the controller of a kind of bills does. */
export const actionsOf = (book: Book, firm: Firm): Actions =>
  book.kind.sums ? { getList: summing(book.kind.sums, firm) } : acting(book, firm)

const acting = (book: Book, firm: Firm): Actions => ({
  ...reading(book),
  ...saving(book, firm),
  ...deciding(book),
  ...Object.assign({}, ...(book.kind.cites ?? []).map(cite => citing(book, cite, firm))),
})

const summing =
  (kinds: string[], firm: Firm): Actions[string] =>
  body => {
    const rows = kinds.map(firm.book).flatMap(({ bills, listRow }) => {
      const moved = bills.filter(({ state }) => state !== 'saved')
      return matching(moved, body).map(listRow)
    })
    rows.sort((one, other) => text(other.BillDate).localeCompare(text(one.BillDate)))
    return paged(rows, body.page, row => row)
  }

const reading = ({ kind, bills, ...book }: Book): Actions => ({
  getStatusDetail: () => ({
    code: 200,
    data: Object.entries(kind.tabs).map(([state, code]) => ({
      [kind.status + 'StatusCode']: code.padEnd(4),
      [kind.status + 'StatusCount']: bills.filter(bill => bill.state === state).length,
    })),
  }),
  getList(body) {
    const wanted = text(body[kind.status + 'StatusCode'])
    const shown = wanted ? bills.filter(bill => kind.tabs[bill.state] === wanted) : bills
    return paged(matching(shown, body), body.page, book.listRow)
  },
  getOne(body) {
    const bill = book.find(body.id)
    const codes = bill.codes.flatMap(code => packageOf(code) ?? []).map(packageRow)
    return {
      code: 200,
      data: {
        ...bill.tables,
        MainTable: [book.headerRow(bill)],
        SubTable: bill.lines.map(named),
        BarDetailTable: codes,
        InOutBarTable: codes,
      },
    }
  },
  OverviewDetail: body => ({
    code: 200,
    data: { OverviewDetailTable: book.goodsTexts(book.find(body.id), 'OverviewDetail') },
  }),
})

function saving({ kind, bills, ...book }: Book, firm: Firm): Actions {
  let last = bills.length

  /** The sent lines over the stored ones, so that a line keeps what the client does not know. */
  function changed({ lines }: Bill, sent: Row[]): Row[] {
    if (!lines.length) return sent.map(line => ({ ...line, [kind.lineId]: '' }))
    const stored = new Map(lines.map(line => [line[kind.lineId], line]))
    return sent.map(line => {
      const id = text(line[kind.lineId])
      if (id && !stored.has(id)) throw new Refusal('有货品行不属于此单据，请重新打开后再修改')
      return { ...stored.get(id), ...line }
    })
  }

  /** The lines of the documents that a new bill names, where nothing is to be scanned. */
  function takenOver({ ReferBillCode }: Row): Row[] {
    const numbers = text(ReferBillCode).split(',')
    return (kind.cites ?? [])
      .filter(cite => cite.asCited)
      .flatMap(cite => {
        const upstream = firm.book(cite.from)
        const cited = upstream.bills.filter(({ header }) =>
          numbers.includes(text(header[upstream.kind.number])),
        )
        return cited.flatMap(document => citedLines(kind, cite, upstream, document))
      })
  }

  /** A save brings lines or a scan batch; an empty batch leaves a bill the lines it has. */
  function linesOf(bill: Bill, { tables, batch, header }: Save): Row[] {
    if (batch === undefined) return changed(bill, tables.SubTable ?? Object.values(tables).flat())
    if (batch) return linesFrom(firm.packagesIn(batch))
    const lines = bill.lines.length ? bill.lines : takenOver(header)
    if (!lines.length) throw new Refusal('请先扫描货品条码')
    return lines
  }

  function save(bill: Bill, body: Row) {
    const sent = readSave(body)
    checkHeader(kind, sent.header)
    const lines = checkedLines(kind, linesOf(bill, sent), sent.header.WareHouseCode)

    let next = Math.max(Number(bill.id) * 100, ...bill.lines.map(line => Number(line[kind.lineId])))
    bill.lines = lines.map(line => ({ ...line, [kind.lineId]: text(line[kind.lineId]) || String(++next) }))
    if (sent.batch) {
      bill.codes = firm.packagesIn(sent.batch).map(pack => pack.code)
      firm.close(sent.batch)
    }
    Object.assign(bill.tables, sent.tables)
    Object.assign(bill.header, sent.header, { [kind.number]: bill.header[kind.number] })
  }

  return {
    Insert(body, user) {
      const date = daysAgo(0)
      const number = billNumber(kind.prefix, date, last + 1)
      const header = { [kind.number]: number, Maker: user.person, MakeDate: date, Checker: '', CheckDate: '' }
      const bill: Bill = {
        id: String(10001 + last),
        state: 'saved',
        header,
        lines: [],
        codes: [],
        tables: {},
      }
      const proposed = text(readSave(body).header[kind.id])
      save(bill, body)
      bill.header.ReferBillCode ||= book.proposals.get(proposed) ?? ''
      last++
      bills.unshift(bill)
      return { code: 200, data: { [kind.id]: bill.id, [kind.number]: number } }
    },
    Update(body) {
      const bill = book.find(readSave(body).header[kind.id])
      if (bill.state !== 'saved') throw new Refusal(`${book.titleOf(bill)}已提交，不能修改`)
      save(bill, body)
      return done
    },
  }
}

function deciding({ kind, bills, ...book }: Book): Actions {
  const named = (body: Row) => book.find(body[kind.actionId ?? kind.id])
  return {
    Check(body, user) {
      const bill = named(body)
      if (bill.state !== 'saved') throw new Refusal(`${book.titleOf(bill)}已提交，不能重复提交`)
      bill.state = 'submitted'
      Object.assign(bill.header, { Checker: user.person, CheckDate: daysAgo(0) })
      return done
    },
    Abandon(body) {
      const bill = named(body)
      if (bill.state === 'saved') throw new Refusal(`${book.titleOf(bill)}尚未提交，不能撤回`)
      if (bill.state !== 'submitted') throw new Refusal(`${book.titleOf(bill)}已完成，不能撤回`)
      bill.state = 'saved'
      Object.assign(bill.header, { Checker: '', CheckDate: '' })
      return done
    },
    Delete(body) {
      const bill = named(body)
      if (bill.state !== 'saved') throw new Refusal(`${book.titleOf(bill)}已提交，请先撤回再删除`)
      bills.splice(bills.indexOf(bill), 1)
      return done
    },
    Close(body) {
      const bill = named(body)
      const line = bill.lines.find(line => line[kind.lineId] === text(body[kind.closeId ?? kind.lineId]))
      if (!line) throw new Refusal('货品行不存在，请刷新后重试')
      if (line.ClosedownFlag) throw new Refusal(`货品“${text(line.MaterialName)}”已关闭`)
      line.ClosedownFlag = 1
      if (bill.state !== 'saved' && kind.tabs.finished && bill.lines.every(line => line.ClosedownFlag))
        bill.state = kind.tabs.closed ? 'closed' : 'finished'
      return done
    },
  }
}

/** Upstream documents are open until a bill names them in its ReferBillCode. */
export function openDocuments({ bills }: Book, upstream: Book) {
  const cited = new Set(bills.flatMap(({ header }) => text(header.ReferBillCode).split(',')))
  return upstream.bills.filter(
    ({ state, header }) => state === 'submitted' && !cited.has(text(header[upstream.kind.number])),
  )
}

/** The lines of a document as those of a bill that cites it. */
function citedLines(kind: BillKind, cite: Cite, upstream: Book, { id, header, lines }: Bill): Row[] {
  const { number, lineId, quantity = '' } = upstream.kind
  return lines.map(line => ({
    ...named(line),
    [kind.lineId]: '',
    ...(kind.quantity && { [kind.quantity]: line[quantity] }),
    ...(cite.origin && {
      [cite.origin + 'MainID']: id,
      [cite.origin + 'SubID']: line[lineId],
      [cite.origin + 'Code']: header[number],
    }),
    IsReferCreate: true,
    ClosedownFlag: 0,
    ReferBarScanningInfo: upstream.goodsText(line),
  }))
}

function citing(book: Book, cite: Cite, firm: Firm): Actions {
  const { kind } = book
  const upstream = () => firm.book(cite.from)

  function chosen(ids: unknown) {
    const open = openDocuments(book, upstream())
    return [ids].flat().map(id => {
      const document = open.find(bill => bill.id === text(id))
      if (!document) throw new Refusal(`所选${upstream().kind.title}已被引用或已撤回，请刷新后重试`)
      return document
    })
  }

  return {
    [cite.refer]: body =>
      paged(matching(openDocuments(book, upstream()), body), body.page, upstream().listRow),
    [cite.goods]: body => ({
      code: 200,
      data: { ReturnTable: upstream().goodsTexts(upstream().find(body.id), 'ReferSubMaterialInfo') },
    }),
    [cite.create](body) {
      const documents = chosen(body.id)
      if (!documents[0]) throw new Refusal('请选择单据!')
      const { header } = documents[0]
      const taken = kind.header.filter(field => field in header && !cite.asks?.includes(field))
      const ReferBillCode = documents.map(({ header }) => header[upstream().kind.number]).join(',')
      const id = cite.remembered ? String(90001 + book.proposals.size) : ''
      if (id) book.proposals.set(id, ReferBillCode)
      const cited = {
        ...Object.fromEntries(taken.map(field => [field, header[field]])),
        [kind.id]: id,
        [kind.number]: '',
        BillDate: daysAgo(0),
        GenerationTypeNumber: 'ReferCreate',
        ReferBillCode,
      }
      const lines = documents.flatMap(document => citedLines(kind, cite, upstream(), document))
      return { code: 200, data: { MainTable: [named(cited)], SubTable: lines } }
    },
  }
}

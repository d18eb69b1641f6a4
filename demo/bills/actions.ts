/*
 * Builds the calls that one kind of bill answers, by merging groups of handlers into one object.
 * The handlers share the book's list of bills and change it in place, so the next list or count
 * shows what a save or a step has done. Insert and Update exist only for kinds with a Check step,
 * approval and recall only for those whose road is walked. Saving and deleting are for bills that
 * are not yet checked; a step decides when a bill becomes checked, and from then on approval can
 * move its state.
 */
import type { Actions, Bill, Book, Firm, Step } from '../firm.ts'
import { paged, Refusal, text, type Answer, type Row } from '../answers.ts'
import { named } from '../masters.ts'
import { daysAgo, random } from '../random.ts'
import { citing } from './cites.ts'
import { goodsTable, isChecked, stepsOf } from './kinds.ts'
import { createRoad, type Road } from './road.ts'
import { billNumber } from './samples.ts'
import { readSave } from './saves.ts'
import { matching, rowsOf } from './search.ts'
import { store } from './store.ts'

const done: Answer = { code: 200 }

const newRoad = (id: string) => createRoad(id, random(id), 'start')

/** Everything the controller of a kind of bills does. */
export const actionsOf = (book: Book, firm: Firm): Actions => ({
  ...reading(book),
  ...(stepsOf(book.kind).Check && saving(book, firm)),
  ...deciding(book),
  ...(book.kind.road === 'walked' && approving(book)),
  ...Object.assign({}, ...(book.kind.cites ?? []).map(cite => citing(book, cite, firm))),
})

const reading = ({ kind, bills, ...book }: Book): Actions => ({
  // States without bills are counted too, as 0. Codes are padded to four characters, so "01" goes
  // out with two spaces behind it; getList trims the code that comes back before comparing.
  getStatusDetail: () => ({
    code: 200,
    data: Object.keys(kind.states).map(code => ({
      [kind.status + 'StatusCode']: code.padEnd(4),
      [kind.status + 'StatusCount']: bills.filter(({ state }) => state === code).length,
    })),
  }),
  getList(body) {
    const wanted = text(body[kind.status + 'StatusCode'])
    const listed = bills.filter(({ state }) => !wanted || state === wanted)
    if (!kind.listsLines) return paged(matching(listed, body, rowsOf), body.page, book.listRow)
    // Here the pages count lines, not bills: a bill with three matching lines takes three rows.
    const lines = listed.flatMap(book.lineRows)
    return paged(
      matching(lines, body, ({ row }) => [row]),
      body.page,
      ({ row }) => row,
    )
  },
  getOne(body) {
    const bill = book.find(body.id)
    // The barcodes go out as InOutBarTable, the name under which CreateData of the batches reads
    // saved ones, and without the names that the other tables are given.
    const { BarDetailTable, ...told } = book.tablesOf(bill)
    const tables = Object.entries(told).map(([name, rows]) => [name, rows.map(named)])
    return {
      code: 200,
      data: {
        MainTable: [book.headerRow(bill)],
        ...(Object.fromEntries(tables) as Bill['tables']),
        InOutBarTable: BarDetailTable ?? [],
        ...(kind.road && { FlowApproveTable: bill.road?.rows() ?? [] }),
      },
    }
  },
  OverviewDetail: body => ({
    code: 200,
    data: { OverviewDetailTable: book.goodsTexts(book.find(body.id), 'OverviewDetail') },
  }),
})

function saving(book: Book, firm: Firm): Actions {
  const { kind, bills } = book
  // The highest number given so far: with 10007 as the highest id it is 7, and the next bill gets
  // id 10008. The 0 covers a book without bills. It is kept apart from the list, so deleting the
  // newest bill does not free its number while the server runs.
  let last = Math.max(0, ...bills.map(({ id }) => Number(id) - 10000))

  return {
    Insert(body, user) {
      const sent = readSave(kind, body)
      // A new bill comes with no id, with 0, or with the provisional id of a proposal, such as
      // 90001, which leads to the numbers it cites. Any other id counts as a bill that has been
      // saved.
      const proposed = text(sent.header[kind.id])
      const cited = book.proposals.get(proposed)
      if (cited === undefined && !['', '0'].includes(proposed))
        throw new Refusal(`${kind.title}已保存，请勿重复保存`)
      if (text(sent.header[kind.number])) throw new Refusal('单据号由系统编制')

      const MakeDate = daysAgo(0)
      const number = billNumber(kind.prefix, MakeDate, last + 1)
      const made = { Maker: user.person, MakeDate, Checker: '', CheckDate: '' }
      const header = { [kind.number]: number, ReferBillCode: cited ?? '', ...made }
      const bill: Bill = { id: String(10001 + last), state: '', header, tables: {}, cites: [] }
      // Comes before the counter and the list are touched, so a save that is refused here uses up
      // no number and leaves no bill behind.
      store(book, firm, bill, sent)
      last++
      bills.unshift(bill)
      return { code: 200, data: { [kind.id]: bill.id, [kind.number]: number } }
    },
    Update(body) {
      const sent = readSave(kind, body)
      const bill = book.find(sent.header[kind.id])
      if (isChecked(kind, bill.state)) throw new Refusal(`${book.titleOf(bill)}已提交，不能修改`)
      const number = sent.header[kind.number]
      // The number may be left out, but if it is sent it has to be the bill's own.
      if (number !== undefined && number !== bill.header[kind.number]) throw new Refusal('单据号不能修改')
      store(book, firm, bill, sent)
      return done
    },
  }
}

function deciding({ kind, bills, ...book }: Book): Actions {
  const named = (body: Row) => book.find(body[kind.actionId ?? kind.id])

  const step =
    ({ from, to, refusal }: Step): Actions[string] =>
    (body, user) => {
      const bill = named(body)
      if (bill.state !== from) throw new Refusal(book.titleOf(bill) + refusal)
      bill.state = to
      // Falling back to an unchecked state clears the checker. Going from one checked state to
      // another keeps the first checker and date.
      if (!isChecked(kind, to)) Object.assign(bill.header, { Checker: '', CheckDate: '' })
      else if (!bill.header.Checker)
        Object.assign(bill.header, { Checker: user.person, CheckDate: daysAgo(0) })
      // A road lasts as long as the bill stays checked. After a fall back it is dropped, so
      // handing the bill in again starts a new one.
      if (kind.road) bill.road = isChecked(kind, to) ? (bill.road ?? newRoad(bill.id)) : undefined
      return done
    }

  // The steps are spread in last, so a kind that has a step called Close closes the whole bill
  // with it, in place of the closing by line here.
  return {
    Delete(body) {
      const bill = named(body)
      if (isChecked(kind, bill.state)) throw new Refusal(`${book.titleOf(bill)}已提交，请先撤回再删除`)
      bills.splice(bills.indexOf(bill), 1)
      return done
    },
    /** Ends a line, and with its last line the bill. */
    Close(body) {
      const bill = named(body)
      const [goods = '', { id = '' } = {}] = goodsTable(kind) ?? []
      const lines = bill.tables[goods] ?? []
      const line = lines.find(line => line[id] === text(body[kind.closeId ?? id]))
      if (!line) throw new Refusal('货品行不存在，请刷新后重试')
      if (line.ClosedownFlag) throw new Refusal(`货品“${text(line.MaterialName)}”已关闭`)
      line.ClosedownFlag = true
      // The first two states never count as the end: of four states the fourth is taken, of two
      // none, and then the bill keeps its state when its last line is closed.
      const last = Object.keys(kind.states).slice(2).at(-1)
      if (last && isChecked(kind, bill.state) && lines.every(line => line.ClosedownFlag)) bill.state = last
      return done
    },
    ...Object.fromEntries(Object.entries(stepsOf(kind)).map(([action, told]) => [action, step(told)])),
  }
}

function approving(book: Book): Actions {
  // The road decides and the state is copied from it afterwards, so a step that throws leaves the
  // state as it was.
  function walk(id: unknown, step: (road: Road) => void) {
    const bill = book.find(id)
    step(bill.road!)
    bill.state = bill.road!.state()
    return done
  }
  return {
    approval: (body, user) => walk(body.id, road => road.approve(body, user.name)),
    recall: body => walk(body.id, road => road.recall()),
  }
}

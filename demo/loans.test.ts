/*
 * Plays loans through the demo server, from application to payment, repayment and reimbursement,
 * and checks what it refuses, what it still offers and what it can save again. The tests mostly
 * let the server propose a bill from an earlier document, change a few values and post the result.
 * Amounts left over depend on what was posted before, so each test starts with a demo of its own.
 */
import { beforeEach, expect, it } from 'vitest'
import type { Answer, Row } from './answers.ts'
import { createDemo, type Demo } from './demo.ts'

const identity = { userName: 'U0012', dbName: 'HX_ERP', uuid: 'D1', unitType: 'HX' }

let demo: Demo
beforeEach(() => {
  demo = createDemo()
})

/**
 * The body is spread last, so a test can override the identity.
 */
const call = (action: string, body: Row = {}) =>
  demo.post('/erp/admin/BX_' + action, { ...identity, ...body })
const tables = (answer: Answer) => answer.data as Record<string, Row[]>
const lines = (...data: Row[]) => JSON.stringify({ title: '', data })
const [BillDate, later] = ['2026-03-05', '2026-04-05']

/** What the server proposes for a bill that is made of the first of these documents. */
function proposed(refer: string, create: string, id: string) {
  const [document] = call(refer, { page: 1 }).rows!
  const { MainTable, ...more } = tables(call(create, { id: [document![id]] }))
  // The first table beside MainTable is taken whatever its name, since it differs from bill to
  // bill; without one, the result is an empty array.
  const [of = []] = Object.values(more)
  // These values are spread over the proposal and replace what the server put there.
  const own = { BillDate, DeptCode: 'D02', PersonCode: 'P0003', SettleCode: '01', TradingAccountCode: '01' }
  return { document: document!, map: { ...MainTable![0], ...own } as Row, of }
}

it('lends no more than was asked for, and takes back no more than is owed', () => {
  const { map: loan } = proposed('LoanHandle/ReferApply', 'LoanHandle/ApplyCreate', 'LoanApplyMainID')
  const {
    map,
    of: [line],
  } = proposed('RepayApply_ReferLoanHandle', 'RepayApply/LoanHandleCreate', 'LoanHandleMainID')
  // The total follows the line unless it is given: repay(5) would send 5 twice, while repay(5, 6)
  // sends a line of 5 under a total of 6 and provokes the mismatch.
  const repay = (RepayMoney: number, all = RepayMoney) =>
    call('RepayApply_Insert', { map: { ...map, RepayMoney: all }, SubTable: lines({ ...line, RepayMoney }) })
  const asked = { LoanApplyMainID: '', LoanApplyCode: '', LoanMoney: 5 }
  // The order is that of the messages expected below. The first loan would be repaid on 2026-03-05
  // but lent on 2026-04-05; two others exceed their limit by just 0.01.
  const refusals = [
    call('LoanApply_Insert', { map: { ...loan, ...asked, LoanDate: later, RepayDate: BillDate } }),
    call('LoanHandle_Insert', { map: { ...loan, HandleMoney: Number(loan.HandleMoney) + 0.01 } }),
    call('LoanHandle/ApplyCreate', {
      id: call('LoanHandle/ReferApply').rows!.map(row => row.LoanApplyMainID),
    }),
    repay(5, 6),
    repay(Number(line!.ERemainderMoney) + 0.01),
    repay(0),
  ].map(({ message }) => message)
  expect(refusals).toEqual([
    '还款日期不能早于借款日期',
    `支付金额超过申请的${Number(loan.HandleMoney)}`,
    '所选借款申请不能合并，请分别创建',
    '还款金额与还款明细的合计不一致',
    expect.stringMatching(/^第1行：金额超过借款支付JKZF\d+剩余的/),
    '请填写还款金额',
  ])
})

it('offers no loan twice for which its borrower has accounted', () => {
  const {
    document,
    map,
    of: [loan],
  } = proposed('ReimburseApply/ReferLoanHandle', 'ReimburseApply_LoanHandleCreate', 'LoanHandleMainID')
  const id = document.LoanHandleMainID
  const charged = { ReimburseItemCode: '01', DutyProjectCode: 'X01', DutyDeptCode: 'D04' }
  const ExpenseTable = [{ ReimburseApplySubID: 1, ...charged, ExpenseMoney: 100 }]
  // The number 1 ties the loan to the expense row above, so both must carry the same
  // ReimburseApplySubID.
  const LoanTable = [{ ...loan, ReimburseApplySubID: 1 }]
  const none = { SubsidyTable: [], JourneyTable: [], PurchaseTable: [], ImageDocumentTable: [] }
  const datas = JSON.stringify({ title: '', ...none, ExpenseTable, LoanTable })
  expect(call('ReimburseApply_Insert', { map, datas })).toMatchObject({ code: 200 })

  const offered = call('ReimburseApply/ReferLoanHandle').rows!.find(
    ({ LoanHandleMainID }) => LoanHandleMainID === id,
  )
  // The loan must still be offered, with exactly the 100 of the expense taken off. This works only
  // for a first loan of which more than 100 is open.
  expect(Number(offered!.ERemainderMoney)).toBe(Number(document.ERemainderMoney) - 100)
})

it('saves an application as it stands, with the loan or the goods that it cites', () => {
  const applications = call('ReimburseApply_QueryCondition', { page: 1, ApplyStatusCode: '01' })
  const stored = applications.rows!.map(row =>
    tables(call('ReimburseApply_QueryOne', { id: row.ReimburseApplyMainID })),
  )
  // The tables are taken apart and sent back unchanged, so a refusal would mean that the server
  // rejects its own stored data.
  const saved = stored.map(({ MainTable, SubsidyTable, ExpenseTable, JourneyTable, ...cited }) => {
    const { LoanTable, PurchaseTable, ImageDocumentTable } = cited
    const own = { SubsidyTable, ExpenseTable, JourneyTable, ImageDocumentTable }
    const datas = JSON.stringify({ title: '', ...own, LoanTable, PurchaseTable })
    const { code } = call('ReimburseApply_Update', { map: MainTable![0], datas })
    // The loan is looked at first, so an application with both tables would count as a loan.
    return [code, LoanTable?.length ? 'loan' : PurchaseTable?.length ? 'goods' : '']
  })
  // Both kinds have to occur; without this, the check on codes below would also pass with no
  // applications at all.
  expect(saved).toEqual(
    expect.arrayContaining([
      [200, 'loan'],
      [200, 'goods'],
    ]),
  )
  expect(saved.filter(([code]) => code !== 200)).toEqual([])
})

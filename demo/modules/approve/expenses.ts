/*
 * Describes the bills for expenses, loans and repayments that approvers see, and fills their
 * samples with amounts that agree. Reimbursement applications and expense claims share the tables
 * in spent and the function addUp, which works from the lines up to the header. Loans and
 * repayments are simpler kinds made by kindOf, each with a small agree function of its own.
 */
import type { BillKind, Content, Table } from '../../firm.ts'
import { text, type Row } from '../../answers.ts'
import { attachments, office, sumOf } from '../../bills/shapes.ts'
import { itemOf } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { daysAfter, type Random } from '../../random.ts'
import { approved, kindOf } from './shared.ts'

/** What people have spent, borrow and pay back, as their approvers get it. */

const SubID = 'ReimburseApplySubID'
/**
 * These fields open the lines for subsidies, expenses and journeys alike: what the money was for,
 * who bears it, and how many receipts there are.
 */
const charged = 'ReimburseItemCode DutyDeptCode DutyProjectCode NumberBills'
const photos: Table = { id: 'AttachmentGuid' }
const receipts = ['hotel', 'train', 'taxi', 'hardware']

const spent: BillKind['tables'] = {
  SubsidyTable: { id: SubID, fields: `${charged} CityCode SubsidyQuantity SubsidyPrice SubsidyMoney` },
  ExpenseTable: { id: SubID, fields: `${charged} ExpenseDate ExpenseMoney TaxRate TaxMoney`, least: 1 },
  JourneyTable: {
    id: SubID,
    fields: `${charged} StartingPoint TerminalPoint TrafficTypeName StartingTime JourneyMoney TaxRate TaxMoney`,
  },
  PurchaseTable: {
    id: 'InOutMainID',
    fields: 'InOutCode BillDate WareHouseCode BaccCode PayingPurchaseMoney Remark',
  },
  ApplyDocumentTable: { ...attachments, least: 0 },
  ImageMarkingTable: photos,
  ImageNoMarkingTable: photos,
}

/** Days on a trip, each at the same price, and receipts with the tax that they contain. */
function addUp({ header, tables }: Content, { whole, one, digits }: Random) {
  const TaxRate = 6
  // The tax is contained in the amount, not added to it, hence the division by 106: of 106.00
  // spent, 6.00 is tax and 100.00 is the net price.
  const withTax = (money: number): Row => ({
    TaxRate,
    TaxMoney: rounded((money * TaxRate) / (100 + TaxRate)),
  })
  for (const line of tables.SubsidyTable!) {
    // Three days at 180 give a SubsidyMoney of 540 and a limit of 320; at 80 or 100 the limit
    // stays empty.
    const [days, price] = [whole(1, 9), one([80, 100, 180])]
    // Only a night has a limit.
    const LimitSubsidyPrice = price === 180 ? 320 : ''
    Object.assign(line, {
      ...{ SubsidyQuantity: days, SubsidyPrice: price, SubsidyMoney: days * price },
      LimitSubsidyPrice,
    })
  }
  for (const line of tables.ExpenseTable!) {
    // Drawn in hundredths and then divided, so the amount never has more than two decimals: 900
    // becomes 9.00 and 90000 becomes 900.00.
    const ExpenseMoney = whole(900, 90000) / 100
    Object.assign(line, { ExpenseMoney, ...withTax(ExpenseMoney) })
  }
  for (const line of tables.JourneyTable!) {
    const JourneyMoney = whole(3900, 189000) / 100
    // The field has changed its name; old lines kept theirs.
    const end = { [one(['TerminalDate', 'TerminalTime'])]: daysAfter(text(header.BillDate), 1) }
    Object.assign(line, { JourneyMoney, ...end, ...withTax(JourneyMoney) })
  }
  // Purchases are left out here: their table has a Remark field instead of RemarkSub.
  for (const line of [tables.SubsidyTable!, tables.ExpenseTable!, tables.JourneyTable!].flat())
    line.RemarkSub = one(['', '', '发票随后补交'])
  for (const photo of [tables.ImageMarkingTable!, tables.ImageNoMarkingTable!].flat())
    photo.AttachmentGuid = `${digits(8)}-${one(receipts)}`
  // Relies on the naming: Subsidy leads to SubsidyTable, to the SubsidyMoney of its lines and to
  // the header field of the same name. The lines must have their amounts by now.
  for (const word of ['Subsidy', 'Expense', 'Journey'])
    header[word + 'Money'] = sumOf(tables[word + 'Table']!, word + 'Money')
  // sumOf adds up one field over rows, so the three header totals are wrapped as rows with a
  // common field. Purchases don't enter the claim.
  header.ClaimingMoney = sumOf(
    ['SubsidyMoney', 'ExpenseMoney', 'JourneyMoney'].map(field => ({ money: header[field] })),
    'money',
  )
  // Both names stay undefined when no person is found for the code.
  header.PayerName = itemOf('PersonCode', header.PersonCode)?.name
  header.DutyPayerName = itemOf('PersonCode', header.DutyPersonCode)?.name
}

export const expenses: Record<string, BillKind> = {
  PHReimburseApply: {
    ...approved,
    title: '报销申请',
    prefix: 'BXSQ',
    id: 'ReimburseApplyMainID',
    number: 'ReimburseApplyCode',
    header: `${office} ReimburseDescribe`,
    tables: {
      ...spent,
      MatterTable: {
        id: 'MatterApplyMainID',
        fields: 'MatterApplyCode BillDate PersonCode MatterApplyDescribe',
      },
      BudgetTable: { id: 'BudgetID', fields: 'BudgetName BudgetMoney UsedMoney ClaimingMoney' },
    },
    agree: addUp,
  },
  PHClaimingExpense: {
    ...approved,
    title: '费用报销',
    prefix: 'FYBX',
    id: 'ClaimingExpenseMainID',
    number: 'ClaimingExpenseCode',
    header: `${office} DutyDeptCode DutyPersonCode ReimburseApplyCode ReimburseDescribe SettleCode TradingAccountCode
      BankCode BranchBankName BankAccountNumber`,
    tables: spent,
    agree: addUp,
  },
  PHLoanApply: {
    ...kindOf('借款申请', 'JKSQ', 'LoanApply', `${office} ExpenseSortCode LoanMoney LoanDate LoanDescribe`),
    // The loan falls due 14, 30 or 90 days after the date of the bill, not after LoanDate.
    agree({ header }, { one }) {
      header.RepayDate = daysAfter(text(header.BillDate), one([14, 30, 90]))
    },
  },
  PHRepayApply: {
    ...kindOf('还款申请', 'HKSQ', 'RepayApply', `${office} RepayDescribe`, {
      SubTable: {
        id: 'RepayApplySubID',
        fields: 'LoanHandleCode LoanDate ERemainderMoney RepayMoney',
        least: 1,
      },
    }),
    agree({ header, tables }) {
      // Half of what remains is paid back, so 1000 outstanding gives 500. The header total is
      // summed afterwards from these rounded amounts and therefore matches the lines.
      for (const line of tables.SubTable!) line.RepayMoney = rounded(Number(line.ERemainderMoney) / 2)
      header.RepayMoney = sumOf(tables.SubTable!, 'RepayMoney')
    },
  },
}

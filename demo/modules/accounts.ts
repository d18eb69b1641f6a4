/*
 * Declares the module for money that comes in and goes out, mostly as data: tables, field lists,
 * states and citations for each kind of bill. Claims and debts are built by debt; receipts,
 * payment applications and payments cite them through settles, which names the fields that carry
 * the amounts. An application both settles debts and is itself settled by payments, so it stands
 * in the middle of the chain. The functions hung on the kinds fill in sample amounts, write bills
 * off when they are done, and add to an application what has been paid of it.
 */
import type { Actions, BillKind, Book, Cite, Content, Debt, Firm, Module, Table } from '../firm.ts'
import { tablesIn, text, type Row } from '../answers.ts'
import { paidOf } from '../bills/cites.ts'
import { words } from '../bills/kinds.ts'
import { contact, office, sumOf } from '../bills/shapes.ts'
import { texts } from '../data.ts'
import { rounded } from '../packages.ts'
import { daysAfter, type Random } from '../random.ts'
import { reasonsToPay } from './approve.ts'

/**
 * Field lists are plain strings of names parted by spaces, so they can be glued together in
 * templates; a missing space would fuse two names into one.
 */
const partners = 'BaccCode BusBaccCode TaxBaccCode'
const bank = 'BankCode BankAccountName BankAccountNumber BranchBankName TradingAccountCode SettleCode'
/**
 * The header of every kind of bill in this module starts with this list, the debts and claims by
 * way of debt. A name added here reaches all of them.
 */
const finance = `${office} ${contact} ${partners} ${bank} ExpenseSortCode`
const whoAndWhom = `DeptCode PersonCode BusinessTypeID ${partners}`

// --- what is owed ------------------------------------------------------------------------------------

const debt = (
  title: string,
  prefix: string,
  word: string,
  due: string,
  more: string,
  ids = [word + 'ID', word + 'Code'],
): BillKind => ({
  title,
  prefix,
  id: ids[0]!,
  number: ids[1]!,
  status: word,
  states: { '01': '未审核', '02': '未结算', '03': '结算中' },
  open: '02 03',
  header: `${finance} BillingTypeCode ${due} ${more}`,
  // The due date goes into the field that the kind names: ComingDate for claims, PayingDate for
  // debts. A bill of 1 March gets 31 March when 30 is drawn. A remark that is already there stays,
  // because ||= replaces only an empty one.
  agree({ header }, { one }) {
    header[due] = daysAfter(text(header.BillDate), one([30, 60, 90]))
    header.Remark ||= one(['上月货款', '设备尾款', '模具费分摊', '代垫运费及装卸费，凭对账单结算'])
  },
})

/** What customers owe the firm. */
const claim = (title: string, prefix: string, word: string): BillKind => ({
  ...debt(
    title,
    prefix,
    word,
    'ComingDate',
    'InceptTypeCode ContractCode ReceivableMoney IsSettleReconcilia',
  ),
  partners: 'Customer',
})

// --- what settles it ---------------------------------------------------------------------------------

/** Each ticked document becomes a line, with what is left of its money. */
const settles = (
  word: string,
  from: string,
  into: string,
  { by, ...fields }: Debt,
  id = from + 'ID',
): Cite => ({
  refer: 'Refer' + word,
  create: word + 'Create',
  from,
  hands: `${id} ${fields.money}`,
  origin: { id },
  into,
  debt: { by, ...fields },
  takes: { [by]: fields.left },
  lineTakes: { [by]: fields.left, RemarkSub: 'Remark' },
})

/**
 * Four field names describe how a debt is used up: money is the whole amount, taken what has been
 * settled, left what remains, and by the field of the new bill that settles it. settles fills by
 * from left, so InceptMoney starts out as NoInceptMoney.
 */
const received = { money: 'ReceivableMoney', taken: 'EInceptMoney', left: 'NoInceptMoney', by: 'InceptMoney' }
const paid = { money: 'PayablesMoney', taken: 'EPaymentMoney', left: 'NoPaymentMoney', by: 'PaymentMoney' }
/**
 * An application draws on the same remainder, NoPaymentMoney, as a direct payment does, but
 * through ApplyMoney. Payables can be settled either way, Creditors only by a payment, and
 * PendingFund only by an application; the last also keeps its taken amount in EApplyMoney.
 */
const appliedFor = { ...paid, by: 'ApplyMoney' }
/**
 * Here the application is what gets settled: its ApplyMoney is the whole, and a payment takes what
 * MayReferMoney still allows.
 */
const application = { money: 'ApplyMoney', taken: 'EPayingMoney', left: 'MayReferMoney', by: 'PaymentMoney' }

/** Whoever applies for a payment answers for what is owed. */
const applying = (cite: Cite): Cite => ({
  ...cite,
  hands: cite.origin!.id,
  takes: { ...cite.takes, ApplyDeptCode: 'DeptCode', ApplyPersonCode: 'PersonCode' },
})

/** Where lines are known by the document that they settle, it stands on a bill once. */
const linesBy = (id: string, document = id): Table => ({ id, required: document })
const files: Table = { id: 'FileCode', fields: 'FileDescription FullFillName' }

/**
 * Sample bills settle all of an application, but never more than half of anything else: two kinds of bills may
 * cite it. Their headers name what their lines are about.
 */
const settling =
  (money: string, numbers: string) =>
  ({ header, tables }: Content, { one }: Random) => {
    // Lines are gathered from all tables of the bill, whatever they cite. Those with neither an
    // amount owed nor an ApplyMainID, such as attached files, drop out and count towards no total.
    const lines = Object.values(tables)
      .flat()
      .filter(line => line.PayablesMoney || line.ReceivableMoney || line.ApplyMainID)
    for (const line of lines) {
      // On a line with ApplyMainID both amounts may be absent and owed becomes NaN; the next
      // statement then takes ApplyMoney and doesn't read it.
      const owed = Number(line.PayablesMoney ?? line.ReceivableMoney)
      // With 1000 owed the line settles 300 or 500, so two bills that both draw 0.5 use up exactly
      // the 1000.
      line[money] = line.ApplyMainID ? line.ApplyMoney : rounded(owed * one([0.3, 0.5]))
    }
    // The total is summed from the amounts just written into the lines, so it has to come after
    // the loop.
    header[money] = sumOf(lines, money)
    // Each number field gets one entry per line, joined by commas in the order of the lines. A
    // bill that settles two payables thus names both in PayablesCode.
    for (const number of words(numbers)) header[number] = lines.map(line => text(line[number])).join()
  }

/** Some applications are not about debts: they have lines of one other kind. */
function applyingForOne(bill: Content, chances: Random) {
  const { header, tables } = bill
  // About half of the applications get a reason; for the others this is false, and no table is
  // drawn.
  const reason = chances.likely(0.5) && chances.one(Object.keys(reasonsToPay))
  // At most the chosen table survives. When reason is false no name equals it, so all these tables
  // are emptied and only the debts remain.
  for (const name of Object.keys(reasonsToPay)) if (name !== reason) tables[name] = []
  const lines = (reason && tables[reason]) || []
  // Without a reason, or when the chosen table has no lines, the application is about debts after
  // all and gets its amounts like any other settling bill. This has to return before the debt
  // tables are cleared below.
  if (!lines.length) return settling('ApplyMoney', 'PayablesCode')(bill, chances)
  // The lines of a reason and the lines of debts exclude each other. With the debts gone, the
  // total comes from PayingApplyMoney, and the header fields that would cite documents are
  // blanked.
  Object.assign(tables, { PayingApplyPayablesTable: [], PayingApplyPendingFundTable: [] })
  Object.assign(header, { ApplyMoney: sumOf(lines, 'PayingApplyMoney'), PayablesCode: '', ReferBillCode: '' })
}

/** Money is written off against what it was for once the bill is done with. */
const writtenOff = (money: string) => (header: Row, done: number) => ({
  IsCancelAfterVerify: done === 1,
  EOffSetMoney: done === 1 ? header[money] : 0,
  CloserName: done ? '陈秀兰' : '',
  CloseDate: done ? header.CheckDate : '',
})

/**
 * A line is paid in full or not at all: only a done of exactly 1 counts. writtenOff treats money
 * the same way, but there any other non-zero done still fills in who closed the bill and when.
 */
const paidAtTheEnd = ({ PayingApplyMoney }: Row, done: number) => ({
  PayingPaymentMoney: done === 1 ? PayingApplyMoney : 0,
})

/** An application tells how much of it has been paid by now. */
function withPayments({ getList, getOne }: Actions, _: Book, firm: Firm): Actions {
  // Changes the row in place, so the answers below need no rebuilding. The sum is asked of paidOf
  // on each reading, under a key made of the kind and the ApplyMainID, and so follows payments
  // made since the last one.
  const tell = (row: Row) =>
    Object.assign(row, {
      EPayingMoney: paidOf(firm, 'HPPayingApply', `HPPayingApply ${text(row.ApplyMainID)}`),
    })
  // Both actions run the original first and then amend its answer. getList keeps its rows in rows,
  // getOne in MainTable, hence the two ways of reaching them.
  return {
    getList(body, user) {
      const answer = getList!(body, user)
      answer.rows!.forEach(tell)
      return answer
    },
    getOne(body, user) {
      const answer = getOne!(body, user)
      tablesIn(answer).MainTable!.forEach(tell)
      return answer
    },
  }
}

/** Money that comes in and goes out. */
export const accounts: Module = {
  id: '0606',
  name: '收付管理',
  folder: 'Accounts',
  menu: {
    收款: {
      收款确认: 'HPIncept',
      日常应收收款: 'HPInceptReferReceivable',
      其它应收收款: 'HPInceptReferDebtors',
    },
    付款申请: {
      付款申请: 'HPPayingApply',
      日常应付申请: 'HPPayingApplyReferPayables',
      待付款项申请: 'HPPayingApplyReferPendingFun',
    },
    付款: {
      付款确认: 'HPPayment',
      日常应付付款: 'HPPaymentReferPayables',
      其它应付付款: 'HPPaymentReferCreditors',
      付款申请付款: 'HPPaymentReferPayingApply',
    },
  },
  bills: {
    Receivable: claim('日常应收单', 'YSD', 'Receivable'),
    Debtors: claim('其它应收单', 'QYS', 'Debtors'),
    Payables: debt('日常应付单', 'YFD', 'Payables', 'PayingDate', 'PaymentTypeCode PayablesMoney'),
    Creditors: debt('其它应付单', 'QYF', 'Creditors', 'PayingDate', 'PaymentTypeCode PayablesMoney'),
    PendingFund: debt(
      '待付款项',
      'DFK',
      'PendingFund',
      'PayingDate',
      'OrderCode PaymentTermCode PayablesMoney ExigenceFlag',
      ['PendingFundMainID', 'PendingFundCode'],
    ),
    HPIncept: {
      title: '收款确认单',
      prefix: 'SKQR',
      id: 'InceptID',
      number: 'InceptCode',
      status: 'Bill',
      states: { '01': '未审核', '02': '已审核', '03': '已复审', '04': '已核销' },
      partners: 'Customer',
      samples: 'cited',
      header: `${finance} InceptTypeCode ContractCode ReceivableCode DebtorsCode RecDraftNumber InceptMoney
        IsSettleReconcilia`,
      known: 'RecDraftCode RecDraftDisposeCode',
      required: `${whoAndWhom} InceptTypeCode ExpenseSortCode InceptMoney`,
      tables: {
        InceptReceivableTable: linesBy('ReceivableID'),
        InceptDebtorsTable: linesBy('DebtorsID'),
        InceptDocumentTable: files,
      },
      cites: [
        settles('Receivable', 'Receivable', 'InceptReceivableTable', received),
        settles('Debtors', 'Debtors', 'InceptDebtorsTable', received),
      ],
      worksOut: writtenOff('InceptMoney'),
      agree: settling('InceptMoney', 'ReceivableCode DebtorsCode'),
    },
    HPPayingApply: {
      title: '付款申请单',
      prefix: 'FKSQ',
      id: 'ApplyMainID',
      number: 'ApplyCode',
      status: 'Apply',
      states: { '01': '待提交', '02': '待审批', '03': '已批准', '04': '已付款' },
      open: '03 04',
      samples: 'cited',
      header: `${finance} PayingDate ApplyDeptCode ApplyPersonCode ApplyMoney PayablesCode ExigenceFlag`,
      required: `${whoAndWhom} ApplyMoney`,
      tables: {
        PayingApplyPayablesTable: linesBy('ApplySubID', 'PayablesID'),
        PayingApplyPendingFundTable: linesBy('ApplySubID', 'PendingFundMainID'),
        ...Object.fromEntries(
          Object.entries(reasonsToPay).map(([name, table]) => [
            name,
            { ...table, least: 1, worksOut: paidAtTheEnd },
          ]),
        ),
      },
      cites: [
        applying(settles('Payables', 'Payables', 'PayingApplyPayablesTable', appliedFor)),
        applying(
          settles(
            'PendingFun',
            'PendingFund',
            'PayingApplyPendingFundTable',
            { ...appliedFor, taken: 'EApplyMoney' },
            'PendingFundMainID',
          ),
        ),
      ],
      agree: applyingForOne,
      also: withPayments,
    },
    HPPayment: {
      title: '付款确认单',
      prefix: 'FKQR',
      id: 'PaymentID',
      number: 'PaymentCode',
      status: 'Bill',
      states: { '01': '未审核', '02': '已审核', '03': '已执行', '04': '已关闭' },
      samples: 'cited',
      header: `${finance} PaymentTypeCode ContractCode PayablesCode CreditorsCode ApplyCode PayDraftNumber PaymentMoney
        IsSettleReconcilia`,
      known: 'PayDraftCode RecDraftDisposeCode',
      required: `${whoAndWhom} PaymentTypeCode ExpenseSortCode PaymentMoney`,
      tables: {
        PaymentPayablesTable: linesBy('PayablesID'),
        PaymentCreditorsTable: linesBy('CreditorsID'),
        PaymentApplyTable: linesBy('ApplyMainID'),
        PaymentDocumentTable: files,
      },
      cites: [
        settles('Payables', 'Payables', 'PaymentPayablesTable', paid),
        settles('Creditors', 'Creditors', 'PaymentCreditorsTable', paid),
        {
          ...settles('PayingApply', 'HPPayingApply', 'PaymentApplyTable', application, 'ApplyMainID'),
          hands: 'ApplyMainID MayReferMoney',
        },
      ],
      worksOut: writtenOff('PaymentMoney'),
      agree: settling('PaymentMoney', 'PayablesCode CreditorsCode ApplyCode'),
    },
  },
  texts: {
    FullFillName: texts.FullFileName!,
    FileDescription: ['银行回单', '对账单', '发票扫描件'],
  },
}

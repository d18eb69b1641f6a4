/*
 * Puts together the module where documents wait for an approver. Its kinds of bills come from
 * expenses, projects and contracts, and the rest are declared here; contracts get approved spread
 * over them last, so its settings win over their own. Functions named agree complete the sample
 * bills by deriving totals, quotations and inquiries from the goods lines in SubTable. Supplements
 * to contracts wrap the ordinary actions in a check of their type. The tables in reasonsToPay also
 * serve the payment applications of the accounts module, so a change to them shows in both places.
 */
import type { Actions, BillKind, Content, Module, Table } from '../firm.ts'
import { Refusal, text, type Row } from '../answers.ts'
import { attachments, contact, goods, office, sold, sumOf } from '../bills/shapes.ts'
import { lists } from '../masters.ts'
import type { Random } from '../random.ts'
import { expenses } from './approve/expenses.ts'
import { inbox, together } from './approve/inbox.ts'
import { projects } from './approve/projects.ts'
import { approved } from './approve/shared.ts'
import { contracts } from './contract.ts'

/**
 * Purchase and sales orders share this form and differ only in title, number prefix, type field
 * and partners. approved is spread first, so that the entries after it can replace its own.
 */
const order = (title: string, prefix: string, type: string, partners: BillKind['partners']): BillKind => ({
  ...approved,
  title,
  prefix,
  id: 'OrderMainID',
  number: 'OrderCode',
  partners,
  header: `${office} ${contact} ${type} BaccCode BillingTypeCode PaymentTermCode SettleCode TransferWayCode ContractCode`,
  tables: {
    ...goods('OrderSubID', 'Quantity', { ...sold, fields: 'DeliveryDate' }),
    OrderDocumentTable: attachments,
  },
  // The order's money is derived from its lines, with tax included, so the header can't disagree
  // with the goods below it.
  agree({ header, tables }) {
    header.OrderMoney = sumOf(tables.SubTable!, 'InTaxMoney')
  },
})

/** What several suppliers want for the same goods. */
function quoted(line: Row, { one, whole }: Random): Row {
  // A quoted price is a percentage of the line's own: 50.00 at 95 percent becomes 47.50. toFixed
  // gives a string, and Number turns it back so that the price can be multiplied.
  const InTaxPrice = Number(((Number(line.InTaxPrice) * whole(92, 112)) / 100).toFixed(2))
  // Returns a copy and leaves the line alone, so that several suppliers can quote from the same
  // original price. The money is worked out from the rounded price: 4 pieces at 47.50 make 190.00.
  return {
    ...line,
    BaccName: one(lists.Supplier!).name,
    InTaxPrice,
    InTaxMoney: Number((InTaxPrice * Number(line.Quantity)).toFixed(2)),
    PaymentTermName: one(lists.PaymentTerm!).name,
  }
}

function compare({ header, tables }: Content, chances: Random) {
  // Each quotation covers all goods lines, so 3 lines and 4 quotations give 12 child lines and 4
  // parent lines.
  const quotations = Array.from({ length: chances.whole(2, 4) }, (_, place): Row[] => {
    // The supplier is drawn once per quotation and replaces the name that quoted draws for each
    // line; otherwise one quotation would mix several suppliers. The same supplier may be drawn
    // twice, so QuoteMainID tells quotations apart, not the name.
    const { name } = chances.one(lists.Supplier!)
    return tables.SubTable!.map(line => ({
      ...quoted(line, chances),
      BaccName: name,
      QuoteMainID: String(place + 1),
    }))
  })
  tables.ComparisonChildTable = quotations.flat()
  // Parent and child lines belong together by QuoteMainID, which is a number here and a string in
  // the child lines, so a strict comparison needs a conversion. Supplier and payment term are read
  // from the first line, which requires SubTable to have at least one. The terms are drawn line by
  // line, so the first line's stands for the whole quotation.
  tables.ComparisonParentTable = quotations.map((lines, place) => ({
    QuoteMainID: place + 1,
    QuoteCode: 'BJD' + chances.digits(7),
    BaccName: lines[0]!.BaccName,
    BillDate: header.BillDate,
    QuoteMoney: sumOf(lines, 'InTaxMoney'),
    PaymentTermName: lines[0]!.PaymentTermName,
  }))
}

function inquire({ tables }: Content, chances: Random) {
  // Lines alternate between two inquiries: the first, third and fifth belong to 7 and XJD7, the
  // second and fourth to 8 and XJD8.
  for (const [place, line] of tables.SubTable!.entries())
    Object.assign(line, { InquiryMainID: 7 + (place % 2), InquiryCode: `XJD${7 + (place % 2)}` })
  // Must follow the loop above, because each quote copies the inquiry of its line. Unlike in
  // compare, the supplier that quoted draws is kept, so the quotes for one line can come from
  // different suppliers.
  tables.ParitySourceTable = tables.SubTable!.flatMap(line =>
    Array.from({ length: chances.whole(1, 3) }, () => ({
      ...quoted(line, chances),
      InquiryMainID: String(line.InquiryMainID),
    })),
  )
}

/** What an application asks to have paid. */
const owed = (fields: string, id = 'ApplySubID'): Table => ({
  id,
  fields: `${office} BaccCode BusBaccCode BillDate BillingTypeCode PaymentTermCode ApplyMoney PayingApplyMoney PayingPaymentMoney RemarkSub ${fields}`,
})
/**
 * Shared by three of the four reasons to pay; the one for accepted work describes a work package
 * instead of a material.
 */
const material = 'MaterialName MaterialCode MaterialSortCode'

/** What has been agreed on or delivered, and is to be paid before it stands among the debts. */
export const reasonsToPay: Record<string, Table> = {
  PayingApplyContractTable: owed(`ContractName SectionName SubjectDescribe ${material}`, 'ContractSubID'),
  PayingApplyAcceptTable: owed('ProjectAcceptCode WorkPackageDescribe WorkPackageNumber'),
  PayingApplyStockInTable: owed(`InOutCode ${material}`, 'InOutSubID'),
  PayingApplyTrustVerifyTable: owed(`TrustVerifyCode BatchNumber ${material}`, 'TrustVerifySubID'),
}

/** Supplements to four kinds of contracts, each with actions of its own. */
const supplements = ['EM', 'EX', 'ET', 'EY']

/** Everything that waits for an approver. */
export const approve: Module = {
  id: '0642',
  name: '审批中心',
  folder: 'approve',
  menu: {
    待办事项: { 综合审批: 'PHSynthesis' },
    采购审批: {
      采购申请审批: 'PHRequisite',
      报价比较审批: 'PHCompare',
      询价比价审批: 'PHParity',
      采购订单审批: 'PHBuyOrder',
      付款申请审批: 'PHPayingApply',
    },
    销售审批: { 销售订单审批: 'PHSellOrder' },
    合同审批: {
      采购合同审批: 'PHBuyContract',
      付款合同审批: 'PHPayContract',
      委外合同审批: 'PHTrustContract',
      销售合同审批: 'PHSellContract',
      收款合同审批: 'PHRecContract',
      受托合同审批: 'PHEntrustContract',
      项目合同审批: 'PHProjectContract',
      合同补充协议审批: 'PHAllContractSupplement',
    },
    费用审批: {
      报销申请审批: 'PHReimburseApply',
      费用报销审批: 'PHClaimingExpense',
      借款申请审批: 'PHLoanApply',
      还款申请审批: 'PHRepayApply',
    },
    项目审批: {
      事项申请审批: 'PHMatterApply',
      项目立项审批: 'PHProjectEstablish',
      研发项目审批: 'PHDevelopProject',
      工程项目审批: 'PHEngineProject',
      市场项目审批: 'PHMarketProject',
    },
  },
  behind: {
    PHSynthesis: together,
    PHMatterApply: ['PHMatter'],
    PHProjectEstablish: ['PHEstablish'],
  },
  bills: {
    ...expenses,
    ...projects,
    ...Object.fromEntries(
      Object.entries(contracts).map(([word, kind]) => [`PH${word}Contract`, { ...kind, ...approved }]),
    ),
    PHBuyOrder: order('采购订单', 'CGDD', 'PurchaseTypeCode', 'Supplier'),
    PHSellOrder: order('销售订单', 'XSDD', 'SellTypeCode', 'Customer'),
    PHRequisite: {
      ...approved,
      title: '采购申请',
      prefix: 'QG',
      id: 'RequisiteMainID',
      number: 'RequisiteCode',
      header: `${office} PurchaseTypeCode SupplyBranchCode ExigenceFlag`,
      tables: {
        ...goods('RequisiteSubID', 'Quantity', { fields: 'RequireDate SellOrderCode' }),
        RequisiteDocumentTable: attachments,
      },
    },
    PHPayingApply: {
      ...approved,
      title: '付款申请',
      prefix: 'FKSQ',
      id: 'ApplyMainID',
      number: 'ApplyCode',
      header: `${office} ${contact} BaccCode BusBaccCode TaxBaccCode SettleCode ExpenseSortCode TradingAccountCode BankCode
        BankAccountName BankAccountNumber BranchBankName PayingDate ApplyDeptCode ApplyPersonCode ApplyMoney EPayingMoney
        ExigenceFlag`,
      tables: {
        PayingApplyPayablesTable: owed('PayablesCode'),
        PayingApplyPendingFundTable: owed('PendingFundCode'),
        ...reasonsToPay,
        ApplyDocumentTable: attachments,
      },
    },
    PHCompare: {
      ...approved,
      title: '报价比较单',
      prefix: 'BJ',
      id: 'CompareMainID',
      number: 'CompareCode',
      header: `${office} PurchaseTypeCode`,
      tables: goods('CompareSubID', 'Quantity', { fields: 'DeliveryDate' }),
      agree: compare,
    },
    PHParity: {
      ...approved,
      title: '询价比价单',
      prefix: 'XJ',
      id: 'ParityMainID',
      number: 'ParityCode',
      header: `${office} PurchaseTypeCode`,
      tables: goods('InquirySubID', 'Quantity', { fields: 'RequireDate DeliveryDate' }),
      agree: inquire,
    },
    PHAllContractSupplement: {
      ...approved,
      title: '补充协议',
      prefix: 'BCXY',
      id: 'SupplementMainID',
      number: 'SupplementCode',
      header: `${office} ${contact} BaccCode BillCode SupplementName SupplementDescribe ContractCode ContractName
        ContractStartDate ContractEndDate BisectionPerson`,
      tables: {
        ContractClauseTable: { id: 'ContractSubID', each: 'Clause' },
        ContractDocumentTable: attachments,
      },
      // Makes twelve actions out of three, one set for each type of supplement: for EM they are
      // getEMOne, approvalEM and RecallEM. The capital R of Recall matters, as the names are
      // looked up as keys.
      also: ({ getOne, approval, recall }, { find }) => {
        // Wraps an action without changing what it takes or returns, so the same check serves
        // reading, approving and recalling.
        const only =
          (word: string, action: Actions[string]): Actions[string] =>
          (body, user) => {
            // The type is the beginning of the supplement's BillCode: EX07 passes getEXOne, but
            // approvalEM refuses it. The check comes before the action, so a refused call has not
            // yet approved or recalled anything.
            if (!text(find(body.id).header.BillCode).startsWith(word)) throw new Refusal('补充协议的类型不符')
            return action(body, user)
          }
        const own = supplements.map(word => ({
          [`get${word}One`]: only(word, getOne!),
          [`approval${word}`]: only(word, approval!),
          [`Recall${word}`]: only(word, recall!),
        }))
        // Merges the four sets into one object. No set overwrites another, because each key
        // contains its type.
        return Object.assign({}, ...own) as Actions
      },
    },
  },
  texts: {
    BillCode: supplements.map(word => word + '07'),
    SupplementDescribe: ['原合同约定的交货期顺延30日，其余条款不变。'],
    WorkPackageDescribe: ['基础施工', '钢结构吊装', '电气安装与调试'],
    ReimburseDescribe: [
      '赴青岛海瀚现场调试主轴',
      '参加上海机床展',
      '客户来厂验收，接待两天；其中一晚因航班取消改住机场酒店，差价由航空公司另行赔付，到账后退还',
    ],
    LoanDescribe: ['出差备用金', '展会布展费用，会后凭票结算'],
    RepayDescribe: ['出差结余退回', '从报销款中抵扣'],
    NumberBills: ['1', '2', '5'],
    StartingPoint: ['昆山', '苏州北'],
    TerminalPoint: ['青岛', '上海虹桥', '沈阳'],
    TrafficTypeName: ['高铁', '飞机', '出租车'],
    BudgetName: ['差旅费预算', '市场推广预算'],
    MatterApplyDescribe: ['申请与苏州分公司共用展位', '车间周六加班，需开放食堂并安排班车'],
    EstablishDescribe: ['为出口型包装机开发专用传动箱，年内完成样机'],
    DevelopDescribe: ['行星减速机降噪，目标低于65分贝'],
    EngineDescribe: ['热处理车间井式炉余热回收'],
    MarketDescribe: ['农机客户配套传动箱推广'],
    SupervisorName: ['昆山诚信工程监理有限公司'],
  },
  calls: { ...inbox },
}

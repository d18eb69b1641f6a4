/*
 * Describes six kinds of contract as plain data: which fields stand in which row, under which
 * label. Each kind is put together from shared builders and row sets, so a change to one of those
 * shows up in every kind that uses it. The functions and constants at the end turn a contract, or
 * a table that comes with it, into sections for a page. Everything is built while the module
 * loads, so the builders and row sets have to stand above the kinds that use them.
 */
import { codeOf, type Row } from '../lib/server'
import { knownIn } from '../lib/known'
import { about, amount, long, type BillLine, type PairRows, type Pairs, type Section } from '../kit'
import { files } from './approval'
import { madeBy } from './bill'
import { contactRows } from './contacts'
import { goodsName } from './goods'

/** The contracts of the firm, kind by kind, as their own pages and those of their approval show them. */
export interface Contract {
  /**
   * Comes from contractHeader, which puts the partner's row after the project and before the
   * makers. Whatever a kind adds to that partner object, such as the total, lands in the same row.
   */
  header: PairRows
  /**
   * Spread as it is into a section by the function of the same name below, so these two keys must
   * be ones that a Section knows.
   */
  control: { pairs: PairRows; figures: PairRows }
  /** The documents from which it came, and those that came from it. */
  related: PairRows
  /**
   * How one row of SubTable is shown; `subjects` passes it on unchanged.
   */
  line: BillLine
}

// --- header ------------------------------------------------------------------------------------------

export const contractHeader = (
  name: string,
  partner: Pairs,
  unit: Pairs = { 业务单元: 'BusinessTypeName' },
): PairRows => [
  { 合同名称: long('ContractName') },
  { [name]: 'ContractCode', 公司机构: 'CompanyName' },
  { 合同日期: 'BillDate', ...unit },
  { 开始日期: 'ContractStartDate', 结束日期: 'ContractEndDate' },
  { 部门: 'DeptName', 经办人: 'PersonName' },
  { 项目编号: 'ProjectCode', 合同分类: 'ContractSortName' },
  { 项目名称: long('ProjectName') },
  partner,
  ...madeBy,
]

/** Who pays or is paid: some call him a supplier. */
export const otherParty = '{SupplierName|BaccName}'

/** How much is agreed on. */
const total = { 合同总额: amount('EContractMoney') }

/**
 * Ends the control pairs of every kind but the purchase contract, which lists the description
 * alone. The remark is also among the rows of `contact`.
 */
const description: PairRows = [{ 合同描述: long('ContractDescribe') }, { 备注: long('Remark') }]

// --- lines -------------------------------------------------------------------------------------------

const remark = { 备注: long('RemarkSub') }

/**
 * For lines that can name who applied for them: purchase, entrusted and outsourced contracts share
 * these rows.
 */
const applied: PairRows = [
  { 规格型号: 'SpeciModel', 单位: 'UnitName' },
  { 货品属性: 'MaterialCharacter', 件数: 'VisualUnitQuantity' },
  { 申请部门: 'ApplyDeptName', 数量: 'Quantity' },
  { 申请人: 'ApplyPersonName', 单价: 'InTaxPrice' },
  { 交货日期: 'DeliveryDate', 金额: 'InTaxMoney' },
  remark,
]

/**
 * The same goods fields without an applicant, so the delivery date moves up beside the quantity
 * and price and amount share a row.
 */
const sold: PairRows = [
  { 规格型号: 'SpeciModel', 单位: 'UnitName' },
  { 货品属性: 'MaterialCharacter', 件数: 'VisualUnitQuantity' },
  { 交货日期: 'DeliveryDate', 数量: 'Quantity' },
  { 单价: 'InTaxPrice', 金额: 'InTaxMoney' },
  remark,
]

/**
 * For contracts about money rather than goods. The keys are those of goods lines under other
 * labels: MaterialName holds the name of the cost, and DeliveryDate the day of payment.
 */
const costs: PairRows = [
  { 执行阶段: 'SectionName', 费用名称: 'MaterialName' },
  { 付款日期: 'DeliveryDate', 单位: 'UnitName' },
  { 单价: 'InTaxPrice', 数量: 'Quantity' },
  { 金额: 'InTaxMoney' },
  remark,
]

/** A contract may be about single items, goods or whole sorts of goods. */
const subjectCodes: Record<string, string> = { MatEntry: 'MatInCode', Material: 'MaterialCode' }
/**
 * Gives a template, not finished text, and chooses its code field row by row. A row whose
 * ContractModeCode is Material yields {SubjectDescribe}（{MaterialCode}）, MatEntry puts MatInCode
 * in the brackets, and a mode that isn't found in the table falls back to MaterialSortCode.
 */
const subject = ({ ContractModeCode }: Row) =>
  `{SubjectDescribe}（{${knownIn(subjectCodes, codeOf(ContractModeCode)) ?? 'MaterialSortCode'}}）`

/**
 * The title may be a text or, like `subject`, a function of the row. Lines of every kind are
 * numbered by ContractSubID.
 */
const line = (title: BillLine['title'], pairs: PairRows): BillLine => ({
  number: 'ContractSubID',
  title,
  pairs,
})

// --- related documents -------------------------------------------------------------------------------

const customer = { 受托客户: long('EntrustBaccCode') }

/** An entrusted contract calls the one to which it belongs otherwise than itself. */
const purchased = (entrusted = '受托合同'): PairRows => [
  { 源合同: 'SourceContractCode', 采购询价: 'InquiryCode' },
  { 采购计划: 'PlanningCode', 受托订单: 'EntrustOrderCode' },
  { 采购申请: 'RequisiteCode', [entrusted]: 'EntrustContractCode' },
  customer,
]

// --- the kinds ---------------------------------------------------------------------------------------

export const buyContract: Contract = {
  header: contractHeader('采购合同', { 供应商: about(otherParty) }),
  control: {
    pairs: [
      { 采购类型: 'PurchaseTypeName', 开票类型: 'BillingTypeName' },
      { 合同类型: 'ContractTypeName', 结算方式: 'SettleName' },
      { 合同模式: 'ContractModeName', 创建方式: 'GenerationTypeName' },
      { 对方负责人: 'BisectionPerson' },
      { 合同描述: long('ContractDescribe') },
    ],
    figures: [
      { 订购数量: 'EOrderQuantity', 到货数量: 'ERewindingQuantity', 入库数量: 'EStockQuantity' },
      { 合同量执行率: 'ContractQuantityRate' },
      { 订购金额: 'EOrderMoney', 到货金额: 'ERewindingMoney', 入库金额: 'EStockMoney' },
      { 开票金额: 'EInvoiceMoney', 请款金额: 'EApplyMoney', 付款金额: 'EPaymentMoney' },
      { 合同额执行率: 'ContractMoneyRate' },
    ],
  },
  related: purchased(),
  line: line(subject, applied),
}

/**
 * Goods leave the warehouse here, so EStockQuantity is labelled as issued, while purchase and
 * outsourced contracts label the same key as received. The related row says 所属合同, since 受托合同 is
 * already the name of this contract itself.
 */
export const entrustContract: Contract = {
  header: contractHeader('受托合同', { 委外单位: about('BaccName'), ...total }),
  control: {
    pairs: [
      { 开票类型: 'BillingTypeName', 结算方式: 'SettleName' },
      { 受托性质: 'EntrustTypeName', 关闭模式: 'ContractOffModeName' },
      { 对方负责人: 'BisectionPerson', 对方合同: 'ContractNumber' },
      { 创建方式: 'GenerationTypeName', 生效日期: 'InureDate' },
      { 财务报价: 'FinancialOfferName' },
      ...description,
    ],
    figures: [
      { 约定制成率: 'PromiseProductRate', 实际制成率: 'EFactProductRate', 订购数量: 'EOrderQuantity' },
      { 产出数量: 'EProductQuantity', 出库数量: 'EStockQuantity', 合同量执行率: 'ContractQuantityRate' },
      { 订单金额: 'EOrderMoney', 结算金额: 'ESettleMoney', 开票金额: 'EInvoiceMoney' },
      { 回款金额: 'EInceptMoney', 合同额执行率: 'ContractMoneyRate' },
    ],
  },
  related: purchased('所属合同'),
  line: line(goodsName, applied),
}

/**
 * The firm pays, so the figures follow money requested and paid. The partner is shown through
 * `otherParty`, because the name may stand under either of two keys.
 */
export const payContract: Contract = {
  header: contractHeader('付款合同', { 对方单位: about(otherParty), ...total }),
  control: {
    pairs: [
      { 采购类型: 'PurchaseTypeName', 开票类型: 'BillingTypeName' },
      { 结算方式: 'SettleName', 结算控制: 'SettleModeName' },
      { 关闭模式: 'ContractOffModeName' },
      { 对方负责人: 'BisectionPerson', 对方合同号: 'ContractNumber' },
      ...description,
    ],
    figures: [
      { 执行金额: 'ECarryMoney', 结算金额: 'ESettleMoney', 开票金额: 'EInvoiceMoney' },
      { 请款金额: 'EApplyMoney', 付款金额: 'EPaymentMoney', 合同额执行率: 'ContractMoneyRate' },
    ],
  },
  related: [{ 源合同: 'SourceContractCode', 项目招标: 'ProjectBidding' }],
  line: line(goodsName, costs),
}

/**
 * The counterpart of the payment contract: EInceptMoney, the money that came in, takes the place
 * of requests and payments. The kind of receipt is read from SellTypeName.
 */
export const recContract: Contract = {
  header: contractHeader('收款合同', { 对方单位: about('BaccName'), ...total }),
  control: {
    pairs: [
      { 收款类型: 'SellTypeName', 开票类型: 'BillingTypeName' },
      { 结算方式: 'SettleName', 结算控制: 'SettleModeName' },
      { 关闭模式: 'ContractOffModeName' },
      { 对方负责人: 'BisectionPerson', 对方合同: 'ContractNumber' },
      { 质保金: 'MassassureMoney' },
      ...description,
    ],
    figures: [
      { 执行金额: 'ECarryMoney', 结算金额: 'ESettleMoney', 开票金额: 'EInvoiceMoney' },
      { 回款金额: 'EInceptMoney', 合同额执行率: 'ContractMoneyRate' },
    ],
  },
  related: [{ 源合同: long('SourceContractCode') }],
  line: line(goodsName, costs),
}

/**
 * Uses `subject` as purchases do, so the code in a line's title depends on the contract mode, but
 * takes the rows without applicants.
 */
export const sellContract: Contract = {
  header: contractHeader('销售合同', { 客户: about('BaccName'), ...total }),
  control: {
    pairs: [
      { 销售类型: 'SellTypeName', 开票类型: 'BillingTypeName' },
      { 合同类型: 'ContractTypeName', 结算方式: 'SettleName' },
      { 合同模式: 'ContractModeName', 对方合同: 'ContractNumber' },
      { 对方负责人: 'BisectionPerson' },
      ...description,
    ],
    figures: [
      { 订购数量: 'EOrderQuantity', 出库数量: 'EStockQuantity', 合同量执行率: 'ContractQuantityRate' },
      { 订购金额: 'EOrderMoney', 出库金额: 'EStockMoney', 开票金额: 'EInvoiceMoney' },
      { 回款金额: 'EInceptMoney', 合同额执行率: 'ContractMoneyRate' },
    ],
  },
  related: [
    { 源合同: 'SourceContractCode', 受托订单: 'EntrustOrderCode' },
    { 采购计划: 'PlanningCode', 受托订单: 'EntrustOrderCode' },
    { 销售报价: 'QuoteCode', 受托合同: 'EntrustContractCode' },
    customer,
  ],
  line: line(subject, sold),
}

/**
 * The empty object replaces the default unit, so the contract date stands alone in its row;
 * leaving the argument out would bring the business unit back. The entrusting customer appears by
 * name here and by code among the related documents.
 */
export const trustContract: Contract = {
  header: contractHeader('委外合同', { 委外单位: about('BaccName'), ...total }, {}),
  control: {
    pairs: [
      { 开票类型: 'BillingTypeName', 结算方式: 'SettleName' },
      { 委外性质: 'TrustNatureName', 关闭模式: 'ContractOffModeName' },
      { 对方负责人: 'BisectionPerson', 对方合同号: 'ContractNumber' },
      { 创建方式: 'GenerationTypeName', 生效日期: 'InureDate' },
      { 受托客户: long('EntrustBaccName') },
      ...description,
    ],
    figures: [
      { 约定制成率: 'PromiseProductRate', 实际制成率: 'EFactProductRate', 订购数量: 'EOrderQuantity' },
      { 入库数量: 'EStockQuantity', 合同量执行率: 'ContractQuantityRate' },
      { 订单金额: 'EOrderMoney', 结算金额: 'ESettleMoney', 开票金额: 'EInvoiceMoney' },
      { 请款金额: 'EApplyMoney', 付款金额: 'EPaymentMoney', 合同额执行率: 'ContractMoneyRate' },
    ],
  },
  related: purchased(),
  line: line(goodsName, applied),
}

// --- sections ----------------------------------------------------------------------------------------

export const subjects = ({ line }: Contract): Section => ({
  title: '合同标的',
  table: 'SubTable',
  always: true,
  line,
})

/**
 * Adds the pairs and figures of the kind to a common title, so a new kind needs no section of its
 * own.
 */
export const control = (contract: Contract): Section => ({
  title: '控制信息',
  always: true,
  ...contract.control,
})

/** With whom to speak and where to write. */
export const contact = (related: PairRows): Section => ({
  title: '联系信息',
  always: true,
  pairs: [
    ...contactRows,
    ...related,
    { 邮寄地址: long('PostAddress') },
    { 厂家地址: 'ContactAddress' },
    { 备注: long('Remark') },
  ],
})

/**
 * Each instalment is titled by its stage, SectionName, the key that cost lines show as 执行阶段.
 */
export const payPlan: Section = {
  title: '付款计划',
  table: 'ContractPayTable',
  line: {
    number: 'ContractSubID',
    title: 'SectionName',
    pairs: [
      { 付款日期: 'PayDate', 付款比例: 'PayRatio' },
      { 付款金额: 'PayMoney', 付款条件: 'PaymentTermName' },
      { 结算方式: 'SettleName' },
    ],
  },
}

/**
 * The clause's name is the title, which leaves its text as the only pair.
 */
export const clauses: Section = {
  title: '重要条款',
  table: 'ContractClauseTable',
  line: { number: 'ContractSubID', title: 'ClauseName', pairs: [{ 条款内容: 'ClauseMemo' }] },
}

/**
 * Only the table is particular to contracts; title and display come from `files`.
 */
export const documents = files('ContractDocumentTable')

/**
 * A supplement is a document with an id of its own, so its lines are numbered by SupplementMainID
 * and not by ContractSubID. The title joins name and code.
 */
export const supplements: Section = {
  title: '补充协议',
  table: 'ContractSupplementTable',
  line: {
    number: 'SupplementMainID',
    title: '{SupplementName}（{SupplementCode}）',
    pairs: [
      { 业务单元: 'BusinessTypeName', 对方负责: 'BisectionPerson' },
      { 部门: 'DeptName', 经办人: 'PersonName' },
      { 开始日期: 'ContractStartDate', 结束日期: 'ContractEndDate' },
    ],
  },
}

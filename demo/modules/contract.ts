/*
 * Describes seven kinds of contracts through one builder and puts six of them on the module's
 * menu. All kinds share states, steps, header fields and tables; they differ in titles, number
 * prefixes, partners, type fields and whether their lines name a cost. When a contract is made to
 * agree, its name and its execution figures are worked out from its project code and its lines.
 * The texts at the end are grouped by the field they belong to.
 */
import type { BillKind, Module, Table } from '../firm.ts'
import { text, type Row } from '../answers.ts'
import { attachments, contact, goods, office, sold, sumOf } from '../bills/shapes.ts'
import { itemOf } from '../masters.ts'
import type { Random } from '../random.ts'
import { storyOf } from './sell/story.ts'

const states = { '01': '待提交', '02': '审批中', '03': '待生效', '04': '执行中', '05': '已结案' }

/**
 * Check leads from '01' straight to '04', while InureSubmit and InureCancel go back and forth
 * between '04' and '05'. The refusal is the message for a bill that isn't in the `from` state.
 */
const steps = {
  Check: { from: '01', to: '04', refusal: '已审核，不能重复审核' },
  Abandon: { from: '02', to: '01', refusal: '未在审批中，不能弃审' },
  InureSubmit: { from: '04', to: '05', refusal: '已生效或尚未审核' },
  InureCancel: { from: '05', to: '04', refusal: '尚未生效，不能撤销' },
}

/**
 * The fields common to all contracts; kindOf appends the type fields of each kind to them.
 */
const header = `${office} ${contact} BaccCode SupplierCode ContractSortCode BillingTypeCode SettleCode
ContractName ContractNumber ContractStartDate ContractEndDate ContractModeCode ContractModeName ContractDescribe
ContractOffModeName ContractStatusName SettleModeName FinancialOfferName BisectionPerson InureDate MassassureMoney
PlanningCode RequisiteCode InquiryCode QuoteCode SourceContractCode ProjectBidding
EntrustOrderCode EntrustContractCode EntrustBaccCode`

/** How far a contract has been executed. */
function executed(total: number, { whole }: Random): Row {
  // The part is drawn in tenths from 0 to 1, and both rates below are made from it: 0.5 shows as
  // 50%.
  const part = whole(0, 10) / 10
  const later = ['Order', 'Carry', 'Rewinding', 'Stock', 'Settle', 'Invoice', 'Apply', 'Payment', 'Incept']
  // Later stages get smaller sums, because the divisor grows by a sixth with each place. For a
  // total of 1000 and a part of 0.5, Order gets 500, Carry 428.57 and Incept 214.29.
  const money = later.map((word, place) => [
    `E${word}Money`,
    Number(((total * part) / (1 + place / 6)).toFixed(2)),
  ])
  // The quantities are drawn on their own and don't follow from the part.
  return {
    EContractMoney: total,
    ...Object.fromEntries(money),
    EOrderQuantity: whole(10, 900),
    ERewindingQuantity: whole(10, 500),
    EStockQuantity: whole(5, 400),
    EProductQuantity: whole(5, 400),
    ContractQuantityRate: `${part * 100}%`,
    ContractMoneyRate: `${part * 100}%`,
    PromiseProductRate: '98%',
    EFactProductRate: '97.6%',
  }
}

/**
 * These go into every kind beside the table of goods, and are spread after it, so a table of the
 * same name here would win.
 */
const tables: Record<string, Table> = {
  ContractPayTable: {
    id: 'ContractSubID',
    fields: 'SectionName PayDate PayRatio PayMoney PaymentTermCode SettleCode',
  },
  ContractClauseTable: { id: 'ContractSubID', each: 'Clause' },
  ContractDocumentTable: attachments,
  ContractSupplementTable: {
    id: 'SupplementMainID',
    fields: `SupplementName SupplementCode BisectionPerson ContractStartDate ContractEndDate ${office}`,
  },
}

/** Types beyond those of all contracts tell the kinds apart; services name costs in place of goods. */
const kindOf = (
  title: string,
  prefix: string,
  types: string,
  partners: BillKind['partners'] = 'Supplier',
  services?: 'services',
): BillKind => ({
  title,
  prefix,
  id: 'ContractMainID',
  number: 'ContractCode',
  actionId: 'id',
  status: 'Contract',
  states,
  steps,
  road: 'shown',
  partners,
  header: `${header} ${types}`,
  tables: {
    ...goods('ContractSubID', 'Quantity', {
      ...sold,
      fields: `SubjectDescribe DeliveryDate SectionName ${services ? 'CostName' : ''}`,
    }),
    ...tables,
  },
  agree({ header, tables }, chances) {
    // Lines of service contracts name a cost, which is shown where other contracts show the goods.
    // Lines without a CostName keep their MaterialName.
    for (const line of tables.SubTable!) if (line.CostName) line.MaterialName = line.CostName
    // The name of the item under BaccCode is put in front of the contract's own. This isn't
    // repeatable: a second run on the same header would put it there twice.
    header.ContractName = text(itemOf('BaccCode', header.BaccCode)?.name) + text(header.ContractName)
    // The total is the sum of InTaxMoney over the lines, so the lines have to be complete before
    // this runs. Figures already in the header under the same names are overwritten.
    Object.assign(header, executed(sumOf(tables.SubTable!, 'InTaxMoney'), chances))
  },
})

/** The kinds of contracts; some are only ever approved. */
export const contracts = {
  Buy: kindOf('采购合同', 'CGHT', 'PurchaseTypeCode ContractTypeCode'),
  Entrust: kindOf('受托合同', 'STHT', 'EntrustTypeCode', 'Customer'),
  Pay: kindOf('付款合同', 'FKHT', 'PurchaseTypeCode', 'Supplier', 'services'),
  Rec: kindOf('收款合同', 'SKHT', 'SellTypeCode', 'Customer', 'services'),
  Sell: kindOf('销售合同', 'XSHT', 'SellTypeCode ContractTypeCode', 'Customer'),
  Trust: kindOf('委外合同', 'WWHT', 'TrustNatureCode'),
  Project: kindOf('项目合同', 'XMHT', 'PurchaseTypeCode', 'Supplier', 'services'),
}

/**
 * The project contract has no page here and is reached through `contracts` alone. The story is
 * spread last into the sales contract, so its members win over those of the kind.
 */
export const contract: Module = {
  id: '0641',
  name: '合同管理',
  folder: 'Contract',
  menu: {
    采购与委外: { 采购合同: 'LCBuyContract', 付款合同: 'LCPayContract', 委外合同: 'LCTrustContract' },
    销售与受托: { 销售合同: 'LCSellContract', 收款合同: 'LCRecContract', 受托合同: 'LCEntrustContract' },
  },
  bills: {
    LCBuyContract: contracts.Buy,
    LCEntrustContract: contracts.Entrust,
    LCPayContract: contracts.Pay,
    LCRecContract: contracts.Rec,
    LCSellContract: { ...contracts.Sell, ...storyOf('LCSellContract') },
    LCTrustContract: contracts.Trust,
  },
  texts: {
    ContractName: [
      '年度供货框架合同',
      '设备采购合同',
      '加工承揽合同',
      '新厂区智能立体仓库及输送系统总承包合同',
    ],
    ContractDescribe: ['双方本着平等互利的原则，经友好协商，就本合同所列货品的供应、验收与结算达成一致。'],
    ContractModeCode: ['MatEntry  ', 'Material', 'MaterialSort'],
    ContractModeName: ['按货品'],
    ContractOffModeName: ['自动关闭'],
    ContractStatusName: ['审批中'],
    SettleModeName: ['按合同结算'],
    FinancialOfferName: ['含税到厂价'],
    ProjectBidding: ['新厂区输送系统招标'],
    BisectionPerson: ['顾先生', '钱经理', '陆红', '诸葛小姐'],
    SectionName: ['预付款', '发货款', '验收款', '质保金'],
    SubjectDescribe: ['立体仓库货架安装', '年度设备维护', '主轴加工'],
    SupplementName: ['交货期顺延补充协议'],
    CostName: ['安装调试费', '设计费', '运输及吊装费', '房屋租金'],
  },
}

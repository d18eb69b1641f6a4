/*
 * Builds the list and details pages for six kinds of contract from the few points in which they
 * differ. The list merges a kind's filters, terms and amounts into a common shape, and a row opens
 * the details page with its ContractMainID. The details page sets a kind's own sections among the
 * common ones. Which action it offers depends on the status code of the contract, looked up in one
 * table of steps.
 */
import * as kit from '../kit'
import { approvalRoad } from '../bills/approval'
import { company, unit } from '../bills/bill'
import { clauses, contact, control, documents, subjects, supplements, type Contract } from '../bills/contract'
import { overviewOf } from '../bills/goods'
import { branch } from '../bills/office'
import {
  about,
  amount,
  fromMaster,
  looked,
  period,
  typed,
  type BillAction,
  type Filter,
  type Pairs,
  type Section,
} from '../kit'
import { codeOf } from '../lib/server'

/** What the six kinds of contracts share. */

/** How far a contract has been carried out. */
const money = {
  订购金额: 'EOrderMoney',
  结算金额: 'ESettleMoney',
  出库金额: 'EStockMoney',
  开票金额: 'EInvoiceMoney',
  请款金额: 'EApplyMoney',
  付款金额: 'EPaymentMoney',
  回款金额: 'EInceptMoney',
}

interface ListShape {
  /** Such as 采购合同. */
  name: string
  /**
   * Has a leading slash and none at the end, since /getList and the other actions are appended
   * directly.
   */
  controller: string
  /**
   * The details page by its name as a string; each caller exports its page under that same name,
   * so the two are renamed together.
   */
  details: string
  /** Filters of this kind alone. */
  filters?: Filter[]
  /** What only this kind agrees on. */
  terms?: Pairs
  /** What the other party is called, and what the filter calls it where that differs. */
  partner: string
  /**
   * Changes only the label of the filter, which still picks from Supplier and is sent as BaccCode.
   */
  soughtAs?: string
  /**
   * Shown in the unfolded row in the order given. The type admits only labels of the money table,
   * so a misspelt one fails to compile.
   */
  amounts: (keyof typeof money)[]
}

/**
 * The keys of a kind's own filters are added to the parameters sent, so a new filter needs no
 * second entry. Amounts are looked up by label: 结算金额 becomes the pair 结算金额 and ESettleMoney. Terms
 * are spread after the amounts and dates, so a term that repeated one of their labels would
 * replace its field.
 */
export const list = ({
  name,
  controller,
  details,
  filters = [],
  terms,
  partner,
  soughtAs = partner,
  amounts,
}: ListShape) =>
  kit.list({
    title: name + '列表',
    path: controller + '/getList',
    counts: controller + '/getStatusDetail',
    status: 'Contract',
    tabs: { 待提交: '01', 审批中: '02', 待生效: '03', 执行中: '04', 已结案: '05' },
    filters: [
      ...period('合同日期'),
      unit,
      company,
      fromMaster('Dept', '部门'),
      fromMaster('Person', '经办人'),
      ...filters,
      looked('ContractSort', '合同分类', 'ContractSort'),
      fromMaster('Bacc', soughtAs, 'Supplier'),
      fromMaster('Project', '工程项目'),
      typed('ContractName', '合同名称'),
      typed('ContractNumber', '合同编号'),
      typed('ContractCode', '合同单号'),
    ],
    sends: [
      'billDateStart',
      'ContractCode',
      'CompanyID',
      'BusinessTypeID',
      'ContractNumber',
      'ContractName',
      'DeptCode',
      'PersonCode',
      ...filters.map(({ key }) => key),
      'ContractSortCode',
      'BaccCode',
      'ProjectCode',
      'billDateEnd',
    ],
    id: 'ContractMainID',
    row: {
      title: `{RowNumberID} ${name}—{ContractCode}`,
      badge: 'ContractStatusName',
      pairs: {
        [partner]: about('BaccName'),
        合同金额: amount('EContractMoney'),
        合同日期: 'BillDate',
        经办人: 'PersonName',
        执行比率: 'ContractMoneyRate',
        合同名称: 'ContractName',
      },
      more: {
        ...Object.fromEntries(amounts.map(label => [label, money[label]])),
        开始日期: 'ContractStartDate',
        结束日期: 'ContractEndDate',
        合同编号: 'ContractNumber',
        合同分类: 'ContractSortName',
        ...terms,
        工程项目: 'ProjectName',
        部门: 'DeptName',
        ...branch,
        制单人: 'MakerName',
        提交人: 'CheckerName',
      },
      unfolds: overviewOf(controller + '/OverviewDetail'),
    },
    opens: { page: details, extras: ['ContractMainID'] },
  })

/** What can be done with a contract, by the code of its status. */
const steps: Record<string, [label: string, action: string, kind?: 'undo']> = {
  '01': ['审核', 'Check'],
  '02': ['弃审', 'Abandon', 'undo'],
  '04': ['生效', 'InureSubmit'],
  '05': ['撤销', 'InureCancel', 'undo'],
}

/**
 * Makes one action for each entry of the step table; a status without an entry offers none. For
 * /LCBuyContract, status 01 gives 审核 with the path /LCBuyContract/Check.
 */
const actions = (controller: string): BillAction[] =>
  Object.entries(steps).map(([status, [label, action, kind]]) => ({
    label,
    kind,
    path: `${controller}/${action}`,
    // The comparison is strict and between strings, so the code has to arrive with its leading
    // zero, as in 01.
    when: ({ ContractStatusCode }) => codeOf(ContractStatusCode) === status,
    confirm: `确认要${label}合同{ContractName}吗？`,
    done: label + '成功!',
    then: 'stay',
  }))

/** `own` sections stand between the contact and the clauses. */
export const details = (title: string, controller: string, contract: Contract, ...own: Section[]) =>
  kit.details({
    title: `${title}『详情』`,
    id: 'ContractMainID',
    actionId: 'id',
    load: controller + '/getOne',
    header: contract.header,
    sections: [
      subjects(contract),
      control(contract),
      contact(contract.related),
      ...own,
      clauses,
      documents,
      supplements,
    ],
    beside: approvalRoad,
    actions: actions(controller),
  })

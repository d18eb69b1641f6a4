import {
  form,
  fromMaster,
  labelled,
  typed,
  updates,
  type Field,
  type FormDefinition,
  type Door,
  type LineAction,
  type PairRows,
  type Section,
} from '../kit'
import { company, pagesOf, unit, type Bill, type Listed } from '../bills/bill'
import { overviewOf } from '../bills/goods'
import type { Row } from '../lib/server'

/** The firm's customers, the people there, and who has talked to them. */

export const seller = [fromMaster('Dept', '销售部门'), fromMaster('Person', '销售人员')] as const
/** How customers are told apart. */
export const classes = [
  fromMaster('ClientLevel', '客户等级'),
  fromMaster('ClientStatus', '客户状态'),
  fromMaster('ClientType', '客户类型'),
  fromMaster('ClientSource', '客户来源'),
  fromMaster('ClientProperty', '客户性质'),
] as const
export const province = fromMaster('Province', '省份')
export const region = fromMaster('Region', '地区')

/** Beside it stands a filter for a part of the name. */
const customer: Field = { ...fromMaster('Customer', '客户', 'CRMCustomer'), name: 'CRMCustomerName' }

/** What a new record about a customer takes of what the server proposes. */
export const ofCustomer = ['CustomerID', 'CustomerCode', 'CustomerName', 'PersonCode']

/** Customers by how far somebody has got with them, each with the people there. */
export const customerList = (bill: Omit<Bill, 'id'>, list: Pick<Listed, 'tabs' | 'details'>) =>
  pagesOf({ id: 'CustomerID', ...bill }).list({
    filters: [
      customer,
      typed('CustomerName', '客户名称'),
      ...seller,
      ...classes,
      region,
      province,
      company,
      unit,
    ],
    row: {
      title: '{RowNumberID} {CustomerName}',
      pairs: {
        联系人: labelled('ContactPerson'),
        电话: 'TelephoneCode',
        客户等级: 'ClientLevelName',
        客户编码: 'CustomerCode',
        销售人员: labelled('PersonName'),
        销售部门: 'DeptName',
      },
      unfolds: {
        ...overviewOf(bill.controller + '/OverviewDetail'),
        label: '联系人',
        text: '{RelatedName|OverviewDetail} {Position} {TeleMobile}',
        none: '暂无联系人信息',
      },
    },
    ...list,
  })

/** The people at a customer, and what can be done with each of them. */
export const people = (
  opens: readonly Door[],
  { action, more = [] }: { action?: LineAction; more?: PairRows } = {},
): Section => ({
  title: '联系人',
  table: 'SubTable',
  always: true,
  none: '暂无联系人信息',
  line: {
    title: '{RelatedName} {RelatedTitle}',
    pairs: [
      { 部门: 'Department', 职务: 'Position' },
      { 手机: 'TeleMobile', 办公电话: 'OfficePhone' },
      ...more,
    ],
  },
  opens,
  action,
})

interface Record extends Pick<FormDefinition, 'header' | 'checks'> {
  name: string
  controller: string
  /** What names the customer, or the person there, of whom a new record tells; `by` asks for a proposal. */
  about: readonly string[]
  by?: (about: Row) => Row
  /** What is taken of that. */
  fills: readonly string[]
}

/** One page writes a new record about a customer, and changes the one that it is handed. */
export const recordForm = ({ name, controller, about, by = about => about, fills, ...fields }: Record) =>
  form(({ info, ...extras }) => {
    const known = Object.fromEntries(about.map(key => [key, extras[key]]))
    return {
      ...fields,
      ...(info
        ? {
            title: name + '『修改』',
            known: info as Row,
            saves: { ...updates(controller + '/Update'), done: '修改完成!' },
          }
        : {
            title: name + '『新建』',
            known,
            defaults: { path: controller + '/Initialize', by: by(known), fills },
            saves: { ...updates(controller + '/Insert'), done: '新增完成!' },
          }),
    }
  })

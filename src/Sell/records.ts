import { long, period, typed, type ListDefinition, type PairRows, type Section } from '../kit'
import { officeBill } from '../bills/office'
import { company, goodsSection, unit } from '../bills/stock'
import { contacts, customer, dept, person, wareHouse } from './sales'

/** What the warehouse has sent to customers or taken back from them. The sellers change nothing of it. */
interface Records extends Pick<ListDefinition, 'tabs' | 'filters'> {
  name: string
  controller: string
  status: string
  number: string
  /** The field that tells how much of some goods it is. */
  quantity: string
  /** Which documents it came about by. */
  causes: PairRows
  /** The keys of the filters in the order in which they are sent, after the days. */
  sends: readonly string[]
}

export function stockRecords({ name, controller, status, number, quantity, causes, ...list }: Records) {
  const bill = officeBill({ name, controller, id: 'InOutMainID', number: ['InOutCode', number], status })
  const about: PairRows = [
    { 部门: 'DeptName', 公司机构: 'CompanyName' },
    { 经办人: 'PersonName', 业务单元: 'BusinessTypeName' },
    { 仓库: 'WareHouseName', 销售类型: 'SellTypeName' },
    ...causes,
  ]
  return {
    list: (details: string) =>
      bill.list({
        ...list,
        filters: [
          ...period('单据日期'),
          typed('InOutCode', number),
          typed('SellOrderCode', '订单号'),
          ...list.filters,
          customer,
          dept,
          person,
          wareHouse,
          unit,
          company,
        ],
        sends: ['billDateStart', 'billDateEnd', ...list.sends],
        shows: [{ 单据日期: 'BillDate' }, ...about, { 客户: 'BaccName' }],
        details,
      }),

    details: (...sections: Section[]) =>
      bill.details({
        header: [
          { [number]: 'InOutCode', 单据日期: 'BillDate' },
          ...about,
          { 客户: long('BaccName') },
          { 备注: long('Remark') },
        ],
        sections: [
          goodsSection('InOutSubID', [
            { 规格型号: 'SpeciModel', 单位: 'UnitName' },
            { 货品属性: 'MaterialCharacter' },
            { 批号: 'ProductNumber', 件数: 'VisualUnitQuantity' },
            { '税率(%)': 'TaxRate', 数量: quantity },
            { 单价: 'InTaxPrice', 金额: 'InTaxMoney' },
            { 备注: long('RemarkSub') },
          ]),
          contacts,
          ...sections,
        ],
      }),
  }
}

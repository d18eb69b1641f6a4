import { about, fromMaster, long, period, typed, type ListDefinition, type Pairs, type Section } from '../kit'
import { company, unit } from '../bills/bill'
import { goodsSection } from '../bills/goods'
import { officeBill } from '../bills/office'
import { anyWareHouse, contacts, customer, dept } from './sales'

/** What the warehouse has sent to customers or taken back from them. The sellers change nothing of it. */
interface Records extends Pick<ListDefinition, 'tabs' | 'filters'> {
  name: string
  controller: string
  status: string
  number: string
  /** The field that tells how much of some goods it is. */
  quantity: string
  /** By what it came about, besides the order. */
  cause: Pairs
  /** The keys of the filters in the order in which they are sent, after the days. */
  sends: readonly string[]
}

export function stockRecords({ name, controller, status, number, quantity, cause, ...list }: Records) {
  const bill = officeBill({ name, controller, id: 'InOutMainID', number: ['InOutCode', number], status })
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
          fromMaster('Person', '业务员'),
          anyWareHouse,
          unit,
          company,
        ],
        sends: ['billDateStart', 'billDateEnd', ...list.sends],
        shows: {
          客户: about('BaccName'),
          单据日期: 'BillDate',
          仓库: 'WareHouseName',
          业务员: 'CountermanName',
          订单号: 'SellOrderCode',
        },
        more: { ...cause, 库管员: 'PersonName', 销售类型: 'SellTypeName', 部门: 'DeptName' },
        details,
      }),

    details: (...sections: Section[]) =>
      bill.details({
        header: [
          { [number]: 'InOutCode', 单据日期: 'BillDate' },
          { 部门: 'DeptName', 公司机构: 'CompanyName' },
          { 业务员: 'CountermanName', 业务单元: 'BusinessTypeName' },
          { 仓库: 'WareHouseName', 库管员: 'PersonName' },
          { 销售类型: 'SellTypeName' },
          { 订单号: 'SellOrderCode', ...cause },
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

/*
 * Builds the pages on which purchasers look at stock documents. The caller hands over the names,
 * tabs and fields that differ from one kind of document to another, and gets back two functions,
 * one for the list and one for the single bill. Both draw on the same bill object, so they share
 * its controller, id and number. What the caller adds is merged with fixed filters, columns and
 * sections.
 */
import {
  about,
  fromMaster,
  long,
  period,
  typed,
  blankAtFirst,
  type Field,
  type ListDefinition,
  type PairRows,
  type Pairs,
} from '../kit'
import { company, unit } from '../bills/bill'
import { contactRows } from '../bills/contacts'
import { goodsSection, placeAndDates } from '../bills/goods'
import { purchase, supplier } from './purchases'

/** What the warehouse has taken in from suppliers or sent back to them. The purchasers change nothing of it. */
interface StockRecords extends Pick<ListDefinition, 'tabs'> {
  name: string
  controller: string
  status: string
  /** What its number and its date are called. */
  number: string
  /**
   * Serves both as the label of the period filter and as the label of BillDate in the list.
   */
  date: string
  /** The document by which it came about. */
  cause: Field
  /** What the list and the single bill tell beyond what is common. */
  shows: Pairs
  /**
   * May be left out: spreading undefined into an object adds nothing.
   */
  more?: Pairs
  /**
   * These rows come first in the header of the single bill, before project and supplier.
   */
  header: PairRows
  /**
   * Rows for the contact section, put between the postal address and the remark.
   */
  reach?: PairRows
}

/**
 * Whatever isn't named in the parameter gathers in own: shows, more, header and reach. A new
 * property of StockRecords lands there too and has no effect until list or details reads it.
 */
export function stockRecords({ name, controller, status, tabs, number, date, cause, ...own }: StockRecords) {
  const bill = purchase({
    name,
    controller,
    id: 'InOutMainID',
    number: ['InOutCode', number],
    status,
  })

  return {
    // The caller names the page that a row opens. Labels are object keys, so on a clash the later
    // entry wins: own.shows can replace a common column such as 仓库, while in more the three common
    // entries replace the caller's. The key of cause stands in sends as well as its field in
    // filters, so another cause needs no change here.
    list: (details: string) =>
      bill.list({
        tabs,
        filters: [
          ...period(date),
          unit,
          ...blankAtFirst(company),
          fromMaster('Dept', '采购部门'),
          fromMaster('Person', '采购员'),
          supplier,
          fromMaster('WareHouse', '仓库'),
          fromMaster('Project', '工程项目'),
          cause,
          typed('PurchaseOrderCode', '订单编号'),
          typed('InOutCode', number),
        ],
        sends: [
          'billDateStart',
          'billDateEnd',
          'PurchaseOrderCode',
          cause.key,
          'ProjectCode',
          'InOutCode',
          'PersonCode',
          'DeptCode',
          'BaccCode',
          'WareHouseCode',
          'uuid',
          'unitType',
          'BusinessTypeID',
          'CompanyID',
        ],
        shows: {
          供应商: about('BaccName'),
          [date]: 'BillDate',
          仓库: 'WareHouseName',
          采购员: 'CountermanName',
          ...own.shows,
        },
        more: { ...own.more, 库管员: 'PersonName', 采购部门: 'DeptName', 创建方式: 'GenerationTypeName' },
        details,
      }),

    // An array can't spread undefined, hence the empty list where reach is missing. The keys in
    // sums are those of the goods lines above and have to change along with them.
    details: () =>
      bill.details({
        header: [...own.header, { 项目名称: 'ProjectName' }, { 供应商: long('BaccName') }],
        sections: [
          goodsSection(
            'InOutSubID',
            [
              { 规格型号: 'SpeciModel', 单位: 'UnitName' },
              { 货品属性: 'MaterialCharacter', 件数: 'VisualUnitQuantity' },
              { 批号: 'ProductNumber', 数量: 'InQuantity' },
              { 单价: 'PurchasePrice', 金额: 'PurchaseMoney' },
              { '税率(%)': 'TaxRate' },
              ...placeAndDates,
              { 申请部门: 'ApplyDeptName', 申请人: 'ApplyPersonName' },
              { 项目名称: 'ProjectName' },
              { 备注: long('RemarkSub') },
            ],
            {
              ofHeader: ['IsExistLocation'],
            },
          ),
          {
            title: '联系信息',
            pairs: [
              ...contactRows,
              { 邮寄地址: long('PostAddress') },
              ...(own.reach ?? []),
              { 备注: long('Remark') },
            ],
          },
        ],
        sums: { 数量: 'InQuantity', 件数: 'VisualUnitQuantity', 金额: ['PurchaseMoney', 2] },
      }),
  }
}

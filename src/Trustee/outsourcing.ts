import * as kit from '../kit'
import { byHand, byToday, byUser, dates, goodsOf, inserts, looked, picked, typed, updates } from '../kit'
import { newPurchaseLines, purchaseChecks, purchaseHeader, storedPurchaseLines } from '../kit/shapes/purchase'
import { closesLine, contactPairs, makers, noContact, saved, stockActions } from '../kit/shapes/stock'

/** What the bills with outside processors share. */

const cited = ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract']

export const list = (title: string, controller: string, status: string, detailsPage: string) =>
  kit.list({
    title,
    path: controller + '/getList',
    counts: controller + '/getStatusDetail',
    status,
    tabs: { 待提交: '01', 已提交: '02', 已完成: '03' },
    filters: [
      ...dates('单据日期'),
      looked('BusinessType', '业务单元', 'BusinessType'),
      looked('Company', '公司机构', 'Company'),
      typed('InOutCode', '单据号'),
      typed('TrustSendCode', '委外单号'),
      picked('Person', '库管员', 'PersonRef'),
      picked('Dept', '部门', 'DeptRef'),
      picked('Bacc', '往来单位', 'BaccRef'),
      looked('WareHouse', '仓库', 'WareHouse'),
    ],
    id: 'InOutMainID',
    row: {
      title: 'InOutCode',
      badge: 'StatusName',
      pairs: {
        日期: 'BillDate',
        仓库: 'WareHouseName',
        部门: 'DeptName',
        库管员: 'PersonName',
        供应商: 'BaccName',
      },
    },
    opens: { page: detailsPage, extras: ['InOutMainID'] },
  })

export const details = (title: string, controller: string, updatePage: string) =>
  kit.details({
    title,
    id: 'InOutMainID',
    load: controller + '/getOne',
    header: {
      单据号: 'InOutCode',
      单据日期: 'BillDate',
      供应商: 'BaccName',
      仓库: 'WareHouseName',
      部门: 'DeptName',
      库管员: 'PersonName',
      采购员: 'CountermanName',
      采购类型: 'PurchaseTypeName',
      开票类型: 'BillingTypeName',
      付款条件: 'PaymentTermName',
      运输方式: 'TransferWayName',
      结算方式: 'SettleName',
      创建方式: 'GenerationTypeName',
      项目: 'ProjectName',
      引用单号: 'ReferBillCode',
      备注: 'Remark',
      ...makers,
    },
    sections: [
      {
        title: '货品',
        table: 'SubTable',
        always: true,
        line: {
          title: '{MaterialName}',
          pairs: {
            编码: 'MaterialCode',
            规格型号: 'SpeciModel',
            数量: '{InQuantity} {UnitName}',
            件数: 'VisualUnitQuantity',
            单价: 'PurchasePrice',
            金额: 'PurchaseMoney',
            税率: 'TaxRate',
            批号: 'ProductNumber',
            库位: 'LocationName',
            备注: 'RemarkSub',
          },
        },
        close: closesLine(controller),
      },
      {
        title: '条码',
        table: 'BarDetailTable',
        line: { title: 'BarcodeDetails', pairs: { 条码: 'BasicBarcode' } },
      },
      { title: '联系信息', pairs: contactPairs },
    ],
    totals: {
      table: 'SubTable',
      of: { 数量: 'InQuantity', 件数: 'VisualUnitQuantity', 金额: ['PurchaseMoney', 2] },
    },
    actions: stockActions(controller),
    edit: { page: updatePage, when: saved },
  })

/** `kind` is the word of the documents to choose from in the controller's actions. */
export const refer = (title: string, controller: string, kind: string, citePage: string) =>
  kit.refer({
    title,
    path: `${controller}/Refer${kind}`,
    filters: [
      picked('Dept', '部门', 'DeptRef'),
      ...dates('单据日期'),
      picked('Material', '货品', 'MaterialRef'),
      typed('InvoiceCode', '单据号'),
      picked('MaterialSort', '货品分类', 'MaterialSortRef'),
      picked('Bacc', '供应商', 'SupplierRef'),
      typed('OriginalInvoice', '原始单号'),
    ],
    id: 'InvoiceMainID',
    row: {
      title: 'InvoiceCode',
      pairs: { 日期: 'BillDate', 部门: 'DeptName', 供应商: 'BaccName', 原始单号: 'OriginalInvoice' },
      unfolds: goodsOf(`${controller}/Refer${kind}QuerySub`),
    },
    cites: { page: citePage, code: '1' },
  })

export const create = (title: string, controller: string, draft: string) =>
  kit.form({
    title,
    header: purchaseHeader,
    starts: { ...byToday, ...byUser, ...byHand },
    lines: { ...newPurchaseLines(...cited), draft },
    checks: purchaseChecks,
    needsGoods: true,
    saves: inserts(controller + '/Insert'),
    then: 'again',
  })

export const citeCreate = (title: string, controller: string, kind: string) =>
  kit.form({
    title,
    header: purchaseHeader,
    starts: { ...byToday, ...byUser, ...noContact },
    loads: { '1': `${controller}/${kind}Create` },
    lines: storedPurchaseLines(...cited),
    batch: { limited: true },
    checks: purchaseChecks,
    saves: inserts(controller + '/Insert'),
    then: 'close',
  })

export const update = (title: string, controller: string) =>
  kit.form({
    title,
    header: purchaseHeader,
    starts: byToday,
    loads: controller + '/getOne',
    lines: storedPurchaseLines(...cited),
    checks: purchaseChecks,
    saves: updates(controller + '/Update'),
    then: 'close',
  })

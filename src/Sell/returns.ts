/*
 * Builds list, details and forms for goods that customers send back, in two layers over sale.
 * returned adds the filters, sent keys and header rows of such bills; arrival calls it and adds
 * the forms. The word in the settings runs through both layers as the prefix of ids and number, so
 * changing it changes the keys everywhere at once. Within arrival, header, lines and checks are
 * made once and go into both the citing and the correcting form.
 */
import {
  byToday,
  carried,
  dated,
  form,
  ifAny,
  inserts,
  leftEmpty,
  ofHeader,
  orBlank,
  outlasting,
  picked,
  required,
  shown,
  typed,
  updates,
  yesNo,
  type PairRows,
  type Pairs,
  type Sources,
} from '../kit'
import { more } from '../bills/bill'
import { ofCarrier, sellerReach } from '../bills/contacts'
import { generation, transferWay } from '../bills/header'
import { lineRemark, references } from '../bills/lines'
import { billingType } from '../bills/tax'
import {
  anyWareHouse,
  contact,
  contactAddress,
  customer,
  dept,
  drivenBy,
  driver,
  foundBy,
  goodsPairs,
  howPaid,
  howSent,
  howSold,
  inPieces,
  inWhichUnit,
  money,
  note,
  person,
  price,
  quantity,
  sale,
  sellType,
  soldLines,
  transport,
  units,
  whoSells,
} from './sales'

/** Goods on their way back, from the customer's wish to the ramp of the warehouse. */

type Sale = Parameters<typeof sale>[0]
/**
 * sales.ts does not export its interfaces, so these types are read off the function and follow it
 * when it changes.
 */
type Bill = ReturnType<typeof sale>

export function returned(told: Sale) {
  const bill = sale(told)
  const { word, number } = told
  return {
    // Filters are barred from the argument because they are set here. The argument is spread last,
    // so a shows of its own replaces warehouse and order number instead of joining them; sale
    // still puts customer, date and person first.
    list: (list: Omit<Parameters<Bill['list']>[0], 'filters'>) =>
      bill.list({
        filters: foundBy(typed(word + 'Code', number), typed('OrderCode', '订单号')),
        sends: [
          'billDateStart',
          'billDateEnd',
          'BaccCode',
          'DeptCode',
          'BusinessTypeID',
          'CompanyID',
          'PersonCode',
          word + 'Code',
          'OrderCode',
        ],
        shows: { 仓库: 'WareHouseName', 订单号: 'OrderCode' },
        ...list,
      }),

    // The caller's header rows are taken out and put behind these three, whereas a stockBy of its
    // own replaces MatInCode.
    details: ({ header = [], ...details }: Parameters<Bill['details']>[0]) =>
      bill.details({
        header: [
          { 销售类型: 'SellTypeName', 开票类型: 'BillingTypeName' },
          { 订单号: '{SellOrderCode|OrderCode}', 仓库: 'WareHouseName' },
          { 合同编号: 'ContractCode' },
          ...header,
        ],
        stockBy: ['MatInCode'],
        ...details,
      }),
  }
}

/** What is known of goods that have come back. */
const cameBack: PairRows = [
  { 批号: 'ProductNumber', 净重: 'NetWeightQuantity' },
  { 回潮: 'NetMoistureRate', 公定回潮: 'ComMoistureRate' },
  { 公定重量: 'ComWeightQuantity' },
  {
    检验: ifAny(yesNo('IsInspect')),
    赠品: ifAny(yesNo('IsPresent')),
  },
]

/**
 * The first field is split off so that the form can place it before the person and the rest after.
 */
const [sellerPhone, ...sellerWays] = outlasting(person)(...sellerReach)

interface Arrival extends Sale {
  /** The action that makes such a bill of those before it. */
  cites: string
  /** The word of the document that the bill notes besides the return note, and what its number is called. */
  document: string
  noted?: string
  /** What its lines tell of that document's lines besides their ids. */
  found?: string[]
  /** And how that reads. */
  tells?: Pairs
  /** Where a new bill gets its department and its person from, where that is not the cited one. */
  sources?: Sources
}

/** Goods that have come back: they are on the road, or being unloaded. */
export function arrival({ cites, document, noted = '', found = [], tells = {}, sources, ...told }: Arrival) {
  const { name, controller, word, number } = told
  const bill = returned(told)
  const header = [
    ...carried(word + 'MainID'),
    shown(word + 'Code', number),
    generation,
    ...units,
    sellType,
    dated('BillDate', '单据日期', 'never empty'),
    billingType,
    dept,
    sellerPhone!,
    person,
    ...sellerWays,
    customer,
    contactAddress,
    ...contact,
    ...transport(
      picked('TrafficUnit', '承运单位', 'TrafficUnitRef'),
      ...ofCarrier(typed('TrafficNumber', '运单号')),
      typed('TrafficPaymentCode', '运费付款'),
    ),
    ...driver,
    anyWareHouse,
    ...more(transferWay, ...howPaid),
    shown('OrderCode', '订单号'),
    shown('ContractCode', '合同编号'),
    shown('RejectCode', '退货单号'),
    shown(document + 'Code', noted),
    note,
  ]
  const known = [...cameBack, tells]
  // With the word Unloading a line gets UnloadingMainID and UnloadingSubID, and found adds
  // InspectResultCode, which the pairs from tells put into words.
  const fields = [
    ofHeader(word + 'MainID'),
    ...carried(word + 'SubID', 'MatInCode', 'ProductNumber', 'UnitCode'),
    ...orBlank(...carried('UnitBaseRate')),
    quantity,
    money,
    ...orBlank(...carried('TaxRate')),
    price,
    ...inPieces,
    ...orBlank(
      ...carried('NetWeightQuantity', 'NetMoistureRate', 'ComMoistureRate', 'ComWeightQuantity'),
      ...carried('IsPresent', 'IsInspect', 'ProjectCode'),
      ...references('Contract', 'SellOrder', 'Reject', document),
      ...carried(...found),
    ),
    lineRemark,
  ]
  // TaxRate is merely carried here, where soldGoods has the taxRate field, so a pair shows it.
  const lines = { ...soldLines(word, fields), pairs: [{ '税率(%)': 'TaxRate' }, ...known] }
  const checks = {
    ...whoSells,
    BaccCode: required,
    ...inWhichUnit,
    ...howSold,
    WareHouseCode: '请填仓库',
  }
  const shared = { header, lines, checks }

  return {
    list: bill.list,
    // Header rows from the caller come before the seller's, but returned still sets its own three
    // ahead of them. Lines or sections from the caller replace these whole.
    details: ({ header = [], ...details }: Parameters<typeof bill.details>[0]) =>
      bill.details({
        header: [
          ...header,
          { 销售电话: 'SellingPhone', 销售手机: 'SellingMobile' },
          { 销售Email: 'SellingEmail' },
        ],
        lines: [...goodsPairs, ...known],
        sections: [
          {
            title: '运输信息',
            pairs: [
              { 承运单位: 'TrafficUnitName', 运单号: 'TrafficNumber' },
              { 运费付款: 'TrafficPaymentCode', 付款条件: 'PaymentTermName' },
              ...drivenBy,
              howSent,
            ],
          },
        ],
        ...details,
      }),
    // Later spreads win: sources given to arrival, such as byUser for unloading, override byToday
    // where keys meet. The carrier's fields start empty, whatever the cited document says.
    cite: () =>
      form({
        title: name + '『新建』',
        cites: controller + cites,
        sources: {
          ...byToday,
          ...leftEmpty('TrafficUnitCode', 'TrafficUnitName', 'TrafficNumber', 'TrafficPaymentCode'),
          ...sources,
        },
        saves: inserts(controller + '/Insert', 'close'),
        ...shared,
      }),
    // A correction uses neither leftEmpty nor the sources given to arrival, so the stored carrier
    // is not emptied.
    update: () =>
      form({
        title: name + '『修改』',
        corrects: controller + '/getOne',
        sources: byToday,
        saves: updates(controller + '/Update'),
        ...shared,
      }),
  }
}

/*
 * Defines the purchase and sales bills of the firm's own warehouse, along with the payment lists
 * and sample texts they use. `buying` and `selling` share one base and differ in trade, line
 * quantity and document numbers. A local `cite` wraps `restOf` and maps the keys of a cited
 * document to the names the bill uses. Each bill also takes extra actions from `recordedAs`.
 */
import type { Row } from '../../answers.ts'
import type { BillKind, Cite, Content, Module } from '../../firm.ts'
import { recordedAs } from '../../bills/records.ts'
import {
  fourStates,
  goods,
  purchase,
  purchased,
  restOf,
  sales,
  sold,
  stockBill,
  sumOf,
} from '../../bills/shapes.ts'
import { drivers } from '../sell/story.ts'

export const menu: Module['menu'] = {
  采购入库: {
    采购入库单: 'KFStockIn',
    选择订单入库: 'KFStockInReferOrder',
    选择收料单入库: 'KFStockInReferRewinding',
    选择计划入库: 'KFStockInReferPlanning',
    新建采购入库: 'KFStockInCreate',
  },
  采购退库: {
    采购退库单: 'KFStockExit',
    选择入库单退货: 'KFStockExitReferStockIn',
    选择订单退货: 'KFStockExitReferOrder',
    选择退货通知退货: 'KFStockExitReferReturnNotify',
    选择换货通知退货: 'KFStockExitReferMentNotify',
    新建采购退库: 'KFStockExitCreate',
  },
  销售出库: {
    销售出库单: 'KFSellOut',
    选择订单出库: 'KFSellOutReferOrder',
    选择送货单出库: 'KFSellOutReferDelivery',
    新建销售出库: 'KFSellOutCreate',
  },
  销售退库: {
    销售退库单: 'KFSellExit',
    选择订单退货: 'KFSellExitReferOrder',
    选择退货单退货: 'KFSellExitReferReject',
    新建销售退库: 'KFSellExitCreate',
  },
}

/** Whoever sells or buys the goods moves them, too. A gift costs nothing. */
const agree: BillKind['agree'] = ({ header, tables }, { one }) => {
  // Only amounts the line already has are set to 0, so no money field appears on a line that
  // lacked it. A gift with PurchasePrice 12 and PurchaseMoney 120 ends with 0 for both, and its
  // quantity is untouched.
  for (const line of tables.SubTable!.filter(({ IsPresent }) => IsPresent))
    for (const money of ['PurchasePrice', 'PurchaseMoney', 'InTaxPrice', 'InTaxMoney'])
      if (money in line) line[money] = 0
  // The order of the names must match the entries of `drivers`, since they are told apart by
  // position alone. All four values come from one entry, which keeps a driver with the right phone
  // and vehicle.
  const [DriverCode, DriverName, DriverPhoneCode, VehicleCode] = one(drivers)
  Object.assign(header, {
    MovBaccCode: header.BaccCode,
    DriverCode,
    DriverName,
    DriverPhoneCode,
    VehicleCode,
  })
}

/**
 * Spread first in both directions, so a key that `purchase` or `sales` also has would replace the
 * one here.
 */
const trade = { ...stockBill, states: fourStates, agree }
/**
 * Used in the header and in the required fields of both directions: each of the three must be
 * filled in, while the transport fields are just accepted.
 */
const parties = 'BusBaccCode MovBaccCode TaxBaccCode'
const transport = 'TrafficUnitCode TrafficNumber TrafficPaymentCode'

const contracts = 'ContractCode EntrustContractCode EntrustOrderCode'

/**
 * Header and required fields are rebuilt from those of `purchase`, since writing the keys anew
 * drops the spread ones. The header text runs over a line break, so it has to be split at any
 * white space, not at single blanks.
 */
const buying = {
  ...trade,
  ...purchase,
  header: `${purchase.header} ${parties} ${transport} PayingDate PayableModeCode PurchaseOrderCode
    RequisiteCode PlanningCode RewindingCode ReturnNotifyCode MentNotifyCode AddInOutCode PoundCode ${contracts}`,
  required: `BusinessTypeID ${parties} ${purchase.required}`,
  tables: goods('InOutSubID', 'InQuantity', { ...purchased, fields: 'IsPresent' }),
  // What is done with has been paid.
  worksOut(_: Row, done: number, { SubTable = [] }: Content['tables']) {
    // Nothing counts as paid until `done` reaches 1. Then lines with PurchaseMoney 100 and 250
    // give 350 for both the applied and the paid amount. A bill without SubTable is summed over an
    // empty list.
    const money = done < 1 ? 0 : sumOf(SubTable, 'PurchaseMoney')
    return { EPayingApplyMoney: money, EPayingPaymentMoney: money }
  },
}
/**
 * Mirrors `buying` with OutQuantity, but works out no payments. Returns of sold goods use it as
 * well, so their amounts are also in OutQuantity.
 */
const selling = {
  ...trade,
  ...sales,
  header: `${sales.header} ${parties} ${transport} ComingDate SellingPhone SellingMobile SellingEmail
    IsCashSettlement ReceivableModeCode SellOrderCode DeliveryCode RejectCode ReturningCode AddInOutCode ${contracts}`,
  required: `BusinessTypeID DeliveryModeCode ${parties} ${sales.required}`,
  tables: goods('InOutSubID', 'OutQuantity', { ...sold, fields: 'IsPresent' }),
}

/** `word` is what bills call a document, in the header and in the lines; it may begin its own keys with another. */
const cite = (word: string, from: string, { own = word, ...more }: Partial<Cite> & { own?: string } = {}) =>
  restOf(own, from, {
    origin: { id: word + 'MainID', line: word + 'SubID', number: word + 'Code' },
    takes: { [word + 'Code']: own + 'Code' },
    ...more,
  })
/**
 * For orders whose own keys are shorter than the bill's. Citing 'PurchaseOrder' with it fills
 * PurchaseOrderCode from OrderCode, while the origin keys keep the long form, such as
 * PurchaseOrderMainID. The same object serves sell orders.
 */
const order = { own: 'Order' }
/**
 * Returns cite orders in other states than receipts and deliveries do, and closed ones too. `as
 * const` keeps the values as literal types for the options of `cite`.
 */
const delivered = { ...order, open: '04 05', closed: true } as const

/** What the firm buys and sells. */
export const bills: Module['bills'] = {
  KFStockIn: {
    ...buying,
    also: recordedAs('CGStockIn'),
    title: '采购入库单',
    prefix: 'CGR',
    status: 'StockIn',
    cites: [
      cite('Rewinding', 'CGRewinding', {
        open: '03',
        lineTakes: {
          PurchaseOrderMainID: 'OrderMainID',
          PurchaseOrderSubID: 'OrderSubID',
          PurchaseOrderCode: 'OrderCode',
        },
      }),
      cite('PurchaseOrder', 'CGBuyOrder', order),
      cite('Planning', 'CGPlanning', {
        goods: 'ReferPlanningQuerySub',
        create: 'InvoiceCreate',
        open: '03',
      }),
    ],
  },
  KFStockExit: {
    ...buying,
    also: recordedAs('CGStockExit'),
    title: '采购退库单',
    prefix: 'CGT',
    status: 'StockExit',
    cites: [
      cite('ReturnNotify', 'ReturnNotify'),
      cite('MentNotify', 'MentNotify'),
      cite('PurchaseOrder', 'CGBuyOrder', delivered),
      cite('AddInOut', 'KFStockIn', {
        own: 'InOut',
        refer: 'ReferStockIn',
        create: 'StockExitCreate',
        open: '02 03',
        closed: true,
        // What goes back is part of the receipt, whatever becomes of the order.
        asks: 'PurchaseOrderMainID PurchaseOrderSubID',
      }),
    ],
  },
  KFSellOut: {
    ...selling,
    also: recordedAs('XSSellOut'),
    title: '销售出库单',
    prefix: 'XSK',
    status: 'SellOut',
    cites: [cite('Delivery', 'XSDelivery'), cite('SellOrder', 'XSSellOrder', order)],
  },
  KFSellExit: {
    ...selling,
    also: recordedAs('XSSellExit'),
    title: '销售退库单',
    prefix: 'XSH',
    status: 'SellExit',
    actionId: 'StockInMainID',
    cites: [cite('Reject', 'XSReject'), cite('SellOrder', 'XSSellOrder', delivered)],
  },
}

/**
 * The first entry is the title, the second the choices separated by spaces. The keys match the
 * header fields PayableModeCode and ReceivableModeCode without their ending.
 */
export const lists: Module['lists'] = {
  PayableMode: ['应付方式', '货到付款 票到付款 月结'],
  ReceivableMode: ['应收方式', '货到收款 票到收款 月结'],
}

/**
 * Keyed by field name, with the possible values as a list. `wareHouse` hands them on for the whole
 * module, and PartBoxNumber belongs to the lines of the outsourcing bills, not to those here.
 */
export const texts: Module['texts'] = {
  PartBoxNumber: ['1', '2', '12'],
  TrafficPaymentCode: ['到付', '寄付月结', ''],
  SellingPhone: ['0512-55508800'],
  SellingMobile: ['13900008800'],
  SellingEmail: ['sales@example.com'],
}

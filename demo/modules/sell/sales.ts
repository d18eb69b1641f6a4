/*
 * Describes the bills of selling, from the quote to the warehouse's records of what left and what
 * came back. Each kind is put together from `storyOf`, then `bill` or `record`, then settings of
 * its own, and whatever is spread or written later wins. `cites` links the kinds, so that a
 * delivery draws on orders and a return on deliveries or orders. The little behaviour there is
 * sits in the functions given as `agree` and `also`.
 */
import type { Actions, BillKind, Book, Content } from '../../firm.ts'
import { words } from '../../bills/kinds.ts'
import { foundByTrader } from '../../bills/records.ts'
import {
  attachments,
  contact,
  goods,
  office,
  restOf,
  restOfLines,
  sold,
  statesNamed,
  sumOf,
} from '../../bills/shapes.ts'
import { stockOfGoods } from '../../stock.ts'
import { availability } from './prices.ts'
import { storyOf } from './story.ts'

/**
 * Gives each field of `contact` a twin with Delivery in front; `deliver` fills these same names.
 */
const receiver = words(contact)
  .map(field => 'Delivery' + field)
  .join(' ')
const shared = `${office} ${contact} ${receiver} DeliveryAddress BaccCode SellTypeCode`
/**
 * Required on each kind made by `bill`, whatever else that kind asks for.
 */
const whoAndWhere = 'DeptCode PersonCode BaccCode BusinessTypeID CompanyID SellTypeCode'
const transport = 'DriverCode DriverName DriverPhoneCode VehicleCode'
const sellerReach = 'SellingPhone SellingMobile SellingEmail'
const terms = 'PaymentTermCode TransferWayCode SettleCode'

/** Goods go to where the customer is. */
function deliver({ header }: Content) {
  // Overwrites the delivery fields with the contact's, whatever they held before.
  for (const field of words(contact)) header['Delivery' + field] = header[field]
  header.DeliveryAddress = header.ContactAddress
}

/**
 * Derives the keys of a kind from one word: Quote gives QuoteMainID, QuoteCode, QuoteSubID and the
 * status Quote. A kind that needs another key or rule sets it after spreading the result, as
 * XSQuote does with `closeId`.
 */
const bill = (
  title: string,
  word: string,
  states: string,
  header: string,
  required: string,
): Omit<BillKind, 'prefix'> => ({
  title,
  id: word + 'MainID',
  number: word + 'Code',
  closeId: 'RequisiteSubID',
  status: word,
  states: statesNamed(states),
  partners: 'Customer',
  choices: { Material: 'OwnMake' },
  header: `${shared} ${header}`,
  required: `${whoAndWhere} ${required}`,
  tables: goods(word + 'SubID', 'Quantity', { ...sold, counted: 'once' }),
  // A kind that brings its own `also` replaces this one entirely, so `acceptedAtOnce` has to name
  // InventoryQuery again.
  also: () => ({ InventoryQuery: stockOfGoods }),
  agree: deliver,
})

/** Orders up to so much are the seller's to accept. */
const NO_APPROVAL = 100_000

const acceptedAtOnce = ({ Check }: Actions, book: Book): Actions => ({
  InventoryQuery: stockOfGoods,
  Check(body, user) {
    // The usual check runs first. If it refuses by throwing, the order stays untouched; otherwise
    // the state set below replaces whatever the check has left.
    const answer = Check!(body, user)
    const order = book.find(body.OrderMainID)
    // The limit itself still counts as small: 100,000 is accepted at once, 100,000.01 keeps the
    // state and road that the check gave it. State 03 is the one that XSSellOrder names as `open`.
    if (sumOf(book.goodsOf(order), 'InTaxMoney') <= NO_APPROVAL)
      Object.assign(order, { state: '03', road: undefined })
    return answer
  },
})

/**
 * Both stock records share the InOut keys, so `status` is set apart from them, by cutting the XS
 * off the controller: XSSellOut gives SellOut. The overrides have to follow the spread of `bill`,
 * which brings an `also`, a `status` and tables counted by Quantity.
 */
const record = (
  controller: 'XSSellOut' | 'XSSellExit',
  title: string,
  states: string,
  header: string,
): BillKind => ({
  ...storyOf(controller),
  ...bill(
    title,
    'InOut',
    states,
    `WareHouseCode SellOrderCode CountermanCode TrafficUnitCode TrafficNumber ${transport} ${header}`,
    '',
  ),
  status: controller.slice(2),
  also: foundByTrader,
  // Only the warehouse changes them.
  steps: {},
  tables: goods('InOutSubID', 'OutQuantity', { ...sold, counted: 'once' }),
})

/** What is offered, ordered, sent and taken back. */
export const sales: Record<string, BillKind> = {
  XSQuote: {
    ...storyOf('XSQuote'),
    ...bill(
      '销售报价单',
      'Quote',
      '待提交 已提交 已订货 已关闭',
      'DeliveryModeCode PaymentTermCode TransferWayCode DeadlineDate',
      'DeliveryModeCode DeadlineDate',
    ),
    closeId: undefined,
    open: '02 03',
    tables: goods('QuoteSubID', 'Quantity', { ...sold, counted: 'once', goods: 'MaterialPropertyCode' }),
    // It tells what there was when the goods were offered, as far as their seller knew.
    agree(content) {
      // This `agree` takes the place of the one from `bill`, so the delivery fields are filled
      // only because `deliver` is called here. The stock figures then overwrite any that the line
      // came with.
      deliver(content)
      for (const line of content.tables.SubTable!) Object.assign(line, availability(line))
    },
  },
  XSSellOrder: {
    ...storyOf('XSSellOrder'),
    ...bill(
      '销售订单',
      'Order',
      '待提交 审批中 待发货 已完成 已关闭',
      `BillingTypeCode DeliveryModeCode ${terms} QuoteCode ContractCode ContractMainID`,
      'BillingTypeCode DeliveryModeCode',
    ),
    closeId: undefined,
    open: '03',
    road: 'shown',
    tables: {
      ...goods('OrderSubID', 'Quantity', {
        ...sold,
        counted: 'once',
        // What the workshops have to make for it.
        worksOut: ({ Quantity }) => ({ RabbetStockQuantity: Quantity }),
      }),
      OrderDocumentTable: { ...attachments, least: 0 },
    },
    cites: [
      restOfLines('Quote', 'XSQuote', { lineTakes: { DiscountRate: 'FavorableRate' } }),
      restOfLines('Contract', 'LCSellContract', { open: '04' }),
    ],
    also: acceptedAtOnce,
  },
  XSDelivery: {
    ...storyOf('XSDelivery'),
    ...bill(
      '销售送货单',
      'Delivery',
      '待提交 待出库 已完成',
      `BillingTypeCode DeliveryModeCode ${terms} WareHouseCode OrderCode ContractCode ContractMainID ${transport}`,
      'BillingTypeCode DeliveryModeCode WareHouseCode',
    ),
    cites: [restOfLines('Order', 'XSSellOrder')],
  },
  XSReject: {
    ...storyOf('XSReject'),
    ...bill(
      '销售退货单',
      'Reject',
      '待提交 待处理 已完成',
      `BillingTypeCode DeliveryModeCode WareHouseCode OrderCode ContractCode ContractMainID DeliveryCode
        ReturnReason ReturnSourceCode`,
      'BillingTypeCode DeliveryModeCode WareHouseCode',
    ),
    open: '02 03',
    cites: [
      restOf('Delivery', 'XSDelivery', { open: '03', closed: true }),
      restOf('Order', 'XSSellOrder', { open: '04 05', closed: true }),
    ],
  },
  XSReturning: {
    ...storyOf('XSReturning'),
    ...bill(
      '销售退回单',
      'Returning',
      '待提交 待卸货 已完成 已关闭',
      `BillingTypeCode ${terms} WareHouseCode OrderCode ContractCode RejectCode FeedHandleCode TrafficUnitCode
        TrafficNumber TrafficPaymentCode ${transport} ${sellerReach}`,
      'BillingTypeCode WareHouseCode',
    ),
    open: '02 03',
    cites: [
      restOf('Reject', 'XSReject', {
        lineTakes: {
          SellOrderMainID: 'OrderMainID',
          SellOrderSubID: 'OrderSubID',
          SellOrderCode: 'OrderCode',
        },
      }),
    ],
  },
  XSUnloading: {
    ...storyOf('XSUnloading'),
    ...bill(
      '退货卸货单',
      'Unloading',
      '待提交 待入库 已完成 已关闭',
      `BillingTypeCode ${terms} WareHouseCode OrderCode ContractCode RejectCode ReturningCode TrafficUnitCode
        TrafficNumber TrafficPaymentCode ${transport} ${sellerReach}`,
      'BillingTypeCode WareHouseCode',
    ),
    cites: [restOf('Returning', 'XSReturning')],
  },
  XSSellOut: record('XSSellOut', '销售出库单', '待审核 待过账 待开票 待收款', 'DeliveryCode'),
  XSSellExit: record('XSSellExit', '销售退库单', '待审核 待过账 待开票', 'RejectCode'),
}

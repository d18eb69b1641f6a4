/*
 * Makes up the sales that the demo's documents tell of, and hands out `storyOf`, by which each
 * kind of bill gets its share. For one sale `saleOf` draws the customer, seller, goods and what is
 * sent back; `contentOf` then derives each document from that same sale, so quantities, prices and
 * references agree along the chain. The order of the keys in `documents` carries meaning: it
 * decides which documents come before another and which ones are returns.
 */
import type { Row } from '../../answers.ts'
import { oneOfEach, amountOf, tell, workIn, type Course } from '../../bills/story.ts'
import { texts } from '../../data.ts'
import { goodsRow, lists, type Item } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { random } from '../../random.ts'

/** What the firm sells, from an offer or a contract to the invoice, and what customers send back of it. */
const documents = {
  XSQuote: ['XSBJ', 0],
  LCSellContract: ['XSHT', 2],
  XSSellOrder: ['XSDD', 3],
  XSDelivery: ['XSSH', 9],
  XSSellOut: ['XSCK', 10],
  XSReject: ['XSTH', 15],
  XSReturning: ['XSTT', 17],
  XSUnloading: ['XSXH', 19],
  XSSellExit: ['XSTK', 20],
} as const
type Document = keyof typeof documents

/**
 * Each line is one course that a sale can take, with a state for each document in the order of
 * `documents` and a dash for one it goes without. '03 - 04 03 03' has a quote, no contract, then
 * an order, a delivery and a record of goods sent; nothing comes back.
 */
const stages = [
  '01',
  '02',
  '02',
  '03 - 04 03 03',
  '- 01',
  '- 02',
  '03 - 01',
  '03 - 02',
  '03 - 03',
  '- 03',
  '- 04',
  '- 04 03',
  '03 - 03 01',
  '03 - 04 03 04',
  '03 - 03 02 01',
  '03 - 03 02 02',
  '- 04 04 03 04 01',
  '04',
  '03 - 04 03 04 02',
  '03 05 04 03 03',
  '03 - 04 03 04 03 01',
  '03 - 04 03 04 03 02',
  '03 - 04 03 04 03 03 01',
  '03 - 04 03 04 03 03 02 01',
  '03 - 04 03 04 03 03 03 02',
  '- 05 04 03 04 03 03 03 03',
  '03 - 04 03 04 03 04',
  '03 - 04 03 04 03 03 04',
  '03 - 05 03 04',
]

/** The words with which later documents begin the keys by which they name an earlier one. */
const words: Partial<Record<Document, string[]>> = {
  XSQuote: ['Quote'],
  LCSellContract: ['Contract'],
  XSSellOrder: ['Order', 'SellOrder'],
  XSDelivery: ['Delivery'],
  XSReject: ['Reject'],
  XSReturning: ['Returning'],
}
/**
 * String keys keep the order they were written in, and both `isReturn` and `earlier` compare
 * places in this list. A new document has to be put where it belongs in the chain.
 */
const names = Object.keys(documents) as Document[]
/** From there on documents are about what comes back. */
const isReturn = (document: Document) => names.indexOf(document) >= names.indexOf('XSReject')

/** The warehouse writes it, and its keeper signs. */
const isStockBill = (document: Document) => document === 'XSSellOut' || document === 'XSSellExit'

const PIECES = [2, 5, 8, 10, 20, 30]
/**
 * Read by position in `saleOf`: code, name, phone, vehicle.
 */
export const drivers = [
  ['S01', '范师傅', '13900008121', '苏E·8K216'],
  ['S02', '乌力吉', '13900008377', '苏E·3M590'],
  ['S03', '汪海涛', '13900008590', '沪A·D7712'],
]

type Sale = ReturnType<typeof saleOf>

function saleOf(course: Course<Document>, place: number) {
  const chances = random(`sells ${place}`)
  const { one, whole, likely } = chances
  const customer = one(lists.Customer!)
  // Seller and business type follow from the customer's place in the list, so a customer keeps the
  // same ones in every sale. With three sellers, the customer at index 7 has the one at 7 % 3 = 1.
  const turn = lists.Customer!.indexOf(customer)
  const [sellers, units] = [workIn('销售部'), lists.BusinessType!]
  const [seller, unit] = [sellers[turn % sellers.length]!, units[turn % units.length]!]
  const keepers = workIn('仓储部')
  const [DriverCode, DriverName, DriverPhoneCode, VehicleCode] = one(drivers)
  const terms = ['SellType', 'BillingType', 'DeliveryMode', 'PaymentTerm', 'TransferWay', 'Settle']

  // By turns, so that a few orders tell of all that the firm makes.
  const made = lists.OwnMake!
  // A sale has at most three lines and starts four goods after the one before it, so neighbours
  // share none until the list wraps round. Sale 2 begins with the goods at index 8.
  const bought = Array.from({ length: whole(1, 3) }, (_, line) => made[(place * 4 + line) % made.length]!)

  // Here `place` is the line's index within the sale and hides the sale's own `place`.
  function lineOf(goods: Item, place: number) {
    const row = goodsRow(goods)
    const [rate, SellingPrice] = [Number(row.UnitBaseRate), Number(row.InTaxPrice)]
    // Goods that are packed sell in full packs: a rate of 25 gives 25, 50 and so on up to 150.
    // Others take one of PIECES.
    const quantity = rate > 1 ? rate * whole(1, 6) : one(PIECES)
    const discount = one([0, 0, 3, 5, 10])
    const known = {
      ...row,
      MaterialPropertyCode: row.MatInCode,
      ProductNumber: row.IsBatchManage ? course.dateOf('XSSellOrder').replaceAll('-', '').slice(2) + 'A' : '',
      SellingPrice,
      ...{ FavorableRate: discount, DiscountRate: discount },
      RecentQuotePrice: SellingPrice,
      RecentSellPrice: rounded(SellingPrice * 0.98),
      DeliveryDays: one([10, 15, 30]),
      DeliveryDate: course.dateOf('XSDelivery'),
      InspectResultCode: one(lists.InspectResult!).code,
      RemarkSub: likely(0.2) ? one(texts.Remark!) : '',
    }
    // A price of 200 with a discount of 5 becomes 190. At most a quarter of the quantity, rounded
    // up, comes back, so never more than was sold. The first line always has some, which keeps the
    // return documents from being empty.
    return {
      place: String(place + 1),
      goods: known as Row,
      price: rounded(SellingPrice * (1 - discount / 100)),
      quantity,
      // Something of the first goods always comes back, if anything does.
      sentBack: !place || likely(0.3) ? whole(1, Math.ceil(quantity / 4)) : 0,
    }
  }

  // The id, states and numbers that `contentOf` reads come in with `course`. The list of
  // warehouses has to hold one named 成品库, or no sale can be built.
  return {
    ...course,
    keeper: keepers[place % keepers.length]!,
    header: {
      ...customer.more,
      ...{ BaccCode: customer.code, SupplierCode: customer.code },
      ...{ PersonCode: seller.code, CountermanCode: seller.code, DeptCode: seller.more.DeptCode },
      ...{ BusinessTypeID: unit.code, ...unit.more },
      ...oneOfEach(terms, chances),
      WareHouseCode: lists.WareHouse!.find(({ name }) => name === '成品库')!.code,
      ProjectCode: likely(0.4) ? one(lists.Project!).code : '',
      ...{ DriverCode, DriverName, DriverPhoneCode, VehicleCode },
      TrafficPaymentCode: one(['到付', '寄付月结']),
      ReturnReason: one(['规格不符', '运输途中磕碰', '试车噪声超标，要求返厂检修']),
      Remark: one(texts.Remark!),
    } as Row,
    lines: bought.map(lineOf),
  }
}

/** The documents before one; `keys` tells by which keys it names them. */
const earlier = ({ states }: Sale, document: Document, keys: (word: string, earlier: Document) => Row): Row =>
  Object.assign(
    {},
    ...names
      .slice(0, names.indexOf(document))
      .filter(name => states[name])
      .flatMap(name => (words[name] ?? []).map(word => keys(word, name))),
  ) as Row

/** What comes back is put on the scales; machines take up no water. */
const weighed = (weight: number) => ({
  ...{ NetWeightQuantity: weight, ComWeightQuantity: weight },
  ...{ NetMoistureRate: 0, ComMoistureRate: 0 },
})

function contentOf(document: Document, sale: Sale) {
  const { id, states, codeOf, header, lines, keeper } = sale
  const back = lines.filter(({ sentBack }) => sentBack)
  const SubTable = (isReturn(document) ? back : lines).map(line => ({
    ...amountOf(line.goods, isReturn(document) ? line.sentBack : line.quantity, line.price),
    ...(isReturn(document) && { ...weighed(line.sentBack), IsInspect: line === back[0], IsPresent: false }),
    ProjectCode: header.ProjectCode,
    ...earlier(sale, document, (word, name) => ({
      [word + 'MainID']: id,
      [word + 'SubID']: isReturn(name) ? String(back.indexOf(line) + 1) : line.place,
      [word + 'Code']: codeOf(name),
    })),
  }))
  // Gives the header an empty number for each word, so that the keys are there even when no such
  // document came before; `earlier` is spread afterwards and fills in the real ones.
  const numbers = names.flatMap(name => (words[name] ?? []).map(word => [word + 'Code', '']))
  return {
    header: {
      ...{ ContractMainID: '', ReturnSourceCode: '' },
      // Some goods come back because somebody has complained.
      FeedHandleCode: states.XSReturning && Number(id) % 2 ? codeOf('XSReject').replace('XSTH', 'KHFK') : '',
      ...(Object.fromEntries(numbers) as Row),
      ...earlier(sale, document, (word, name) => ({ [word + 'Code']: codeOf(name) })),
      ...(isStockBill(document) && { PersonCode: keeper.code }),
    },
    tables: { SubTable },
  }
}

export const { storyOf } = tell({ documents, stages, ofEach: 4, dealOf: saleOf, contentOf })

/*
 * Makes up the purchasing history of the demo firm as a series of deals, each seen through up to
 * seven kinds of documents. For a deal, purchaseOf draws supplier, people, goods, prices and
 * refusals once, and the functions in contents then word each document from that one Purchase, so
 * quantities and money agree between them. How far a deal has got is read from its states, which
 * decide what the documents report as ordered, stocked, invoiced or paid. The tables and functions
 * are handed to tell, whose result provides storyOf and the deals that stockedBefore gives out.
 */
import type { Content } from '../../firm.ts'
import type { Row } from '../../answers.ts'
import { sumOf } from '../../bills/shapes.ts'
import { amountOf, by, oneOfEach, tell, workIn, type Course } from '../../bills/story.ts'
import { texts } from '../../data.ts'
import { goodsRow, lists, type Item } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { daysAgo, random } from '../../random.ts'

/** What the firm buys, from a requisition to the goods in stock. */
const documents = {
  CGRequisite: ['QGSQ', 0],
  CGPlanning: ['CGJH', 1],
  CGBuyOrder: ['CGDD', 3],
  CGRewinding: ['CGSL', 9],
  CGInspect: ['CGZJ', 10],
  CGStockIn: ['CGRK', 11],
  CGStockExit: ['CGTK', 13],
} as const
/**
 * The keys of documents drive the types: a document added there has to get its entry in contents
 * too, or the Record no longer compiles.
 */
type Document = keyof typeof documents

/**
 * The codes of a row follow the order of the keys in documents, so the last row has CGBuyOrder at
 * 05 and CGStockIn at 04. No row has a seventh code, because purchaseOf itself decides whether
 * there is a CGStockExit.
 */
const stages = [
  '01',
  '02',
  '03 01',
  '03 02',
  '03 03 01',
  '03 03 02',
  '03 03 03',
  '03 03 03',
  '03 03 03 01',
  '03 03 03 02',
  '03 03 03 02 01',
  '03 03 03 03 02',
  '04 04 04 04 02 01',
  '04 04 04 04 02 02',
  '04 04 04 04 02 03',
  '04 04 04 04 02 04',
  '05 04 05 04 02 04',
]

/**
 * Derived from what purchaseOf returns, so a field added there is at once known to the functions
 * in contents.
 */
type Purchase = ReturnType<typeof purchaseOf>

function purchaseOf({ states, dateOf, ...course }: Course<Document>, place: number) {
  const chances = random(`purchase ${place}`)
  const { one, whole, likely } = chances
  const supplier = one(lists.Supplier!)
  // The supplier's position picks both the business unit and the buyer, so a supplier has the same
  // two in every deal. With three units, the supplier at position 7 gets the unit at position 1.
  // The supplier balances group by these codes and would split one supplier into several accounts
  // if they were drawn freely.
  const turn = lists.Supplier!.indexOf(supplier)
  const [buyers, units] = [workIn('采购部'), lists.BusinessType!]
  const unit = units[turn % units.length]!
  const terms = ['PurchaseType', 'SupplyBranch', 'ExecutionType', 'BillingType', 'PaymentTerm', 'TransferWay']
  const chosen = oneOfEach([...terms, 'Settle', 'InspectMethod', 'WareHouse'], chances)

  function lineOf(goods: Item, place: number) {
    const row = goodsRow(goods)
    const rate = Number(row.UnitBaseRate)
    // Goods with a visual unit are bought in whole multiples of their rate: a rate of 12.5 drawn
    // three times gives 37.5. Without a rate the quantity is a plain whole number, which keeps it
    // from becoming zero.
    const quantity = row.IsExistVisualUnit && rate ? rounded(rate * whole(1, 6), 4) : whole(2, 40)
    // The price stays within six percent of the list price: 200 with a draw of 95 gives 190.
    const price = rounded((Number(row.PurchasePrice) * whole(94, 106)) / 100)
    // The batch is the receiving date without its century and dashes, plus a letter: 2031-04-09
    // gives 310409A.
    const batch = row.IsBatchManage ? dateOf('CGRewinding').replaceAll('-', '').slice(2) + 'A' : ''
    // Only quantities above 9 can have refusals, and at most 3 are refused, so something is left
    // to accept on every line.
    const refused = quantity > 9 && likely(0.3) ? whole(1, 3) : 0
    const RemarkSub = likely(0.2) ? one(texts.Remark!) : ''
    return {
      place: String(place + 1),
      goods: { ...row, ProductNumber: batch, RemarkSub } as Row,
      quantity,
      price,
      refused,
      accepted: rounded(quantity - refused, 4),
    }
  }
  const goods = lists.Material!.filter(item => !lists.OwnMake!.includes(item))
  // The same goods may be drawn twice and the set drops the repeat, so four draws can end in fewer
  // than four lines, but no goods appear twice in a deal.
  const bought = new Set(Array.from({ length: whole(1, 4) }, () => one(goods)))
  const lines = [...bought].map(lineOf)
  // What has been refused goes back once the rest is in stock.
  if (states.CGStockIn && lines.some(({ refused }) => refused)) states.CGStockExit = one(['01', '02', '03'])

  // A state for CGStockExit has by now been written into the very object that came with the
  // course, so whoever else holds that object sees the return as well. In header the later spreads
  // win, so the codes of the unit and the chosen terms replace fields of the same name from the
  // supplier.
  return {
    ...course,
    states,
    dateOf,
    applicant: one(lists.Person!),
    buyer: buyers[turn % buyers.length]!,
    keeper: one(workIn('仓储部')),
    header: {
      ...supplier.more,
      BaccCode: supplier.code,
      BusinessTypeID: unit.code,
      ...unit.more,
      ...chosen,
      ProjectCode: likely(0.4) ? one(lists.Project!).code : '',
      Remark: one(texts.Remark!),
    } as Row,
    lines,
    /** The part of its invoice that has been paid. */
    paid: states.CGBuyOrder === '05' ? 1 : states.CGStockIn === '04' ? one([0, 0.5]) : 0,
  }
}

/**
 * PurchaseMoney repeats the amount including tax. The stock bills sum it, so what is owed to a
 * supplier includes tax too.
 */
function amount({ goods, price }: Purchase['lines'][number], quantity: number): Row {
  const row = amountOf(goods, quantity, price)
  return { ...row, PurchasePrice: price, PurchaseMoney: row.InTaxMoney }
}

const handledBy = (person: Item): Row => ({ ...by(person), CountermanCode: person.code })
const appliedBy = ({ applicant }: Purchase) => by(applicant, 'Apply')

/** What the documents say, each in its own words. */
const contents: Record<Document, (purchase: Purchase) => Content> = {
  // The requisition shows how far its lines have come: planned and ordered count in full, but
  // stocked counts only what was accepted. On a closed requisition the refused part is what was
  // closed, so 20 asked for with 2 refused reads 18 stocked and 2 closed.
  CGRequisite({ lines, states, applicant, header, dateOf }) {
    const closed = states.CGRequisite === '05'
    return {
      header: handledBy(applicant),
      tables: {
        SubTable: lines.map(line => ({
          ...amount(line, line.quantity),
          RequireDate: dateOf('CGStockExit'),
          SellOrderCode: header.ProjectCode ? `XSDD${line.place}207` : '',
          EPlanningQuantity: states.CGPlanning ? line.quantity : 0,
          EContractQuantity: 0,
          EOrderQuantity: states.CGBuyOrder ? line.quantity : 0,
          EInOutQuantity: states.CGStockIn ? line.accepted : 0,
          ECloseQuantity: closed ? line.refused : 0,
          ClosedownFlag: closed,
        })),
      },
    }
  },

  CGPlanning(purchase) {
    const { lines, buyer, header, codeOf, dateOf } = purchase
    const planned = lines.map(line => ({
      ...amount(line, line.quantity),
      RequireDate: dateOf('CGStockExit'),
      BaccCode: header.BaccCode,
      ProjectCode: header.ProjectCode,
    }))
    // Both tables come from the same planned rows, and their order is that of lines, which is why
    // RequisiteTable can look up price and quantity by place.
    return {
      header: handledBy(buyer),
      tables: {
        SubTable: planned,
        RequisiteTable: planned.map((line, place) => {
          const { price, quantity } = lines[place]!
          // The price includes 13 percent tax: 113 becomes 100, and a quantity of 3 gives
          // NoTaxMoney 300. The unit price is rounded first, so the money matches the price shown.
          const NoTaxPrice = rounded(price / 1.13)
          return {
            ...line,
            NoTaxPrice,
            NoTaxMoney: rounded(NoTaxPrice * quantity),
            RequisiteCode: codeOf('CGRequisite'),
            SupplyBranchCode: header.SupplyBranchCode,
          }
        }),
      },
    }
  },

  CGBuyOrder(purchase) {
    const { lines, buyer, states, header, dateOf, paid } = purchase
    const ordered = lines.map(line => {
      // Inside this callback the name hides the function stocked further down.
      const stocked = states.CGStockIn ? line.accepted : 0
      // Invoices exist once the receipt has state 04, and payment is a share of the invoiced
      // money. With 10 accepted at 25.5 and paid at 0.5, 255 is invoiced and 127.5 paid.
      const invoiced = states.CGStockIn === '04' ? stocked : 0
      const money = rounded(invoiced * line.price)
      return {
        ...amount(line, line.quantity),
        ...appliedBy(purchase),
        ProjectCode: header.ProjectCode,
        DeliveryDate: dateOf('CGRewinding'),
        IsInspect: !!line.goods.IsBatchManage,
        EStockQuantity: stocked,
        EInvoiceQuantity: invoiced,
        EInvoiceMoney: money,
        EPayingApplyMoney: rounded(money * paid),
        EPayingPaymentMoney: rounded(money * paid),
        ClosedownFlag: states.CGBuyOrder === '05',
      }
    })
    // The header totals are summed from the finished lines, so they cannot drift from them.
    return {
      header: {
        ...handledBy(buyer),
        OrderMoney: sumOf(ordered, 'InTaxMoney'),
        EInvoiceMoney: sumOf(ordered, 'EInvoiceMoney'),
        EApplyMoney: sumOf(ordered, 'EPayingApplyMoney'),
        EPaymentMoney: sumOf(ordered, 'EPayingPaymentMoney'),
      },
      tables: { SubTable: ordered },
    }
  },

  CGRewinding(purchase) {
    const { id, lines, buyer, states, header, codeOf } = purchase
    // Until the inspection has state 02 its outcome is unknown, so the quantities that can be
    // received or must go back stay 0.
    const inspected = states.CGInspect === '02'
    return {
      header: { ...handledBy(buyer), OrderCode: codeOf('CGBuyOrder') },
      tables: {
        SubTable: lines.map(line => ({
          ...amount(line, line.quantity),
          ...appliedBy(purchase),
          ProjectCode: header.ProjectCode,
          IsInspect: true,
          IsReferCreate: true,
          ...{ OrderMainID: id, OrderSubID: line.place, OrderCode: codeOf('CGBuyOrder') },
          ECanReceiveQuantity: inspected ? line.accepted : 0,
          EReceiveQuantity: states.CGStockIn ? line.accepted : 0,
          EMustReturnQuantity: inspected ? line.refused : 0,
          EReturnQuantity: states.CGStockIn ? line.refused : 0,
        })),
      },
    }
  },

  CGInspect({ id, lines, buyer, codeOf }) {
    // One id serves all documents of a deal, so the references below combine that id with the
    // place of the line.
    const [OrderCode, RewindingCode] = [codeOf('CGBuyOrder'), codeOf('CGRewinding')]
    return {
      header: { ...handledBy(buyer), OrderCode, RewindingCode },
      tables: {
        SubTable: lines.map(line => ({
          ...amount(line, line.quantity),
          CanReceiveQuantity: line.accepted,
          MustReturnQuantity: line.refused,
          InspectResultCode: line.refused ? '03' : '01',
          ...{ RewindingMainID: id, RewindingSubID: line.place, RewindingCode },
          ...{ OrderMainID: id, OrderSubID: line.place, OrderCode },
        })),
      },
    }
  },

  CGStockIn(purchase) {
    const { states, paid, codeOf } = purchase
    const { header, tables } = stocked(purchase, ({ accepted }) => accepted)
    // Invoice and payment are derived from the total of the accepted lines. Any invoice money
    // above 0 makes the supplier balance treat the receipt as invoiced.
    const money = Number(header.PayingPurchaseMoney)
    return {
      header: {
        ...header,
        EPayingPurchaseMoney: money,
        EPayingInvoiceMoney: states.CGStockIn === '04' ? money : 0,
        EPayingApplyMoney: rounded(money * paid),
        EPayingPaymentMoney: rounded(money * paid),
        RewindingCode: codeOf('CGRewinding'),
      },
      tables,
    }
  },

  CGStockExit(purchase) {
    const { header, tables } = stocked(purchase, ({ refused }) => refused)
    // The notice takes its number from the inspection code, with the four letters of the prefix
    // cut off and THT put in front.
    return { header: { ...header, ReturnNotifyCode: 'THT' + purchase.codeOf('CGInspect').slice(4) }, tables }
  },
}

/** What the warehouse has taken in, or sent back. */
function stocked(purchase: Purchase, quantityOf: (line: Purchase['lines'][number]) => number): Content {
  // Serves receipts and returns alike, with quantityOf choosing the accepted or the refused part.
  // Lines with quantity 0 are dropped, so a return lists just the goods that had refusals.
  const { lines, buyer, keeper, header, codeOf, dateOf } = purchase
  const [location] = lists.Location!.filter(({ more }) => more.WareHouseCode === header.WareHouseCode)
  const SubTable = lines
    .filter(line => quantityOf(line))
    .map(line => ({
      ...amount(line, quantityOf(line)),
      ...appliedBy(purchase),
      LocationCode: location?.code ?? '',
      ProjectCode: header.ProjectCode,
      ProductDate: line.goods.IsGuaranteePeriod ? dateOf('CGRequisite') : '',
      InvalidityDate: line.goods.IsGuaranteePeriod ? daysAgo(-300) : '',
    }))
  // PersonCode names the warehouse keeper and stands after the spread so that it prevails. The
  // buyer remains in CountermanCode, from which the supplier balance takes its PersonCode.
  return {
    header: {
      ...handledBy(buyer),
      PersonCode: keeper.code,
      PurchaseOrderCode: codeOf('CGBuyOrder'),
      PayingPurchaseMoney: sumOf(SubTable, 'PurchaseMoney'),
    },
    tables: { SubTable },
  }
}

/**
 * The functions in contents run when tell asks for a document, with the deal that purchaseOf
 * built.
 */
const told = tell({
  documents,
  stages,
  ofEach: 5,
  dealOf: purchaseOf,
  contentOf: (document, purchase) => contents[document](purchase),
})
export const { storyOf } = told

/**
 * Remembers by object identity which deals have been given out. It lives as long as the module and
 * is never emptied, so a deal is handed out once.
 */
const claimed = new Set<Purchase>()

/** Goods for which somebody has paid by hand, and which were in stock by a day: their stock bill. */
export function stockedBefore(day: string): Row | undefined {
  // States 03 and 04 pass the test; a deal without a receipt gives NaN, which is not above 2. Days
  // compare as text, which works because they are written year first.
  const purchase = told
    .deals()
    .find(
      purchase =>
        Number(purchase.states.CGStockIn) > 2 &&
        purchase.dateOf('CGStockIn') <= day &&
        !claimed.has(purchase),
    )
  if (!purchase) return undefined
  claimed.add(purchase)
  // The deal's header lacks the money, so the receipt is worded again to get the same total as on
  // the stock bill.
  const { id, header, codeOf, dateOf } = purchase
  const { PayingPurchaseMoney } = contents.CGStockIn(purchase).header
  const InOutCode = codeOf('CGStockIn')
  return {
    ...header,
    ...{ InOutMainID: id, InOutCode, BillDate: dateOf('CGStockIn'), PayingPurchaseMoney },
  }
}

/*
 * Answers questions about purchasing from the firm's order, receipt and return bills: recent
 * prices, the orders behind one price, and supplier balances. The price queries flatten bills into
 * lines and take the first match as the latest, so they depend on the order in which the book
 * keeps its bills. The balance query turns posted receipts and returns into signed entries, groups
 * these into accounts and sums them around a start date. Nothing is stored here; the answers are
 * worked out anew from the bills at every call.
 */
import type { Firm } from '../../firm.ts'
import { Refusal, text, type Answer, type Row } from '../../answers.ts'
import { search } from '../../bills/search.ts'
import { sumOf } from '../../bills/shapes.ts'
import { goodsOf, goodsRow, itemOf, lists, named } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { daysAgo } from '../../random.ts'

/** What the purchasers look up; all of it follows from their orders and from what has been taken in. */

/** The lines of all bills of a kind, each with its bill's header, the latest first. */
function linesIn(controller: string, firm: Firm): Row[] {
  const { bills, lineRows } = firm.book(controller)
  return bills.flatMap(lineRows).map(({ row }) => row)
}

const isOf = (goods: unknown, company: unknown) => (row: Row) =>
  row.MatInCode === goods && row.CompanyID === company

/** What goods have cost each company of late. */
export function purchasePrices(body: Row, firm: Firm): Answer {
  const [orders, receipts] = [linesIn('CGBuyOrder', firm), linesIn('CGStockIn', firm)]
  const rows = lists.Material!.flatMap(item =>
    lists.Company!.map(({ code }) => {
      // The first match is the latest line, because linesIn keeps the order of the bills. Where a
      // company has no order or receipt for the goods, the optional chaining below leaves price
      // and date undefined.
      const its = isOf(item.more.MatInCode, code)
      const [order, receipt] = [orders.find(its), receipts.find(its)]
      return named({
        ...goodsRow(item),
        CompanyID: code,
        HighPurchasePrice: rounded(Number(item.more.PurchasePrice) * 1.1),
        ...{ RecentQuotePrice: order?.InTaxPrice, RecentQuoteDate: order?.BillDate },
        ...{ RecentOrderPrice: order?.InTaxPrice, RecentOrderDate: order?.BillDate },
        ...{ RecentClinchPrice: receipt?.PurchasePrice, RecentClinchDate: receipt?.BillDate },
      })
    }),
  )
  return search(rows, body)
}

/** Who has delivered some goods to a company, and at which price; they are named as "10101,01". */
export function priceHistory({ id }: Row, firm: Firm): Answer {
  const [goods, company] = text(id).split(',').map(text)
  const item = goodsOf(goods)
  if (!item || !itemOf('CompanyID', company)) throw new Refusal(`没有“${text(id)}”的采购价格`)
  const SubTable = linesIn('CGBuyOrder', firm).filter(isOf(goods, company))
  return { code: 200, data: { MainTable: [goodsRow(item)], SubTable } }
}

const DAYS_TO_PAY = 100

/** What has been posted, as the supplier's account has it. */
function entriesIn(controller: string, firm: Firm): Row[] {
  const { bills, headerRow } = firm.book(controller)
  // Returns count against receipts: 120 sent back becomes owed -120 and, with nothing paid, open
  // -120, so plain sums net the two.
  const sign = controller === 'CGStockExit' ? -1 : 1
  return bills
    .filter(({ state }) => state >= '03')
    .map(headerRow)
    .map(row => {
      const owed = sign * Number(row.PayingPurchaseMoney)
      const paid = Number(row.EPayingPaymentMoney ?? 0)
      const invoiced = Number(row.EPayingInvoiceMoney ?? 0) > 0
      return { ...row, PersonCode: row.CountermanCode, owed, paid, open: rounded(owed - paid), invoiced }
    })
}

/** What the firm owes each supplier. */
export function supplierBalances({ billDateStart, billDateEnd, ...body }: Row, firm: Firm): Answer {
  // Both dates are taken out of the body, so search does not get them as conditions. Without an
  // end date the period runs to today.
  const [from, to] = [text(billDateStart), text(billDateEnd) || daysAgo(0)]
  const entries = [...entriesIn('CGStockIn', firm), ...entriesIn('CGStockExit', firm)].filter(
    ({ BillDate }) => text(BillDate) <= to,
  )
  // An account is one supplier with one purchaser, company and business unit; a change in one of
  // the four codes opens another row.
  const accountOf = (row: Row) => [row.BaccCode, row.CountermanCode, row.CompanyID, row.BusinessTypeID].join()
  const accounts = [...new Set(entries.map(accountOf))].map(account => {
    const own = entries.filter(row => accountOf(row) === account)
    const earlier = own.filter(({ BillDate }) => text(BillDate) < from)
    const now = own.filter(row => !earlier.includes(row))
    const invoiced = own.filter(row => row.invoiced)
    // The sums must tie up: EndMoney is StartMoney plus PayablesMoney less HedgingMoney less
    // PaymentMoney. With 500 open before, 300 received, 40 returned and 100 paid, 660 stays open.
    // EndMoney also splits into DyeingPayablesMoney and EstimateMoney, by whether an entry is
    // invoiced.
    return {
      ...own[0],
      StartMoney: sumOf(earlier, 'open'),
      PayablesMoney: sumOf(
        now.filter(({ owed }) => (owed as number) > 0),
        'owed',
      ),
      PaymentMoney: sumOf(now, 'paid'),
      EffaceMoney: 0,
      HedgingMoney: -sumOf(
        now.filter(({ owed }) => (owed as number) < 0),
        'owed',
      ),
      EndMoney: sumOf(own, 'open'),
      DyeingPayablesMoney: sumOf(invoiced, 'open'),
      EstimateMoney: sumOf(
        own.filter(row => !row.invoiced),
        'open',
      ),
      DyeingPaymentMoney: 0,
      DyeingOverdueMoney: sumOf(
        invoiced.filter(({ BillDate }) => text(BillDate) < daysAgo(DAYS_TO_PAY)),
        'open',
      ),
    }
  })
  return search(accounts, body)
}

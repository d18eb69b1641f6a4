/*
 * Answers the salespeople's look-ups of goods, stock and what customers owe. No balance is stored:
 * `accountOf` draws a customer's entries, `customerBalances` adds them up through `owed` for the
 * dates asked for, and `search` gets the finished rows with the rest of the request. Dates are
 * compared as text throughout, so `daysAgo` and `daysAfter` have to give a form that sorts by
 * time.
 */
import type { Module } from '../../firm.ts'
import { text, type Answer, type Row } from '../../answers.ts'
import { search } from '../../bills/search.ts'
import { sumOf } from '../../bills/shapes.ts'
import { goodsRow, lists, named } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { daysAfter, daysAgo, random } from '../../random.ts'
import { stockOfGoods } from '../../stock.ts'
import { customers } from './customers.ts'

/** What the salespeople look up before they promise something. */

/** All goods, as each company has them. */
const goodsOfCompanies = (body: Row): Answer =>
  search(
    lists.Material!.flatMap(item =>
      lists.Company!.map(({ code }) => named({ ...goodsRow(item), CompanyID: code })),
    ),
    body,
  )

/** A sale is invoiced within this time, and to be paid within the other. */
const DAYS_TO_INVOICE = 25
/**
 * Both times run from the day of the sale, so what counts as overdue is also part of what counts
 * as invoiced.
 */
const DAYS_TO_PAY = 90

/** What has changed a customer's account, and for which sale; money that comes ahead is for none. */
interface Entry extends Row {
  BillDate: string
  soldOn?: string
}

const owed = (entries: Entry[]) =>
  rounded(
    sumOf(entries, 'ReceivableMoney') -
      sumOf(entries, 'InceptMoney') -
      sumOf(entries, 'EffaceMoney') -
      sumOf(entries, 'HedgingMoney'),
  )

function accountOf(customer: unknown): Entry[] {
  const { whole, likely } = random('account ' + text(customer))
  const sales = Array.from({ length: whole(2, 9) }, (_, turn): Entry[] => {
    // Turns lie 24 days apart and the draw adds at most 20, so sales never overlap: turn 2 falls
    // 49 to 68 days back.
    const soldOn = daysAgo(turn * 24 + whole(1, 20))
    const money = whole(200000, 9000000) / 100
    const entries: Entry[] = [{ BillDate: soldOn, soldOn, ReceivableMoney: money }]
    const paidOn = daysAfter(soldOn, whole(30, 170))
    // Some goods go back; of what is left the odd cents are not asked for.
    const HedgingMoney = likely(0.15) ? rounded(money / 10) : 0
    if (HedgingMoney) entries.push({ BillDate: daysAfter(soldOn, 1), soldOn, HedgingMoney })
    const left = rounded(money - HedgingMoney)
    // One payment settles the whole sale. Of 5000.40 with 500.04 sent back, 4500.36 is left: 4500
    // is paid, 0.36 is waived, and `owed` comes to nothing.
    const InceptMoney = Math.floor(left)
    entries.push({ BillDate: paidOn, soldOn, InceptMoney, EffaceMoney: rounded(left - InceptMoney) })
    return entries
  })
  const ahead = likely(0.3) ? [{ BillDate: daysAgo(whole(1, 60)), InceptMoney: whole(5, 60) * 1000 }] : []
  return [...sales.flat(), ...ahead]
}

/** What the customers owe the firm. */
function customerBalances({ billDateStart, billDateEnd, ...body }: Row): Answer {
  const [from, to] = [text(billDateStart), text(billDateEnd) || daysAgo(0)]
  const today = daysAgo(0)
  const rows = customers()
    .filter(({ item }) => lists.Customer!.includes(item))
    .map(({ item, header }) => {
      // A payment can be drawn for a day still to come, so today is a limit even when the end date
      // asked for is later.
      const entries = accountOf(item.code).filter(({ BillDate }) => BillDate <= to && BillDate <= today)
      const now = entries.filter(({ BillDate }) => BillDate >= from)
      const soldBefore = (days: number) =>
        entries.filter(({ soldOn }) => soldOn && daysAfter(soldOn, days) < to)
      const invoiced = owed(soldBefore(DAYS_TO_INVOICE))
      // `owed` has already taken this money off, so EstimateMoney adds it back. With 1000 open on
      // an old sale, 400 on a new one and 500 paid ahead, EndMoney is 900 and EstimateMoney 900 +
      // 500 - 1000 = 400, which is the new sale.
      const ahead = sumOf(
        entries.filter(({ soldOn }) => !soldOn),
        'InceptMoney',
      )
      const { PersonCode, BusinessTypeID, CompanyID } = header
      const sums = ['ReceivableMoney', 'InceptMoney', 'EffaceMoney', 'HedgingMoney']
      return named({
        ...{ BaccCode: item.code, PersonCode, CountermanCode: PersonCode, BusinessTypeID, CompanyID },
        StartMoney: owed(entries.filter(({ BillDate }) => BillDate < from)),
        ...Object.fromEntries(sums.map(field => [field, sumOf(now, field)])),
        EndMoney: owed(entries),
        DyeingReceivableMoney: invoiced,
        EstimateMoney: rounded(owed(entries) + ahead - invoiced),
        DyeingInceptMoney: ahead,
        DyeingOverdueMoney: owed(soldBefore(DAYS_TO_PAY)),
      })
    })
  return search(rows, body)
}

export const queries: Module['calls'] = {
  '/XSMaterialStatus/getList': goodsOfCompanies,
  '/XSMaterialStatus/InventoryQuery': stockOfGoods,
  '/XSCustomerBalance/getList': customerBalances,
}

import { isBlank } from '../lib/numbers'
import { ask, codeOf, refusalOf, Refused, succeeded, textOf, type Row } from '../lib/server'
import type { Effect, Field, Line, Values } from '../kit'

/** What the server knows of goods that a customer is offered. */
const known = ['AvailableStock', 'InPurchaseQuantity', 'RecentQuotePrice', 'RecentSellPrice']

interface Priced {
  sellingPrice: Field
  discount: Field
  price: Field
}

/**
 * Asks what is in stock of the goods, what they cost lately, and their standard price. Another customer has
 * other prices, for all goods, and a former one his own again; else lines keep the price that they have been given, or
 * that the user typed.
 */
export function standardPrices(path: string, { sellingPrice, discount, price }: Priced): Effect['does'] {
  const prices = [sellingPrice.key, price.key]
  /** The customers for whom the lines of each form have been priced. */
  const customers = new WeakMap<Row, unknown>()
  const none = Object.fromEntries(['PricedFor', ...known, ...prices].map(key => [key, '']))

  return async ({ values, tables: [table], seenFirst }) => {
    const { BaccCode } = values
    const lines = [...(table?.lines ?? [])]
    /** Lines note for whom they are priced: unsaved ones come back without the bill's header. */
    const isPriced = ({ row, filled = {} }: Line) =>
      (!!BaccCode && row.PricedFor === BaccCode) || prices.some(key => key in filled)
    const former = customers.get(values)
    customers.set(values, BaccCode)
    if (!table || !lines.length) return

    // Nobody is offered what another customer pays, whatever the server answers, and whenever.
    if (former !== BaccCode)
      for (const line of lines) {
        const { row, still, filled } = line
        for (const key of prices) delete filled?.[key]
        const PricedFor = row.PricedFor || former
        if (!PricedFor || isPriced(line)) continue
        // Should he be chosen again, his prices are, too.
        if (!isBlank(row[price.key])) {
          const his = prices.map(key => [key, row[key] ?? ''])
          still[`for ${PricedFor}`] = { PricedFor, ...Object.fromEntries(his) }
        }
        table.write(line, { ...none, ...(still[`for ${BaccCode}`] as Values) })
      }
    const told = await recentPrices(path, lines, values)
    // Prices are agreed with each customer.
    if (values.BaccCode !== BaccCode) return
    for (const line of lines) {
      const figures = told.get(codeOf(line.row.MatInCode))
      if (!figures) continue
      for (const key of known) line.row[key] = textOf(figures[key])
      const isToStay = isPriced(line)
      // Also where a price has been typed: unsaved lines that come back no longer tell that.
      table.write(line, { PricedFor: BaccCode ?? '' })
      if (isToStay) continue
      const standard = textOf(figures.StandardSellingPrice)
      seenFirst('价格')
      table.write(line, { [sellingPrice.key]: standard })
      // Without a discount the price does not follow by itself.
      if (isBlank(line.row[discount.key])) table.write(line, { [price.key]: standard })
    }
  }
}

/** By the goods' code. */
async function recentPrices(path: string, lines: Line[], { BaccCode, PersonCode }: Row) {
  const data = lines.map(({ row }, place) => ({
    iRowNumber: place + 1,
    MaterialPropertyCode: row.MatInCode,
  }))
  const MatInCode = JSON.stringify({ title: '', data })
  const answer = await ask(path, ({ dbName, userName }) => ({
    dbName,
    userName,
    MatInCode,
    BaccCode,
    PersonCode,
  }))
  const rows = answer.data?.AvailableSellPriceTable
  if (Array.isArray(rows)) return new Map(rows.map(row => [codeOf(row.MatInCode), row]))
  throw succeeded(answer) ? new Refused(answer, true, '服务器没有给出价格') : refusalOf(answer)
}

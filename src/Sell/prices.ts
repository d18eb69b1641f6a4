import { isBlank } from '../lib/numbers'
import { ask, codeOf, refusalOf, Refused, succeeded, textOf, type Row } from '../lib/server'
import type { Effect, Field, Line } from '../kit'
import { agreed } from './sales'

/** What the server knows of goods that a customer is offered: what he paid lately, and how much there is. */
const recent = ['RecentQuotePrice', 'RecentSellPrice']
const known = ['AvailableStock', 'InPurchaseQuantity', ...recent]

/** The customer for whom a line is priced. */
export const pricedFor = agreed({ key: 'PricedFor', label: '', unsent: true })

interface Priced {
  sellingPrice: Field
  discount: Field
  price: Field
}

/**
 * Asks what is in stock of the goods, what they cost lately, and their standard price. Another customer has
 * other prices, for all goods; else lines keep the price that they have been given, or that the user typed.
 */
export function standardPrices(path: string, { sellingPrice, discount, price }: Priced): Effect['does'] {
  const prices = [sellingPrice.key, price.key]
  const none = Object.fromEntries([...recent, ...prices].map(key => [key, '']))

  return async ({ values, tables: [table], seenFirst }) => {
    const { BaccCode = '' } = values
    const lines = [...(table?.lines ?? [])]
    if (!table || !lines.length) return

    /** He has had his price, or the user has typed one. */
    const isPriced = ({ row, filled = {} }: Line) =>
      row.PricedFor === BaccCode || prices.some(key => key in filled && !isBlank(row[key]))

    // Nobody is offered what another customer pays, whatever the server answers, and whenever.
    for (const line of lines)
      if (line.row.PricedFor && line.row.PricedFor !== BaccCode) table.write(line, { ...none, PricedFor: '' })
    const told = await recentPrices(path, lines, values)
    // Prices are agreed with each customer.
    if (values.BaccCode !== BaccCode) return
    for (const line of lines) {
      const figures = told.get(codeOf(line.row.MatInCode))
      if (!figures) continue
      const isToStay = isPriced(line)
      table.write(line, {
        ...Object.fromEntries(known.map(key => [key, textOf(figures[key])])),
        PricedFor: BaccCode,
      })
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

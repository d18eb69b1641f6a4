import { isBlank } from '../lib/numbers'
import { ask, codeOf, refusalOf, rowsOf, succeeded, textOf, type Row } from '../lib/server'
import type { Effect, Field, Line } from '../kit'

/** What the server knows of goods that a customer is offered. */
const known = ['AvailableStock', 'InPurchaseQuantity', 'RecentQuotePrice', 'RecentSellPrice']

interface Priced {
  sellingPrice: Field
  discount: Field
  price: Field
}

/**
 * Asks what is in stock of the goods, what they cost lately, and their standard price. Another customer has
 * other prices, for all goods; else lines keep the price that they have been given, or that the user typed.
 */
export function standardPrices(path: string, { sellingPrice, discount, price }: Priced) {
  const priced = new WeakSet<Line>()
  const isPriced = (line: Line) =>
    priced.has(line) || [sellingPrice, price].some(({ key }) => line.typed?.has(key))
  function forget(line: Line) {
    priced.delete(line)
    for (const { key } of [sellingPrice, price]) line.typed?.delete(key)
  }

  const forNew: Effect['does'] = async ({ values, tables: [table] }) => {
    const lines = [...(table?.lines ?? [])]
    if (!table || !lines.length) return
    const { BaccCode } = values
    const told = await recentPrices(path, lines, values)
    // Prices are agreed with each customer.
    if (values.BaccCode !== BaccCode) return

    for (const line of lines) {
      const figures = told.get(codeOf(line.row.MatInCode))
      if (!figures) continue
      for (const key of known) line.row[key] = textOf(figures[key])
      if (isPriced(line)) continue
      priced.add(line)
      const standard = textOf(figures.StandardSellingPrice)
      table.write(line, { [sellingPrice.key]: standard })
      // Without a discount the price does not follow by itself.
      if (isBlank(line.row[discount.key])) table.write(line, { [price.key]: standard })
    }
  }
  const forAll: Effect['does'] = (form, lines) => {
    form.tables[0]?.lines.forEach(forget)
    return forNew(form, lines)
  }
  return { forAll, forNew }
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
  const rows = rowsOf(answer.data?.AvailableSellPriceTable)
  if (!rows.length && !succeeded(answer)) throw refusalOf(answer)
  return new Map(rows.map(row => [codeOf(row.MatInCode), row]))
}

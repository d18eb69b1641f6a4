import { Refusal, text, type Answer, type Row } from '../../answers.ts'
import { goodsOf, itemOf } from '../../masters.ts'
import { inStock } from '../../stock.ts'

/** How much there is of some goods, and how much is to come. */
export function availability({ MatInCode }: Row): Row {
  const stock = inStock(MatInCode)
  return { AvailableStock: stock, InPurchaseQuantity: stock / 2 }
}

/** What goods cost a customer of late, and how much of them there is; asked for all lines at once. */
export function recentPrices({ BaccCode, MatInCode }: Row): Answer {
  if (!itemOf('BaccCode', BaccCode)) throw new Refusal('请先选择客户')
  const { data } = JSON.parse(text(MatInCode)) as { data: Row[] }
  const AvailableSellPriceTable = data.map(({ iRowNumber, MaterialPropertyCode }) => {
    const { name, more } = goodsOf(MaterialPropertyCode) ?? {}
    if (!more) throw new Refusal(`第${text(iRowNumber)}行：货品“${text(MaterialPropertyCode)}”不存在`)
    const price = Number(more.InTaxPrice)
    // Customers of long standing pay less.
    const standard = text(BaccCode) < 'K0008' ? price * 0.95 : price
    return {
      MatInCode: text(more.MatInCode).padEnd(20),
      MaterialName: name,
      ...availability(more),
      RecentQuotePrice: price.toFixed(4),
      RecentSellPrice: (price * 0.98).toFixed(4),
      StandardSellingPrice: standard.toFixed(4),
    }
  })
  return { code: 200, data: { AvailableSellPriceTable } }
}

import { carried, looked, type Field } from '../kit'
import { more } from '../bills/bill'
import { citedNumber } from '../bills/header'
import { internalHeader, transfer } from '../bills/internal'
import { stockBill, type StockBill } from '../bills/stockBill'
import { weighedAs } from './weight'

/** What moves between the firm's own warehouses, and between them and production. */

/** A warehouse brings its company along. */
export const wareHouseWithCompany = looked('WareHouse', '仓库', 'WareHouseCom')
const outOf = looked('WareHouse', '调出仓库', 'WareHouseCom')

/** `where` tells to which warehouse goods are moved, and for what. */
export const headerWithCompany = <Where extends Field[]>(...where: Where) => [
  ...internalHeader(transfer, outOf, ...where, ...more(citedNumber)),
  ...carried('CompanyID'),
]

interface Movement<Key extends string> extends StockBill<Key> {
  quantity: Field
  /** What a line tells besides. */
  besides?: Field[]
}

/** A bill that moves goods. */
export function movement<Key extends string>({ quantity, besides = [], lines, ...bill }: Movement<Key>) {
  const fields = [...lines.fields, ...besides, ...weighedAs(quantity)]
  const pages = stockBill({ ...bill, lines: { ...lines, fields } })

  return {
    ...pages,

    /** Several documents make one bill. */
    refer: (...[documents, ...page]: Parameters<typeof pages.refer>) =>
      pages.refer({ ...documents, many: true }, ...page),
  }
}

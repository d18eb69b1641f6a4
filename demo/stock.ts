import { paged, text, type Answer, type Row } from './answers.ts'
import { sumOf } from './bills/shapes.ts'
import { lists, named } from './masters.ts'
import { linesFrom, packages } from './packages.ts'

const [main, ...others] = lists.WareHouse!

/** What lies in the warehouses, batch by batch. */
const stock: Row[] = linesFrom(packages).map((line, place) => {
  const { code } = others[place % (2 * others.length)] ?? main!
  const locations = lists.Location!.filter(({ more }) => more.WareHouseCode === code)
  const LocationCode = locations.length ? locations[place % locations.length]!.code : ''
  return { ...line, WareHouseCode: code, LocationCode }
})

const FILTERS = ['WareHouseCode', 'MaterialSortCode', 'MaterialCode']

/** How much there is of some goods, in all warehouses together. */
export const inStock = (innerCode: unknown) =>
  sumOf(
    stock.filter(({ MatInCode }) => MatInCode === innerCode),
    'Quantity',
  )

/** The warehouses that hold some goods, each with the location and the batch. */
export function whereGoodsLie({ MatInCode }: Row): Answer {
  const rows = stock
    .filter(row => row.MatInCode === text(MatInCode))
    .map(({ WareHouseCode, LocationCode, ProductNumber }) =>
      named({ WareHouseCode, LocationCode, ProductNumber, IsExistLocation: !!LocationCode }),
    )
  return { code: 200, rows, total: rows.length, pageCount: 1 }
}

export function stockOnHand(body: Row): Answer {
  const wanted = FILTERS.filter(field => text(body[field]))
  const found = stock.filter(row => wanted.every(field => row[field] === text(body[field])))
  const numberTotal = found.reduce((sum, row) => sum + Number(row.Quantity), 0)
  return { ...paged(found, body.page, named), numberTotal: Number(numberTotal.toFixed(4)) }
}

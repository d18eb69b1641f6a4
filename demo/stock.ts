import { paged, Refusal, text, type Answer, type Row } from './answers.ts'
import { sumOf } from './bills/shapes.ts'
import { itemOf, lists, named } from './masters.ts'
import { linesFrom, packages } from './packages.ts'

const [main, ...others] = lists.WareHouse!

/** What lies in the warehouses, batch by batch. */
const stock: Row[] = linesFrom(packages, { quantity: 'NowQuantity' }).map((line, place) => {
  const { code, more } = others[place % (2 * others.length)] ?? main!
  const locations = lists.Location!.filter(({ more }) => more.WareHouseCode === code)
  const LocationCode = locations.length ? locations[place % locations.length]!.code : ''
  return { ...line, WareHouseCode: code, ...more, LocationCode }
})

const goods = ['MaterialSort', 'Material', 'Attribute', 'Property', 'ProductObject', 'ProductTexture']
const FILTERS = ['CompanyID', 'WareHouseCode', ...goods.map(list => list + 'Code')]

/** How much there is of some goods, in all warehouses together. */
export const inStock = (innerCode: unknown) =>
  sumOf(
    stock.filter(({ MatInCode }) => MatInCode === innerCode),
    'NowQuantity',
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
  // What doesn't keep is looked for first.
  found.sort((one, other) => Number(!one.InvalidityDate) - Number(!other.InvalidityDate))
  const numberTotal = found.reduce((sum, row) => sum + Number(row.NowQuantity), 0)
  return { ...paged(found, body.page, named), numberTotal: Number(numberTotal.toFixed(4)) }
}

/** What lies of some goods in each warehouse, or in those of the company that is named. */
export function stockOfGoods({ MatInCode, CompanyID }: Row): Answer {
  if (CompanyID !== undefined && !itemOf('CompanyID', CompanyID)) throw new Refusal('请指定公司机构')
  const here = (row: Row) => CompanyID === undefined || row.CompanyID === text(CompanyID)
  const found = stock.filter(row => row.MatInCode === text(MatInCode) && here(row))
  const warehouses = [...new Set(found.map(row => row.WareHouseCode))]
  const InventorylTable = warehouses.map(WareHouseCode => {
    const here = found.filter(row => row.WareHouseCode === WareHouseCode)
    return named({ WareHouseCode, NowQuantity: sumOf(here, 'NowQuantity'), UnitCode: here[0]!.UnitCode })
  })
  return { code: 200, data: { InventorylTable } }
}

import { text, type Row } from './answers.ts'
import { goodsOf, goodsRow, lists, type Item } from './masters.ts'
import { daysAgo, random } from './random.ts'

/** A package in the warehouse: so much of some goods from one batch, under a barcode. */
export interface Package {
  code: string
  goods: string
  batch: string
  made: string
  expires: string
  quantity: number
}

const { whole, one } = random('packages')

export const packages: Package[] = lists.Material!.flatMap(({ more }, place) =>
  [0, 1, 2].map(number => {
    const age = whole(5, 80)
    const made = daysAgo(age)
    return {
      code: `B${String(2600000 + place * 10 + number + 1)}`,
      goods: text(more.MatInCode),
      batch: more.IsBatchManage ? made.replaceAll('-', '').slice(2) + one(['A', 'B']) : '',
      made,
      expires: more.IsGuaranteePeriod ? daysAgo(age - 365) : '',
      quantity: (Number(more.UnitBaseRate) || 1) * one([1, 1, 2]),
    }
  }),
)

/** The batches in stock, each with its goods. */
export const batchNumbers: Item[] = packages
  .filter(pack => pack.batch)
  .map(({ goods, batch }) => ({ code: batch, name: batch, more: { MatInCode: goods } }))

const byCode = new Map(packages.map(pack => [pack.code, pack]))

/** The package under a scanned text. Matrix codes say more than the barcode: "B2600011|10101|260401A|50". */
export const packageOf = (scanned: unknown) => byCode.get(text(scanned).split('|')[0]!.toUpperCase())

export const packagesOf = (goods: string) => packages.filter(pack => pack.goods === goods)

export const matrixText = ({ code, goods, batch, quantity }: Package) =>
  [code, goods, batch, quantity].join('|')

export function packageRow(pack: Package): Row {
  const { MatInCode, MaterialCode, MaterialName, SpeciModel, UnitName } = goodsRow(goodsOf(pack.goods)!)
  const batch = pack.batch && ` 批号${pack.batch}`
  return {
    BasicBarcode: pack.code,
    BarcodeDetails: `${text(MaterialName)} ${text(SpeciModel)}${batch} ${pack.quantity}${text(UnitName)}`,
    Quantity: pack.quantity,
    ProductNumber: pack.batch,
    MatInCode,
    MaterialCode,
    MaterialName,
    SpeciModel,
    UnitName,
  }
}

/** How a kind of lines calls the figures of its goods. */
export interface Figures {
  quantity?: string
  price?: [price: string, money: string]
}

/** The lines that packages make: one for each batch of goods. */
export function linesFrom(packages: Package[], figures: Figures): Row[] {
  const lines = new Map<string, { pack: Package; quantity: number }>()
  for (const pack of packages) {
    const key = pack.goods + pack.batch
    const line = lines.get(key)
    if (line) line.quantity += pack.quantity
    else lines.set(key, { pack, quantity: pack.quantity })
  }
  return [...lines.values()].map(({ pack, quantity }) => goodsLine(pack, quantity, figures))
}

export const rounded = (value: number, digits = 2) => Number(value.toFixed(digits))

/** How many pieces so much of some goods makes. Without a rate somebody has counted them. */
export function piecesOf({ IsExistVisualUnit, UnitBaseRate }: Row, quantity: number) {
  if (!IsExistVisualUnit) return ''
  return Number(UnitBaseRate) ? rounded(quantity / Number(UnitBaseRate)) : Math.ceil(quantity / 10)
}

function goodsLine({ goods, batch, made, expires }: Package, amount: number, figures: Figures): Row {
  const row = goodsRow(goodsOf(goods)!)
  const { quantity = '', price } = figures
  return {
    ...row,
    [quantity]: rounded(amount, 4),
    VisualUnitQuantity: piecesOf(row, amount),
    ...(price && { [price[1]]: rounded(amount * Number(row[price[0]])) }),
    ProductNumber: batch,
    ProductDate: batch ? made : '',
    InvalidityDate: expires,
  }
}

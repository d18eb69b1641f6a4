import { Refusal, text, type Row } from '../answers.ts'
import { goodsOf, goodsRow, isCode, itemOf, titleOf } from '../masters.ts'
import type { BillKind } from './kinds.ts'

export interface Save {
  header: Row
  /** The tables of lines by name; most bills have a SubTable only. */
  tables: Record<string, Row[]>
  /** The scan batch that stands for lines. */
  batch?: string
}

function parsed(json: unknown): Record<string, Row[]> {
  if (json === undefined) return {}
  try {
    return JSON.parse(text(json)) as Record<string, Row[]>
  } catch {
    throw new Refusal('提交的数据格式不正确')
  }
}

/** Flags, numbers and texts as a database keeps them, whatever form the client sends. */
function stored(field: string, value: unknown) {
  if (/^Is[A-Z]/.test(field)) return ['1', 'true'].includes(text(value))
  if (typeof value === 'object') return value
  if (!/(Quantity|Price|Money|Rate)$/.test(field) || !text(value)) return text(value)
  const number = Number(value)
  if (Number.isNaN(number)) throw new Refusal(`“${text(value)}”不是数字`)
  return number
}

const storedRow = (row: Row): Row =>
  Object.fromEntries(Object.entries(row).map(([field, value]) => [field, stored(field, value)]))

/** Clients send a header beside the lines, or among them, and lines under one name or several. */
export function readSave(body: Row): Save {
  const tables: Record<string, Row[]> = {}
  let header = body.map as Row | undefined
  for (const key of ['SubTable', 'GradingTable', 'datas', 'data'])
    for (const [name, rows] of Object.entries(parsed(body[key]))) {
      if (!Array.isArray(rows)) continue
      if (name === 'Maindata' || name === 'MainTable') header ??= rows[0]
      else if (name !== 'maindata') tables[name === 'data' ? key : name] = rows.map(storedRow)
    }
  if (!header) throw new Refusal('缺少单据表头')
  return { header: storedRow(header), tables, batch: body.Guid === undefined ? undefined : text(body.Guid) }
}

function checkCodes(row: Row, where = '') {
  for (const [field, value] of Object.entries(row))
    if (text(value) && isCode(field) && !itemOf(field, value))
      throw new Refusal(`${where}${titleOf(field)}“${text(value)}”不存在`)
}

export function checkHeader(kind: BillKind, header: Row) {
  for (const field of kind.required) if (!text(header[field])) throw new Refusal(`请填写${titleOf(field)}`)
  checkCodes(header)
}

/** Clients that tell prices with tax only tell those of a purchase too. */
const pricedBy = ({ price }: BillKind, { InTaxPrice, InTaxMoney }: Row): Row =>
  price && InTaxMoney !== undefined ? { [price[0]]: InTaxPrice, [price[1]]: InTaxMoney } : {}

/** Lines with all that the server knows of their goods. */
export function checkedLines(kind: BillKind, lines: Row[], warehouse: unknown): Row[] {
  if (!kind.quantity) return lines
  if (!lines.length) throw new Refusal('单据没有货品，不能保存')
  const located = itemOf('WareHouseCode', warehouse)?.more.IsExistLocation
  return lines.map((line, place) => {
    const where = `第${place + 1}行：`
    const goods = goodsOf(line.MatInCode)
    if (!goods) throw new Refusal(`${where}货品“${text(line.MatInCode)}”不存在`)
    if (!Number(line[kind.quantity!])) throw new Refusal(`${where}“${goods.name}”的数量不能为0`)
    checkCodes(line, where)
    const location = itemOf('LocationCode', line.LocationCode)
    if (located && location && location.more.WareHouseCode !== warehouse)
      throw new Refusal(`${where}库位“${location.name}”不在所选仓库`)
    return {
      ...goodsRow(goods),
      ...pricedBy(kind, line),
      ...line,
      LocationCode: located ? text(line.LocationCode) : '',
    }
  })
}

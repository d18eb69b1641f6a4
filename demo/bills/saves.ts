/*
 * Turns the body a client posts for a bill into typed rows, and refuses whatever cannot be kept.
 * readSave comes first: it gathers header and tables and converts each value by its field's name.
 * checkHeader and checkedLines work on that result, and the zero checks rely on quantities being
 * numbers by then. A broken rule throws a Refusal in the user's language, with the row counted
 * from 1 where a line is at fault. Writing to the bill is left to the caller.
 */
import type { BillKind, Save, Table } from '../firm.ts'
import { Refusal, text, type Row } from '../answers.ts'
import { goodsOf, goodsRow, isCode, itemOf, titleOf } from '../masters.ts'
import { without } from './cites.ts'
import { STARS, uncovered } from '../hidden.ts'
import { words } from './kinds.ts'

/**
 * An absent value gives no entries, so readSave can try each key blindly. Object() turns a JSON
 * null into an empty object, which Object.entries would otherwise throw on.
 */
export function parsed(json: unknown): Record<string, unknown> {
  if (json === undefined) return {}
  try {
    return Object(JSON.parse(text(json))) as Record<string, unknown>
  } catch {
    throw new Refusal('提交的数据格式不正确')
  }
}

const isBlank = (value: unknown) => text(value) === ''

/** An amount of nothing is as good as none. */
const isMissing = (row: Row, field: string) =>
  isBlank(row[field]) || (/(Quantity|Money)$/.test(field) && Number(row[field]) === 0)

/** What a database takes in a field: the kinds of values by the fields' names. */
const accepts: [field: RegExp, value: RegExp, refusal: string, stored: (value: unknown) => unknown][] = [
  [/(Quantity|Price|Money|Rate|Days|Duration)$/, /^-?\d*\.?\d+$/, '不是数字', Number],
  [/Date$/, /^\d{4}-\d\d-\d\d( \d\d?:\d\d?)?$/, '不是日期', text],
  [/^Is[A-Z]|Flag$/, /^([01]|true|false)$/, '不是是或否', value => ['1', 'true'].includes(text(value))],
]

/**
 * The first pattern in accepts that fits the field's name decides: InTaxPrice "12.50" becomes the
 * number 12.5, while a field without a pattern stays text.
 */
export function storedRow(row: Row, where = ''): Row {
  const stored = Object.entries(row).map(([field, value]) => {
    const known = accepts.find(([fields]) => fields.test(field))
    // A blank must stay blank, since Number('') would make it 0. STARS skips the tests too,
    // because the rows go through uncovered later.
    if (isBlank(value) || !known || value === STARS) return [field, text(value)]
    const [, fits, refusal, store] = known
    if (!fits.test(text(value))) throw new Refusal(`${where}${titleOf(field)}“${text(value)}”${refusal}`)
    return [field, store(value)]
  })
  return Object.fromEntries(stored) as Row
}

export function checkCodes(row: Row, where = '') {
  for (const [field, value] of Object.entries(row))
    if (!isBlank(value) && isCode(field) && !itemOf(field, value))
      throw new Refusal(`${where}${titleOf(field)}“${text(value)}”不存在`)
}

/** Some clients also send for what their page was opened, and the names that go with codes. */
function ownFields(kind: BillKind, header: Row): Row {
  // A DeptCode in the header marks DeptName for removal, unless the kind lists DeptName among its
  // own header fields.
  const named = ['Code', 'ID', 'Number'].flatMap(end =>
    Object.keys(header)
      .filter(field => field.endsWith(end) && isCode(field))
      .map(field => field.slice(0, -end.length) + 'Name'),
  )
  return without(['id', ...named].filter(field => !words(kind.header).includes(field)).join(' '), header)
}

const renamed = (row: Row, alias: Table['alias'] = {}): Row =>
  Object.fromEntries(Object.entries(row).map(([field, value]) => [alias[field] ?? field, value]))

/** Clients send a header beside the lines, or among them, and lines under one name or several. */
export function readSave(kind: BillKind, body: Row): Save {
  const tables: Record<string, Row[]> = {}
  let header = body.map as Row | undefined
  for (const key of ['SubTable', 'GradingTable', 'datas', 'data'])
    for (const [name, rows] of Object.entries(parsed(body[key]))) {
      // Object.entries also yields the characters of a string and the rows of a bare array;
      // neither is a table.
      if (!Array.isArray(rows)) continue
      // A header in body.map wins over one found here. Rows named "data" go under the outer key,
      // so "data" within SubTable becomes the table SubTable.
      if (['Maindata', 'MainTable'].includes(name)) header ??= rows[0] as Row
      else tables[name === 'data' ? key : name] = rows.filter(row => Object.keys(row as Row).length) as Row[]
    }
  if (!header) throw new Refusal('缺少单据表头')
  for (const [name, rows] of Object.entries(tables)) {
    // Aliases are resolved before storedRow, which picks types by name. An unknown table is
    // dropped if empty and refused otherwise. A known one stays even when empty, which differs
    // from not being sent.
    const table = kind.tables?.[name]
    if (table)
      tables[name] = rows.map((row, place) => storedRow(renamed(row, table.alias), `第${place + 1}行：`))
    else if (rows.length) throw new Refusal(`${kind.title}没有明细表${name}`)
    else delete tables[name]
  }
  // The batch stays undefined without a Guid, because store reads an empty batch as a scan without
  // packages.
  return {
    header: storedRow(ownFields(kind, header)),
    tables,
    batch: body.Guid === undefined ? undefined : text(body.Guid),
  }
}

export function checkHeader(kind: BillKind, header: Row) {
  for (const field of ['BillDate', ...words(kind.required)])
    if (isMissing(header, field)) throw new Refusal(`请填写${titleOf(field)}`)
  checkCodes(header)
}

/** What each bill agrees on anew, whatever the goods have cost before. */
const AGREED = 'PurchasePrice InTaxPrice TaxRate'

/** A line of goods with all that the server knows of them. */
function checkedGoods(
  { quantity = '', goods: key = 'MatInCode', price, lies = 'WareHouseCode' }: Table,
  line: Row,
  header: Row,
) {
  const goods = goodsOf(line[key])
  if (!goods) throw new Refusal(`货品“${text(line[key])}”不存在`)
  const { name, more } = goods
  if (line.UnitCode !== more.UnitCode) throw new Refusal(`“${name}”的计量单位不是“${text(line.UnitCode)}”`)
  // Both 0 and a blank are falsy here; a text "0" would pass, so lines must have gone through
  // storedRow.
  if (!line[quantity]) throw new Refusal(`“${name}”的数量不能为0`)

  // The line's own warehouse goes before the header's. Goods arriving by transfer have lies set to
  // AimWareHouseCode, so their location is checked against the destination.
  const warehouse = itemOf('WareHouseCode', text(line.WareHouseCode) || header[lies])
  const location = itemOf('LocationCode', line.LocationCode)
  if (location && !warehouse?.more.IsExistLocation) throw new Refusal(`${warehouse?.name ?? '单据'}不设货位`)
  if (location && location.more.WareHouseCode !== warehouse?.code)
    throw new Refusal(`货位“${location.name}”不在所选仓库`)
  // A bill that tells prices with tax only has no others.
  const prices = price && {
    [price[0]]: line[price[0]] ?? line.InTaxPrice ?? '',
    [price[1]]: line[price[1]] ?? line.InTaxMoney ?? '',
  }
  // Later spreads win: the line overrides the goods' master data, and prices override the line.
  // Without AGREED, a price nobody sent is not filled in from the goods.
  return { ...without(AGREED, goodsRow(goods)), ...line, ...prices }
}

/** Refuses lines that no server could keep, and tells which. */
export function checkedLines(
  kind: BillKind,
  table: Table,
  lines: Row[],
  header: Row,
  stored: Row[] = [],
): Row[] {
  const ids = new Set<unknown>()
  return lines.map((sent, place) => {
    const where = `第${place + 1}行：`
    const known = stored.find(known => known[table.id] === sent[table.id])
    const line = uncovered(sent, known ?? goodsOf(sent[table.goods ?? 'MatInCode'])?.more, table)
    try {
      for (const field of words(table.required))
        if (isMissing(line, field)) throw new Refusal(`请填写${titleOf(field)}`)
      // Only presence counts here: a blank id passes, and numbered can give the line a new one
      // later.
      for (const field of [table.id, ...(table.quantity ? ['UnitCode', table.quantity] : [])])
        if (!(field in line)) throw new Refusal(`缺少字段${field}`)
      if (ids.has(line[table.id])) throw new Refusal(`行号${text(line[table.id])}重复`)
      ids.add(line[table.id])
      if (!isBlank(line[kind.id]) && line[kind.id] !== text(header[kind.id]))
        throw new Refusal('属于别的单据')
      checkCodes(line)
      const refusal = table.refuses?.(line)
      if (refusal) throw new Refusal(refusal)
      return table.quantity ? checkedGoods(table, line, header) : line
    } catch (refusal) {
      // Only refusals get the row number in front; other errors go on unchanged.
      throw refusal instanceof Refusal ? new Refusal(where + refusal.message) : refusal
    }
  })
}

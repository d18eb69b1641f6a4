import { empties, shown, strong, when, whenever, type Effect, type Field, type Values } from '../kit'
import { isBlank } from '../lib/numbers'
import { codeOf, isOn } from '../lib/server'
import { wareHouse } from './header'
import { location, locationIn, type GoodsTable } from './lines'

/** Where in its warehouse the goods of a line lie. */

/** Whether a line is wanted from another warehouse than the bill's. */
const isElsewhere = ({ WareHouseCode }: Values, bill: Values) =>
  !!codeOf(WareHouseCode) && codeOf(WareHouseCode) !== codeOf(bill.WareHouseCode)

const tellElsewhere: Effect['does'] = ({ values, tables }) => {
  for (const { lines } of tables)
    for (const { row } of lines)
      row.WantedFrom = (isElsewhere(row, values) && (row.WareHouseName ?? row.WareHouseCode)) || ''
}
/** The warehouse of a single line. */
export const ownWareHouse = shown('WareHouseCode', '指定仓库', 'WareHouseName')

/** Lines that may be wanted from several warehouses: they tell from which, where that is not the bill's. */
export const wantedFrom = (lines: GoodsTable): { lines: GoodsTable; effects: Effect[] } => ({
  lines: {
    ...lines,
    takes: { ...lines.takes, WantedFrom: 'WareHouseName' },
    pairs: { ...lines.pairs, [ownWareHouse.label]: strong('WantedFrom') },
  },
  effects: [when('loaded', tellElsewhere), when(wareHouse, tellElsewhere)],
})

/** Whoever chooses the warehouse means it for all lines, also the one that stands there already. */
export const wantedFromOne = whenever(wareHouse, form => {
  for (const table of form.tables)
    for (const line of table.lines)
      if (isElsewhere(line.row, form.values))
        table.write(line, { WareHouseCode: '', WareHouseName: '', LocationCode: '', LocationName: '' })
  return tellElsewhere(form, [])
})

/** Nobody but its keeper knows which of several warehouses a bill is about. */
export const wareHouseAsked = when('loaded', (form, lines) => {
  const wanted = form.tables.flatMap(({ lines }) => lines.map(({ row }) => codeOf(row.WareHouseCode)))
  if (new Set(wanted.filter(Boolean)).size > 1) return empties(wareHouse)(form, lines)
})

/**
 * Goods of another warehouse than the one in which they are to lie have no location there yet. They have theirs again once
 * their own warehouse is chosen.
 */
export const locationsFit = (warehouse: Field) =>
  when('loaded', ({ values, tables }) => {
    const to = codeOf(values[warehouse.key])
    for (const { lines, turn } of tables)
      for (const line of lines) {
        const from = codeOf(line.row.WareHouseCode)
        if (from && to && from !== to) turn({ owner: warehouse.key, from, to, unseen: true }, [line])
      }
  })

/** What the list of warehouses says of one; all of a bill's are in the same list. */
const keepsAny = async ({ values, choicesOf }: Parameters<Effect['does']>[0], { key }: Field) => {
  const warehouses = await choicesOf(wareHouse.key)
  return warehouses.find(({ code }) => codeOf(code) === codeOf(values[key]))?.also?.IsExistLocation
}

/** Whether the bill's warehouse keeps storage locations; a bill may know only the warehouse's code. */
export const locationsKnown = when(
  'loaded',
  async form => {
    const told = form.documentHeader().IsExistLocation
    const keeps = isBlank(told) ? await keepsAny(form, wareHouse) : told
    form.values.IsExistLocation = Number(!!codeOf(form.values.WareHouseCode) && isOn(keeps))
  },
  '仓库资料',
)

/** Lines whose goods do not lie in the bill's first warehouse; what it says of locations is about that one. */
export function locatedIn(warehouse: Field, lines: GoodsTable) {
  const flag = warehouse.key + 'KeepsLocations'
  const there = locationIn(warehouse, flag)
  const known: Effect['does'] = async form => {
    form.values[flag] = Number(isOn(await keepsAny(form, warehouse)))
  }
  return {
    place: warehouse,
    lines: {
      ...lines,
      fields: lines.fields.map(field => (field === location ? there : field)),
    },
    effects: [when('loaded', known, '仓库资料'), when(warehouse, known, '仓库资料')],
  }
}

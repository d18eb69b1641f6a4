import { picked, when, type Field } from '../kit'
import { codeOf, isOn } from '../lib/server'
import { wareHouse } from './header'

/** Where in its warehouse the goods of a line lie. */

/** Where the line lies: offered when the bill's warehouse keeps storage locations. */
export const location: Field = {
  ...picked('Location', '货位', 'LocationRef', { WareHouseCode: 'WareHouseCode' }),
  flag: 'IsExistLocation',
  flagOfHeader: true,
}

/**
 * A storage location belongs to its warehouse. Lines note which that is, for unsaved ones come back without the
 * bill's header.
 */
export const locationsFollow = [
  when(location, ({ values }, lines) => {
    for (const { row } of lines) row.LocationWareHouse = values.WareHouseCode ?? ''
  }),
  when(wareHouse, ({ values, tables }) => {
    for (const table of tables)
      for (const line of table.lines) {
        // The line of a cited document may know itself from which warehouse it is wanted.
        const { LocationCode, WareHouseCode, LocationWareHouse = WareHouseCode } = line.row
        if (LocationCode && codeOf(LocationWareHouse) !== codeOf(values.WareHouseCode))
          table.write(line, { LocationCode: '', LocationName: '' })
      }
  }),
]

/** Cited documents may want their goods from several warehouses: a bill gets them out of one. */
export const locationsFit = when('loaded', ({ values, tables }) => {
  const known = codeOf(values.WareHouseCode)
  for (const table of tables)
    for (const line of table.lines) {
      const wantedFrom = codeOf(line.row.WareHouseCode)
      if (known && wantedFrom && wantedFrom !== known)
        table.write(line, { LocationCode: '', LocationName: '' })
    }
})

/** Whether the bill's warehouse keeps storage locations; a bill may know only the warehouse's code. */
export const locationsKnown = when('loaded', async ({ values, documentHeader, choicesOf }) => {
  const { IsExistLocation } = documentHeader()
  const warehouses = IsExistLocation === undefined ? await choicesOf(wareHouse.key) : []
  const found = warehouses.find(({ code }) => codeOf(code) === codeOf(values.WareHouseCode))
  values.IsExistLocation = Number(isOn(IsExistLocation ?? found?.also?.IsExistLocation))
})

/** What bills with lines in storage locations do by themselves. */
export const keepsLocations = [locationsKnown, ...locationsFollow]

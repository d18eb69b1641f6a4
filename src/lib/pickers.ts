import type { Choice } from './lookups'
import type { Extras, PageWindow } from './windows'

/**
 * A page that lists one kind of master data and hands the chosen row to the page that opened it. It is headed by the
 * field for which that asks.
 */
export interface Picker {
  /** The word of the look-up's address; the generic pickers are told it as `urlName`. */
  entity?: string
  family: 'Conditionfilter' | 'Help' | 'Rely'
  /** The extra on which the list depends; such a list has no search. */
  relies?: string
  /** The stem of the fields that hold a row's code and name, where it is not the entity. */
  stem?: string
  /** Further fields of the chosen row that go into the form under their own names. */
  also?: readonly string[]
}

const searched = (entity: string, more: Partial<Picker> = {}): Picker => ({
  entity,
  family: 'Conditionfilter',
  ...more,
})

/** Every picker page by its name. */
export const pickers = {
  DeptRef: searched('Dept'),
  PersonRef: searched('Person'),
  BaccRef: searched('Bacc'),
  SupplierRef: searched('Supplier'),
  CountermanRef: searched('Counterman'),
  ProjectRef: searched('Project'),
  MaterialRef: searched('Material'),
  MaterialSortRef: searched('MaterialSort'),
  TrafficUnitRef: searched('TrafficUnit'),
  TrustBaccRef: searched('TrustBacc'),
  CostObjectRef: searched('CostObject'),
  CostCenterRef: searched('CostCenter'),
  ProcessRef: searched('Process'),
  BXPersonRef: searched('Person'),
  CityRef: searched('ReimburseCity', { stem: 'City' }),
  ReimburseItemRef: searched('ReimburseItem'),

  // For the fields of a line.
  ApplyDeptRef: searched('Dept'),
  ApplyPersonRef: searched('Person'),
  ProjectSubRef: searched('Project'),
  DutyPersonRef: searched('Person'),
  PersonSubRef: searched('Person'),
  ResourceRef: searched('Resource', { also: ['CapacityCode'] }),
  LocationRef: {
    entity: 'Location',
    family: 'Rely',
    relies: 'WareHouseCode',
  },
  ProductNumberRef: {
    entity: 'ProductNumber',
    family: 'Rely',
    relies: 'MatInCode',
    also: ['ProductDate', 'InvalidityDate'],
  },

  ProductTeamRef: searched('ProductTeam', { family: 'Help' }),
  ReferFilter: { family: 'Conditionfilter' },
  ReferRely: { family: 'Rely', relies: 'RelyInfo' },
} as const satisfies Record<string, Picker>

export type PickerName = keyof typeof pickers

/** Opens a picker page, which also `clears` a former choice; undefined when it was left without one. */
export const pick = (
  window: PageWindow,
  picker: PickerName,
  extras: Extras & { title: string; clears?: boolean },
) => window.answerOf<Choice>(`/refer/${picker}`, extras)

/** Opens the goods picker and gives the MatInCode of each goods chosen; none when it was left. */
export const pickGoods = async (window: PageWindow, page: 'material' | 'materialDX' = 'material') =>
  (await window.answerOf<string[]>(`/kit/${page}`, { open: 'Requ' })) ?? []

/** Lets the user choose goods sorts; undefined when the page was left without a choice. */
export const pickSorts = (window: PageWindow) => window.answerOf<Choice[]>('/refer/MaterialSortRefs')

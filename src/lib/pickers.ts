import type { Choice } from './lookups'
import type { Extras, PageWindow } from './windows'

/** A page that lists one kind of master data and hands the chosen row to the page that opened it. */
export interface Picker {
  /** What it is headed by when its opener does not tell for which field it chooses. */
  title?: string
  /** The word of the look-up's address; the generic pickers are told it as `urlName`. */
  entity?: string
  family: 'Conditionfilter' | 'Help' | 'Rely'
  /** The extra on which the list depends; such a list has no search. */
  relies?: string
  /** The stem of the fields that hold a row's code and name, where it is not the entity. */
  stem?: string
  /** A further field of the chosen row that goes back after its code and name. */
  third?: string
}

const searched = (entity: string, title: string, more: Partial<Picker> = {}): Picker => ({
  title,
  entity,
  family: 'Conditionfilter',
  ...more,
})

/** Every picker page that some page opens. */
export const pickers = {
  DeptRef: searched('Dept', '部门'),
  PersonRef: searched('Person', '人员'),
  BaccRef: searched('Bacc', '往来单位'),
  SupplierRef: searched('Supplier', '供应商'),
  CountermanRef: searched('Counterman', '经办人'),
  ProjectRef: searched('Project', '项目'),
  MaterialRef: searched('Material', '货品'),
  MaterialSortRef: searched('MaterialSort', '货品分类'),
  TrafficUnitRef: searched('TrafficUnit', '承运单位'),
  TrustBaccRef: searched('TrustBacc', '委外单位'),
  CostObjectRef: searched('CostObject', '成本对象'),
  CostCenterRef: searched('CostCenter', '成本中心'),
  ProcessRef: searched('Process', '工序'),
  BXPersonRef: searched('Person', '申请人'),
  CityRef: searched('ReimburseCity', '城市', { stem: 'City' }),
  ReimburseItemRef: searched('ReimburseItem', '报销项目'),

  // For the fields of a line.
  ApplyDeptRef: searched('Dept', '申请部门'),
  ApplyPersonRef: searched('Person', '申请人'),
  ProjectSubRef: searched('Project', '项目'),
  DutyPersonRef: searched('Person', '交接人'),
  PersonSubRef: searched('Person', '生产工'),
  ResourceRef: searched('Resource', '生产设备', { third: 'CapacityCode' }),
  LocationRef: {
    title: '货位',
    entity: 'Location',
    family: 'Rely',
    relies: 'WareHouseCode',
  },
  ProductNumberRef: {
    title: '批号',
    entity: 'ProductNumber',
    family: 'Rely',
    relies: 'MatInCode',
  },

  ProductTeamRef: searched('ProductTeam', '生产班组', { family: 'Help' }),
  ReferFilter: { family: 'Conditionfilter' },
  ReferRely: { family: 'Rely', relies: 'RelyInfo' },
} as const satisfies Record<string, Picker>

export type PickerName = keyof typeof pickers

/** Opens a picker page; undefined when it was left without a choice. */
export const pick = (window: PageWindow, picker: PickerName, extras?: Extras) =>
  window.answerOf<Choice>(`/refer/${picker}`, extras)

/** Opens the goods picker and gives the MatInCode of each goods chosen; none when it was left. */
export const pickGoods = async (window: PageWindow, page: 'material' | 'materialDX' = 'material') =>
  (await window.answerOf<string[]>(`/kit/${page}`, { open: 'Requ' })) ?? []

/** Lets the user choose goods sorts; undefined when the page was left without a choice. */
export const pickSorts = (window: PageWindow) => window.answerOf<Choice[]>('/refer/MaterialSortRefs')

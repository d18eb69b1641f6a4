import type { Choice } from './lookups'
import type { Extras, PageWindow } from './windows'

/** A page that lists one kind of master data and hands the chosen row to the page that opened it. */
export interface Picker {
  /** The generic pickers show the title that their opener hands over. */
  title?: string
  /** The event under which the choice goes back. */
  event: string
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

const searched = (entity: string, title: string, event: string, more: Partial<Picker> = {}): Picker => ({
  title,
  event,
  entity,
  family: 'Conditionfilter',
  ...more,
})

/** Every picker page that some page opens. */
export const pickers = {
  DeptRef: searched('Dept', '部门', 'dddd'),
  PersonRef: searched('Person', '人员', 'pepe'),
  BaccRef: searched('Bacc', '往来单位', 'Bacc'),
  SupplierRef: searched('Supplier', '供应商', 'Supplier'),
  CountermanRef: searched('Person', '经办人', 'Counterman'),
  ProjectRef: searched('Project', '项目', 'prpr'),
  MaterialRef: searched('Material', '货品', 'Material'),
  MaterialSortRef: searched('MaterialSort', '货品分类', 'MaterialSort'),
  TrafficUnitRef: searched('TrafficUnit', '运输单位', 'TrafficUnit'),
  TrustBaccRef: searched('TrustBacc', '委外单位', 'TrustBacc'),
  CostObjectRef: searched('CostObject', '成本对象', 'CostObject'),
  CostCenterRef: searched('CostCenter', '成本中心', 'CostCenter'),
  ProcessRef: searched('Process', '工序', 'Process'),
  BXPersonRef: searched('Person', '申请人', 'BXpepe'),
  CityRef: searched('ReimburseCity', '城市', 'City', { stem: 'City' }),
  ReimburseItemRef: searched('ReimburseItem', '报销项目', 'ReimburseItem'),

  // For the fields of a line.
  ApplyDeptRef: searched('Dept', '申请部门', 'ApplyDept'),
  ApplyPersonRef: searched('Person', '申请人', 'ApplyPerson'),
  ProjectSubRef: searched('Project', '项目', 'ProjectSub'),
  DutyPersonRef: searched('Person', '交接人', 'DutyPer'),
  PersonSubRef: searched('Person', '生产工', 'PerSub'),
  ResourceRef: searched('Resource', '生产设备', 'Resource', { third: 'CapacityCode' }),
  LocationRef: {
    title: '货位',
    event: 'Location',
    entity: 'Location',
    family: 'Rely',
    relies: 'WareHouseCode',
  },
  ProductNumberRef: {
    title: '批号',
    event: 'ProductNumber',
    entity: 'ProductNumber',
    family: 'Rely',
    relies: 'MatInCode',
  },

  ProductTeamRef: searched('ProductTeam', '生产班组', 'aaaa', { family: 'Help' }),
  ReferFilter: { event: 'referFilter', family: 'Conditionfilter' },
  ReferRely: { event: 'referRely', family: 'Rely', relies: 'RelyInfo' },
} as const satisfies Record<string, Picker>

export type PickerName = keyof typeof pickers

/** What a picker page fires: `qued` is 1 after a choice, and both are empty without one. */
export interface PickerAnswer {
  qued: 1 | ''
  /** The code, the name, and what else the picker hands over. */
  parameterCode: string[] | ''
}

/** Opens a picker page; undefined when it was left without a choice. */
export async function pick(
  window: PageWindow,
  picker: PickerName,
  extras: Extras = {},
): Promise<Choice | undefined> {
  const { event, third }: Picker = pickers[picker]
  const answer = await window.answerOf<PickerAnswer>(`/refer/${picker}`, extras, event)
  if (answer.qued !== 1 || !answer.parameterCode) return undefined
  const [code = '', name = '', more = ''] = answer.parameterCode
  return { code, name, also: third ? { [third]: more } : undefined }
}

/** What the goods picker fires: `que` is 1 after "确定". */
export interface GoodsAnswer {
  MatInCode: string[]
  que: 0 | 1
}

/** Opens the goods picker and gives the MatInCode of each goods chosen; none when it was left. */
export async function pickGoods(
  window: PageWindow,
  page: 'material' | 'materialDX' = 'material',
): Promise<string[]> {
  const answer = await window.answerOf<GoodsAnswer>(`/kit/${page}`, { open: 'Requ' }, 'PAGE')
  return answer.que === 1 ? answer.MatInCode : []
}

/** What the page of goods sorts fires. */
export interface SortsAnswer {
  qued: 1 | ''
  MaterialSortCode: { MaterialSortCode: string; MaterialSortName: string }[] | ''
}

/** Lets the user choose goods sorts; undefined when the page was left without a choice. */
export async function pickSorts(window: PageWindow) {
  const answer = await window.answerOf<SortsAnswer>('/refer/MaterialSortRefs', {}, 'lllls')
  return answer.qued === 1 && answer.MaterialSortCode ? answer.MaterialSortCode : undefined
}

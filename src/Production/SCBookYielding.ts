import { fromMaster, list, looked, period, typed } from '../kit'
import * as by from './filters'

/** What single pieces have earned their workers, as the terminals of the workshops have booked it. */
export const SCBookYielding = list({
  title: '报工产量记录',
  path: '/SCBookYielding/getList',
  filters: [
    ...period('生产日期').map(day => ({ ...day, unset: ' ' })),
    looked('ProductBranch', '加工机构', 'ProductBranch'),
    fromMaster('ProductLine', '生产中心'),
    fromMaster('Process', '生产工序'),
    fromMaster('EquipType', '设备类型'),
    fromMaster('Equipment', '生产设备'),
    fromMaster('PersonCard', '员工卡号'),
    fromMaster('Person', '员工编号'),
    fromMaster('RecordWork', '作业工种'),
    typed('BarPartNumber', '单件条码'),
    by.task,
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'ProductLineCode',
    'EquipmentCode',
    'EquipTypeCode',
    'ProductBranchCode',
    'PersonCode',
    'RecordWorkCode',
    'PersonCardCode',
    'BarPartNumber',
    'PRCTaskCode',
    'ProcessCode',
  ],
  id: 'BarPartNumber',
  row: {
    title: '{RowNumberID} 单件条码—{BarPartNumber}',
    pairs: [
      { 报工时间: 'NormalOutTime' },
      { 生产任务: 'PRCTaskCode', 工序序号: 'ProcessNumber' },
      { 生产工序: 'ProcessName', 生产中心: 'ProductLineName' },
      { 生产班组: 'ProductTeamName', 生产班次: 'PartyEntryName' },
      { 员工卡号: 'PersonCardCode', 员工编号: 'PersonCode' },
      { 员工名称: 'PersonName', 作业工种: 'RecordWorkName' },
      { 设备编号: 'EquipmentCode', 设备名称: 'EquipmentName' },
      { 产品编号: 'MatInCode' },
      { 产品名称: 'MatInName' },
      { 单位: 'BarUnitName', 数量: 'WorkQuantity' },
      { 单价: 'WorkPrice', 金额: 'WorkMoney' },
    ],
  },
  sums: { 数量: 'WorkQuantity', 金额: 'WorkMoney' },
})

import {
  byUser,
  carried,
  dated,
  difference,
  fromMaster,
  form,
  inserts,
  long,
  mapAndLines,
  number,
  ofHeader,
  remark,
  section,
  sets,
  shown,
  today,
  type TableDefinition,
} from '../kit'

const process = section('工序信息填写')

const made = shown('DeliveryQuantity', '完工量')
const good = shown('VerifyDeliveryQuantity', '正品量')
const scrapped = number('VerifyScrapQuantity', '废品量')

/** How much was scrapped for which reason; what the header calls scrap is counted apart. */
const scrap: TableDefinition = {
  heading: '工序质检报废信息填写',
  numberedBy: 'TaskVerifyResultID',
  title: '报废原因-{ScrapVerifyTypeName}',
  fields: [
    ofHeader('TaskVerifyID'),
    ...carried('TaskVerifyResultID', 'ScrapVerifyTypeCode'),
    number('ScrapVerifyQuantity', '报废数量'),
    remark('ScrapVerifyDescribe', '报废描述'),
    remark('RemarkSub', '备注'),
  ],
  begins: { ScrapVerifyQuantity: 0 },
  checks: { ScrapVerifyQuantity: '报废信息第{TaskVerifyResultID}条报废数量未填写' },
  fixed: true,
}

/** Goods of a lower grade are entered at the office. */
const grades: TableDefinition = {
  heading: '工序质检等级产品信息填写',
  table: 'GradingTable',
  optional: true,
  elsewhere: true,
  title: '',
  fields: [],
}

/** An inspector splits what a process has made into good pieces and scrap. */
export const SCTaskVerifyCreate = form({
  title: '工序质检『新建』',
  cites: '/SCTaskVerify/OutputCreate',
  shows: {
    生产线: 'ProductLineName',
    工作中心: 'WorkCenterName',
    生产班次: 'PartyEntryName',
    生产任务: 'PRCTaskCode',
    生产计划: 'PRCOrderCode',
    产品编号: 'MatInCode',
    生产批号: 'BatchNumber',
    工艺图号: 'RoutingCode',
    序号: 'SequenceID',
    生产工序: 'ProcessName',
    生产设备: 'ResourceName',
    计量单位: 'MeasureUnitName',
    产品描述: long('MaterialDescribe'),
    工艺描述: long('RoutingDescribe'),
  },
  header: [
    ...carried('TaskVerifyID', 'TaskVerifyCode'),
    dated('BillDate', '质检日期', 'never empty'),
    shown('DeptCode', '生产车间', 'DeptName'),
    ...process(shown('PersonCode', '生产工', 'PersonName')),
    ...carried('PRCTaskID', 'TaskTypeCode', 'MatInCode', 'BatchNumber', 'RoutingID', 'SequenceID'),
    ...carried('WorkCenterCode', 'CapacityCode', 'ResourceCode', 'ProcessCode', 'ProcessName'),
    ...carried('ProductLineCode', 'PartyEntryCode', 'WIPCode', 'MeasureUnitCode'),
    ...process(
      made,
      fromMaster('Verifyer', '质检员'),
      dated('VerifyDate', '质检日期', 'never empty'),
      good,
      scrapped,
    ),
    ...carried('WorkDuration', 'DeliveryDuration', 'ScrapDuration', 'TaskOutputMainID', 'TaskOutputSubID'),
    ...carried('ROSTaskID', 'ROSDeliveryID', 'ROSVerifyID'),
    remark('Remark', '备注'),
  ],
  sources: { ...byUser, BillDate: today, VerifyDate: today },
  rules: [sets(good, difference(made, scrapped))],
  lines: [scrap, grades],
  checks: { VerifyerCode: '请填写质检人员' },
  body: mapAndLines,
  saves: inserts('/SCTaskVerify/Insert', 'close'),
})

import type { Module } from './index.ts'

/** One process of one production task, as reports and checks tell of it. */
const process = `DeptCode PersonCode ProductBranchCode ProductLineCode WorkCenterCode BusyworkCenterCode
PartyEntryCode ProductTeamCode BaccCode PRCTaskCode PRCTaskID PRCOrderCode MatInCode MaterialCode MaterialSortCode
MaterialDescribe MeasureUnitCode BatchNumber RoutingID RoutingCode RoutingDescribe TaskTypeCode WIPCode Remark`
const step = `SequenceID ProcessCode ProcessNumber ProcessContent TechnicsName ResourceCode CapacityCode
DeliveryQuantity WorkDuration DeliveryDuration ScrapDuration ROSTaskID ROSDeliveryID ROSVerifyID`

/** Customers order what the firm makes itself. */
const made = { partners: 'Customer' as const, choices: { Material: 'OwnMake' } }

/** What the workshops make. */
export const production: Module = {
  id: '0608',
  name: '生产报工',
  folder: 'Production',
  menu: {},
  bills: {
    SCTaskOutput: {
      ...made,
      title: '工序报工单',
      prefix: 'GXBG',
      id: 'TaskOutputMainID',
      number: 'TaskOutputCode',
      status: 'Output',
      states: { '01': '待提交', '02': '已提交', '03': '已质检' },
      header: process,
      tables: { SubTable: { id: 'TaskOutputSubID', fields: `${step} IndividQuantity DeliveryDate` } },
    },
    SCTaskVerify: {
      ...made,
      title: '工序质检单',
      prefix: 'GXZJ',
      id: 'TaskVerifyID',
      number: 'TaskVerifyCode',
      status: 'Verify',
      states: { '01': '待质检', '02': '未审核', '03': '已审核' },
      steps: {
        Check: { from: '02', to: '03', refusal: '尚未质检或已提交' },
        Abandon: { from: '03', to: '02', refusal: '尚未提交，不能撤回' },
      },
      header: `${process} ${step} PersonAnyName VerifyerCode VerifyDate VerifyDeliveryQuantity VerifyGenuineQuantity
        VerifyScrapQuantity ScrapVerifyTypeCode ScrapVerifyDescribe`,
      required: 'DeptCode PersonCode PRCTaskID MatInCode VerifyerCode VerifyDate',
      tables: {
        SubTable: {
          id: 'TaskVerifyResultID',
          each: 'ScrapVerifyType',
          fields: 'ScrapVerifyQuantity ScrapVerifyDescribe RemarkSub',
        },
      },
      cites: [
        {
          refer: 'ReferOutput',
          create: 'OutputCreate',
          from: 'SCTaskOutput',
          lines: true,
          hands: 'TaskOutputMainID TaskOutputSubID TaskOutputSubID',
          origin: { id: 'TaskOutputMainID', line: 'TaskOutputSubID' },
          takes: { VerifyDeliveryQuantity: 'DeliveryQuantity' },
        },
      ],
    },
  },
  lists: {
    ScrapVerifyType: ['废品原因', '料废 工废 设备故障 图纸错误'],
  },
  texts: {
    ProcessContent: ['粗车外圆及端面，留磨量0.3', '钻孔攻丝 4×M8', '滚齿 M3 Z48', '去毛刺并清洗'],
    TechnicsName: ['数控车削', '立式加工', '滚齿'],
    RoutingDescribe: ['常规工艺', '二期技改工艺（含中间时效处理）'],
    PersonAnyName: ['张大伟', '蒋春生、韩雪梅', '刘铁柱'],
    ScrapVerifyDescribe: ['', '外圆尺寸超差0.05', '端面有磕碰'],
  },
}

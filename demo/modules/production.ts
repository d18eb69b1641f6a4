import type { Module } from '../firm.ts'
import { whereGoodsLie } from '../stock.ts'
import { demands } from './production/demands.ts'
import { plans } from './production/plans.ts'
import { reports } from './production/reports.ts'
import { requests } from './production/requests.ts'
import { tasks } from './production/tasks.ts'

/** What the workshops make, from the order to the finished goods. */
export const production: Module = {
  id: '0608',
  name: '生产报工',
  folder: 'Production',
  menu: {
    生产计划: {
      生产计划记录: 'SCPRCOrder',
      新建生产计划: 'SCPRCOrderCreate',
      生产需求创建计划: 'SCPRCOrderReferPlanOrder',
      销售缺口创建计划: 'SCPRCOrderReferSellOrder',
      生产缺口创建计划: 'SCPRCOrderReferProduct',
      生产计划下达: 'SCPRCOrderRelease',
    },
    生产任务: {
      生产任务记录: 'SCPRCTask',
      选择计划建任务: 'SCPRCTaskReferPRCOrder',
      组装任务记录: 'SCSimplifyTask',
      选择计划建组装任务: 'SCSimplifyTaskReferPRCOrder',
    },
    派工: {
      班组任务记录: 'SCTaskAssign',
      选择工序派班组: 'SCTaskAssignReferSection',
      个人任务记录: 'SCTaskIndivid',
      选择班组任务派工: 'SCTaskIndividReferAssign',
    },
    报工: {
      工序报工记录: 'SCTaskOutput',
      选择个人任务报工: 'SCTaskOutputReferIndivid',
      单序报工记录: 'SCSingleYielding',
      待报工序: 'SCSingleYieldingPending',
      个人报工记录: 'SCIndividYielding',
      选择任务个人报工: 'SCIndividYieldingReferTaskIndivid',
      班组报工记录: 'SCTeamYielding',
      选择任务班组报工: 'SCTeamYieldingReferTaskTeam',
      组装报工记录: 'SCSimpleYielding',
      选择任务组装报工: 'SCSimpleYieldingAssign',
      报工记录查询: 'SCBookYielding',
    },
    质检: { 工序质检记录: 'SCTaskVerify', 选择报工质检: 'SCTaskVerifyReferOutput' },
    领料与入库: {
      领料申请记录: 'SCPickApprise',
      选择任务领料: 'SCPickAppriseReferTask',
      产入申请记录: 'SCDeliveryOut',
      选择任务产入: 'SCDeliveryOutReferTask',
      组装产出记录: 'SCSimplifyOut',
      选择任务产出: 'SCSimplifyOutReferTask',
    },
  },
  bills: { ...demands, ...plans, ...tasks, ...reports, ...requests },
  lists: {
    ScrapVerifyType: ['废品原因', '料废 工废 设备故障 图纸错误'],
    EquipType: ['设备类型', '车床 铣床 磨床 齿轮机床 热处理炉 装配台'],
  },
  texts: {
    PersonAnyName: ['张大伟', '蒋春生、韩雪梅', '刘铁柱'],
    RemarkSub: ['', '', '首件已确认', '与上一批同炉'],
    ScrapVerifyDescribe: ['', '外圆尺寸超差0.05', '端面有磕碰'],
  },
  calls: { '/admin/getAppriseWareHouses_Help': whereGoodsLie },
}

import { whereGoodsLie } from '../stock.ts'
import type { Module } from './index.ts'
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
    报工: {
      工序报工记录: 'SCTaskOutput',
      选择个人任务报工: 'SCTaskOutputReferIndivid',
      单序报工记录: 'SCSingleYielding',
      待报工序: 'SCSingleYieldingPending',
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

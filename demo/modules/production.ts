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
    派工: {
      班组任务记录: 'SCTaskAssign',
      选择工序派班组: 'SCTaskAssignReferSection',
      个人任务记录: 'SCTaskIndivid',
      选择班组任务派工: 'SCTaskIndividReferAssign',
    },
    报工: {
      个人报工记录: 'SCIndividYielding',
      选择任务个人报工: 'SCIndividYieldingReferTaskIndivid',
      班组报工记录: 'SCTeamYielding',
      选择任务班组报工: 'SCTeamYieldingReferTaskTeam',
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

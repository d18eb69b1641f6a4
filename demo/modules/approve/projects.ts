import type { BillKind } from '../../firm.ts'
import { office } from '../../bills/shapes.ts'
import { kindOf } from './shared.ts'

/** What somebody wants to begin, as its approvers get it. */
export const projects: Record<string, BillKind> = {
  PHMatter: kindOf('事项申请', 'SXSQ', 'MatterApply', `${office} MatterApplyDescribe`),
  PHEstablish: kindOf(
    '项目立项',
    'XMLX',
    'Establish',
    `${office} EstablishDescribe DutyPersonCode StartDate EndDate BudgetMoney`,
  ),
  PHDevelopProject: kindOf('研发项目', 'YFXM', 'Develop', `${office} DevelopDescribe`),
  PHEngineProject: kindOf(
    '工程项目',
    'GCXM',
    'Engine',
    `${office} EngineDescribe DutyPersonCode StartDate EndDate SupervisorName SupervisePersonCode`,
  ),
  PHMarketProject: {
    ...kindOf(
      '市场项目',
      'SCXM',
      'Market',
      `${office} MarketDescribe DutyPersonCode StartDate EndDate BaccCode`,
    ),
    partners: 'Customer',
  },
}

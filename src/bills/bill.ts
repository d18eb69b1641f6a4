import * as kit from '../kit'
import type { DetailsDefinition, Field, ListDefinition } from '../kit'

/** A bill as its users call it, and as the server keeps it. */
export interface Bill {
  /** The titles of its pages follow. */
  name: string
  controller: string
  /** The field that holds its id. */
  id: string
  /** The word of the status. */
  status: string
}

export type Listed = Omit<ListDefinition, 'title' | 'path' | 'counts' | 'status' | 'id'> & {
  /** The page of a single bill. */
  details?: string
}
export type Detailed = Omit<DetailsDefinition, 'title' | 'id' | 'load'>

/** The list in which such bills are found, and the page of a single one. */
export const pagesOf = ({ name, controller, id, status }: Bill) => ({
  list: ({ details, ...list }: Listed) =>
    kit.list({
      title: name + '记录',
      path: controller + '/getList',
      counts: controller + '/getStatusDetail',
      status,
      id,
      opens: details ? { page: details, extras: [id] } : undefined,
      ...list,
    }),

  details: (details: Detailed) =>
    kit.details({ title: name + '『详情』', id, load: controller + '/getOne', ...details }),
})

/** The status codes by which lists are asked, as far as a bill has them. */
export const twoTabs = { 待提交: '01', 已提交: '02' }
export const threeTabs = { ...twoTabs, 已完成: '03' }
export const fourTabs = { ...threeTabs, 已关闭: '04' }

// --- what every bill tells ---------------------------------------------------------------------------

const FURTHER = '更多信息'
/** What a bill can do without: one tap away, so that the goods stand near. */
export const more = kit.folded(FURTHER)
/** What belongs together, such as the contacts, stands under a heading of its own wherever the bill is shown. */
export const ownHeading = ({ group }: Field) => (group === FURTHER ? undefined : group)

/** A business unit brings its company along. */
export const unit = kit.looked('BusinessType', '业务单元', 'BusinessType')
export const company = kit.looked('Company', '公司机构', 'Company')
/** The unit's company, where no other can be chosen. */
export const itsCompany = kit.shown('CompanyID', '公司机构', 'CompanyName')

/** Who made and who submitted a bill, and when. */
export const madeBy = [
  { 制单人: 'MakerName', 制单日期: 'MakeDate' },
  { 提交人: 'CheckerName', 提交日期: 'CheckDate' },
] as const
export const makers = { ...madeBy[0], ...madeBy[1] }

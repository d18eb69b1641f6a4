/*
 * Describes the list and details pages for matters, projects to be established and three sorts of
 * running projects. Each pair of pages comes from `begun` and `single`, which take the kind and
 * the word that begins its fields. Lists go through `documents`, which adds what is sent with the
 * search; details are put together from the sections handed in, with the attached files last.
 */
import { about, details, long, type ListDefinition, type PairRows, type Section } from '../kit'
import { files } from '../bills/approval'
import { madeBy } from '../bills/bill'
import { approvalDetails, type ApprovalKind } from './approval'
import { documents, kinds } from './kinds'

/** What somebody wants to begin: a matter of any kind, or a project. */

/** `word` begins the names of such a document's own fields. */
const begun = (kind: ApprovalKind, word: string, differences?: Partial<ListDefinition>) =>
  documents(
    kind,
    {
      经办人: about('PersonName'),
      单据日期: 'BillDate',
      部门: 'DeptName',
      项目名称: 'ProjectName',
      内容说明: long(word + 'Describe'),
    },
    differences,
  )

const assist: Section = { title: '辅助信息', pairs: [{ 备注: long('Remark') }, ...madeBy] }

/**
 * `word` has to equal the stem that `kinds` gives the kind: 'Engine' makes EngineDescribe and
 * EngineDocumentTable here, while kind.code is EngineCode from there. With another word the number
 * would still be right, but the description and files would be looked for under other names.
 */
const single = (kind: ApprovalKind, word: string, ...sections: Section[]) =>
  details(
    approvalDetails(kind, {
      header: [
        { 单据号: kind.code, 单据日期: 'BillDate' },
        { 部门: 'DeptName', 经办人: 'PersonName' },
        { 项目名称: long('ProjectName') },
        { 公司机构: 'CompanyName', 业务单元: 'BusinessTypeName' },
        { 内容说明: long(word + 'Describe') },
      ],
      sections: [...sections, files(word + 'DocumentTable')],
    }),
  )

/**
 * The rows given go below the two common ones; without any, just those two remain.
 */
const project = (...more: PairRows): Section => ({
  title: '项目信息',
  pairs: [
    { 项目编号: 'ProjectCode', 负责人: 'DutyPersonName' },
    { 开始日期: 'StartDate', 结束日期: 'EndDate' },
    ...more,
  ],
})

export const PHMatterApply = begun(kinds.Matter, 'MatterApply')
export const PHMatterApplyDetails = single(kinds.Matter, 'MatterApply', assist)

/**
 * The differences are spread after the `sends` that `documents` sets, so choicesFirst is added to
 * them, whereas a `sends` given here would replace the whole list.
 */
export const PHProjectEstablish = begun(kinds.Establish, 'Establish', { choicesFirst: true })
export const PHProjectEstablishDetails = single(
  kinds.Establish,
  'Establish',
  project({ 预算金额: 'BudgetMoney' }),
  assist,
)

export const PHDevelopProject = begun(kinds.DevelopProject, 'Develop')
export const PHDevelopProjectDetails = single(kinds.DevelopProject, 'Develop', assist)

export const PHEngineProject = begun(kinds.EngineProject, 'Engine')
export const PHEngineProjectDetails = single(kinds.EngineProject, 'Engine', project(), assist, {
  title: '监理信息',
  pairs: [{ 监理单位: 'SupervisorName', 监理人: 'SupervisePersonName' }],
})

export const PHMarketProject = begun(kinds.MarketProject, 'Market')
export const PHMarketProjectDetails = single(
  kinds.MarketProject,
  'Market',
  project({ 客户: 'BaccName' }),
  assist,
)

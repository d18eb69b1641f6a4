/*
 * Describes one list and one details page for supplements whose server actions differ by the kind
 * of contract. The list hands the BillCode of a row on to the page as an extra, and the page looks
 * up its actions by that code. Without this extra the page could not tell which actions to call.
 */
import { about, details, list, long } from '../kit'
import { clauses, contact, documents } from '../bills/contract'
import { codeOf } from '../lib/server'
import { knownIn } from '../lib/known'
import { approvalDetails, approvalList } from './approval'
import { kinds } from './kinds'

/** One list for the supplements to four kinds of contracts. */
export const PHAllContractSupplement = list(
  approvalList(
    kinds.Supplement,
    {
      经办人: about('PersonName'),
      对方单位: 'BaccName',
      协议日期: 'BillDate',
      部门: 'DeptName',
      协议名称: 'SupplementName',
      合同单号: 'ContractCode',
    },
    {
      opens: {
        page: kinds.Supplement.details,
        extras: [kinds.Supplement.id, 'ApprovalStatusName', 'BillCode'],
      },
    },
  ),
)

/** What reads, approves and recalls a supplement, by the code of its kind. */
const actions: Record<string, string[]> = {
  EM07: ['getEMOne', 'approvalEM', 'RecallEM'],
  EX07: ['getEXOne', 'approvalEX', 'RecallEX'],
  ET07: ['getETOne', 'approvalET', 'RecallET'],
  EY07: ['getEYOne', 'approvalEY', 'RecallEY'],
}

/**
 * The definition is a function here, because the actions are known only once the page has its
 * parameters. An EX07 supplement gets getEXOne, approvalEX and RecallEX as the third argument of
 * approvalDetails; their order is read, approve, recall. The title of the clauses is set after the
 * spread, so it wins over the one they may bring.
 */
export const PHAllContractSupplementDetails = details(({ BillCode }) =>
  approvalDetails(
    kinds.Supplement,
    {
      header: [
        { 协议名称: long('SupplementName') },
        { 协议单号: 'SupplementCode', 公司机构: 'CompanyName' },
        { 协议日期: 'BillDate', 业务单元: 'BusinessTypeName' },
        { 部门: 'DeptName', 经办人: 'PersonName' },
        { 对方单位: about('BaccName') },
        { 制单人: 'MakerName', 制单日期: 'MakeDate' },
      ],
      sections: [
        {
          title: '补充协议',
          pairs: [
            { 合同单号: 'ContractCode', 对方负责: 'BisectionPerson' },
            { 合同名称: long('ContractName') },
            { 开始日期: 'ContractStartDate', 结束日期: 'ContractEndDate' },
            { 协议描述: long('SupplementDescribe') },
          ],
        },
        contact([]),
        { ...clauses, title: '协议条款', always: true },
        documents,
      ],
    },
    knownIn(actions, codeOf(BillCode)),
  ),
)

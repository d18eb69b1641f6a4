/*
 * Makes an approval list and a details page for each of seven kinds of contracts. `contracts`
 * builds the lists; `settled` and `processed` build the details, each with its own choice and
 * order of sections, and both go through `contractDetails`. The kind decides which controller and
 * ids are used, the contract what is shown, so each pair of arguments must belong together.
 */
import { about, amount, details, list, type Section } from '../kit'
import {
  buyContract,
  clauses,
  contact,
  contractHeader,
  control,
  documents,
  entrustContract,
  otherParty,
  payContract,
  payPlan,
  recContract,
  sellContract,
  subjects,
  supplements,
  trustContract,
  type Contract,
} from '../bills/contract'
import { approvalDetails, approvalList, type ApprovalKind } from './approval'
import { kinds } from './kinds'

/** The other party is called as in the contracts' own lists. */
const contracts = (kind: ApprovalKind, partner = '对方单位') =>
  list(
    approvalList(
      kind,
      {
        经办人: about('PersonName'),
        合同金额: amount('EContractMoney'),
        [partner]: 'BaccName',
        合同日期: 'BillDate',
        合同名称: 'ContractName',
      },
      { more: { 部门: 'DeptName', 项目名称: 'ProjectName' } },
    ),
  )

/**
 * Only the header is read from the contract here; sections that depend on it, such as
 * `subjects(contract)`, must come from the caller.
 */
const contractDetails = (kind: ApprovalKind, { header }: Contract, ...sections: Section[]) =>
  details(approvalDetails(kind, { header, sections }))

/**
 * Returns a copy, so the shared section keeps its own title and flag elsewhere. `always(clauses)`
 * keeps the title, `always(payPlan, '付款方式')` replaces it.
 */
const always = (section: Section, title = section.title): Section => ({ ...section, title, always: true })

/** Contracts by which money is paid or received. */
const settled = (kind: ApprovalKind, contract: Contract) =>
  contractDetails(
    kind,
    contract,
    subjects(contract),
    { ...control(contract), title: '辅助信息' },
    contact(contract.related),
    always(payPlan, '付款方式'),
    always(clauses),
    documents,
  )

/** Contracts by which somebody else's goods are processed, or the firm's own elsewhere. */
const processed = (kind: ApprovalKind, contract: Contract) =>
  contractDetails(
    kind,
    contract,
    subjects(contract),
    contact(contract.related),
    control(contract),
    clauses,
    documents,
    supplements,
  )

/**
 * The second argument becomes a label: BaccName stands under 供应商 here, and under 对方单位 where none
 * is given.
 */
export const PHBuyContract = contracts(kinds.BuyContract, '供应商')
export const PHBuyContractDetails = settled(kinds.BuyContract, buyContract)

export const PHPayContract = contracts(kinds.PayContract)
export const PHPayContractDetails = settled(kinds.PayContract, payContract)

export const PHRecContract = contracts(kinds.RecContract)
export const PHRecContractDetails = settled(kinds.RecContract, recContract)

export const PHSellContract = contracts(kinds.SellContract, '客户')
export const PHSellContractDetails = settled(kinds.SellContract, sellContract)

export const PHProjectContract = contracts(kinds.ProjectContract)
/**
 * All but the header is borrowed from `payContract`, so a change to its subjects, control or
 * related contact shows here too.
 */
export const PHProjectContractDetails = settled(kinds.ProjectContract, {
  ...payContract,
  header: contractHeader('项目合同', { 对方单位: about(otherParty) }),
})

export const PHEntrustContract = contracts(kinds.EntrustContract, '受托单位')
export const PHEntrustContractDetails = processed(kinds.EntrustContract, entrustContract)

export const PHTrustContract = contracts(kinds.TrustContract, '委外单位')
export const PHTrustContractDetails = processed(kinds.TrustContract, trustContract)

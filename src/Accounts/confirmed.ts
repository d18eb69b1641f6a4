import {
  about,
  amount,
  blankAtFirst,
  carried,
  fromMaster,
  long,
  looked,
  number,
  period,
  required,
  starred,
  toggled,
  typed,
  yesNo,
  type ListDefinition,
  type PairRows,
} from '../kit'
import { company, unit } from '../bills/bill'
import { files, finance, financeHeader, related, type Documents } from './finance'

/** Money that has come or gone, as the finance staff confirm it. */
interface Confirmed extends Pick<ListDefinition, 'tabs'> {
  /** What has been done with it. */
  way: '收' | '付'
  /** The bill's controller, pages and fields are named after it: HPIncept, InceptCode, InceptMoney. */
  word: 'Incept' | 'Payment'
  /** Who pays the firm, or is paid by it. */
  partner: string
  /** The kind of master data that the list's filter for partners offers. */
  found: string
  /** The word of the draft with which it is paid. */
  draft: string
  documents: readonly Documents[]
  /** The numbers of the documents behind it, as a bill notes them. */
  links: readonly string[]
  /** What else a single bill tells of how it is settled, and the documents behind it. */
  settled?: PairRows
  behind: PairRows
}

export function confirmed({
  way,
  word,
  partner,
  found,
  draft,
  links,
  settled = [],
  behind,
  ...more
}: Confirmed) {
  const { tabs, documents } = more
  const money = `${way}款金额`
  const [id, code, sum] = [word + 'ID', word + 'Code', word + 'Money']
  const bill = finance({
    name: `${way}款确认`,
    controller: '/HP' + word,
    id,
    number: [code, '单据号'],
    status: 'Bill',
    money: [sum, money],
    documents,
    header: financeHeader({
      id,
      number: code,
      kind: [looked(word + 'Type', `${way}款类型`, `${word}Type`)],
      partner,
      due: related(...starred(typed(draft + 'Number', '票据编号'))),
      way,
      money: number(sum, money),
      link: 'ApplyMainID',
      end: [
        ...carried(...links, 'ReferBillCode'),
        ...related(...starred(typed('ContractCode', '合同号码'))),
        ...carried('ApplyCode'),
        ...related(toggled('IsSettleReconcilia', '参与对账')),
      ],
    }),
    checks: {
      DeptCode: required,
      PersonCode: required,
      BusinessTypeID: required,
      [word + 'TypeCode']: required,
      ExpenseSortCode: required,
      BaccCode: required,
      BusBaccCode: required,
      TaxBaccCode: required,
      [sum]: '请填写申请金额',
    },
  })

  return {
    ...bill,

    list: () =>
      bill.list({
        tabs,
        filters: [
          ...period('申请日期'),
          fromMaster('Dept', '申请部门'),
          fromMaster('Bacc', '供应商', found),
          ...blankAtFirst(company),
          unit,
          typed(code, '单据号'),
        ],
        sends: ['billDateStart', 'billDateEnd', code, 'BaccCode', 'DeptCode', 'BusinessTypeID', 'CompanyID'],
        shows: {
          [partner]: about('BaccName'),
          [money]: amount(sum),
          单据日期: 'BillDate',
          经办人: 'PersonName',
          费用类别: 'ExpenseSortName',
          摘要: long('Remark'),
        },
        more: { 冲销金额: 'EOffSetMoney', 业务单位: 'BusBaccName', 部门: 'DeptName' },
        details: `HP${word}Details`,
        creates: `HP${word}Create`,
      }),

    details: () =>
      bill.details({
        header: [
          { 单据号: code, 单据日期: 'BillDate' },
          { 业务单元: 'BusinessTypeName', [money]: sum },
          { 部门: 'DeptName', 经办人: 'PersonName' },
          { 创建方式: 'GenerationTypeName', [`${way}款类型`]: word + 'TypeName' },
          { 费用类别: 'ExpenseSortName' },
          { 公司机构: 'CompanyName' },
          { [partner]: long('BaccName') },
          { 摘要: long('Remark') },
        ],
        related: [
          { 项目名称: 'ProjectName' },
          { 结算方式: 'SettleName', 合同号码: 'ContractCode' },
          { 票据编号: draft + 'Number', [`应${way}票据`]: draft + 'Code' },
          { 票据背书: 'RecDraftDisposeCode' },
          ...settled,
          { 核销完毕: yesNo('IsCancelAfterVerify'), 参与对账: yesNo('IsSettleReconcilia') },
          { 冲销金额: 'EOffSetMoney' },
          { 业务单位: long('BusBaccName') },
          { 开票单位: long('TaxBaccName') },
          { [`${way}款账户`]: long('TradingAccountName') },
          { [`${way}款银行`]: long('BankName') },
          ...behind,
        ],
        sections: [files(word + 'DocumentTable')],
        update: `HP${word}Update`,
      }),
  }
}

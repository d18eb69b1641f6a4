import {
  after,
  belowNought,
  calling,
  carried,
  dated,
  form,
  fromMaster,
  looked,
  number,
  percentWithin,
  remark,
  sets,
  shown,
  typed,
  whenever,
  type Checks,
  type Field,
  type FormDefinition,
} from '../kit'
import { codeOf, type Row } from '../lib/server'
import { city, days, daysAtPrice, item, noted, price, prices, project, subsidyMoney } from './allowances'

/** The lines of an application. Each is written on a page of its own, which hands it to the application. */

const dept = fromMaster('DutyDept', '费用部门', 'Dept')
/** An empty one is sent as 0. */
const orNought = (field: Field): Field => ({ ...field, ifEmpty: 0 })
const receipts = orNought(number('NumberBills', '单据张数'))
const note = remark('RemarkSub', '备注', '输入')

const charged = {
  ReimburseItemCode: '请选择报销项目！',
  DutyProjectCode: '请选择项目名称！',
  DutyDeptCode: '请选择费用部门！',
} satisfies Checks

type Editor = Pick<FormDefinition, 'known' | 'header' | 'first' | 'rules' | 'checks' | 'effects'>

/** One page writes new lines, and those that it gets under `key` anew. */
const editor = (name: string, key: string, definition: (line: Row | undefined, about: Row) => Editor) =>
  form(({ [key]: received, ...about }) => {
    const line = received as Row | undefined
    return {
      title: line ? `修改${name}` : `添加${name}`,
      known: line,
      saves: { label: '确定', done: '', then: 'hand over' },
      ...definition(line, about),
    }
  })

// --- so much a day on a trip -------------------------------------------------------------------------

const subsidy = editor('报销补助', 'Subsidy', (line, about) => {
  const does = prices(line, about)
  return {
    header: [
      item,
      ...carried('ReimburseItemName'),
      city,
      ...carried('CityName'),
      days,
      // Before the project is chosen there is no standard to ask for.
      ...after(project)(price, subsidyMoney),
      receipts,
      dept,
      project,
      ...carried('DutyDeptName', 'DutyProjectName'),
      note,
      ...calling({ LimitSubsidyPrice: '补助上限' }, noted).map(
        field => ({ ...field, asItCame: true, onlyBy: ['ControlModeCode', 'Limit'] }) as const,
      ),
    ],
    first: [item, city, days, price].map(({ key }) => key).concat('LimitSubsidyPrice'),
    rules: [daysAtPrice],
    checks: {
      ...charged,
      CityCode: '请选择城市！',
      SubsidyQuantity: ['请填写出差天数！', belowNought('出差天数格式不正确', true)],
      SubsidyPrice: ['请填写补助标准！', belowNought('补助标准格式不正确', true)],
    },
    effects: [item, city, project].map(field => whenever(field, does, '补助标准')),
  }
})
export { subsidy as AddSubsidy, subsidy as EditSubsidy }

// --- what has been paid, with the tax in it ----------------------------------------------------------

const rate = number('TaxRate', '税率(%)')
const tax = shown('TaxMoney', '税额')
const told = {
  amount: belowNought('请输入正确的费用金额'),
  TaxRate: belowNought('请输入正确的税率'),
}

const expenseMoney = number('ExpenseMoney', '费用金额')

const expense = editor('报销费用', 'Evection', () => ({
  header: [
    item,
    ...carried('ReimburseItemName'),
    receipts,
    dept,
    project,
    ...carried('DutyDeptName', 'DutyProjectName'),
    expenseMoney,
    dated('ExpenseDate', '费用日期'),
    rate,
    tax,
    note,
  ],
  rules: [sets(tax, percentWithin(expenseMoney, rate))],
  checks: { ...charged, ExpenseMoney: ['请填写费用金额！', told.amount], TaxRate: told.TaxRate },
}))
export { expense as AddEvection, expense as EditEvection }

const journeyMoney = number('JourneyMoney', '费用金额')

const journey = editor('行程费用', 'Journey', line => {
  /** A new journey says 0 of what has not been filled in. */
  const figure = line ? (field: Field) => field : orNought
  return {
    header: [
      item,
      ...carried('ReimburseItemName'),
      looked('TrafficType', '交通工具', 'TrafficType'),
      ...carried('TrafficTypeName'),
      dept,
      project,
      ...carried('DutyDeptName', 'DutyProjectName'),
      dated('StartingTime', '开始日期'),
      dated('TerminalDate', '结束日期'),
      typed('StartingPoint', '出发地'),
      typed('TerminalPoint', '目的地'),
      journeyMoney,
      figure(number('NumberBills', '单据张数')),
      figure(rate),
      figure(tax),
      note,
    ],
    // A stored journey may call its last day otherwise.
    known: line && { ...line, TerminalDate: codeOf(line.TerminalTime) || line.TerminalDate },
    rules: [sets(tax, percentWithin(journeyMoney, rate))],
    checks: {
      ...charged,
      TrafficTypeCode: '请选择交通工具！',
      JourneyMoney: ['请选择费用金额！', told.amount],
      TaxRate: told.TaxRate,
    },
  }
})
export { journey as AddJourney, journey as EditJourney }

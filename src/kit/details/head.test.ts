/*
 * Checks how headOf splits a bill between what stands out, the facts in sight and the rest behind
 * 更多. Each test hands a bill to headOf, two of them through told, which turns the parts into plain
 * words, so that labels, values and their order are compared at once.
 */
import { expect, it } from 'vitest'
import type { RowCard } from '../definitions/list'
import { about, amount, valuesOf, type PairRows } from '../show'
import { headOf } from './head'

const header: PairRows = [
  { 订单编号: 'OrderCode', 公司机构: 'CompanyName', 业务单元: 'BusinessTypeName', 制单人: 'MakerName' },
  { 订单日期: 'BillDate', 订单数量: 'Quantity' },
  { 客户: 'BaccName', 项目: 'ProjectName', 备注: 'Remark' },
]
/**
 * 金额 is missing from the header above, so it comes in from here and stands before 订单数量. 日期 and
 * 订单日期 share BillDate, which makes them one fact, told under the header's name.
 */
const row: RowCard = {
  title: '{RowNumberID} 订单—{OrderCode}',
  badge: 'OrderStatusName',
  pairs: {
    客户名称: about('BaccName'),
    订单数量: amount('{Quantity} {UnitName}'),
    金额: amount('OrderMoney'),
    日期: 'BillDate',
  },
}
const order = {
  ...{ OrderCode: 'XSDD1', CompanyName: '总厂', BillDate: '2026-10-15', Quantity: 3, UnitName: '件' },
  ...{ BusinessTypeName: '减速机', MakerName: '赵敏' },
  ...{ BaccName: '长沙星沙', ProjectName: ' ', OrderStatusName: '待发货', OrderMoney: '1200' },
}

/** The head as it is read, part by part. */
function told(bill: object, card?: RowCard) {
  // valuesOf needs the bill again below, because facts and more come back as pairs, not as
  // finished values.
  const { number, badge, about, amounts, facts, more } = headOf(header, { ...bill }, card)
  const inWords = (values: { label: string; value: string }[]) =>
    values.map(({ label, value }) => `${label} ${value}`).join(' ')
  return {
    ...{ number: number?.value, badge, about: inWords(about), amounts: inWords(amounts) },
    ...{ facts: inWords(valuesOf(facts, { ...bill })), more: inWords(valuesOf(more, { ...bill })) },
  }
}

it('begins with what stands out in the list, under the names of the bill, and folds what stands in neither', () => {
  expect(told({ ...order, Remark: '先付款' }, row)).toEqual({
    number: 'XSDD1',
    badge: '待发货',
    about: '客户 长沙星沙',
    amounts: '金额 1200.00 订单数量 3 件',
    facts: '订单日期 2026-10-15 备注 先付款',
    more: '公司机构 总厂 业务单元 减速机 制单人 赵敏',
  })
  // Without a maker two values are left to fold, 公司机构 and 业务单元; fewer than three join the facts.
  const shorter = told({ ...order, MakerName: '' }, row)
  expect(shorter, 'unless that saves no room').toMatchObject({
    facts: '订单日期 2026-10-15 公司机构 总厂 业务单元 减速机',
    more: '',
  })
})

it('is as far as the list has told where the bill tells nothing of it', () => {
  const badges = [order, { ...order, OrderStatusName: ' ' }].map(
    bill => headOf(header, { ...bill }, row, '已关闭').badge,
  )
  expect(badges).toEqual(['待发货', '已关闭'])
})

// With no Quantity the amount comes down to 件, which has no digit and is dropped. The number moves
// into about, so number itself is undefined.
it('begins with its number where nothing else stands out, and takes no unit for an amount', () => {
  const bare = { OrderCode: 'XSDD1', CompanyName: '总厂', UnitName: '件' }
  const numberAlone = { number: undefined, about: '订单编号 XSDD1', amounts: '' }
  expect(told(bare, row)).toMatchObject(numberAlone)
  // ofLine keeps 产品 out, as the header has no such field.
  const ofLine: RowCard = { ofLine: true, title: row.title, pairs: { 产品: about('MaterialName') } }
  expect(told({ ...bare, MaterialName: '齿轮' }, ofLine), 'a line is not the bill').toMatchObject(numberAlone)
})

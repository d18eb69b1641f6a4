/*
 * Checks how rowOf shares out what a row tells between the date, the amounts, the rest and what
 * waits one tap away.
 */
import { expect, it } from 'vitest'
import { about, amount, asideIfNone } from '../show'
import { rowOf } from './row'

it('tells the date beside the number, where more than that does not stand there', () => {
  const pairs = { 客户: about('BaccName'), 单据日期: 'BillDate', 部门: 'DeptName' }
  const row = { InOutCode: 'YE7', BaccName: '长沙星沙', DeptName: '销售部', BillDate: '2026-10-15' }
  // A title with braces leaves no room for the date, which then stays in rest ahead of the
  // department.
  const told = ['InOutCode', '{RowNumberID} 单据号—{InOutCode}'].map(title => {
    const { date, rest } = rowOf({ title, pairs }, row)
    return [date?.value, rest.map(({ value }) => value)]
  })
  expect(told).toEqual([
    ['2026-10-15', ['销售部']],
    [undefined, ['2026-10-15', '销售部']],
  ])
})

it('keeps money for 更多 while there is none of it, but never what stands out or may not be seen', () => {
  const card = {
    title: 'BaccName',
    pairs: { 结余: amount('EndMoney'), 逾期: asideIfNone('OverdueMoney'), 预收: asideIfNone('InceptMoney') },
    more: { 编码: 'BaccCode' },
  }
  const told = (OverdueMoney: string, InceptMoney: string) => {
    const { amounts, rest, more } = rowOf(card, { EndMoney: 0, OverdueMoney, InceptMoney, BaccCode: 'K1' })
    return [amounts, rest, more].map(values => values.map(({ value }) => value))
  }
  // Zero 逾期 moves to more, ahead of K1. *** is no number, so it stays; 结余 stands out even at zero.
  expect(told('0.0000', '***')).toEqual([['0.00'], ['***'], ['0.00', 'K1']])
  // A negative sum is not none.
  expect(told('-0.5', '')).toEqual([['0.00'], ['-0.50'], ['K1']])
})

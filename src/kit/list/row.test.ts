import { expect, it } from 'vitest'
import { about } from '../show'
import { rowOf } from './row'

it('tells the date beside the number, where more than that does not stand there', () => {
  const pairs = { 客户: about('BaccName'), 单据日期: 'BillDate', 部门: 'DeptName' }
  const row = { InOutCode: 'YE7', BaccName: '长沙星沙', DeptName: '销售部', BillDate: '2026-10-15' }
  const told = ['InOutCode', '{RowNumberID} 单据号—{InOutCode}'].map(title => {
    const { date, rest } = rowOf({ title, pairs }, row)
    return [date?.value, rest.map(({ value }) => value)]
  })
  expect(told).toEqual([
    ['2026-10-15', ['销售部']],
    [undefined, ['2026-10-15', '销售部']],
  ])
})

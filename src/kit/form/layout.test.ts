/*
 * Checks the order of fields by their labels, for the cells of a line and for the header's first
 * group. The same few fields go in out of order, and each case changes one thing that ranks them:
 * `first`, a check, folding, or a choice that brings another field along.
 */
import { expect, it } from 'vitest'
import type { Field } from '../definitions/field'
import { looked, number, remark } from '../fields'
import { cellsOf, groupsOf } from './layout'

const quantity = number('quantity', '数量')
const price = number('price', '单价')
const money = number('money', '金额')

it('shows fields in the order in which they are filled, not in that in which they are sent', () => {
  const fields = [money, price, remark('Remark', '备注'), quantity]
  const shown = (lines: object) => cellsOf({ title: '', fields, ...lines }).map(({ field }) => field.label)
  const first = [quantity, price]
  // Ranks are 0, 0, 1 and 2: the remark is asked for on saving, so it passes the sum, which came
  // first.
  expect(shown({ first, checks: { Remark: '请填写备注' } })).toEqual(['数量', '单价', '备注', '金额'])
  // What a save asks for stands before the rest, and what is folded away behind it.
  const rare = { ...number('rate', '税率'), folded: true }
  // Without `first`, fields of equal rank keep their given order, as sorting is stable.
  expect(shown({ fields: [rare, ...fields], checks: { quantity: '请填写数量' } })).toEqual([
    ...['数量', '金额', '单价', '备注', '税率'],
  ])
  const header = (fields: Field[], first: string[] = []) =>
    groupsOf(fields, {}, first)[0]!.fields.map(({ label }) => label)
  expect(header(fields, [quantity.key])).toEqual(['数量', '金额', '单价', '备注'])
  // What comes with a choice appears below it.
  const company = { key: 'CompanyID', label: '公司' }
  // The company has no editor and comes with the unit, so it moves from before it to right below.
  expect(header([company, looked('BusinessType', '单元', 'BusinessType'), price])).toEqual([
    ...['单元', '公司', '单价'],
  ])
})

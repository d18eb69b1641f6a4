import { expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import { loggedInPhone, serve, toasts } from '../testing'
import * as pages from '.'

it.each(['XSQuoteUpdate', 'XSSellOrderUpdate', 'XSDeliveryUpdate', 'XSRejectUpdate'] as const)(
  'asks to look at the prices when a stored bill goes to another customer: %s',
  async page => {
    loggedInPhone()
    const data = {
      MainTable: [{ BaccCode: 'K1 ', BaccName: '甲', ContactPerson: '姜经理' }],
      SubTable: [{ Quantity: 2, InTaxPrice: 9, InTaxMoney: 18 }],
    }
    serve({ [`/${page.replace('Update', '')}/getOne`]: { code: 200, data } })
    const { table, line, choose } = await openForm(pages[page], { id: '7' })
    await choose('BaccCode', { code: 'K2', name: '乙' })
    expect(toasts()).toEqual(['已清空联系人，请核对单价'])
    line(0).enter('InTaxPrice', '8')
    await choose('BaccCode', { code: 'K1', name: '甲' })
    expect([toasts(), table.lines[0]!.row]).toMatchObject([[], { InTaxPrice: 9, InTaxMoney: '18.00' }])
  },
)

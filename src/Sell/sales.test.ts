/*
 * Opens the correcting forms of the sellers' bills on served data and checks what another customer
 * or billing type does to messages, prices and tax. correct logs in and serves the stored bill
 * before it opens the form; the tests then choose, type and look.
 */
import { expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import { loggedInPhone, serve, toasts } from '../testing'
import * as pages from '.'

/** A stored bill of some goods for a customer. */
function correct(page: 'XSQuoteUpdate' | 'XSSellOrderUpdate' | 'XSDeliveryUpdate' | 'XSRejectUpdate') {
  loggedInPhone()
  const data = {
    MainTable: [{ BaccCode: 'K1 ', BaccName: '甲', ContactPerson: '姜经理' }],
    SubTable: [{ Quantity: 2, InTaxPrice: 9, InTaxMoney: 18, TaxRate: 13 }],
  }
  const rows = ['01', '03'].map(code => ({ BillingTypeCode: code, BillingTypeName: code }))
  // The path is the page's name without Update: XSQuoteUpdate reads /XSQuote/getOne.
  serve({
    [`/${page.replace('Update', '')}/getOne`]: { code: 200, data },
    '/admin/getBillingTypeHelp': { total: 2, rows },
  })
  return openForm(pages[page], { id: '7' })
}

it.each(['XSQuoteUpdate', 'XSSellOrderUpdate', 'XSDeliveryUpdate', 'XSRejectUpdate'] as const)(
  'asks to look at the prices when a stored bill goes to another customer: %s',
  async page => {
    const { table, line, choose } = await correct(page)
    await choose('BaccCode', { code: 'K2', name: '乙' })
    expect(toasts()).toEqual(['已清空联系人，请核对单价'])
    line(0).enter('InTaxPrice', '8')
    // Back at the first customer the typed 8 gives way to the stored 9, and 2 × 9 makes 18.00. The
    // stored code has a trailing blank, yet K1 has to count as the same customer.
    await choose('BaccCode', { code: 'K1', name: '甲' })
    expect([toasts(), table.lines[0]!.row]).toMatchObject([[], { InTaxPrice: 9, InTaxMoney: '18.00' }])
  },
)

it.each(['XSSellOrderUpdate', 'XSDeliveryUpdate'] as const)(
  'taxes nothing that is sold without an invoice: %s',
  async page => {
    const { table, choose } = await correct(page)
    const rates = []
    for (const type of ['03', '01']) {
      await choose('BillingTypeCode', type)
      rates.push(table.lines[0]!.row.TaxRate)
    }
    // Type 03 sets the rate to 0, and 01 after it gives 13.00 again.
    expect(rates).toEqual([0, '13.00'])
  },
)

/*
 * Tests the form for a new quotation against a served price list, above all whose prices the lines
 * show. Each test opens the form through `start`, chooses customers and goods, types as a user
 * would, and compares the lines or the bodies sent. Answers that are held back with `later` let a
 * test change the customer, type or save while prices are still being asked for.
 */
import { beforeEach, expect, it } from 'vitest'
import { linesOf, openForm } from '../kit/testing'
import { answerDialog, later, loggedInPhone, serve, settle, toasts } from '../testing'
import { XSQuoteCreate } from './XSQuote'

/**
 * Answers one price for all the codes given; goods left out of `codes` are unknown to the server.
 */
const prices = (price: string, ...codes: string[]) => ({
  code: 200,
  data: {
    AvailableSellPriceTable: codes.map(MatInCode => ({
      MatInCode,
      AvailableStock: 7,
      RecentQuotePrice: price,
      StandardSellingPrice: price,
    })),
  },
})

/**
 * The goods come as 'A ' with a trailing blank but are priced as 'A', so matching has to overlook
 * the blank. Their own price of 1 shows only when no customer price arrives.
 */
async function start() {
  const server = serve({
    '/admin/getMaterial_Cg_JudgeReturn': ({ MatInCode }: { MatInCode: string[] }) => ({
      code: 200,
      rows: MatInCode.map(code => ({ MatInCode: code + ' ', MaterialName: code, InTaxPrice: 1 })),
    }),
    '/XSQuote/RecentQuery': prices('100', 'A', 'B'),
  })
  const page = await openForm(XSQuoteCreate)
  const { form, table, definition, add } = page
  const choose = (code: string) => page.choose('BaccCode', { code, name: '客户' + code })
  /** Digit by digit, as people type. */
  const type = (place: number, key: string, value: string) => {
    const line = page.line(place)
    // An empty value still runs the loop once, with '', and so clears the field; starting at 1
    // would leave it untouched.
    for (let digits = Math.min(1, value.length); digits <= value.length; digits++)
      line.type(key, value.slice(0, digits))
    line.leave(key)
  }
  // Each line in the order selling price, discount, price, money; the expectations below rely on
  // these places.
  const shown = () =>
    table.lines.map(({ row }) => [row.SellingPrice, row.FavorableRate, row.InTaxPrice, row.InTaxMoney])
  /** Goods for a customer, and all that a quotation must say. */
  const quote = async () => {
    await choose('K1')
    await add(['A'])
    type(0, 'Quantity', '2')
    type(0, 'DeliveryDays', '5')
    // Fills only what is still empty, so the chosen customer stays while no required header field
    // can stop the save.
    for (const { key } of definition.header) form.values[key] ||= '1'
  }
  return { ...page, server, choose, type, quote, shown }
}

// `void` keeps the hook from returning anything, since vitest would call a returned function as a
// clean-up.
beforeEach(() => void loggedInPhone())

it('prices goods once there is a customer, and again for another one', async () => {
  const { server, form, table, add, choose, type, shown } = await start()
  await form.add(table)
  expect([toasts(), table.lines]).toEqual([['选择货品前,请先填写客户'], []])

  await choose('K1')
  await add(['A'])
  expect(shown()).toEqual([['100', undefined, '100', undefined]])
  // 100 less 10% is 90, and three of them make 270.00.
  type(0, 'Quantity', '3')
  type(0, 'FavorableRate', '10')
  await add(['A', 'B'])
  expect(shown()[0], 'what is priced already stays').toEqual(['100', '10', '90', '270.00'])
  expect(table.lines, 'the same goods once more').toHaveLength(3)
  expect(server.bodies('/XSQuote/RecentQuery').at(-1)).toEqual({
    dbName: 'db',
    userName: 'U01',
    MatInCode: JSON.stringify({
      title: '',
      data: ['A ', 'A ', 'B '].map((MaterialPropertyCode, place) => ({
        iRowNumber: place + 1,
        MaterialPropertyCode,
      })),
    }),
    BaccCode: 'K1',
    PersonCode: 'P01',
    uuid: 'D1',
    unitType: 'HX',
  })

  type(1, 'InTaxPrice', '50')
  // Emptying the selling price must not wipe the 50 typed as the price itself.
  type(1, 'SellingPrice', '')
  await add(['B'])
  expect(shown()[1], 'what the user has typed stays').toEqual(['', undefined, '50', undefined])
  // Takes away the second B, leaving A, A, B.
  table.lines.splice(3)

  // Only A has a price for the next customer: the first line becomes 200 less 10% = 180, times 3 =
  // 540.00, the typed 50 gives way to 200, and B turns blank.
  server.handlers['/XSQuote/RecentQuery'] = prices('200', 'A')
  await choose('K2')
  expect(shown(), 'of goods that the answer does not name nobody knows the price').toEqual([
    ['200', '10', '180', '540.00'],
    ['200', undefined, '200', undefined],
    ['', undefined, '', undefined],
  ])

  // Not awaited, because the deletion waits for the dialog that the next line answers. The lines
  // left are then numbered 1 and 2 again.
  void table.delect(table.lines[0]!)
  await answerDialog(1)
  expect(table.lines.map(({ row }) => row.QuoteSubID)).toEqual([1, 2])
})

it('drops the prices of a customer who has been replaced meanwhile', async () => {
  const { server, table, add, choose, shown } = await start()
  await choose('K1')
  await add(['A'])
  const answers: Record<string, ReturnType<typeof later>> = { K2: later(), K3: later(), K4: later() }
  server.handlers['/XSQuote/RecentQuery'] = ({ BaccCode }: Record<string, unknown>) =>
    answers[String(BaccCode)]!.promise
  for (const code of ['K2', 'K3', 'K4']) await choose(code)
  // K3 answers last although K4 was chosen last, so a form that simply took the latest answer
  // would end with 300.
  for (const [code, price] of Object.entries({ K2: '200', K4: '400', K3: '300' })) {
    answers[code]!.answer(prices(price, 'A'))
    await settle()
  }
  expect(shown()).toEqual([['400', undefined, '400', undefined]])
  expect(table.lines[0]!.row.RecentQuotePrice).toBe('400')
})

it('saves no price of the former customer, asks again for those that did not come, and leaves typed ones', async () => {
  const { server, form, add, choose, type, quote, save, shown } = await start()
  await quote()
  const cut = later()
  // Fails only once `cut` is answered, so that the save below begins while the prices are still on
  // their way.
  server.handlers['/XSQuote/RecentQuery'] = () => cut.promise.then(() => Promise.reject(new Error('cut')))
  await choose('K2')
  const saving = form.insert()
  cut.answer(undefined)
  await saving
  expect(toasts()).toContain('没有查到价格，请核对后再保存')
  expect(server.bodies('/XSQuote/Insert')).toEqual([])
  expect(shown(), 'nobody is offered what another customer pays').toEqual([['', undefined, '', '']])

  server.handlers['/XSQuote/RecentQuery'] = prices('200', 'A', 'B')
  // The missing quantity keeps the form from being saved and shows the order of things: the first
  // save only asks for the prices to be looked at, the second one reports the quantity.
  type(0, 'Quantity', '')
  expect(await save(), 'the save asks again, and lets them be seen').toEqual(['请核对价格，再保存'])
  expect(shown()[0]![0]).toBe('200')
  expect(await save()).toEqual(['第1条货品数量未填写'])
  await add(['B'])
  expect(shown().map(([price]) => price)).toEqual(['200', '200'])
  const slow = later()
  server.handlers['/XSQuote/RecentQuery'] = () => slow.promise
  await choose('K3')
  // Typed while the prices for K3 are being asked for: the answer of 300 fills the second line
  // only, and choosing K3 once more leaves the 77 alone.
  type(0, 'InTaxPrice', '77')
  slow.answer(prices('300', 'A', 'B'))
  await settle()
  await choose('K3')
  expect(shown().map(([, , price]) => price)).toEqual(['77', '300'])

  // A refusal by the server counts like a failed request: both prices go, even the typed one, as
  // it was meant for K3.
  server.handlers['/XSQuote/RecentQuery'] = { code: 500, message: '客户已停用' }
  await choose('K4')
  expect(shown().map(([, , price]) => price)).toEqual(['', ''])
})

it('saves prices that have been typed, though nobody answers what the goods cost', async () => {
  const { server, type, quote, save, shown } = await start()
  // No customer price ever arrives, so the line keeps the goods' own 1, and 2 × 1 = 2.00. That
  // does not count as a price for this customer until somebody types one.
  server.handlers['/XSQuote/RecentQuery'] = () => Promise.reject(new Error('cut'))
  await quote()
  expect(shown(), 'goods have a price of their own').toEqual([[undefined, undefined, 1, '2.00']])
  expect(await save()).toContain('没有查到价格，请核对后再保存')
  type(0, 'InTaxPrice', '50')
  await save()
  expect(linesOf(server.bodies('/XSQuote/Insert')[0])).toMatchObject([{ InTaxPrice: '50.0000' }])
})

it('gives a customer who is chosen again his prices and his discount', async () => {
  const { server, add, choose, type, shown } = await start()
  await choose('K1')
  await add(['A'])
  type(0, 'FavorableRate', '30')
  // Drops the messages so far, so that the next reading holds only what the change of customer
  // brings.
  toasts()
  server.handlers['/XSQuote/RecentQuery'] = prices('200', 'A')
  await choose('K2')
  expect([shown()[0], toasts()]).toEqual([['200', '30', '140', undefined], ['请核对优惠率(%)']])
  type(0, 'FavorableRate', '10')
  const offered = []
  // The server still answers 200, so the 100 for K1 can only come from what the form has kept for
  // him, together with his 30%.
  for (const code of ['K1', 'K2']) {
    await choose(code)
    offered.push(shown()[0]!.slice(0, 3))
  }
  expect(offered).toEqual([
    ['100', '30', '70'],
    ['200', '10', '180'],
  ])
})

it('brings unsaved goods back with the prices agreed with their customer, and with no other', async () => {
  const first = await start()
  await first.choose('K1')
  await first.add(['A', 'B'])
  first.type(0, 'InTaxPrice', '88')
  const slow = later()
  first.server.handlers['/XSQuote/RecentQuery'] = () => slow.promise
  await first.add(['B'])
  // Typed before the price of this line has arrived; the 100 that follows must not replace it.
  first.type(2, 'InTaxPrice', '77')
  slow.answer(prices('100', 'A', 'B'))
  await settle()
  first.window.back()
  // Adds no goods: the three lines come from the draft that the first form left behind.
  const { choose, shown } = await start()
  const offered = []
  for (const code of ['K1', 'K2', 'K1']) {
    await choose(code)
    offered.push(shown().map(([, , price]) => price))
  }
  expect(offered).toEqual([
    ['88', '100', '77'],
    ['100', '100', '100'],
    ['88', '100', '77'],
  ])
})

it('refuses a discount of more than everything, when it is typed and when it is saved', async () => {
  const { server, save, type, quote, shown } = await start()
  await quote()
  // Full-width digits are read as 150. A discount above 100 is reported and left out of the price,
  // which stays at 100 instead of falling to -50.
  type(0, 'FavorableRate', '１５０')
  expect([toasts(), shown()]).toEqual([['优惠率不可大于100'], [['100', '150', '100', '200.00']]])
  expect(await save()).toEqual(['优惠率不可大于100'])
  // An emptied discount is sent as 0, and the goods' code goes out as 'A' without its blank.
  type(0, 'FavorableRate', '')
  await save()
  const [saved] = server.bodies('/XSQuote/Insert')
  expect(linesOf(saved)).toMatchObject([
    { QuoteSubID: '1', MaterialPropertyCode: 'A', FavorableRate: 0, InTaxMoney: '200.00' },
  ])
  expect(saved!.map).toMatchObject({ BaccCode: 'K1', BaccName: '客户K1' })
})

/*
 * Opens the pages for subsidies, expenses and journeys, fills them in as a user would and checks
 * the sums, the requests and the line handed over on saving. Each test calls the shared open,
 * which wraps openForm in helpers for typing and choosing; values stays the form's own object and
 * can be read again after every step. The subsidy tests also call serve, since the price comes
 * from the server, and hold answers back or let them fail to see how a late or missing price is
 * handled.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import type { Row } from '../lib/server'
import { windows, type Extras } from '../lib/windows'
import { later, loggedInPhone, serve, settle, toasts } from '../testing'
import * as pages from './lines'

// The void keeps the result from being returned: Vitest would run a returned function as cleanup
// after the test.
beforeEach(() => void loggedInPhone())

const STANDARD = '/admin/BX_ReimburseApply_PriceOperation'
const about = { PersonCode: 'P1', CompanyID: '1' }

async function open(page: keyof typeof pages, extras: Extras = about) {
  const { form, window, field, enter, choose, save } = await openForm(pages[page], extras)
  return {
    ...{ window, save, values: form.values },
    field: (key: string) => form.asGiven(field(key)),
    /** Types the fields, one after another, and leaves each. */
    fillIn(typed: Record<string, string>) {
      for (const [key, text] of Object.entries(typed)) enter(key, text)
    },
    /** Chooses on the picker pages of the fields. */
    async pick(chosen: Record<string, string>) {
      // One choice ends before the next begins, so the last key is the one that completes the
      // request for a standard.
      for (const [key, code] of Object.entries(chosen)) await choose(key, { code, name: '名称' + code })
    },
  }
}

it.each([
  ['AddEvection', 'ExpenseMoney'],
  ['EditJourney', 'JourneyMoney'],
] as const)('%s finds the tax that an amount contains, whichever of the two changes', async (page, money) => {
  const { fillIn, values } = await open(page, { Journey: { JourneyMoney: '' } })
  const taxOf = (amount: string, TaxRate: string) => {
    fillIn({ [money]: amount, TaxRate })
    return values.TaxMoney
  }
  // The tax is amount × rate / (100 + rate), to two decimals at most: 1000 × 13 / 113 = 115.044
  // gives 115.04, and 106 × 6 / 106 gives a plain 6.
  expect([taxOf('106', '6'), taxOf('1000', '13'), taxOf('113', '13'), taxOf('100', '6')]).toEqual([
    '6',
    '115.04',
    '13',
    '5.66',
  ])
  // First a rate and then an amount below 0 is refused. The tax at the end is that of 100 at 6 %,
  // the last pair that was accepted.
  fillIn({ TaxRate: '-3' })
  fillIn({ TaxRate: '6', [money]: '-5' })
  expect(toasts()).toEqual(['请输入正确的税率', '请输入正确的费用金额'])
  expect(values.TaxMoney).toBe('5.66')
  // A rate of 0 leaves the tax empty when the rate is what changed, while an amount typed after it
  // makes the tax 0.
  fillIn({ [money]: '100', TaxRate: '0' })
  expect(values.TaxMoney).toBe('')
  fillIn({ [money]: '50' })
  expect(values.TaxMoney).toBe('0')
})

describe('a subsidy', () => {
  const chosen = { ReimburseItemCode: '03', CityCode: '01', DutyProjectCode: 'X1' }
  const found = { AreaLevelCode: 'A', PostLevelCode: '2', LimitSubsidyPrice: '' }
  // The blanks after the word are part of the case: a padded mode still fixes the price.
  const norm = { ControlModeCode: 'Norm  ', SubsidyPrice: '80.5', ...found }

  it('is so much for each day, whether the days or the price come last', async () => {
    const server = serve({ [STANDARD]: { code: 200, data: [norm] } })
    const { pick, fillIn, values, field } = await open('AddSubsidy')
    // The days come first, so there is nothing to multiply until the third choice brings the
    // price: 3 × 80.5 = 241.50.
    fillIn({ SubsidyQuantity: '3' })
    await pick(chosen)
    expect(values.SubsidyMoney).toBe('241.50')
    expect(field('SubsidyPrice').editor).toBeUndefined()
    // Compared as text, which also pins the order of the keys. The single body shows that nothing
    // was asked before item, city and project were all chosen.
    expect(JSON.stringify(server.bodies(STANDARD))).toBe(
      JSON.stringify([
        {
          userName: 'U01',
          dbName: 'db',
          PersonCode: 'P1',
          ...chosen,
          CompanyID: '1',
          uuid: 'D1',
          unitType: 'HX',
        },
      ]),
    )
    fillIn({ SubsidyQuantity: '0.1' })
    expect(values.SubsidyMoney).toBe('8.05')
    fillIn({ SubsidyQuantity: '-1' })
    expect(toasts()).toEqual(['出差天数格式不正确'])
    expect(values.SubsidyQuantity).toBe('')
  })

  // Each row gives a standard, the price left after 70 had been typed, and whether it can still be
  // typed. A fixed price replaces the 70, a limit or the real cost clears it, a blank mode or an
  // empty list leaves it. An empty mode means that nothing was found: it clears the price of a new
  // line, but not that of a stored one.
  it.each([
    ['a fixed price', 'AddSubsidy', norm, '80.5', false],
    ['a limit', 'AddSubsidy', { ...norm, ControlModeCode: 'Limit', LimitSubsidyPrice: 300 }, '', true],
    ['what it has cost', 'AddSubsidy', { ...norm, ControlModeCode: 'Fact' }, '', true],
    ['a word that says nothing', 'AddSubsidy', { ...norm, ControlModeCode: '  ' }, '70', true],
    ['none', 'AddSubsidy', { ControlModeCode: '' }, '', true],
    ['none for a line that has a price', 'EditSubsidy', { ControlModeCode: '' }, '70', true],
    ['no answer to speak of', 'AddSubsidy', undefined, '70', true],
  ] as const)('takes over %s as its standard', async (_, page, standard, price, typed) => {
    serve({ [STANDARD]: { code: 200, message: '查询成功', data: standard ? [standard] : [] } })
    const line = { SubsidyQuantity: '2', SubsidyPrice: '70', SubsidyMoney: '140' }
    const { pick, fillIn, values, field } = await open(
      page,
      page === 'EditSubsidy' ? { ...about, Subsidy: line } : about,
    )
    fillIn({ SubsidyQuantity: '2', SubsidyPrice: '70' })
    await pick(chosen)
    const money = price && (Number(price) * 2).toFixed(2)
    expect(values).toMatchObject({ SubsidyPrice: price, SubsidyMoney: money })
    expect(!!field('SubsidyPrice').editor).toBe(typed)
    const isNone = standard?.ControlModeCode === ''
    expect(toasts()).toEqual(isNone ? ['未找到适合的报销标准，请重新填写'] : [])
    expect(values.CityCode).toBe(isNone ? '' : '01')
    expect(values).toMatchObject({ AreaLevelCode: undefined, ...standard, SubsidyPrice: price })
  })

  it('drops a standard that was asked for another city, and waits for the last one before it is handed over', async () => {
    const answers = [later(), later()]
    let count = 0
    serve({ [STANDARD]: () => answers[count++]!.promise })
    const { pick, fillIn, values, save } = await open('AddSubsidy')
    fillIn({ SubsidyQuantity: '2' })
    await pick({ ...chosen, DutyDeptCode: 'D1' })
    await pick({ CityCode: '02' })
    // A late answer for the first city, given after the second was chosen. Its price differs from
    // that of norm, so it would show if it were taken.
    answers[0]!.answer({ code: 200, data: [{ ...norm, SubsidyPrice: '10' }] })
    await settle()
    expect(values.SubsidyPrice).toBe('')
    // Not awaited, because the save itself waits for the second answer, which is given further
    // down.
    void save()
    await settle()
    expect(windows).toHaveLength(2)
    answers[1]!.answer({ code: 200, data: [norm] })
    await settle()
    expect(windows).toHaveLength(1)
  })

  const cut = () => Promise.reject(new Error('cut'))
  const stored = { ...chosen, DutyDeptCode: 'D1', ...norm, SubsidyQuantity: '2', SubsidyMoney: '161.00' }

  it('asks again with the save for a standard that did not come, and keeps what has been typed for the trip', async () => {
    const server = serve({ [STANDARD]: cut })
    const limit = { ...norm, ControlModeCode: 'Limit' }
    const { pick, fillIn, values, save, window } = await open('EditSubsidy', {
      ...about,
      Subsidy: { ...stored, ...limit },
    })
    await pick({ CityCode: '02' })
    server.handlers[STANDARD] = { code: 200, data: [limit] }
    // Empties the messages so far, so that each save below gives back its own alone.
    toasts()
    const missing = ['请填写补助标准！']
    // The first save fetches the limit, drops the 80.5 that came from the other city and then
    // lacks a price. The second must not let the old price back in.
    expect([await save(), await save()], 'however often it is tried').toEqual([missing, missing])
    expect(values).toMatchObject({ SubsidyPrice: '', SubsidyMoney: '' })
    fillIn({ SubsidyPrice: '80' })
    await pick({ CityCode: '02' })
    expect(values.SubsidyPrice, 'it is the same trip').toBe('80')
    const back = []
    // City 01 brings back the price the line was stored with, 02 the one typed above.
    for (const CityCode of ['01', '02']) {
      await pick({ CityCode })
      back.push(values.SubsidyPrice)
    }
    expect(back, 'of each trip what was said of it').toEqual(['80.5', '80'])

    server.handlers[STANDARD] = cut
    await pick({ CityCode: '03' })
    // Typed for 03 itself while its standard is unknown, so the limit fetched by the save leaves
    // it in place: 2 × 90 = 180.00.
    fillIn({ SubsidyPrice: '90' })
    server.handlers[STANDARD] = { code: 200, data: [limit] }
    await save()
    expect(await window.answer).toMatchObject({ CityCode: '03', SubsidyPrice: '90', SubsidyMoney: '180.00' })
  })

  it('is handed over without a standard where nobody answers, but at no price that was fixed for another trip', async () => {
    serve({ [STANDARD]: cut })
    const { pick, fillIn, field, save, window } = await open('EditSubsidy', { ...about, Subsidy: stored })
    await pick({ CityCode: '02' })
    expect((await save()).at(-1)).toBe('没有查到补助标准，请核对后再保存')
    // The first save has given up the fixed 80.5, so this one asks for a price, and the field can
    // be typed in again.
    expect(await save()).toEqual(['请填写补助标准！'])
    expect(field('SubsidyPrice').editor).toBeDefined()
    fillIn({ SubsidyPrice: '90' })
    await save()
    const { ControlModeCode, AreaLevelCode, ...line } = (await window.answer) as Row
    expect([ControlModeCode, AreaLevelCode]).toEqual([undefined, undefined])
    expect(line).toMatchObject({ CityCode: '02', SubsidyPrice: '90', SubsidyMoney: '180.00' })
  })

  it('asks for a price that was fixed for somebody else', async () => {
    serve({
      [STANDARD]: { code: 200, data: [{ ...norm, ControlModeCode: 'Limit', LimitSubsidyPrice: 100 }] },
    })
    const Subsidy = { ...chosen, ...norm, SubsidyQuantity: '2', SubsidyMoney: '161.00' }
    const { pick, values } = await open('EditSubsidy', { ...about, Subsidy })
    // The city stays as it was, yet the 80.5 was set by a fixed standard and the answer is now a
    // limit, so the price is cleared and has to be typed.
    await pick({ CityCode: '01' })
    expect(values).toMatchObject({ SubsidyPrice: '', SubsidyMoney: '', LimitSubsidyPrice: 100 })
  })

  it('says why there is no standard, and keeps what has been chosen', async () => {
    // Unlike a record with an empty mode, a failed answer leaves the city chosen.
    serve({ [STANDARD]: { code: 500, message: '申请人没有职级' } })
    const { pick, values } = await open('AddSubsidy')
    await pick(chosen)
    expect(toasts()).toEqual(['申请人没有职级'])
    expect(values).toMatchObject({ CityCode: '01', SubsidyPrice: '' })
  })
})

const charged = { DutyDeptCode: 'D1', DutyProjectCode: 'X1' }
const named = { DutyDeptName: '名称D1', DutyProjectName: '名称X1' }

// The columns are what is chosen, what is typed and the line expected. An expense says 0 for its
// receipts alone, a new journey for rate and tax as well.
it.each([
  [
    'AddEvection',
    { ReimburseItemCode: '01', ...charged },
    { ExpenseMoney: '106' },
    {
      ...{ ReimburseItemCode: '01', ReimburseItemName: '名称01', NumberBills: 0, ...charged, ...named },
      ...{ ExpenseMoney: '106', ExpenseDate: '', TaxRate: '', TaxMoney: '', RemarkSub: '' },
    },
  ],
  [
    'AddJourney',
    { ReimburseItemCode: '04', ...charged },
    { TrafficTypeCode: '02', JourneyMoney: '50' },
    {
      ...{ ReimburseItemCode: '04', ReimburseItemName: '名称04', TrafficTypeCode: '02', TrafficTypeName: '' },
      ...{ ...charged, ...named, StartingTime: '', TerminalDate: '', StartingPoint: '', TerminalPoint: '' },
      ...{ JourneyMoney: '50', NumberBills: 0, TaxRate: 0, TaxMoney: 0, RemarkSub: '' },
    },
  ],
] as const)('%s hands over a whole line, and says 0 where it may', async (page, picked, typed, line) => {
  const { window, pick, fillIn, save } = await open(page)
  expect(await save()).toEqual(['请选择报销项目！'])
  await pick(picked)
  fillIn(typed)
  await save()
  expect(JSON.stringify(await window.answer)).toBe(JSON.stringify(line))
})

// Each row holds TerminalTime and then TerminalDate. The first wins where it is filled in; one of
// blanks gives way to the second.
it.each([
  ['2024-03-07', '2024-03-01'],
  ['   ', '2024-03-07'],
])(
  'shows the last day of a stored journey by either name, and leaves empty figures empty',
  async (...days) => {
    const Journey = { TerminalTime: days[0], TerminalDate: days[1], TrafficTypeCode: '01' }
    const { window, pick, fillIn, save } = await open('EditJourney', { Journey })
    await pick({ ReimburseItemCode: '04', ...charged })
    fillIn({ JourneyMoney: '50' })
    await save()
    expect(await window.answer).toMatchObject({
      TerminalDate: '2024-03-07',
      TaxRate: '',
      TaxMoney: '',
      NumberBills: '',
    })
    expect(await window.answer).not.toHaveProperty('TerminalTime')
  },
)

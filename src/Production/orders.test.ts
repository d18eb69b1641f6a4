/*
 * Checks the pages of plans, tasks and assembly reports from the outside, through what they send
 * and what they tell the user. A test first lays out the server's answers with `serve`, because
 * opening a page already asks for data, then opens the page by its name in `pages` and acts on it
 * through the helpers it gets back. The results are read from the request bodies, the form's
 * values, the toasts and the dialogs.
 */
import { beforeEach, expect, it } from 'vitest'
import { openDetails, openForm, openList } from '../kit/testing'
import { today } from '../lib/dates'
import { tips } from '../lib/tips'
import { loggedInPhone, serve, settle, toasts } from '../testing'
import * as pages from './index'

// `void` keeps the result from vitest, which would run a returned function as cleanup.
beforeEach(() => void loggedInPhone())

/**
 * The order of these keys counts: the first test compares it with the order in which the form
 * sends them. Line breaks do no harm, as the text is split at any white space.
 */
const plan = `PRCOrderID PRCOrderCode GenerationTypeNumber BillDate DeptCode PersonCode PRCTypeCode CostObjectCode
  BaccCode MatInCode UnitCode OrderQuantity ScrapRate AimReceiptQuantity ManufactureDate DeliveryDate BOMMainID RoutingID
  BatchNumber SellOrderMainID SellOrderSubID SellOrderCode Remark`
const task = `GenerationTypeNumber BillDate DeptCode PersonCode ProductLineCode PartyEntryCode BaccCode TaskTypeCode
  CostCenterCode CostObjectCode BatchNumber BOMMainID RoutingID PRCOrderCode PRCOrderID Remark MatInCode UnitCode
  TaskQuantity ScrapRate AimReceiptQuantity ManufactureDate DeliveryDate`
const report = `CompanyID ProductBranchCode DeptCode PersonCode ProductLineCode PartyEntryCode ProductTeamCode PRCTaskID
  PRCTaskCode MatInCode BatchNumber ShopStoreCode UnitCode DeliveryQuantity Remark`

/**
 * Plans and tasks send these with fixed decimals, so 1.5 becomes `1.50` and 12.00001 becomes
 * `12.0000`. The SCSimplifyTask pages send them as they came, which is why their cases leave
 * `rounded` out.
 */
const figures = { OrderQuantity: 8, TaskQuantity: 8, ScrapRate: 1.5, AimReceiptQuantity: '12.00001' }
const rounded = { ScrapRate: '1.50', AimReceiptQuantity: '12.0000' }
const users = { DeptCode: 'D01', PersonCode: 'P01' }

// `differs` holds just what a page changes on its own, such as the logged-in user put in charge of
// a new bill; an empty object means that all but the day passes through untouched.
it.each<[keyof typeof pages, loads: string, saves: string, keys: string, differs: object]>([
  [
    'SCPRCOrderCiteCreate',
    '/SCPRCOrder/SellOrderCreate',
    '/SCPRCOrder/Insert',
    plan,
    { ...users, ...rounded, OrderQuantity: '8.0000' },
  ],
  [
    'SCPRCOrderUpdate',
    '/SCPRCOrder/getOne',
    '/SCPRCOrder/Update',
    `${plan} MakeDate Maker`,
    { ...rounded, OrderQuantity: '8.0000' },
  ],
  [
    'SCPRCTaskCreate',
    '/SCPRCTask/PRCOrderCreate',
    '/SCPRCTask/Insert',
    `PRCTaskID PRCTaskCode ${task}`,
    { ...users, ...rounded, TaskQuantity: '8.0000' },
  ],
  [
    'SCPRCTaskUpdate',
    '/SCPRCTask/getOne',
    '/SCPRCTask/Update',
    `PRCTaskID PRCTaskCode ${task} MakeDate Maker`,
    { ...rounded, TaskQuantity: '8.0000' },
  ],
  [
    'SCSimplifyTaskCreate',
    '/SCSimplifyTask/PRCOrderCreate',
    '/SCSimplifyTask/Insert',
    `SimplifyMainID SimplifyCode ${task}`,
    users,
  ],
  [
    'SCSimplifyTaskUpdate',
    '/SCSimplifyTask/getOne',
    '/SCSimplifyTask/Update',
    `SimplifyMainID SimplifyCode ${task}`,
    {},
  ],
  [
    'SCSimpleYieldingCreate',
    '/SCSimpleYielding/ROSTaskCreate',
    '/SCSimpleYielding/Insert',
    `BillDate ${report}`,
    { ...users, Remark: '' },
  ],
  [
    'SCSimpleYieldingUpdate',
    '/SCSimpleYielding/getOne',
    '/SCSimpleYielding/Update',
    `BillDate SimpleYieldingID SimpleYieldingCode ${report}`,
    {},
  ],
])(
  '%s sends every field in its order, as it came where nobody changed it',
  async (name, load, save, sent, differs) => {
    const keys = sent.split(/\s+/)
    // Each field gets a text of its own, such as `1 DeptCode`, so a value that lands in the wrong
    // field is noticed. The figures are added for all pages, so a report also receives an
    // OrderQuantity that it must not send on.
    const stored = {
      ...Object.fromEntries(keys.map(key => [key, `1 ${key}`])),
      ...figures,
      DeliveryQuantity: 3,
    }
    const ticked = ['7,7,7']
    const server = serve({ [load]: { code: 200, data: { MainTable: [stored] } } })
    const { form } = await openForm(pages[name], { id: ticked, code: 2 })
    expect(server.bodies(load)).toMatchObject([{ id: ticked }])
    await form.insert()
    // The empty default lets a save that never went out fail in the comparison below instead of
    // here.
    const [{ map } = {}] = server.bodies(save)
    // Later spreads win: the page's own changes replace what was stored, and today replaces the
    // stored day even on a correction.
    const expected: Record<string, unknown> = { ...stored, ...differs, BillDate: today() }
    // Comparing lists of entries checks the order and catches surplus fields, which comparing
    // objects by `toEqual` would not do for the order.
    expect(Object.entries(map ?? {})).toEqual(keys.map(key => [key, String(expected[key])]))
  },
)

it('makes a plan by hand: another product has its own parts, and the target follows quantity and scrap', async () => {
  // The answers are built from the question, so product 1 has the parts `B1` and product 2 has
  // `B2`. Choosing `B2` further down thus proves that the lookup asked for the new product.
  const server = serve({
    '/admin/getMaterial_Cg_JudgeReturn': ({ MatInCode: [code] }: { MatInCode: string[] }) => ({
      code: 200,
      rows: [{ MatInCode: code, MaterialCode: '07.' + code, UnitCode: 'PCS', UnitName: '件' }],
    }),
    '/admin/getBOM_Help': ({ MatInCode }: Record<string, string>) => ({
      code: 200,
      rows: [{ BOMCode: 'B' + MatInCode, BOMMainID: 1, RoutingID: 2, RoutingCode: 'R', BOMDescribe: '新版' }],
    }),
  })
  const { window, form, type, leave, choose } = await openForm(pages.SCPRCOrderCreate)
  await choose('MatInCode', ['1'])
  await choose('BOMMainID', 'BOM编号B1;工艺编号R')
  expect(form.values).toMatchObject({ BOMCode: 'B1', BOMMainID: 1, RoutingCode: 'R', BOMDescribe: '新版' })
  await choose('MatInCode', ['2'])
  expect(form.values).toMatchObject({
    BOMCode: '',
    BOMMainID: '',
    RoutingID: '',
    RoutingCode: '',
    BOMDescribe: '',
  })
  // Five keys were emptied, but they belong to three fields: the parts and the routing each have a
  // code and an id, and the description has one key.
  expect(toasts()).toEqual(['已清空BOM单号、BOM描述等3项'])
  await choose('BOMMainID', 'BOM编号B2;工艺编号R')

  // A target typed by hand outlives the next figure that is left and then gives way: 7 stays at
  // quantity 100 and becomes 95 at the rate 0.95. An empty rate and `0.00` both leave the target
  // equal to the quantity, while 0.1 at 0.3 gives 0.03.
  const targets = [
    ['OrderQuantity', '80'],
    ['OrderQuantity', '90'],
    ['AimReceiptQuantity', '7'],
    ['OrderQuantity', '100'],
    ['ScrapRate', '0.95'],
    ['AimReceiptQuantity', '96'],
    ['OrderQuantity', '100.0'],
    ['ScrapRate', ''],
    ['OrderQuantity', '0.1'],
    ['ScrapRate', '0.3'],
    ['ScrapRate', '0.00'],
    ['OrderQuantity', '5'],
  ].map(([key = '', value = '']) => {
    const before = form.values.AimReceiptQuantity
    type(key, value)
    // While a figure is still being typed the target must not move, since 80 passes through 8 on
    // its way.
    if (key !== 'AimReceiptQuantity') expect(form.values.AimReceiptQuantity, 'half a figure').toBe(before)
    leave(key)
    return form.values.AimReceiptQuantity
  })
  expect(targets).toEqual(['80', '90', '7', '7', '95', '96', '96', '100', '0.1', '0.03', '0.1', '5'])
  // The tap that takes a typed figure away saves nothing yet.
  await form.insert()
  // One message for each typed target, 7 and 96. Reading the toasts empties them, so the next
  // check sees only what came later.
  expect(toasts()).toEqual(['请核对目标量', '请核对目标量'])

  const missing = {
    PRCTypeCode: '01',
    CostObjectCode: '02',
    ManufactureDate: '2026-01-02',
    DeliveryDate: '2026-01-03',
  }
  // Saving comes before filling in, so each round reports the first field still missing. The order
  // of `missing` therefore has to be the order in which the form checks.
  for (const [key, value] of Object.entries(missing)) {
    await form.insert()
    form.values[key] = value
  }
  expect(toasts()).toEqual(['请填写生产类型', '请填写成本对象', '请填写开工日期', '请填写交货日期'])
  await form.insert()
  // Fields nobody filled go as empty texts rather than being left out, and numbers go as texts:
  // quantity 5 as `5.0000`, the id 1 as `1`.
  expect(server.bodies('/SCPRCOrder/Insert')[0]!.map).toEqual({
    ...Object.fromEntries(plan.split(/\s+/).map(key => [key, ''])),
    ...missing,
    ...users,
    GenerationTypeNumber: 'ManuallyCreate',
    BillDate: today(),
    MatInCode: '2',
    UnitCode: 'PCS',
    OrderQuantity: '5.0000',
    ScrapRate: '0.00',
    AimReceiptQuantity: '5.0000',
    BOMMainID: '1',
    RoutingID: '2',
  })
  expect([toasts(), window.round]).toEqual([['创建成功!'], 1])
})

it('offers what comes next by the word of the status, and stays open where that goes on', async () => {
  const next = async (name: keyof typeof pages, status: string) => {
    const offered: string[] = []
    // The blank after `Confirmation` is meant to be there: the steps must still be found when the
    // server pads the word.
    for (const word of ['Established', 'Confirmation ', 'Release', 'Executive', 'Completion']) {
      serve({
        [`/${name.replace('Details', '')}/getOne`]: { code: 200, data: { MainTable: [{ [status]: word }] } },
      })
      const { details } = await openDetails(pages[name])
      // The mark … stands for an action after which the page stays open.
      const actions = details.actions.value.map(({ label, then }) => label + (then === 'stay' ? '…' : ''))
      offered.push([...(details.editable.value ? ['修改'] : []), ...actions].join(' '))
    }
    return offered
  }
  // `Completion` is the status of no step, so nothing is offered. A plan stays open after 审核, a
  // task after 弃审, as `staysAfter` tells `release`.
  expect(await next('SCPRCOrderDetails', 'OrderStatusCode')).toEqual([
    '修改 删除 审核…',
    '弃审 下达',
    '收回',
    '完工',
    '',
  ])
  expect(await next('SCPRCTaskDetails', 'TaskStatusCode')).toEqual([
    '修改 删除 审核',
    '弃审… 下达',
    '收回',
    '完工',
    '',
  ])
})

// Each pair is start and end: `first` is what opening the list sends, `applied` what it sends once
// the filters are applied unchanged. The rest parameter gathers both pairs, so exactly two
// requests are expected.
it.each<[keyof typeof pages, first: unknown[], applied: unknown[]]>([
  ['SCPRCOrderRelease', [null, ''], [null, '']],
  ['SCBookYielding', ['', ' '], [' ', ' ']],
  ['SCSimpleYielding', ['', ' '], ['', '']],
])('%s tells the server in its own way that no day was chosen', async (name, ...days) => {
  const server = serve()
  const { list, definition } = await openList(pages[name])
  list.filters.apply()
  await settle()
  const asked = server.bodies(definition.path)
  expect(asked.map(({ billDateStart, billDateEnd }) => [billDateStart, billDateEnd])).toEqual(days)
})

it('takes an assembly report of nothing, but none of less', async () => {
  const MainTable = [{ ProductTeamCode: 'T', PartyEntryCode: 'S', ShopStoreCode: 'L', DeliveryQuantity: 3 }]
  // Refusing the save lets the same form be tried again, and 已报工 shows that the request went out.
  const server = serve({
    '/SCSimpleYielding/ROSTaskCreate': { code: 200, data: { MainTable } },
    '/SCSimpleYielding/Insert': { code: 500, message: '已报工' },
  })
  const { type, save } = await openForm(pages.SCSimpleYieldingCreate, { id: ['1,2'] })
  const told = []
  for (const quantity of ['-1', '0', '']) {
    type('DeliveryQuantity', quantity)
    told.push(...(await save()))
  }
  // -1 is stopped before it is sent, so only `0` and the empty text reach the server, each as it
  // was typed.
  expect(told).toEqual(['任务数量不正常', '已报工', '已报工'])
  expect(server.bodies('/SCSimpleYielding/Insert')).toMatchObject([
    { map: { DeliveryQuantity: '0' } },
    { map: { DeliveryQuantity: '' } },
  ])
})

it.each([
  [
    'SCSimpleYieldingCreate',
    '/SCSimpleYielding/ROSTaskCreate',
    'PRCTaskCode',
    '一次只报一个任务，2、3需另外报工。',
  ],
  ['SCPRCTaskCreate', '/SCPRCTask/PRCOrderCreate', 'PRCOrderCode', '一次只建一个任务，2、3需另外安排。'],
] as const)('names on %s what was ticked and is left out', async (page, path, number, said) => {
  // The blank after 2 must not show in the message. The first document fills the form, and only
  // the numbers of the others are named.
  serve({ [path]: { code: 200, data: { MainTable: ['1', '2 ', '3'].map(code => ({ [number]: code })) } } })
  await openForm(pages[page], { id: ['1,1', '2,1', '3,1'] })
  expect(tips.dialogs.map(({ text }) => text)).toEqual([said])
})

it('puts whoever corrects an assembly report in charge only where the server names nobody by code', async () => {
  const leaders = []
  for (const PersonCode of ['P9 ', undefined]) {
    const MainTable = [{ PersonCode, PersonName: '李四' }]
    serve({ '/SCSimpleYielding/getOne': { code: 200, data: { MainTable } } })
    const { form } = await openForm(pages.SCSimpleYieldingUpdate, { id: '7' })
    leaders.push([form.values.PersonCode, form.values.PersonName])
  }
  // A code that is there stays as it came, blank included. A name without a code does not count:
  // 李四 gives way to the logged-in user, code and name together.
  expect(leaders).toEqual([
    ['P9 ', '李四'],
    ['P01', '王芳'],
  ])
})

it('lets the line of a task be chosen where its plan names none, with a shift of that line', async () => {
  const stored = { PersonCode: 'P1', CostObjectCode: 'C1', TaskQuantity: 8, AimReceiptQuantity: 8 }
  const rows = ['甲', '乙'].map(name => ({ ProductLineCode: name, ProductLineName: name + '线' }))
  const shifts = [{ PartyEntryCode: '1', PartyEntryName: '早班' }]
  const open = (ProductLineCode: string) => {
    const MainTable = [{ ...stored, ProductLineCode }]
    const server = serve({
      '/SCPRCTask/PRCOrderCreate': { code: 200, data: { MainTable } },
      '/admin/getProductLineHelp': { code: 200, rows },
      '/admin/getPartyEntryRely': { code: 200, rows: shifts },
    })
    return openForm(pages.SCPRCTaskCreate, { id: ['7,7,7'] }).then(opened => ({ server, ...opened }))
  }
  const given = await open('丙')
  // A line that the plan names cannot be changed, so its field has no editor.
  expect(given.form.asGiven(given.field('ProductLineCode')).editor).toBeUndefined()

  // A single blank counts as no line: saving is refused until one is chosen.
  const { server, form, choose, save } = await open(' ')
  expect(await save()).toEqual(['请填写生产线'])
  await choose('ProductLineCode', '甲线')
  await choose('PartyEntryCode', '早班')
  await choose('ProductLineCode', '乙线')
  expect(form.values).toMatchObject({ PartyEntryCode: '', PartyEntryName: '' })
  await choose('PartyEntryCode', '早班')
  await save()
  // The shifts are asked for by the line chosen at that moment, so changing from 甲 to 乙 clears the
  // shift and asks again.
  expect(server.bodies('/admin/getPartyEntryRely')).toMatchObject([{ RelyInfo: '甲' }, { RelyInfo: '乙' }])
  expect(server.bodies('/SCPRCTask/Insert')).toMatchObject([
    { map: { ProductLineCode: '乙', PartyEntryCode: '1' } },
  ])
})

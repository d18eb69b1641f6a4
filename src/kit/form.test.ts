/*
 * Drives bill forms against pretended servers, from opening the page to the request that a save
 * sends, then tests change and sentLine on single lines. The helper start sets up the server,
 * opens a window and starts the form; the goods and sent that it returns play the goods picker and
 * read back the last save. The first group makes a bill by hand from create, the second changes or
 * cites a stored one from update. Toasts, dialogs and windows are shared lists, so the tests look
 * at the latest entry, and toasts() empties its list as it reads.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { later, loggedInPhone, openPage, serve, settle } from '../testing'
import { sheet } from '../lib/choose'
import { today } from '../lib/dates'
import { runtimeStorage } from '../lib/stores'
import { tips } from '../lib/tips'
import { windows } from '../lib/windows'
import { billForm, byHand, byToday, byUser, inserts, updates, type FormDefinition } from './form'
import { change, sentLine } from './lines'
import { newPurchaseLines, purchaseChecks, purchaseHeader, storedPurchaseLines } from './shapes/purchase'
import { goods as goodsFields } from './shapes/stock'

/**
 * The blanks after W1 are deliberate: bills name the warehouse as W1 without them, and the stored
 * bill below must still find its IsExistLocation here.
 */
const warehouses = {
  rows: [
    { WareHouseCode: 'W1  ', WareHouseName: '原料库', IsExistLocation: true },
    { WareHouseCode: 'W2', WareHouseName: '成品库', IsExistLocation: false },
  ],
  total: 2,
}
/**
 * Ten of the unit make one piece, so a quantity of 3 is sent as 0.30 pieces.
 */
const goodsRow = (MatInCode: string) => ({
  MatInCode,
  MaterialName: '货品' + MatInCode,
  UnitCode: 'PCS',
  UnitBaseRate: 10,
  IsExistVisualUnit: true,
})
/**
 * The goods server answers with the very codes it was asked for, so the lines of a form show what
 * was requested.
 */
const servers = {
  '/admin/getWareHouseHelp': warehouses,
  '/admin/getMaterial_Cg_JudgeReturn': ({ MatInCode }: { MatInCode: string[] }) => ({
    code: 200,
    rows: MatInCode.map(goodsRow),
  }),
}

/**
 * The draft is kept under this name and the path of the page, as in Xlsshuju/a/LateCreate. After a
 * save, 'again' shows as window.round going from 0 to 1.
 */
const create: FormDefinition = {
  title: '',
  header: purchaseHeader,
  starts: { ...byToday, ...byUser, ...byHand },
  lines: { ...newPurchaseLines('Contract'), draft: 'Xlsshuju' },
  checks: purchaseChecks,
  needsGoods: true,
  saves: inserts('/X/Insert'),
  then: 'again',
}
/**
 * Without byUser the stored department stays, while byToday replaces the stored date.
 */
const update: FormDefinition = {
  title: '',
  header: purchaseHeader,
  starts: byToday,
  loads: '/X/getOne',
  lines: storedPurchaseLines('Contract'),
  checks: purchaseChecks,
  saves: updates('/X/Update'),
  then: 'close',
}
/**
 * The choices that a save insists on, except the department, which byUser fills in on a new bill.
 */
const filled = { BaccCode: 'S1', BillingTypeCode: '01', PurchaseTypeCode: '02', WareHouseCode: 'W1' }

/**
 * Handlers given here win over the common ones of the same path. The server has to stand before
 * form.start(), since a definition with loads asks for its bill right away.
 */
function start(definition = create, handlers = {}, path = 'a/XCreate', info = {}) {
  const server = serve({ ...servers, ...handlers })
  const window = openPage(path, info)
  const form = billForm(definition, window)
  form.start()
  // Adding goods lasts until the picker page has answered, so it is awaited last: first the page
  // just opened reports the codes to its opener and closes. Awaiting it at once would wait for a
  // choice that nobody makes.
  const goods = async (...codes: string[]) => {
    const adding = form.addGoods()
    windows.at(-1)!.fireOpener('PAGE', { que: 1, MatInCode: codes })
    windows.at(-1)!.back()
    await adding
  }
  // The lines travel as JSON text and are parsed here for comparison. If nothing was sent to the
  // path, this throws instead of returning something empty.
  const sent = (path: string) => {
    const body = server.bodies(path).at(-1)!
    return { ...body, SubTable: JSON.parse(String(body.SubTable)) as unknown }
  }
  return { server, window, form, goods, sent }
}
const toasts = () => tips.toasts.splice(0).map(({ text }) => text)

describe('a bill made by hand', () => {
  // Calling toasts() here throws away what an earlier test left behind, so that each test sees its
  // own messages.
  beforeEach(() => {
    loggedInPhone()
    toasts()
  })

  it('sends its header and lines whole, in their order', async () => {
    const { form, goods, sent, window } = start()
    // The second code differs from the first by a blank alone, so three codes make two lines.
    await goods('M1', ' M1', 'M2')
    const [first] = form.lines
    // Typing goes through form.type, which works out the figures that depend on it: 3 at 2.5 gives
    // 7.50, and 3 at a rate of 10 gives 0.30 pieces.
    form.type(first!, 'PurchasePrice', '2.5')
    form.type(first!, 'InQuantity', '3')
    // The second line needs a quantity for the save to go through; its other figures are not
    // compared.
    form.lines[1]!.row.InQuantity = '1'
    Object.assign(form.values, filled, { Remark: ' 急 ', IsCashSettlement: 1 })
    await form.insert()
    const { SubTable, map, ...identity } = sent('/X/Insert') as unknown as Record<
      string,
      Record<string, unknown>
    >
    expect(Object.keys(identity)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
    // Entries are compared rather than the object, because toEqual ignores the order of keys and
    // the order is part of what is tested. The remark keeps its outer blanks.
    expect(Object.entries(map!)).toEqual([
      ['BillDate', today()],
      ['InOutMainID', ''],
      ['InOutCode', ''],
      ['GenerationTypeNumber', 'ManuallyCreate'],
      ['DeptCode', 'D01'],
      ['PersonCode', 'P01'],
      ['PurchaseTypeCode', '02'],
      ['CountermanCode', ''],
      ['WareHouseCode', 'W1'],
      ['BillingTypeCode', '01'],
      ...['PaymentTermCode', 'TransferWayCode', 'SettleCode'].map(key => [key, '']),
      ['BaccCode', 'S1'],
      ...['ProjectCode', 'ReferBillCode', 'ArriveAddress', 'ContactPerson', 'TelephoneCode'].map(key => [
        key,
        '',
      ]),
      ...['MobileTeleCode', 'PostCode', 'PostAddress', 'Fax', 'Email'].map(key => [key, '']),
      ['IsCashSettlement', 1],
      ['Remark', ' 急 '],
    ])
    const lines = SubTable!.data as Record<string, unknown>[]
    expect([SubTable!.title, lines.length]).toEqual(['', 2])
    // Decimals belong to the field: quantity and price go with four, pieces and money with two.
    // The goods have no VisualUnitCode, and for that one blank is sent instead of an empty text.
    expect(Object.entries(lines[0]!)).toEqual([
      ['InOutSubID', '1'],
      ['MatInCode', 'M1'],
      ['UnitCode', 'PCS'],
      ['UnitBaseRate', '10'],
      ['InQuantity', '3.0000'],
      ['RemarkSub', ''],
      ['IsExistVisualUnit', 'true'],
      ['VisualUnitCode', ' '],
      ['VisualUnitBaseRate', ' '],
      ['VisualUnitQuantity', '0.30'],
      ...['LocationCode', 'ProductNumber', 'ProductDate', 'InvalidityDate'].map(key => [key, '']),
      ...['ApplyDeptCode', 'ApplyPersonCode', 'ProjectCode'].map(key => [key, '']),
      ['IsReferCreate', 0],
      ...['ContractMainID', 'ContractSubID', 'ContractCode'].map(key => [key, '']),
      ['PurchasePrice', '2.5000'],
      ['PurchaseMoney', '7.50'],
      ['TaxRate', '0.00'],
      ['InOutMainID', ''],
    ])
    expect([toasts(), window.round]).toEqual([['创建成功!'], 1])
  })

  it('names the first thing that is missing, and sends nothing', async () => {
    const { form, goods, server } = start()
    // It saves first and fills in afterwards, so the message returned is about what the calls
    // before left open, and next prepares the following call.
    const missing = async (next: object) => {
      await form.insert()
      Object.assign(form.values, next)
      return toasts()
    }
    // The logged-in user has already given a department, so it must be emptied before it can be
    // missed.
    form.values.DeptCode = ''
    expect(await missing({ DeptCode: 'D' })).toEqual(['请填写部门'])
    expect(await missing({ BaccCode: 'S1' })).toEqual(['请填写供应商'])
    expect(await missing({ BillingTypeCode: '1' })).toEqual(['请填写开票类型'])
    expect(await missing({ PurchaseTypeCode: '1' })).toEqual(['请填写采购类型'])
    expect(await missing({ WareHouseCode: 'W2' })).toEqual(['请填写仓库'])
    expect(await missing({})).toEqual(['请选择货品'])
    await goods('M1', 'M2')
    // A negative quantity counts as filled: the messages below name the second line, not this one.
    // An empty text, a zero in either spelling and a text without a figure do not count.
    form.type(form.lines[0]!, 'InQuantity', '-1')
    for (const none of ['', '0', '0.0', 'x']) {
      form.type(form.lines[1]!, 'InQuantity', none)
      expect(await missing({})).toEqual(['第2条货品数量未填写'])
    }
    expect(server.bodies('/X/Insert')).toEqual([])
  })

  it('saves once however often it is tapped, and keeps everything when that fails', async () => {
    // One answer for each attempt: a broken connection, a refusal by the server, then success. The
    // first two must leave the quantity and the round as they were.
    const answers = [new Error('offline'), { code: 500, message: '库存不足' }, { code: 200 }]
    const slow = later()
    const { form, goods, server, window } = start(create, {
      '/X/Insert': async () => {
        // Holds the first request open while the second tap comes. Once slow is answered, later
        // attempts pass here without waiting.
        await slow.promise
        const answer = answers.shift()
        if (answer instanceof Error) throw answer
        return answer
      },
    })
    await goods('M1')
    form.type(form.lines[0]!, 'InQuantity', '5')
    Object.assign(form.values, filled)
    // Neither save is awaited yet, so the second tap meets a save under way and must not send a
    // second request.
    const saves = [form.insert(), form.insert()]
    await settle()
    expect(server.bodies('/X/Insert')).toHaveLength(1)
    slow.answer(undefined)
    await Promise.all(saves)
    await form.insert()
    expect([toasts(), window.round, form.lines[0]!.row.InQuantity]).toEqual([
      ['网络不给力，请稍后再试', '库存不足'],
      0,
      '5',
    ])
    await form.insert()
    expect([server.bodies('/X/Insert').length, window.round]).toEqual([3, 1])
  })

  it('keeps unsaved lines of its own page until they are saved', async () => {
    const first = start()
    await first.goods('M1', 'M2', 'M3')
    first.form.type(first.form.lines[2]!, 'InQuantity', '8')
    // The deletion waits for the dialog, so it is awaited after the dialog has been closed with 1,
    // which confirms it.
    const deleting = first.form.delect(first.form.lines[1]!)
    expect(tips.dialogs.at(-1)!.text).toBe('是否要删除第2行货品？')
    tips.dialogs.at(-1)!.close(1)
    await deleting
    first.window.back()

    // The same definition under another path finds no lines: a draft belongs to its page.
    expect(start(create, {}, 'b/XCreate').form.lines).toHaveLength(0)
    const again = start()
    expect(again.form.lines.map(({ row }) => [row.MatInCode, row.InQuantity])).toEqual([
      ['M1', undefined],
      ['M3', '8'],
    ])
    expect(again.form.totals.value[0]).toEqual({ label: '数量', value: '8' })
    // M1 came back without a quantity, and the save would be refused for it.
    again.form.type(again.form.lines[0]!, 'InQuantity', '1')
    Object.assign(again.form.values, filled)
    await again.form.insert()
    again.window.back()
    expect(runtimeStorage.keys()).toEqual([])
  })

  it('keeps no line of a saved bill for the next one, though goods come after the save', async () => {
    const late = later()
    const { form, goods, server } = start(create, {}, 'a/LateCreate')
    await goods('M1')
    form.type(form.lines[0]!, 'InQuantity', '5')
    Object.assign(form.values, filled)
    // From here on the goods server stays silent until late is answered, so M2 arrives when the
    // bill has already been saved.
    server.handlers['/admin/getMaterial_Cg_JudgeReturn'] = () => late.promise
    const adding = goods('M2')
    await form.insert()
    late.answer({ code: 200, rows: [goodsRow('M2')] })
    await adding
    // A real pause, so that a draft written with some delay would be there to be found; looking at
    // once could miss it.
    await new Promise(resolve => setTimeout(resolve, 400))
    expect(toasts()).toEqual(['创建成功!'])
    expect(runtimeStorage.keys()).not.toContain('Xlsshuju/a/LateCreate')
  })

  // Three further choices lead to one more request, for M2, and to one message. M1 keeps its line
  // and the 4 typed into it, also when its code comes with a blank behind it.
  it('adds goods that are not on the bill yet, and keeps what was typed', async () => {
    const { form, goods, server } = start()
    await goods('M1')
    form.type(form.lines[0]!, 'InQuantity', '4')
    await goods('M2', 'M1')
    await goods('M1 ')
    await goods()
    expect(toasts()).toEqual(['选择的货品已存在！'])
    expect(server.bodies('/admin/getMaterial_Cg_JudgeReturn').map(body => body.MatInCode)).toEqual([
      ['M1'],
      ['M2'],
    ])
    expect(form.lines.map(({ row }) => [row.InOutSubID, row.InQuantity])).toEqual([
      [1, '4'],
      [2, undefined],
    ])
  })

  it('asks a refused list of choices again at the next tap, and tells why goods do not come', async () => {
    const refused = { code: 500, message: '数据库忙' }
    const { form, goods, server } = start(create, {
      '/admin/getWareHouseHelp': refused,
      '/admin/getMaterial_Cg_JudgeReturn': refused,
    })
    const warehouse = create.header.find(({ key }) => key === 'WareHouseCode')!
    await form.fill(warehouse)
    await goods('M1')
    expect(toasts()).toEqual(['暂无数据!', '数据库忙'])
    server.handlers['/admin/getWareHouseHelp'] = warehouses
    // Not awaited, because filling now lasts until something is chosen from the sheet. The call
    // before could be awaited, as a refused list offers nothing to choose.
    void form.fill(warehouse)
    await settle()
    expect(sheet.value).toMatchObject({ title: '仓库' })
  })

  it('goes on when the phone has no room left for a draft', async () => {
    const { form, goods, window } = start()
    await goods('M1')
    const phone = loggedInPhone()
    // Storage starts to fail after the goods are on the bill. Typing and leaving must go on
    // without an error, and the user is told once.
    phone.texts.set = () => {
      throw new Error('QuotaExceededError')
    }
    form.type(form.lines[0]!, 'InQuantity', '4')
    window.back()
    expect(toasts()).toEqual(['手机存储已满，未保存的货品离开后不会保留'])
  })
})

describe('a stored bill being changed', () => {
  // Both lines hold the same goods and differ in the server's numbers 3 and 5, so a mix-up of
  // lines shows. Padded codes, null and true stand for what has to be changed before sending: 'D3
  // ' goes back as D3, null as an empty text, true as 1.
  const stored = {
    code: 200,
    data: {
      MainTable: [
        {
          ...filled,
          BillDate: '2020-01-01',
          InOutMainID: 7,
          InOutCode: 'WS-7',
          DeptCode: 'D9',
          IsCashSettlement: true,
          Fax: null,
        },
      ],
      SubTable: [3, 5].map(InOutSubID => ({
        ...goodsRow('M1'),
        InOutSubID,
        InQuantity: 2,
        ApplyDeptCode: 'D3  ',
        IsReferCreate: 1,
        ContractCode: 'HT',
        WareHouseCode: 'W9',
      })),
    },
  }
  beforeEach(() => {
    loggedInPhone()
    toasts()
  })

  it('sends back what it does not change, and removes the one line it was told to', async () => {
    const { form, sent, window } = start(update, { '/X/getOne': stored }, 'a/XUpdate', { id: '7' })
    const reports: unknown[] = []
    window.opener!.on('xiugai', payload => void reports.push(payload))
    await settle()
    // Their own warehouse W9 is not in the list, so the flag comes from W1 in the header.
    expect(form.lines.map(({ row }) => row.IsExistLocation)).toEqual([true, true])
    const deleting = form.delect(form.lines[0]!)
    tips.dialogs.at(-1)!.close(1)
    await deleting
    await form.insert()
    const { map, SubTable } = sent('/X/Update') as unknown as { map: object; SubTable: { data: object[] } }
    expect(map).toMatchObject({
      BillDate: today(),
      InOutMainID: '7',
      DeptCode: 'D9',
      Fax: '',
      IsCashSettlement: 1,
    })
    expect(SubTable.data).toHaveLength(1)
    // Number 5 shows that the second line survived and kept the number the server knows it by.
    expect(SubTable.data[0]).toMatchObject({
      InOutSubID: '5',
      ApplyDeptCode: 'D3',
      IsReferCreate: '1',
      ContractCode: 'HT',
      InOutMainID: '7',
    })
    expect([toasts(), reports]).toEqual([['修改成功!'], [{ gai: 1 }]])
  })

  // The second line has the number 5 on the server, yet both messages must call it 第2条 and 第2行, as
  // the user counts.
  it('names lines by their place, whatever numbers the server knows them by', async () => {
    const { form } = start(update, { '/X/getOne': stored }, 'a/XUpdate', { id: '7' })
    await settle()
    form.type(form.lines[1]!, 'InQuantity', '')
    await form.insert()
    expect(toasts()).toEqual(['第2条货品数量未填写'])
    void form.delect(form.lines[1]!)
    expect(tips.dialogs.at(-1)!.text).toBe('是否要删除第2行货品？')
    tips.dialogs.at(-1)!.close(0)
  })

  it('has its lines numbered anew when it is made of cited documents', async () => {
    // The code 1 in the page's info picks the address from loads. As this saves with inserts, the
    // lines are sent as 1 and 2 instead of 3 and 5.
    const cite: FormDefinition = { ...update, loads: { '1': '/X/Cite' }, saves: inserts('/X/Insert') }
    const { form, sent, server } = start(cite, { '/X/Cite': stored }, 'a/XCite', { id: ['7', '8'], code: 1 })
    await settle()
    await form.insert()
    expect(server.bodies('/X/Cite')[0]).toMatchObject({ id: ['7', '8'] })
    const { SubTable } = sent('/X/Insert') as unknown as { SubTable: { data: object[] } }
    expect(SubTable.data).toMatchObject([{ InOutSubID: '1' }, { InOutSubID: '2' }])
  })

  it('is not saved before it has arrived', async () => {
    // The handler reads this variable at each request, so exchanging it later lets getOne bring
    // the failed form to ready.
    let answer: unknown = { code: 500, message: '单据已删除' }
    const { form, server } = start(update, { '/X/getOne': () => answer }, 'a/XUpdate', { id: '7' })
    Object.assign(form.values, filled, { DeptCode: 'D' })
    await form.insert()
    await settle()
    await form.insert()
    expect([form.state.stage, form.state.message, server.bodies('/X/Update')]).toEqual([
      'failed',
      '单据已删除',
      [],
    ])
    answer = stored
    await form.getOne()
    expect(form.state.stage).toBe('ready')
  })

  it('gives a choice to the line that was tapped, also among lines of the same goods', async () => {
    const { form } = start(update, { '/X/getOne': stored }, 'a/XUpdate', { id: '7' })
    await settle()
    const field = update.lines!.fields.find(({ key }) => key === 'LocationCode')!
    const filling = form.fillLine(form.lines[1]!, field)
    // The location page is opened for the header's warehouse W1, not for the W9 that the line
    // itself names.
    expect(windows.at(-1)!.info).toEqual({ WareHouseCode: 'W1' })
    windows.at(-1)!.fireOpener('Location', { qued: 1, parameterCode: ['L2', '二排'] })
    await filling
    expect(form.lines.map(({ row }) => [row.LocationCode, row.LocationName])).toEqual([
      [undefined, undefined],
      ['L2', '二排'],
    ])
  })
})

// Each case has a title, what the line holds, the field that changes, its new text and the figures
// expected after it. With a rate of 10 and a price of 3, a quantity of 20 gives 2 pieces and 60.
// Where price or rate is missing, the figure that depends on it stays as it was, and 0.1 times 3
// must come out as 0.3 without a rounding tail.
it.each([
  ['quantity', { price: '3' }, 'quantity', '20', { quantity: '20', pieces: '2', money: '60' }],
  ['pieces', { price: '3' }, 'pieces', '2', { quantity: '20', money: '60' }],
  ['price', { quantity: '0.1' }, 'price', '3', { money: '0.3' }],
  ['quantity without a price', { money: '9' }, 'quantity', '20', { money: '9' }],
  ['quantity without a rate', { rate: '', pieces: '7' }, 'quantity', '20', { pieces: '7' }],
  [
    'pieces with a rate of 0',
    { rate: 0, quantity: '5', price: '2' },
    'pieces',
    '3',
    { quantity: '5', money: '10' },
  ],
  [
    'quantity taken out',
    { quantity: '20', pieces: '2', price: '3' },
    'quantity',
    '',
    { pieces: '', money: '' },
  ],
])('keeps the figures of a line in step: %s', (_, row, key, value, expected) => {
  // The rate of 10 holds unless the case brings its own, such as the empty one or 0.
  const line = { rate: 10, ...row }
  change(line, key, value, {
    quantity: 'quantity',
    pieces: 'pieces',
    rate: 'rate',
    price: 'price',
    money: 'money',
  })
  expect(line).toMatchObject(expected)
})

// An empty figure is sent as one blank for goods not counted in pieces, but as 0.00 for goods that
// are. A figure left from before is still sent, so 3 becomes 3.00.
it.each([
  ['not counted in pieces', { IsExistVisualUnit: false, VisualUnitQuantity: '' }, ' '],
  ['not counted in pieces any more', { IsExistVisualUnit: false, VisualUnitQuantity: 3 }, '3.00'],
  ['counted in pieces', { IsExistVisualUnit: true, VisualUnitQuantity: '' }, '0.00'],
])('sends the pieces of goods that are %s', (_, row, pieces) => {
  expect(sentLine(goodsFields('InQuantity'), row, {}).VisualUnitQuantity).toBe(pieces)
})

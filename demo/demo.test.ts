/*
 * Sends the demo the requests that pages send, by calling its `post` and `get` directly, and
 * checks what it answers. A new demo is created before each test, and small helpers add the user's
 * identity and take rows or tables out of an answer. The tests usually follow one path: a list
 * offers documents, a Create action proposes a bill from the ticked ones, Insert saves it, and
 * Check submits it. What the list offers afterwards shows whether quantities and amounts were
 * counted. The production tests describe their bills as data of type `Made`, and `filledIn` turns
 * such a description into a body for Insert.
 */
import { beforeEach, expect, it } from 'vitest'
import { text, type Answer, type Row } from './answers.ts'
import { createDemo, type Demo } from './demo.ts'
import { packagesOf, type Package } from './packages.ts'

const HOST = 'http://10.0.0.5:4173'
const identity = { userName: 'U0012', dbName: 'HX_ERP', uuid: 'D1', unitType: 'HX' }
const success = { code: 200 }

/**
 * Tests save, submit and delete bills, and one changes a password, so they need a demo of their
 * own. Ids and codes must therefore be read within the test that uses them.
 */
let demo: Demo
beforeEach(() => {
  demo = createDemo()
})

/**
 * The body is spread after the identity, so a test can act as somebody else by passing another
 * `userName`. A request that must come without any identity has to use `demo.post` itself.
 */
const call = (path: string, body: Row = {}) => demo.post('/erp' + path, { ...identity, ...body })
const bill = (action: string, body?: Row) => call('/NKDelegateDeliver/' + action, body)
/**
 * An answer without rows reads as an empty list, and so does a refusal. Where a test expects
 * nothing to be offered, the same list should also have been seen with something in it.
 */
const rows = (answer: Answer) => answer.rows ?? []
/**
 * This only casts and checks nothing. If the request was refused and has no data, reading a table
 * from the result throws, which fails the test at that place.
 */
const tables = (answer: Answer) => answer.data as Record<string, Row[]>
/**
 * The words may stand anywhere in the message, so a test names only the part that matters. It fits
 * refusals that explain themselves in `message`; the directory and the login put their words in
 * `data`, and are compared in full.
 */
const refusal = (words: string) => ({ code: 500, message: expect.stringContaining(words) as string })

// The address found is the host of the request with '/erp' behind it, the same prefix that `call`
// uses. The firm after the @ is accepted in small letters as well as in capitals.
it('finds the server of a user of the firm, and lets only the right password in', () => {
  const find = (username: string, password: string) =>
    demo.post('/directory/getUrl', { username, password }, HOST)
  expect(find('wang@hx', '123456')).toMatchObject({ code: 200, data: [{ RequestURL: HOST + '/erp' }] })
  expect(find('wang@HX', 'wrong')).toMatchObject({ code: 500, data: '用户名或密码错误' })
  expect(find('wang@ACME', '123456')).toMatchObject({ code: 500, data: '企业代码不存在' })

  const login = { username: 'U0012', password: '123456', dbName: 'HX_ERP' }
  expect(call('/doLogin', login)).toMatchObject({
    data: { ReturnTable: [{ UserName: '王芳' }], MobilePersonTable: [{ DeptName: '仓储部' }] },
  })
  expect(call('/doLogin', { ...login, password: '1' })).toMatchObject({ code: 500, data: '登录失败' })
  // Goes past `call` on purpose, because that would add the identity whose absence is tested here.
  expect(demo.post('/erp/getMenu')).toMatchObject(refusal('没有这个用户'))

  const change = { password: '123456', VerifyPassword: 'geheim1' }
  expect(call('/admin/updatePassword', { ...change, password: 'no' })).toMatchObject(refusal('原密码'))
  // The password is changed under the user's code but tried out under the login name at the
  // directory, so both must look at the same user. The attempt with a wrong old password comes
  // first and must change nothing.
  expect(call('/admin/updatePassword', change)).toEqual(success)
  expect(find('wang@HX', 'geheim1').code).toBe(200)
})

// User U0013 gets asterisks for prices and sends them back with the save. The server has to put
// the stored price in their place, or the bill would lose it. The changed remark proves that the
// save itself was carried out, and the price is read again as the user who may see it.
it('hides prices from who may not see them, and keeps them when they come back hidden', () => {
  const id = rows(call('/KFSellOut/getList', { SellOutStatusCode: '01', page: 1 }))[0]!.InOutMainID
  const priced = () => tables(call('/KFSellOut/getOne', { id })).SubTable![0]!
  const { InTaxPrice } = priced()
  const hidden = { ...identity, userName: 'U0013' }
  const { MainTable, SubTable: data } = tables(call('/KFSellOut/getOne', { ...hidden, id }))
  expect(data![0]).toMatchObject({ InTaxPrice: '***', InTaxMoney: '***' })
  data![0]!.RemarkSub = '轻放'
  // This controller expects the header inside the text of its lines, as `Maindata` beside `data`,
  // and not as a `map` of its own.
  const SubTable = JSON.stringify({ data, Maindata: MainTable })
  expect(call('/KFSellOut/Update', { ...hidden, SubTable })).toEqual(success)
  expect(priced()).toMatchObject({ InTaxPrice, RemarkSub: '轻放' })

  // Nor does anybody give goods away who can't see what they cost.
  const Maindata = [{ ...MainTable![0], InOutMainID: '', InOutCode: '' }]
  // With its id emptied this is a new bill, so there is no stored line from which a hidden price
  // could be restored. The server has to find a price itself and work out the money: at a price of
  // 12 and a quantity of 5 it must say 60.
  const another = JSON.stringify({ data: [{ ...data![0], InOutMainID: '' }], Maindata })
  const made = call('/KFSellOut/Insert', { ...hidden, SubTable: another }).data as Row
  const [line] = tables(call('/KFSellOut/getOne', { id: made.InOutMainID })).SubTable!
  expect(Number(line!.InTaxPrice)).toBeGreaterThan(0)
  expect(Number(line!.InTaxMoney)).toBeCloseTo(Number(line!.InTaxPrice) * Number(line!.OutQuantity))
})

it('pages and filters a long list', () => {
  const list = (body: Row) => bill('getList', { DelegateDeliverStatusCode: '01', page: 1, ...body })
  // An empty or blank date sets no limit, so the total must equal the number that
  // `getStatusDetail` counts for the same status. That answer pads its codes to four characters,
  // though the list is asked for '01'.
  const all = list({ billDateStart: '', billDateEnd: ' ' })
  const counts = bill('getStatusDetail').data as Row[]
  expect(counts[0]).toEqual({
    DelegateDeliverStatusCode: '01  ',
    DelegateDeliverStatusCount: all.total,
  })
  expect(rows(all)).toHaveLength(20)
  // The last page holds the remainder, or a full 20 if there is none: of 47 bills it shows 7, of
  // 40 it shows 20, since 40 % 20 is 0. A page beyond the end is empty and not an error.
  expect(rows(list({ page: all.pageCount }))).toHaveLength(all.total! % 20 || 20)
  expect(rows(list({ page: all.pageCount! + 1 }))).toEqual([])

  const one = rows(all)[7]!
  // Codes are compared without the spaces around them, and an empty filter excludes nothing. Both
  // must hold, or the bill from which the filters were taken would not be found again.
  const filters = { BaccCode: one.BaccCode, WareHouseCode: ` ${String(one.WareHouseCode)} `, PersonCode: '' }
  const found = rows(list({ ...filters, billDateStart: one.BillDate, billDateEnd: one.BillDate }))
  expect(found.map(row => row.InOutCode)).toContain(one.InOutCode)
  expect(new Set(found.map(row => row.BaccName))).toEqual(new Set([one.BaccName]))
  // A part of a bill's number is enough to find it, here all but its first three characters.
  // `RowNumberID` counts the rows of the filtered list, so the bill becomes number 1 wherever it
  // stood before.
  expect(rows(list({ InOutCode: String(one.InOutCode).slice(3) }))).toEqual([{ ...one, RowNumberID: 1 }])
  // A partner's code, unlike a bill's number, must match as a whole. 'G' finds nothing although
  // there are codes that begin with it.
  expect(list({ BaccCode: 'G' }).total).toBe(0)
})

// Each case gives the path, the body and the names expected, in exactly this order. `RelyInfo` is
// the value on which a look-up depends; for locations an empty one brings an empty list. The last
// case narrows the goods by two words and a sort code together, until one name is left.
it.each<[string, Row, string[]]>([
  ['/admin/getBillingTypeHelp', {}, ['增值税专用发票', '增值税普通发票', '不开票']],
  ['/admin/getDeptConditionfilter', { page: 1, condition: '车间' }, ['机加工车间', '热处理车间', '装配车间']],
  ['/admin/getLocationRely', { RelyInfo: '' }, []],
  ['/admin/getPartyEntryRely', { RelyInfo: '02' }, ['早班', '中班', '夜班']],
  ['/admin/getNKDeliveryInHelp', {}, ['完工入库', '返工入库', '试制入库']],
  ['/admin/getNKOperationTypeRely', { RelyInfo: 'NKS1' }, ['委外发料', '委外补料']],
  ['/admin/getEquipmentRely', { RelyInfo: '05' }, ['加载试验台', '打包机']],
  ['/admin/getVerifyerConditionfilter', { condition: '彭' }, ['彭丽娟']],
  ['/admin/getScrapVerifyTypeConditionfilter', {}, ['料废', '工废', '设备故障', '图纸错误']],
  ['/help/getEntrustType_Help', {}, ['来料加工', '寄售代管', '客供件']],
  ['/admin/getHelpMaterial_Multiple', { condition: '轴承 62', MaterialSortCode: ['04'] }, ['深沟球轴承']],
])('answers the look-up %s', (path, body, names) => {
  expect(rows(call(path, body)).map(row => row.KeyFieldName)).toEqual(names)
})

// The names of all fields are joined and searched, so any field with Price or TaxRate in its name
// fails the test, such as `InTaxPrice`, whatever its value.
it('gives goods that are not counted in pieces a rate all the same, and none a price', () => {
  const [goods] = rows(call('/admin/getMaterial_Cg_JudgeReturn', { MatInCode: ['10700'] }))
  expect(goods).toMatchObject({ IsExistVisualUnit: '0', UnitBaseRate: 1 })
  expect(Object.keys(goods!).join()).not.toMatch(/Price|TaxRate/)
})

/**
 * A valid header for a new bill, which is why its id is empty. Tests spread it and replace single
 * fields, so a refusal can be traced to the one field that was changed.
 */
const header = {
  InOutMainID: '',
  BillDate: '2026-03-05',
  GenerationTypeNumber: 'ManuallyCreate',
  DeptCode: 'D04',
  BaccCode: 'G0001',
  BillingTypeCode: '01',
  PurchaseTypeCode: '02',
  WareHouseCode: 'W01',
  IsCashSettlement: 1,
  Remark: '',
}
/**
 * Quantities are sent as text with four decimals, and one that was not filled in as a blank. The
 * location belongs to warehouse W01 of the header above: a test that changes the warehouse must
 * change or empty the location too, unless it wants the refusal.
 */
const line = {
  InOutSubID: '1',
  MatInCode: '10100',
  UnitCode: '01',
  InQuantity: '3.5000',
  VisualUnitQuantity: ' ',
  LocationCode: 'W01-A1',
}
/**
 * The header travels as an object, but the lines as JSON text with the array under `data`.
 */
const body = (map: Row, ...data: Row[]) => ({ map, SubTable: JSON.stringify({ title: '', data }) })

// Follows one bill through Insert, Update, Check, Abandon and Close. Each step depends on the
// state that the one before has left, so their order can't be changed.
it('keeps a bill from its first save to its end', () => {
  const saved = bill('Insert', body(header, line, { ...line, InOutSubID: '2', InQuantity: '1.0000' }))
  const { InOutMainID: id, InOutCode } = saved.data as Row
  const load = () => tables(bill('getOne', { id }))
  const first = load()
  expect(first.MainTable).toMatchObject([
    {
      InOutCode,
      BaccName: '苏州永盛特钢有限公司',
      IsCashSettlement: '1',
      IsExistLocation: '1',
      Checker: '',
    },
  ])
  // Text such as '3.5000' comes back as the number 3.5, and names have been added to the codes
  // that were sent.
  expect(first.SubTable).toMatchObject([
    { MaterialName: '45#圆钢', InQuantity: 3.5, LocationName: 'A架1层' },
    { InQuantity: 1 },
  ])

  const [, second] = first.SubTable!
  const changes = { ...header, InOutMainID: id, InOutCode, Remark: '改' }
  // Update replaces the lines as a whole. Two were stored and only the second is sent, so one is
  // left afterwards, with the id it had before and the new quantity 9.
  expect(bill('Update', body(changes, { ...second, InQuantity: '9' }))).toEqual(success)
  expect(load()).toMatchObject({
    MainTable: [{ InOutCode, Remark: '改' }],
    SubTable: [{ InOutSubID: second!.InOutSubID, InQuantity: 9 }],
  })

  const own = { InOutMainID: id }
  const close = { ...own, RequisiteSubID: second!.InOutSubID }
  // Abandon takes back a submission, so it is refused before there has been one. After Check the
  // bill is in status '02' and can't be submitted again, deleted or changed; Abandon makes it
  // possible to submit it once more.
  expect(bill('Abandon', own)).toMatchObject(refusal('尚未提交'))
  expect(bill('Check', own)).toEqual(success)
  expect(load().MainTable).toMatchObject([{ CheckerName: '王芳', DelegateDeliverStatusCode: '02  ' }])
  expect(bill('Check', own)).toMatchObject(refusal('不能重复提交'))
  expect(bill('Delete', own)).toMatchObject(refusal('请先撤回'))
  expect(bill('Update', body(changes, second!))).toMatchObject(refusal('不能修改'))
  expect(bill('Abandon', own)).toEqual(success)
  expect(bill('Check', own)).toEqual(success)
  // Close ends a single line, named by `RequisiteSubID`. The update above has left the bill only
  // this one, so the whole bill moves on to status '03'.
  expect(bill('Close', close)).toEqual(success)
  expect(bill('Close', close)).toMatchObject(refusal('已关闭'))
  expect(load().MainTable).toMatchObject([{ DelegateDeliverStatusCode: '03  ' }])

  // Deletion needs a bill of its own, because the first one is submitted and closed by now.
  const other = bill('Insert', body(header, line)).data as Row
  expect(bill('Delete', { InOutMainID: other.InOutMainID })).toEqual(success)
  expect(bill('getOne', { id: other.InOutMainID })).toMatchObject(refusal('不存在'))
})

// Each case gives the expected words, the change to the header and the lines. The `undefined` for
// `UnitCode` matters: `JSON.stringify` leaves such a field out, so the server gets a line without
// it and not one with an empty value. The case with two equal lines fails because both have the
// line id 1.
it.each<[string, Row, Row[]]>([
  ['请填写往来单位', { BaccCode: '' }, [line]],
  ['仓库“W99”不存在', { WareHouseCode: 'W99' }, [line]],
  ['没有货品', {}, []],
  ['第2行：“45#圆钢”的数量不能为0', {}, [line, { ...line, InOutSubID: '2', InQuantity: '0.0000' }]],
  ['“三”不是数字', {}, [{ ...line, InQuantity: '三' }]],
  ['货品“1”不存在', {}, [{ ...line, MatInCode: '1' }]],
  ['第2行：行号1重复', {}, [line, line]],
  ['缺少字段UnitCode', {}, [{ ...line, UnitCode: undefined }]],
  ['“45#圆钢”的计量单位不是“02”', {}, [{ ...line, UnitCode: '02' }]],
  ['“2026-3-5”不是日期', { BillDate: '2026-3-5' }, [line]],
  ['请勿重复保存', { InOutMainID: '10001' }, [line]],
  ['货位“A架1层”不在所选仓库', { WareHouseCode: 'W03' }, [line]],
])('refuses a bill: %s', (message, change, lines) => {
  // The number of bills is compared before and after, since a refusal must not leave a bill
  // behind.
  const before = bill('getList', { page: 1 }).total
  expect(bill('Insert', body({ ...header, ...change }, ...lines))).toMatchObject(refusal(message))
  expect(bill('getList', { page: 1 }).total).toBe(before)
})

it('saves nothing of which no goods have been scanned, and names what has been as the bill does', () => {
  const map = { ...header, AimWareHouseCode: 'W02', PersonCode: 'P0003' }
  // An empty `Guid` names no batch of scans, so there are no goods to save even though the header
  // is filled in. The second argument of `expect` tells which controller failed.
  for (const controller of ['BarNKMoveOut', 'BarKFApplyMove', 'BarKFPickingApply'])
    expect(call(`/${controller}/Insert`, { map, Guid: '' }), controller).toMatchObject(refusal('请先扫描'))
  // The same label is scanned for two kinds of bills. The summary must call its quantity
  // `OutQuantity` for KF41 and `InQuantity` for KF42, and may have only one of the four names that
  // the pattern allows, or a page could show the wrong one.
  for (const [BillCode, quantity] of Object.entries({ KF41: 'OutQuantity', KF42: 'InQuantity' })) {
    const datas = JSON.stringify({ InOutBarTable: [{ BasicBarcode: 'B2600001' }] })
    call('/CreateData', { Guid: BillCode, BillCode, datas })
    const [line] = tables(call('/ServerData', { Guid: BillCode })).BarSummaryTable!
    expect(Object.keys(line!).filter(field => /^(In|Out|Apply)?Quantity$/.test(field))).toEqual([quantity])
  }
})

// Goes the whole way of a scanning page: pick an open document, get the proposed header, open a
// batch, fill it with labels, and save the header with the batch's `Guid` in place of lines.
it('makes a bill from a cited document and scanned codes', async () => {
  const open = bill('ReferTrustAccept', { page: 1 })
  const document = rows(open)[0]!
  const id = document.TrustAcceptMainID
  // `toEqual` allows no further field here. The text must begin with a name, and the pattern
  // accepts neither digits nor a separator before the first space.
  expect(tables(bill('ReferTrustAcceptQuerySub', { id })).ReturnTable![0]).toEqual({
    ReferSubMaterialInfo: expect.stringMatching(/^[^\d、]+ /) as string,
  })
  const cited = tables(bill('TrustAcceptCreate', { id }))
  const [map] = cited.MainTable!
  expect(map).toMatchObject({
    BaccName: document.BaccName,
    ReferBillCode: document.TrustAcceptCode,
    InOutMainID: '',
  })

  const Guid = 'a'
  const limit = cited.SubTable!.map(({ MatInCode }) => ({ MatInCode }))
  // Opens the batch and limits it to the goods of the cited document. Without that limit the
  // server would have nothing by which to refuse a label of other goods below.
  call('/CreateData', { Guid, datas: JSON.stringify({ title: '', LimitMaterialTable: limit }) })
  const scan = (BasicBarcode: unknown) => call('/ScanningBar', { Guid, BasicBarcode })
  // `InsertBar` gets no `Guid` beside its text; each row names its batch as `BarServiceID`.
  const insert = (...codes: unknown[]) => {
    const InOutBarTable = codes.map(BasicBarcode => ({ BarServiceID: Guid, BasicBarcode }))
    return call('/InsertBar', { datas: JSON.stringify({ title: '', InOutBarTable }) })
  }
  // The first labels on the printed sheet fit the first document.
  const sheet = String((await demo.get('/erp/barcodes'))?.content)
  const [one, other] = [...sheet.matchAll(/data-code="(\w+)"/g)].map(([, code]) => code!)
  // Chooses a label whose goods the document lacks. If goods 10100 are among its lines, B2600001
  // would be accepted, so the other label is taken.
  const ofOthers = cited.SubTable!.some(({ MatInCode }) => MatInCode === '10100') ? 'B2600011' : 'B2600001'
  expect(scan('12345')).toMatchObject(refusal('不存在'))
  expect(scan(ofOthers)).toMatchObject(refusal('不在引用的单据中'))
  // Scanners may give small letters and more text behind a bar. Only the part before the first bar
  // counts, and it is answered in the spelling of the label.
  expect(tables(scan(one!.toLowerCase() + '|x|y')).MainTable).toMatchObject([{ BasicBarcode: one }])
  expect(insert(one)).toEqual(success)
  expect(scan(one)).toMatchObject(refusal('重复'))
  // The first label is already in the batch and is sent again together with the second.
  // `InsertBar` accepts this, while scanning the same label again is refused as a repetition.
  expect(insert(one, other)).toEqual(success)
  expect(call('/RemoveBar', { Guid, BasicBarcode: other })).toEqual(success)
  expect(call('/RemoveBar', { Guid, BasicBarcode: other })).toMatchObject(refusal('不在本单中'))
  const batch = tables(call('/ServerData', { Guid }))
  expect(batch.BarDetailTable).toMatchObject([{ BasicBarcode: one }])
  // One label is left after the removal, so the summary describes just that package. Its money
  // must be the product of quantity and price, as nobody types it in.
  const [scanned] = batch.BarSummaryTable!
  expect(scanned!.PurchaseMoney).toBeCloseTo(Number(scanned!.InQuantity) * Number(scanned!.PurchasePrice))

  // The same header is refused without its batch and accepted with it. The saved bill then has
  // lines made from the summary and still lists the label that was scanned.
  expect(bill('Insert', { map, Guid: '' })).toMatchObject(refusal('请先扫描'))
  const saved = bill('Insert', { map, Guid }).data as Row
  expect(tables(bill('getOne', { id: saved.InOutMainID }))).toMatchObject({
    MainTable: [{ GenerationTypeName: '引用创建', ReferBillCode: document.TrustAcceptCode }],
    SubTable: [{ MatInCode: limit[0]!.MatInCode, InQuantity: batch.BarSummaryTable![0]!.InQuantity }],
    InOutBarTable: [{ BasicBarcode: one }],
  })
}, 60_000)

/**
 * The header of an answer, taken as the first row of its `MainTable`.
 */
const main = (answer: Answer) => tables(answer).MainTable![0]!

// Follows what is left of one application while packages are issued, corrected and deleted. With
// packages of 50 and 60 the rest goes from 110 to 60, then to nothing, and back to 110.
it('leaves on offer what has not been scanned of a document, and takes no package too many', () => {
  const [one, other, further] = packagesOf('10100') as [Package, Package, Package]
  // Opens a batch with all packages at once and saves a bill from it. The `Guid` is made of the
  // codes, so different sets of packages get different batches.
  const scan = (path: string, map: Row, ...packages: Package[]) => {
    const Guid = packages.map(({ code }) => code).join()
    const InOutBarTable = packages.map(({ code }) => ({ BasicBarcode: code }))
    call('/CreateData', { Guid, datas: JSON.stringify({ InOutBarTable }) })
    return call(path, { map, Guid })
  }
  const where = { BillDate: '2026-03-05', DeptCode: 'D04', WareHouseCode: 'W01', AimWareHouseCode: 'W02' }
  const applied = scan('/BarKFApplyMove/Insert', { ...where, PersonCode: 'P0003' }, one, other).data as Row
  call('/BarKFApplyMove/Check', applied)
  // Asks only for this application. A document that is used up disappears from the list, so the
  // result is then an empty array and not a zero.
  const left = () =>
    rows(call('/BarKFMoveOut/ReferApplyMove', { page: 1, ApplyMoveCode: applied.ApplyMoveCode })).map(row =>
      Number(row.MayReferQuantity),
    )
  expect(left()).toEqual([one.quantity + other.quantity])

  const map = { ...where, ReferBillCode: applied.ApplyMoveCode }
  const issued = scan('/BarKFMoveOut/Insert', map, one).data as Row
  expect(left()).toEqual([other.quantity])
  // Only the second package is left, so a third one of the same goods goes beyond the application.
  expect(scan('/BarKFMoveOut/Insert', map, other, further)).toMatchObject(refusal('“45#圆钢”的扫描数量超过'))
  // What the bill itself has taken must be given back before the check. Otherwise, of 110 with 50
  // already issued on this bill, only 60 would seem free, and the correction to both packages
  // would be refused.
  expect(scan('/BarKFMoveOut/Update', { ...map, ...issued }, one, other)).toEqual(success)
  expect(left()).toEqual([])
  expect(scan('/BarKFMoveOut/Insert', map, further)).toMatchObject(refusal('已被引用'))
  // Deleting the bill frees everything it took, including the package that was added by the
  // correction.
  call('/BarKFMoveOut/Delete', issued)
  expect(left()).toEqual([one.quantity + other.quantity])
})

// Looks for a document in which the same goods stand on a closed line and on an open one. There a
// closed line could be mistaken for a rest still to be received, and keep the document on offer.
it('offers a received document no more, though one of its lines was closed', () => {
  const receive = (action: string, body: Row) => call('/SNTransferIn/' + action, body)
  // The list comes in pages, so three of them are read and joined. The search below relies on
  // finding a fitting document among these.
  const open = () => [1, 2, 3].flatMap(page => rows(receive('ReferClientOut', { page })))
  const isHalfClosed = ({ InOutMainID: id }: Row) => {
    const lines = tables(receive('getClientOutOne', { id })).SubTable!
    const goods = (closed: boolean) =>
      lines.filter(line => !!line.ClosedownFlag === closed).map(({ MatInCode }) => MatInCode)
    return goods(true).some(code => goods(false).includes(code))
  }
  const { InOutMainID } = open().find(isHalfClosed)!
  expect(receive('ClientOutCreate', { InOutMainID })).toMatchObject(success)
  expect(open().map(row => row.InOutMainID)).not.toContain(InOutMainID)
})

/**
 * Takes the named fields as text, as a page sends them. The names are split at any white space, so
 * a list of them may run over several lines of a template string.
 */
const pick = (row: Row, keys: string) =>
  Object.fromEntries(keys.split(/\s+/).map(key => [key, text(row[key])]))
/**
 * The lines as JSON text. Some bills expect the array under the name of their own table and not
 * under `data`.
 */
const lines = (data: Row[], table = 'data') => JSON.stringify({ title: '', [table]: data })

it('checks the processes of ticked reports, and changes the check until it is submitted', () => {
  const verify = (action: string, body: Row) => call('/SCTaskVerify/' + action, body)
  const ticked = rows(verify('ReferOutput', { page: 1, MaterialCode: '' }))
  // A ticked report is handed over as three values joined by commas, with the id of its line
  // twice. The first two rows are taken, so that one can be tried alone and both together.
  const [id, other] = ticked.map(
    row => `${row.TaskOutputMainID},${row.TaskOutputSubID},${row.TaskOutputSubID}`,
  )
  // The id of the report alone names none of its lines, and is refused like one that has been
  // used. Two lines in one array are refused because a check covers a single process.
  expect(verify('OutputCreate', { id: ticked[0]!.TaskOutputMainID })).toMatchObject(refusal('已被引用'))
  expect(verify('OutputCreate', { id: [id, other] })).toMatchObject(refusal('不能合并'))

  const proposal = verify('OutputCreate', { id })
  const keys = `TaskVerifyID TaskVerifyCode BillDate DeptCode PersonCode PRCTaskID TaskTypeCode MatInCode BatchNumber
    RoutingID WorkCenterCode CapacityCode ResourceCode ProcessCode ProcessName ProductLineCode PartyEntryCode WIPCode
    MeasureUnitCode DeliveryQuantity VerifyerCode VerifyDate VerifyScrapQuantity WorkDuration DeliveryDuration
    ScrapDuration TaskOutputMainID TaskOutputSubID ROSTaskID ROSDeliveryID ROSVerifyID Remark`
  // Two pieces are declared scrap in `own`, so the good ones are the delivered less 2: of 10
  // delivered, 8 are good.
  const good = String(Number(main(proposal).DeliveryQuantity) - 2)
  const own = { VerifyerCode: 'P0030', VerifyDate: '2026-03-05', VerifyScrapQuantity: '2' }
  const map = { ...pick(main(proposal), keys + ' SequenceID'), ...own, VerifyDeliveryQuantity: good }
  const scrap = tables(proposal).SubTable!.map(line => ({
    ...pick(line, 'TaskVerifyID TaskVerifyResultID ScrapVerifyTypeCode ScrapVerifyDescribe RemarkSub'),
    ScrapVerifyQuantity: '0',
  }))
  const body = { map, SubTable: lines(scrap), GradingTable: lines([]) }
  // The refused attempt comes first and must not use up the report, as the next Insert needs it.
  // Once that has succeeded, the same body is refused, because its report now belongs to a check.
  expect(verify('Insert', { ...body, map: { ...map, VerifyerCode: '' } })).toMatchObject(refusal('质检员'))
  const { TaskVerifyID } = verify('Insert', body).data as Row
  expect(verify('Insert', body)).toMatchObject(refusal('已被引用'))

  const saved = main(verify('getOne', { id: TaskVerifyID }))
  expect(saved).toMatchObject({ VerifyerName: '潘晓东', ProcessName: ticked[0]!.ProcessName, Checker: '' })
  // Update takes the good pieces as `VerifyGenuineQuantity`, where Insert had them as
  // `VerifyDeliveryQuantity`. No lines are sent with it; the kind of scrap stands in the header.
  const change = { VerifyGenuineQuantity: good, ScrapVerifyTypeCode: '02', ScrapVerifyDescribe: '' }
  expect(verify('Update', { map: { ...pick(saved, keys), ...change } })).toEqual(success)
  expect(verify('Check', { TaskVerifyID })).toEqual(success)
  expect(main(verify('getOne', { id: TaskVerifyID }))).toMatchObject({ ScrapVerifyTypeName: '工废' })
  expect(verify('Update', { map: pick(saved, keys) })).toMatchObject(refusal('不能修改'))
})

// Each case gives the bill, the word in its Refer and Create actions, the table of its lines,
// their money field, and the fields that a tick hands over. The first of these fields is the id of
// the settled document, and a line refers to it by that name.
it.each([
  ['HPIncept', 'Receivable', 'InceptReceivableTable', 'InceptMoney', 'ReceivableID ReceivableMoney'],
  ['HPIncept', 'Debtors', 'InceptDebtorsTable', 'InceptMoney', 'DebtorsID ReceivableMoney'],
  ['HPPayingApply', 'Payables', 'PayingApplyPayablesTable', 'ApplyMoney', 'PayablesID'],
  ['HPPayingApply', 'PendingFun', 'PayingApplyPendingFundTable', 'ApplyMoney', 'PendingFundMainID'],
  ['HPPayment', 'Payables', 'PaymentPayablesTable', 'PaymentMoney', 'PayablesID PayablesMoney'],
  ['HPPayment', 'Creditors', 'PaymentCreditorsTable', 'PaymentMoney', 'CreditorsID PayablesMoney'],
  ['HPPayment', 'PayingApply', 'PaymentApplyTable', 'PaymentMoney', 'ApplyMainID MayReferMoney'],
])('lets %s settle %s until nothing is left of them', (bill, word, table, money, hands) => {
  const finance = (action: string, body: Row) => call(`/${bill}/${action}`, body)
  const [id = ''] = hands.split(' ')
  const own = { HPIncept: 'InceptID', HPPayingApply: 'ApplyMainID', HPPayment: 'PaymentID' }[bill]!
  const open = () => rows(finance('Refer' + word, { page: 1, billDateEnd: ' ' }))
  const propose = (documents: Row[]) =>
    finance(word + 'Create', { id: documents.map(row => Object.values(pick(row, hands)).join()) })

  const known = open()
  const ofOne = (row: Row) => known.filter(({ BaccName }) => BaccName === row.BaccName)
  // Needs a partner with at least two open documents and takes two of them, so that one can be
  // settled in full and the other in part.
  const documents = ofOne(known.find(row => ofOne(row).length > 1)!).slice(0, 2)
  // A second pair mixes two partners. One bill can't settle both, and the refusal must name them
  // in the order in which they were ticked.
  const partners = [documents[0]!, known.find(row => !ofOne(row).includes(documents[0]!))!]
  const named = partners.map(({ BaccName }) => text(BaccName)).join('、')
  expect(propose(partners)).toMatchObject(refusal(`分属${named}`))
  const proposal = propose(documents)
  const left = tables(proposal).SubTable!.map(line => Number(line[money]))
  // The header proposes the sum of its lines: 100 and 50 left give 150.
  expect(Number(main(proposal)[money])).toBeCloseTo(left[0]! + left[1]!)
  const keys = `CompanyID BusinessTypeID BaccCode BusBaccCode TaxBaccCode InceptTypeCode PaymentTypeCode ExpenseSortCode
    ReferBillCode ${money}`
  const who = { BillDate: '2026-03-05', DeptCode: 'D02', PersonCode: 'P0003' }
  const map = { ...pick(main(proposal), keys), InceptTypeCode: '01', PaymentTypeCode: '01', ...who }
  const insert = (...amounts: unknown[]) => {
    const sent = amounts.map((amount, place) => ({
      ...{ ApplySubID: place + 1, [id]: text(documents[place]?.[id]), [own]: '', [money]: amount },
    }))
    return finance('Insert', { map, SubTable: lines(sent, table) })
  }
  expect(insert(1, 1, 1)).toMatchObject(refusal('第3行'))
  expect(insert(left[0], left[1]! + 0.01)).toMatchObject(refusal('第2行：金额超过'))

  // Settles the first document and leaves 5 on the second. The first must vanish from the list,
  // and a new proposal for the second must offer just 5. Deleting the bill has to bring both back
  // exactly as they were at the beginning.
  const saved = insert(left[0], left[1]! - 5).data as Row
  expect(tables(finance('getOne', { id: saved[own] }))[table]).toMatchObject(
    documents.map(({ BaccName }) => ({ BaccName })),
  )
  const [settled, partly] = documents.map(row => row[id])
  expect(open().map(row => row[id])).not.toContain(settled)
  const rest = open().filter(row => row[id] === partly)
  expect(tables(propose(rest)).SubTable!.map(line => Number(line[money]))).toEqual([5])
  finance('Delete', { [own]: saved[own] })
  expect(open()).toEqual(expect.arrayContaining(documents))
  // Made by hand, a bill has no lines, and says so with an empty one.
  expect(finance('Insert', { map: { ...map, ReferBillCode: '' }, SubTable: lines([{}]) }).code).toBe(200)
})

it.each([
  ['HPIncept', 'InceptID'],
  ['HPPayingApply', 'ApplyMainID'],
  ['HPPayment', 'PaymentID'],
])('takes back every bill of %s as it stands, until it is submitted', (bill, id) => {
  const finance = (action: string, body: Row) => call(`/${bill}/${action}`, body)
  // The bills call their status by different names, so both are sent.
  const list = (state: string) =>
    rows(finance('getList', { page: 1, BillStatusCode: state, ApplyStatusCode: state }))
  // Submitted bills can't be updated, so those listed are withdrawn first. They then join the
  // unsubmitted ones below, which gives more bills to try.
  for (const row of list('02')) finance('Abandon', { [id]: row[id] })
  const answers = list('01').map(row => {
    const { MainTable, ...stored } = tables(finance('getOne', { id: row[id] }))
    // A bill may be stored with several tables, of which only one holds the lines it is saved
    // with. That is the first with any rows whose name doesn't contain Document, and it is sent
    // back under its own name.
    const [table, sent] = Object.entries(stored).find(
      ([name, data]) => data?.length && !/Document/.test(name),
    )!
    return [table, finance('Update', { map: MainTable![0], SubTable: lines(sent, table) })]
  })
  // Guards the test itself: the bills tried must have used at least two different tables of lines,
  // or it would say little about the others.
  expect(new Set(answers.map(([table]) => table)).size).toBeGreaterThan(1)
  expect(answers.map(([, answer]) => answer)).toEqual(answers.map(() => success))
})

// Prices depend on the customer, so the query is refused without one, and two customers must get
// different standard prices for the same goods.
it('prices a quotation for its customer, and saves it by the goods’ property code', () => {
  const asked = (BaccCode: string) => {
    // The goods are asked for by `MaterialPropertyCode`, inside a text of lines that is itself
    // sent as `MatInCode`. The answer names them by `MatInCode` again.
    const MatInCode = lines([{ iRowNumber: 1, MaterialPropertyCode: '10100' }])
    return call('/XSQuote/RecentQuery', { MatInCode, BaccCode, PersonCode: 'P0015' })
  }
  expect(asked('')).toMatchObject(refusal('客户'))
  const [prices] = tables(asked('K0001')).AvailableSellPriceTable!
  expect(text(prices!.MatInCode)).toBe('10100')
  expect(prices!.StandardSellingPrice).not.toEqual(
    tables(asked('K0010')).AvailableSellPriceTable![0]!.StandardSellingPrice,
  )

  const map = {
    ...{
      QuoteCode: '',
      BillDate: '2026-03-05',
      GenerationTypeNumber: 'ManuallyCreate',
      DeliveryModeCode: '01',
    },
    ...{ DeptCode: 'D05', PersonCode: 'P0015', BaccCode: 'K0001', BaccName: '青岛海瀚纺织机械有限公司' },
    ...{ DeadlineDate: '2026-06-01', SellTypeCode: '01', BusinessTypeID: 'B01', CompanyID: '01' },
  }
  // The amounts agree with each other: 3 pieces at 100 without a discount make 300. The line has
  // no `MatInCode`, so the server must find the goods' name by the property code.
  const line = {
    ...{ MaterialCode: '01.0010', QuoteSubID: '1', MaterialPropertyCode: '10100', UnitCode: '01' },
    ...{
      Quantity: '3.0000',
      SellingPrice: '100.0000',
      FavorableRate: 0,
      InTaxPrice: '100.0000',
      InTaxMoney: '300.00',
    },
    ...{ TaxRate: '13.00', DeliveryDays: '5' },
  }
  const insert = (line: Row) => call('/XSQuote/Insert', { map, SubTable: lines([line]) })
  // A figure with a comma for thousands is refused, and not cut off or guessed at.
  expect(insert({ ...line, SellingPrice: '1,234.50' })).toMatchObject(refusal('“1,234.50”不是数字'))
  const { QuoteMainID: id } = insert(line).data as Row
  expect(tables(call('/XSQuote/getOne', { id })).SubTable).toMatchObject([
    { MaterialName: '45#圆钢', DeliveryDays: 5 },
  ])
})

it('finds the header of a purchase receipt inside the text of its lines', () => {
  const Maindata = {
    ...{ BillDate: '2026-03-05', InOutMainID: '', InOutCode: '', BusinessTypeID: 'B01', DeptCode: 'D04' },
    ...{
      BaccCode: 'G0001',
      BusBaccCode: 'G0001',
      MovBaccCode: 'G0002',
      TaxBaccCode: 'G0001',
      TrafficUnitCode: 'G0005',
    },
    ...{ BillingTypeCode: '01', PurchaseTypeCode: '01', WareHouseCode: 'W02', IsCashSettlement: 0 },
  }
  // These goods go to warehouse W02, which has no locations, so the line names none. The product
  // number is blank, which must not be taken for a number.
  const goods = {
    InOutSubID: '1',
    MatInCode: '10202',
    UnitCode: '01',
    InQuantity: '5.0000',
    ProductNumber: ' ',
  }
  const insert = (header: Row, line: Row) => {
    // The text has an empty `maindata` beside the real `Maindata`. The names differ only in one
    // capital, so the server must not confuse them.
    const SubTable = JSON.stringify({ ttt: '', data: [line], maindata: [], Maindata: [header] })
    return call('/KFStockIn/Insert', { SubTable })
  }
  expect(insert({ ...Maindata, MovBaccCode: '' }, goods)).toMatchObject(refusal('往来单位'))
  // Naming a location is an error here even though it exists, because the chosen warehouse keeps
  // none.
  expect(insert(Maindata, { ...goods, LocationCode: 'W01-A1' })).toMatchObject(refusal('半成品库不设货位'))
  const { InOutMainID: id } = insert(Maindata, goods).data as Row
  expect(main(call('/KFStockIn/getOne', { id }))).toMatchObject({
    TrafficUnitName: '上海申宏电气成套设备有限公司',
  })
})

it('has an order delivered in parts, inspected, and owed for as it was agreed', () => {
  const rewinding = (action: string, body: Row) => call('/CGRewinding/' + action, body)
  const open = () => rows(rewinding('ReferOrder', { page: 1 }))
  // Joins main id, line id and open quantity of a row with commas. The word completes the names of
  // the ids, so it serves orders and delivery notes alike.
  const token = (row: Row, word: string) =>
    [row[word + 'MainID'], row[word + 'SubID'], row.MayReferQuantity].map(text).join()
  const line = open()[0]!
  const ordered = Number(line.MayReferQuantity)
  const proposal = rewinding('OrderCreate', { id: [token(line, 'Order')] })
  const [goods] = tables(proposal).SubTable!
  // The proposal calls the unit `PRUnitCode` and `PRUnitName`, but a saved line must say
  // `UnitCode`. That is why the code is carried over by hand below.
  expect(goods).toMatchObject({ ReferQuantity: line.MayReferQuantity, PRUnitName: line.UnitName })
  expect(goods).not.toHaveProperty('UnitCode')

  const map = {
    ...pick(main(proposal), 'DeptCode PersonCode PurchaseTypeCode BaccCode BusinessTypeID CompanyID'),
    ...{ BillDate: '2026-03-05', BillingTypeCode: '01', WareHouseCode: 'W01', RewindingMainID: '' },
  }
  // All quantities become lines of one delivery note that cite the same order line. This shows
  // whether lines of the same bill are counted together.
  const deliver = (...quantities: number[]) => {
    const notes = quantities.map((Quantity, place) => {
      const own = { RewindingSubID: place + 1, UnitCode: text(goods!.PRUnitCode), Quantity, IsInspect: '1' }
      return { ...pick(goods!, 'MatInCode OrderMainID OrderSubID'), ...own, InTaxPrice: '12.3400' }
    })
    return rewinding('Insert', { map, SubTable: lines(notes) })
  }
  expect(deliver(ordered + 1)).toMatchObject(refusal('第1行：数量超过'))
  // Neither line alone is too much. The first takes all that was ordered, so the second finds 0
  // left.
  expect(deliver(ordered, 1)).toMatchObject(refusal('剩余的0'))
  const { RewindingMainID } = deliver(1).data as Row
  // Saving is enough to lower the rest by 1 and to raise the received quantity of the order to 1;
  // the note hasn't been submitted yet.
  expect(Number(open()[0]!.MayReferQuantity)).toBe(ordered - 1)
  const order = tables(call('/CGBuyOrder/getOne', { id: line.OrderMainID })).SubTable!
  expect(Number(order.find(({ OrderSubID }) => OrderSubID === line.OrderSubID)!.EReceiveQuantity)).toBe(1)

  const toInspect = () => rows(call('/CGInspect/ReferRewinding', { page: 1 })).map(row => row.RewindingMainID)
  // Inspectors see a delivery note only once it has been submitted. As its lines were sent with
  // `IsInspect` '1', the warehouse has to wait longer, until the inspection is submitted too.
  expect(toInspect()).not.toContain(RewindingMainID)
  rewinding('Check', { RewindingMainID })
  expect(toInspect()).toContain(RewindingMainID)
  const toStock = () => rows(call('/KFStockIn/ReferRewinding', { page: 1 })).map(row => row.RewindingMainID)
  expect(toStock()).not.toContain(RewindingMainID)
  const ticked = rows(call('/CGInspect/ReferRewinding', { page: 1 })).find(
    row => row.RewindingMainID === RewindingMainID,
  )!
  const [accepted] = tables(
    call('/CGInspect/RewindingCreate', { id: [token(ticked, 'Rewinding')] }),
  ).SubTable!
  const own = { InspectSubID: 1, UnitCode: text(accepted!.PRUnitCode), Quantity: 1 }
  const inspection = call('/CGInspect/Insert', {
    map: { ...map, InspectMainID: '' },
    SubTable: lines([{ ...pick(accepted!, 'MatInCode RewindingMainID RewindingSubID'), ...own }]),
  })
  call('/CGInspect/Check', { InspectMainID: (inspection.data as Row).InspectMainID })
  expect(toStock()).toContain(RewindingMainID)
  const [received] = tables(call('/KFStockIn/RewindingCreate', { id: [RewindingMainID] })).SubTable!
  // The price was typed into the delivery note and not into the inspection, yet it must reach the
  // receipt.
  expect(Number(received!.PurchasePrice)).toBe(12.34)

  const sumOf = (row: Row, fields: string) =>
    fields.split(' ').reduce((sum, field) => sum + Number(row[field]), 0)
  // The accounts must balance with and without a start date. What was owed at the start plus what
  // was added, less payments and hedging, is the end: 100 + 50 - 30 - 0 = 120. The two kinds of
  // debt must add up to the same, each within 0.05.
  for (const billDateStart of ['', '2026-09-20'])
    for (const account of rows(call('/CGSupplierBalance/getList', { page: 1, billDateStart }))) {
      const owed = sumOf(account, 'StartMoney PayablesMoney') - sumOf(account, 'PaymentMoney HedgingMoney')
      expect(owed).toBeCloseTo(Number(account.EndMoney), 1)
      expect(sumOf(account, 'DyeingPayablesMoney EstimateMoney')).toBeCloseTo(owed, 1)
    }
})

// Each case gives the controller with its closing slash or underscore, so that an action can
// simply be appended, then the action that submits, the list of those who pay, and the word for
// the ids.
it.each([
  ['/HPPayingApply/', 'Check', '/HPPayment/ReferPayingApply', 'Apply'],
  ['/admin/BX_ClaimingExpense_', 'submit', '/admin/BX_ReimburseHandle/ReferExpense', 'ClaimingExpense'],
])('lets what is handed in at %s reach those who pay', (controller, submit, refer, word) => {
  const listed = controller.startsWith('/admin') ? 'QueryCondition' : 'getList'
  // For the first case these are `ApplyStatusCode` and `ApplyMainID`, for the second
  // `ExpenseStatusCode` and `ClaimingExpenseMainID`.
  const [status, id] = [`${word === 'Apply' ? word : 'Expense'}StatusCode`, word + 'MainID']
  const [application] = rows(call(controller + listed, { [status]: '01', page: 1 }))
  // Reads five pages, as the application may stand far down in the list. It must be absent before
  // it is handed in, or its presence afterwards would prove nothing.
  const offered = () => {
    const pages = [1, 2, 3, 4, 5].flatMap(page => rows(call(refer, { page })))
    return pages.map(row => row[id])
  }
  expect(offered()).not.toContain(application![id])
  expect(call(controller + submit, { [id]: application![id] }).code).toBe(200)
  expect(offered()).toContain(application![id])
})

// The word completes the names of the ids and of the status, and the last value is the status in
// which a bill with an open line is looked for.
it.each([
  ['XSSellOrder', 'Order', '03'],
  ['XSQuote', 'Quote', '02'],
])('keeps the lines of %s closed', (controller, word, state) => {
  const [bill] = rows(call(`/${controller}/getList`, { [word + 'StatusCode']: state, page: 1 }))
  const id = bill![word + 'MainID']
  const lines = () => tables(call(`/${controller}/getOne`, { id })).SubTable!
  const close = { [word + 'MainID']: id, [word + 'SubID']: text(lines()[0]![word + 'SubID']) }
  expect(call(`/${controller}/Close`, close)).toEqual(success)
  // The flag may come as a figure or as a truth value, so both spellings are accepted. The line is
  // read anew from the server, and closing it again must fail.
  expect(['1', 'true']).toContain(text(lines()[0]!.ClosedownFlag))
  expect(call(`/${controller}/Close`, close)).toMatchObject(refusal('已关闭'))
})

// The last value pairs each filter of the finished bill's list with the field of the cited
// document that holds the number.
it.each([
  ['NKSellOut', 'ReferDelivery', 'Delivery', { SellOrderCode: 'OrderCode', DeliveryCode: 'DeliveryCode' }],
  ['NKSellExit', 'ReferSellOut', 'Reject', { SellOrderCode: 'OrderCode', RejectCode: 'RejectCode' }],
  ['NKDelegateOut', 'ReferTrustSend', 'TrustSend', { TrustSendCode: 'TrustSendCode' }],
  ['BarKFStockIn', 'ReferOrder', 'Order', { PurchaseOrderCode: 'OrderCode' }],
])(
  'finds what is made of a document in %s by its numbers, which no save tells',
  (bill, refer, word, names) => {
    const document = rows(call(`/${bill}/${refer}`, { page: 1 }))[0]!
    const id = document[word + 'MainID']
    const { MainTable, SubTable } = tables(call(`/${bill}/${word}Create`, { id }))
    const [{ code: BasicBarcode }] = packagesOf(text(SubTable![0]!.MatInCode)) as [Package]
    call('/CreateData', { Guid: bill, datas: JSON.stringify({ InOutBarTable: [{ BasicBarcode }] }) })
    // Takes the numbers out of the proposed header before it is saved. The server then has to work
    // them out from the cited document, or the searches below would find nothing.
    const told = Object.entries(MainTable![0]!).filter(([field]) => !(field in names))
    const map = { ...Object.fromEntries(told), WareHouseCode: 'W01' }
    const { InOutMainID } = call(`/${bill}/Insert`, { map, Guid: bill }).data as Row
    for (const [field, name] of Object.entries(names)) {
      const found = rows(call(`/${bill}/getList`, { page: 1, [field]: text(document[name]) }))
      expect(found.map(row => row.InOutMainID)).toContain(InOutMainID)
    }
  },
)

// A submitted receipt must stand first in the purchasers' list, and vanish from it when the
// submission is withdrawn.
it('shows buyers and sellers what the warehouse has posted, until it is taken back', () => {
  const [receipt] = rows(call('/KFStockIn/getList', { StockInStatusCode: '01', page: 1 }))
  const { InOutMainID, InOutCode } = receipt!
  const recorded = () =>
    rows(call('/CGStockIn/getList', { StockInStatusCode: '02', page: 1 })).map(row => row.InOutCode)
  call('/KFStockIn/Check', { InOutMainID })
  expect(recorded()[0]).toBe(InOutCode)
  call('/KFStockIn/Abandon', { InOutMainID })
  expect(recorded()).not.toContain(InOutCode)
})

it('lets no more goods come back than a customer has got, whichever document names them', () => {
  const reject = (action: string, body: Row) => call('/XSReject/' + action, body)
  // Filters by the number of the order, so the document should be on the first page. `code` is
  // declared further down, which works because this is called only after that.
  const open = (document: string, id: unknown) =>
    rows(reject('Refer' + document, { page: 1, OrderCode: code })).find(
      row => row[document + 'MainID'] === id,
    )
  const [sent] = rows(reject('ReferDelivery', { page: 1 }))
  const code = sent!.OrderCode
  const { MainTable, SubTable = [] } = tables(reject('DeliveryCreate', { id: [sent!.DeliveryMainID] }))
  const { OrderMainID } = SubTable[0]!
  const header = `DeptCode PersonCode BaccCode BusinessTypeID CompanyID SellTypeCode WareHouseCode DeliveryModeCode`
  const map = { ...pick(MainTable![0]!, header), BillDate: '2026-03-05', BillingTypeCode: '01' }
  // Returns each delivered line with `more` added to its quantity: 0 gives back all of it, 1 is
  // one too many.
  const giveBack = (more: number) => {
    const fields = 'MatInCode UnitCode OrderMainID OrderSubID DeliveryMainID DeliverySubID'
    const back = SubTable.map((line, place) => {
      return { ...pick(line, fields), RejectSubID: place + 1, Quantity: Number(line.Quantity) + more }
    })
    return reject('Insert', { map, SubTable: lines(back) })
  }
  expect(giveBack(1)).toMatchObject(refusal('第1行：数量超过销售送货单'))
  // The refused return must leave the order open. After a full one neither the delivery nor its
  // order may be offered, since the same goods could otherwise be returned a second time by way of
  // the other document.
  expect(open('Order', OrderMainID)).toBeDefined()
  expect(giveBack(0)).toMatchObject({ code: 200 })
  expect(open('Delivery', sent!.DeliveryMainID)).toBeUndefined()
  expect(open('Order', OrderMainID)).toBeUndefined()
})

/** A bill made of another, as its pages make it. */
interface Made {
  /** Where the other is ticked, and the fields that the tick hands over. */
  from: [refer: string, hands: string, create: string]
  /**
   * The field with the bill's id, which is also its name in the answer to Insert. For bills with
   * lines it must contain Main, as `filledIn` replaces that by Sub to name the id of a line.
   */
  id: string
  header: string
  /**
   * The fields that each line takes from the proposal. Without it the bill has a header only, and
   * no `SubTable` is sent.
   */
  line?: string
  /** What people fill in. */
  typed?: Row
  /**
   * Laid over what each line takes from the proposal, so the same values stand in every line.
   */
  typedInLines?: Row
  /** What happens to it afterwards. */
  then?: string[]
}

/**
 * The groundwork of each header; fields of the proposal and typed ones of the same name replace
 * it.
 */
const whoAndWhen = { BillDate: '2026-03-05', DeptCode: 'D07', PersonCode: 'P0018' }
const schedule = 'ScrapRate AimReceiptQuantity ManufactureDate DeliveryDate'
/**
 * Shared by the two ways of making a task, with processes and without.
 */
const task = `ProductLineCode PartyEntryCode BaccCode TaskTypeCode CostCenterCode CostObjectCode BatchNumber BOMMainID
  RoutingID PRCOrderCode PRCOrderID Remark MatInCode UnitCode TaskQuantity ${schedule}`
const teamwork = `CompanyID ProductBranchCode ProductTeamCode ProductLineCode PartyEntryCode PRCTaskID PRCTaskCode MatInCode
  BatchNumber Remark`
const step =
  'ROSTaskID PRCTaskID SequenceID TaskQuantity BusyworkCenterCode ResourceCode DeliveryDate RemarkSub'
/**
 * A report says what a step says, and adds how much was done.
 */
const reported = `${step} DeliveryQuantity VerifyGenuineQuantity VerifyScrapQuantity IsQualityVerify IsRepareBucket`
const slots = 'Person1Code Person2Code Person3Code Person4Code Person5Code'

/**
 * The order of the entries is the order of the work: the test of the whole way goes through them
 * one by one, and each takes the newest row that the earlier ones have left. A field named several
 * times in `from` is handed over as often, so plan 7 becomes '7,7,7'. `SCTeamYielding` is
 * withdrawn and deleted at its end, unlike the other bills.
 */
const processed: Record<string, Made> = {
  SCPRCOrder: {
    from: ['ReferSellOrder', 'OrderMainID OrderSubID RabbetStockQuantity', 'SellOrderCreate'],
    id: 'PRCOrderID',
    header: `BaccCode MatInCode UnitCode OrderQuantity ${schedule} BOMMainID RoutingID BatchNumber SellOrderMainID
      SellOrderSubID SellOrderCode Remark`,
    typed: { PRCTypeCode: '01', CostObjectCode: '02', ManufactureDate: '2026-03-06', BatchNumber: 'A-1' },
    then: ['Check', 'Release'],
  },
  SCPRCTask: {
    from: ['ReferPRCOrder', 'PRCOrderID PRCOrderID PRCOrderID', 'PRCOrderCreate'],
    id: 'PRCTaskID',
    header: task,
    then: ['Check', 'Release'],
  },
  SCPickApprise: {
    from: ['ReferTask', 'PRCTaskID PRCTaskID PRCTaskID', 'TaskCreate'],
    id: 'PickAppriseMainID',
    header: 'PRCTaskID PRCTaskCode TaskTypeCode ProductLineCode PartyEntryCode MatInCode BatchNumber Remark',
    line: 'WareHouseCode MatInCode ProductNumber LocationCode UnitCode UnitBaseRate Quantity RemarkSub',
    typed: { PickingTypeCode: '01' },
    typedInLines: { WareHouseCode: 'W01', LocationCode: 'W01-A1' },
    then: ['Check'],
  },
  SCTaskAssign: {
    from: ['ReferSection', 'PRCTaskID ROSTaskID', 'SectionCreate'],
    id: 'TaskTeamMainID',
    header: teamwork,
    line: step,
    typedInLines: { ProductLineCode: ' ' },
    then: ['Check'],
  },
  SCTaskIndivid: {
    from: ['ReferAssign', 'TaskTeamMainID TaskTeamSubID', 'AssignCreate'],
    id: 'TaskIndividMainID',
    header: teamwork,
    line: `${step} TaskTeamMainID TaskTeamSubID`,
    typedInLines: { ProductLineCode: ' ', PersonCode: 'P0019' },
    then: ['Check'],
  },
  SCIndividYielding: {
    from: ['ReferSection', 'TaskIndividMainID TaskIndividSubID', 'SectionCreate'],
    id: 'IndividYieldingMainID',
    header: teamwork,
    line: `${reported} PersonCode TaskTeamMainID TaskTeamSubID TaskIndividMainID TaskIndividSubID`,
    then: ['Check'],
  },
  SCTeamYielding: {
    from: ['ReferSection', 'TaskTeamMainID TaskTeamSubID', 'SectionCreate'],
    id: 'TeamYieldingMainID',
    header: teamwork,
    line: `${reported} ${slots} TaskTeamMainID TaskTeamSubID`,
    then: ['Check', 'Abandon', 'Delete'],
  },
  SCSingleYielding: {
    from: ['PendingQuery', 'ROSTaskID TaskIndividSubID', 'ROSTaskCreate'],
    id: 'SingleYieldingID',
    header: `CompanyID ProductBranchCode ProductLineCode PartyEntryCode ProductTeamCode ROSTaskID PRCTaskID SequenceID
      TaskQuantity BusyworkCenterCode ResourceCode ${slots} Remark`,
    typed: { DeliveryQuantity: '2', VerifyGenuineQuantity: '1', VerifyScrapQuantity: '1' },
  },
  SCTaskOutput: {
    from: ['ReferIndivid', 'TaskIndividMainID TaskIndividSubID TaskIndividSubID', 'IndividCreate'],
    id: 'TaskOutputMainID',
    header: `ProductLineCode PartyEntryCode ProductTeamCode PRCTaskID PRCTaskCode TaskTypeCode RoutingID MatInCode
      BatchNumber UnitCode UnitBaseRate TaskQuantity Remark`,
    line: `TaskIndividMainID TaskIndividSubID ROSTaskID SequenceID ProcessCode ProcessName ResourceCode DeliveryDate
      DeliveryQuantity VerifyDeliveryQuantity VerifyScrapQuantity`,
    then: ['Check'],
  },
  SCTaskVerify: {
    from: ['ReferOutput', 'TaskOutputMainID TaskOutputSubID TaskOutputSubID', 'OutputCreate'],
    id: 'TaskVerifyID',
    header: `PRCTaskID MatInCode SequenceID ProcessCode ProcessName DeliveryQuantity VerifyDeliveryQuantity TaskOutputMainID
      TaskOutputSubID`,
    typed: { VerifyerCode: 'P0029', VerifyDate: '2026-03-06', VerifyScrapQuantity: '0' },
    then: ['Check'],
  },
  SCDeliveryOut: {
    from: ['ReferTask', 'PRCTaskID MatInCode ProductNumber MayReferQuantity', 'TaskCreate'],
    id: 'IngoingMainID',
    header: 'ShopStoreCode ReferBillCode ProductLineCode PartyEntryCode Remark',
    line: 'MatInCode ProductNumber UnitCode UnitBaseRate OutQuantity RemarkSub PRCTaskID',
    then: ['Check'],
  },
}

/**
 * The short way: after the same plan come one task and one report, with no assignments between
 * them. Here too the order counts.
 */
const assembled: Record<string, Made> = {
  SCPRCOrder: processed.SCPRCOrder!,
  SCSimplifyTask: {
    from: ['ReferPRCOrder', 'PRCOrderID PRCOrderID PRCOrderID', 'PRCOrderCreate'],
    id: 'SimplifyMainID',
    header: task,
    then: ['Check'],
  },
  SCSimpleYielding: {
    from: ['AssignQuery', 'PRCTaskID TaskIndividSubID', 'ROSTaskCreate'],
    id: 'SimpleYieldingID',
    header: `${teamwork} ShopStoreCode UnitCode DeliveryQuantity`,
  },
}

/** Fills in the bill that is proposed for the newest row; `typed` also takes the place of figures. */
function filledIn(controller: string, made: Made, figures: Row = {}) {
  const { from, id, header, line, typed, typedInLines } = made
  const [refer, hands, create] = from
  // Relies on the lists showing the newest row first, and throws if nothing is offered.
  const ticked = rows(call(`/${controller}/${refer}`, { page: 1 }))[0]!
  const given = hands.split(' ').map(field => text(ticked[field]))
  const proposal = tables(call(`/${controller}/${create}`, { id: [given.join()] }))
  // Later parts win: date and people first, then an empty id for a new bill, the fields of the
  // proposal, and at last what is typed.
  const map = { ...whoAndWhen, [id]: '', ...pick(proposal.MainTable![0]!, header), ...typed }
  // The figures go into the header of a bill without lines, and otherwise into every line, where
  // they replace typed values as well.
  if (!line) return { ticked, body: { map: { ...map, ...figures } } }
  const data = proposal.SubTable!.map((row, place) => {
    // Numbers the lines from 1 and leaves the main id empty. `PickAppriseMainID`, for example,
    // gives `PickAppriseSubID`.
    const own = { [id.replace('Main', 'Sub')]: place + 1, [id]: '' }
    return { ...own, ...pick(row, line), ...typedInLines, ...figures }
  })
  return { ticked, body: { map, SubTable: lines(data) } }
}

// Each case names the field in which the bill says how much it does, and the field of the list
// that says how much is left. Doing 1 of 20 must leave 19 on offer.
it.each([
  ['SCPRCOrder', 'OrderQuantity', 'RabbetStockQuantity'],
  ['SCPRCTask', 'TaskQuantity', 'ENoAssignQuantity'],
  ['SCSimplifyTask', 'TaskQuantity', 'ENoAssignQuantity'],
  ['SCTaskAssign', 'TaskQuantity', 'TaskQuantity'],
  ['SCIndividYielding', 'DeliveryQuantity', 'ReportableQuantity'],
  ['SCSingleYielding', 'DeliveryQuantity', 'ReportableQuantity'],
  ['SCSimpleYielding', 'DeliveryQuantity', 'ENoAssignQuantity'],
  ['SCTaskOutput', 'DeliveryQuantity', 'IndividQuantity'],
  ['SCDeliveryOut', 'OutQuantity', 'MayReferQuantity'],
])('offers the rest when %s does a part of some work', (controller, done, left) => {
  const made = { ...processed, ...assembled }[controller]!
  // Keeps the reports consistent with the single piece that is done: one good and no scrap.
  const counts = { VerifyGenuineQuantity: 1, VerifyDeliveryQuantity: 1, VerifyScrapQuantity: 0 }
  const { ticked, body } = filledIn(controller, made, { [done]: 1, ...counts })
  expect(call(`/${controller}/Insert`, body)).toMatchObject(success)
  const [rest] = rows(call(`/${controller}/${made.from[0]}`, { page: 1 }))
  expect(pick(rest!, made.id)).toEqual(pick(ticked, made.id))
  expect(Number(rest![left])).toBe(Number(ticked[left]) - 1)
})

it('plans another product than the one ordered, where somebody has put it in its place', () => {
  const { ticked, body } = filledIn('SCPRCOrder', processed.SCPRCOrder!)
  const other = rows(call('/SCPRCOrder/ReferSellOrder', { page: 1 })).find(
    ({ MatInCode }) => MatInCode !== ticked.MatInCode,
  )!
  // Only the goods and their unit are exchanged; the ids of the ordered line stay. The plan must
  // therefore show the other product and still belong to the order that was ticked.
  Object.assign(body.map, pick(other, 'MatInCode UnitCode'))
  const { PRCOrderID: id } = call('/SCPRCOrder/Insert', body).data as Row
  const [plan] = tables(call('/SCPRCOrder/getOne', { id })).MainTable!
  expect(plan).toMatchObject({
    ...pick(other, 'MatInCode MaterialName SpeciModel'),
    SellOrderCode: ticked.OrderCode,
  })
})

it('pays for the pieces that were made, less the scrap among them', () => {
  /** How many were good is the server's to say. */
  function report(DeliveryQuantity: number, VerifyScrapQuantity: number) {
    // The line also carries the good pieces as the proposal had them. The server has to replace
    // them by the difference: 3 made with 1 scrap leave 2.
    const { body } = filledIn('SCTaskOutput', processed.SCTaskOutput!, {
      DeliveryQuantity,
      VerifyScrapQuantity,
    })
    const saved = call('/SCTaskOutput/Insert', body)
    // Hands back a refusal as it came, so that the last expectation can look at its message.
    if (saved.code !== 200) return saved
    return tables(call('/SCTaskOutput/getOne', { id: (saved.data as Row).TaskOutputMainID })).SubTable![0]
  }
  const [one, two] = [report(1, 0), report(3, 1)] as [Row, Row]
  expect(Number(two.VerifyDeliveryQuantity)).toBe(2)
  // Two good pieces must earn twice as much as one. Paying for all three would give three times as
  // much.
  expect(Number(two.ElementMoney)).toBeCloseTo(2 * Number(one.ElementMoney), 1)
  expect(report(1, 2)).toMatchObject(refusal('废品超过'))
})

// Runs through a whole way from the customer's order to the last bill. Every bill must be accepted
// and show the same product, and its actions must succeed in the given order.
it.each([
  ['from the plan to the receipt', processed],
  ['by putting it together at once', assembled],
])('makes what a customer has ordered, %s', (_, way) => {
  const ask = (controller: string, action: string, body: Row) => call(`/${controller}/${action}`, body)
  let product: unknown
  const done: Row[] = []
  for (const [controller, made] of Object.entries(way)) {
    const { id, line, then = [] } = made
    // The newest row is what the step before has left.
    const { ticked, body } = filledIn(controller, made)
    const saved = ask(controller, 'Insert', body)
    expect(saved, controller).toMatchObject({ code: 200 })
    const named = { [id]: (saved.data as Row)[id] }
    // Repeating the same bill must fail, since its source is used up. `SCPickApprise` is left out
    // of this check.
    if (controller !== 'SCPickApprise')
      expect(ask(controller, 'Insert', body), controller).toMatchObject(refusal('已被引用'))

    // The bill is read before its further actions, because the last of them may delete it.
    const bill = tables(ask(controller, 'getOne', { id: named[id] }))
    // Set once, by the first row that is ticked; each later bill is compared with it.
    product ??= ticked.MatInCode
    expect(bill.MainTable, controller).toMatchObject([{ MatInCode: product }])
    // Lines that belong to a process must come back with its number and names filled in. This
    // holds even where the product line was sent as a blank.
    for (const { SequenceID, ProcessName, ProductLineName } of line?.includes('ROSTaskID')
      ? bill.SubTable!
      : [])
      expect([SequenceID, ProcessName, ProductLineName], controller).not.toContain('')
    for (const action of then)
      expect(ask(controller, action, named), `${controller} ${action}`).toEqual(success)
    done.push(bill.MainTable![0]!)
  }
  // The plan is left out, as it comes before there is a task. All bills after it must name one and
  // the same task, or some step has picked up other work.
  expect(new Set(done.slice(1).map(({ PRCTaskCode }) => PRCTaskCode)).size).toBe(1)
})

it('names the goods that a plan lacks, and lets no plans of different products become one task', () => {
  // A start date of null must be accepted like no date at all. Among the plans listed there must
  // be one that lacks nothing and one whose missing goods are named, so both answers are seen.
  const plans = rows(call('/SCPRCOrder/ReleaseQuery', { page: 1, billDateStart: null }))
  const checks = plans.map(({ PRCOrderID }) => call('/SCPRCOrder/CompletelyCheck', { PRCOrderID }))
  expect(checks).toContainEqual(success)
  expect(checks).toContainEqual(refusal('行星架组件 HX-XJ-120 需要'))

  const open = rows(call('/SCSimplifyTask/ReferPRCOrder', { page: 1 }))
  // Each plan is handed over as its id three times, as the description of this bill says in
  // `assembled`.
  const create = (...plans: Row[]) =>
    call('/SCSimplifyTask/PRCOrderCreate', {
      id: plans.map(({ PRCOrderID }) => [PRCOrderID, PRCOrderID, PRCOrderID].join()),
    })
  const other = open.find(({ MatInCode }) => MatInCode !== open[0]!.MatInCode)!
  expect(create(open[0]!, other)).toMatchObject(refusal('不能合并'))
  const parts = tables(create(open[0]!)).FeedRequirementTable!
  // A part of which nothing is needed should not be listed among the requirements.
  expect(parts.map(({ RequirementQuantity }) => Number(RequirementQuantity))).not.toContain(0)
})

it('keeps an application of expenses with the photos that have come, and refuses what nobody could pay', () => {
  const ask = (action: string, body: Row) => call('/admin/BX_ReimburseApply_' + action, body)
  // These actions take their tables as text under `datas`; the header of an Insert stands beside
  // it as an object.
  const about = (datas: object) => ({ datas: JSON.stringify(datas) })
  const photo = (AttachmentGuid: string) => ({ AttachmentGuid, FileName: 'image.jpg' })
  const header = {
    ...{ ReimburseApplyMainID: '', BillDate: '2024-03-05 9:7', DeptCode: 'D04', PersonCode: 'P0012' },
    ...{ PayerCode: 'P0012', BusinessTypeID: 'B01', CompanyID: '01' },
  }
  // Two days at 300 make 600 and keep below the limit of 384 for each. At 400 the price alone is
  // beyond the limit, and the line is refused.
  const line = {
    ...{ ReimburseApplySubID: 1, ReimburseItemCode: '01', CityCode: '01', DutyDeptCode: 'D04' },
    ...{ DutyProjectCode: 'X01', SubsidyQuantity: '2', SubsidyPrice: '300', SubsidyMoney: '600.00' },
    ...{ ControlModeCode: 'Limit', LimitSubsidyPrice: '384' },
  }
  // The bill announces two photos by their ids only. Their contents are uploaded one by one
  // afterwards.
  const insert = (map: Row, ...SubsidyTable: Row[]) =>
    ask('Insert', { map, ...about({ SubsidyTable, ImageDocumentTable: [photo('A1'), photo('A2')] }) })

  expect(insert({ ...header, PayerCode: '' }, line)).toMatchObject(refusal('请填写收款人'))
  expect(insert(header)).toMatchObject(refusal('没有明细'))
  expect(insert(header, { ...line, SubsidyPrice: '400' })).toMatchObject(
    refusal('第1行：补助标准400超过上限384'),
  )
  const saved = insert(header, line)
  expect(saved).toMatchObject(success)

  const upload = (FileCode: string, FileData: string) => ask('UpPhoto2', about({ FileCode, FileData }))
  // A photo is accepted only if a saved bill has announced its id and its content is recognised as
  // a picture. The failed attempt for A1 must not prevent the next one.
  expect(upload('A3', '/9j/4AAQ')).toMatchObject(refusal('没有单据引用'))
  expect(upload('A1', 'aGFsbG8=')).toMatchObject(refusal('无法识别'))
  expect(upload('A1', '/9j/4AAQ')).toEqual(success)
  const { MainTable, ImageNoMarkingTable } = tables(
    ask('QueryOne', { id: (saved.data as Row).ReimburseApplyMainID }),
  )
  // The header was sent without an amount, so the 600 must come from the lines. Only A1 may be
  // listed: A2 was announced, but its content has never come.
  expect(MainTable).toMatchObject([{ ClaimingMoney: 600, PayerName: '徐海燕' }])
  expect(ImageNoMarkingTable).toMatchObject([{ AttachmentGuid: 'A1' }])
})

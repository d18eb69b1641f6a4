import { beforeEach, expect, it } from 'vitest'
import type { Answer, Row } from './answers.ts'
import { createDemo, type Demo } from './demo.ts'

const HOST = 'http://10.0.0.5:4173'
const identity = { userName: 'U0012', dbName: 'HX_ERP', uuid: 'D1', unitType: 'HX' }
const success = { code: 200 }

let demo: Demo
beforeEach(() => {
  demo = createDemo()
})

const call = (path: string, body: Row = {}) => demo.post('/erp' + path, { ...identity, ...body })
const bill = (action: string, body?: Row) => call('/NKDelegateDeliver/' + action, body)
const rows = (answer: Answer) => answer.rows ?? []
const tables = (answer: Answer) => answer.data as Record<string, Row[]>
const refusal = (words: string) => ({ code: 500, message: expect.stringContaining(words) as string })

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
  expect(demo.post('/erp/getMenu')).toMatchObject(refusal('重新登录'))

  const change = { password: '123456', VerifyPassword: 'geheim1' }
  expect(call('/admin/updatePassword', { ...change, password: 'no' })).toMatchObject(refusal('原密码'))
  expect(call('/admin/updatePassword', change)).toEqual(success)
  expect(find('wang@HX', 'geheim1').code).toBe(200)
})

it('pages and filters a long list', () => {
  const list = (body: Row) => bill('getList', { DelegateDeliverStatusCode: '01', page: 1, ...body })
  const all = list({ billDateStart: '', billDateEnd: ' ' })
  const counts = bill('getStatusDetail').data as Row[]
  expect(counts[0]).toEqual({
    DelegateDeliverStatusCode: '01  ',
    DelegateDeliverStatusCount: all.total,
  })
  expect(rows(all)).toHaveLength(20)
  expect(rows(list({ page: all.pageCount }))).toHaveLength(all.total! % 20 || 20)
  expect(rows(list({ page: all.pageCount! + 1 }))).toEqual([])

  const one = rows(all)[7]!
  const filters = { BaccCode: one.BaccCode, WareHouseCode: ` ${String(one.WareHouseCode)} `, PersonCode: '' }
  const found = rows(list({ ...filters, billDateStart: one.BillDate, billDateEnd: one.BillDate }))
  expect(found).toContainEqual(one)
  expect(new Set(found.map(row => row.BaccName))).toEqual(new Set([one.BaccName]))
  expect(rows(list({ InOutCode: String(one.InOutCode).slice(3) }))).toEqual([one])
  expect(list({ BaccCode: 'G' }).total).toBe(0)
})

it.each<[string, Row, string[]]>([
  ['/admin/getBillingTypeHelp', {}, ['增值税专用发票', '增值税普通发票', '不开票']],
  ['/admin/getDeptConditionfilter', { page: 1, condition: '车间' }, ['机加工车间', '热处理车间', '装配车间']],
  ['/admin/getLocationRely', { RelyInfo: '' }, []],
  ['/admin/getPartyEntryRely', { RelyInfo: '02' }, ['早班', '中班', '夜班']],
  ['/admin/getNKDeliveryInHelp', {}, ['完工入库', '返工入库', '试制入库']],
  ['/admin/getNKOperationTypeRely', { RelyInfo: 'NKS1' }, ['委外发料', '委外补料']],
  ['/help/getEntrustType_Help', {}, ['来料加工', '寄售代管', '客供件']],
  ['/admin/getHelpMaterial_Multiple', { condition: '轴承 62', MaterialSortCode: ['04'] }, ['深沟球轴承']],
])('answers the look-up %s', (path, body, names) => {
  expect(rows(call(path, body)).map(row => row.KeyFieldName)).toEqual(names)
})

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
const line = { InOutSubID: '1', MatInCode: '10100', InQuantity: '3.5000', LocationCode: 'W01-A1' }
const body = (map: Row, ...data: Row[]) => ({ map, SubTable: JSON.stringify({ title: '', data }) })

it('keeps a bill from its first save to its end', () => {
  const saved = bill('Insert', body(header, line, { ...line, InQuantity: '1.0000' }))
  const { InOutMainID: id, InOutCode } = saved.data as Row
  const load = () => tables(bill('getOne', { id }))
  const first = load()
  expect(first.MainTable).toMatchObject([
    {
      InOutCode,
      BaccName: '苏州永盛特钢有限公司',
      IsCashSettlement: true,
      IsExistLocation: true,
      Checker: '',
    },
  ])
  expect(first.SubTable).toMatchObject([
    { MaterialName: '45#圆钢', InQuantity: 3.5, LocationName: 'A架1层' },
    { InQuantity: 1 },
  ])

  const [, second] = first.SubTable!
  const changes = { ...header, InOutMainID: id, Remark: '改' }
  expect(bill('Update', body(changes, { ...second, InQuantity: '9' }))).toEqual(success)
  expect(load()).toMatchObject({
    MainTable: [{ InOutCode, Remark: '改' }],
    SubTable: [{ InOutSubID: second!.InOutSubID, InQuantity: 9 }],
  })

  const own = { InOutMainID: id }
  const close = { ...own, RequisiteSubID: second!.InOutSubID }
  expect(bill('Abandon', own)).toMatchObject(refusal('尚未提交'))
  expect(bill('Check', own)).toEqual(success)
  expect(load().MainTable).toMatchObject([{ CheckerName: '王芳', DelegateDeliverStatusCode: '02' }])
  expect(bill('Check', own)).toMatchObject(refusal('不能重复提交'))
  expect(bill('Delete', own)).toMatchObject(refusal('请先撤回'))
  expect(bill('Update', body(changes, second!))).toMatchObject(refusal('不能修改'))
  expect(bill('Abandon', own)).toEqual(success)
  expect(bill('Check', own)).toEqual(success)
  expect(bill('Close', close)).toEqual(success)
  expect(bill('Close', close)).toMatchObject(refusal('已关闭'))
  expect(load().MainTable).toMatchObject([{ DelegateDeliverStatusCode: '03' }])

  const other = bill('Insert', body(header, line)).data as Row
  expect(bill('Delete', { InOutMainID: other.InOutMainID })).toEqual(success)
  expect(bill('getOne', { id: other.InOutMainID })).toMatchObject(refusal('不存在'))
})

it.each<[string, Row, Row[]]>([
  ['请填写往来单位', { BaccCode: '' }, [line]],
  ['仓库“W99”不存在', { WareHouseCode: 'W99' }, [line]],
  ['没有货品', {}, []],
  ['第2行：“45#圆钢”的数量不能为0', {}, [line, { ...line, InQuantity: '0.0000' }]],
  ['“三”不是数字', {}, [{ ...line, InQuantity: '三' }]],
  ['货品“1”不存在', {}, [{ ...line, MatInCode: '1' }]],
  ['库位“A架1层”不在所选仓库', { WareHouseCode: 'W03' }, [line]],
])('refuses a bill: %s', (message, change, lines) => {
  const before = bill('getList', { page: 1 }).total
  expect(bill('Insert', body({ ...header, ...change }, ...lines))).toMatchObject(refusal(message))
  expect(bill('getList', { page: 1 }).total).toBe(before)
})

it('makes a bill from a cited document and scanned codes', async () => {
  const open = bill('ReferTrustAccept', { page: 1 })
  const document = rows(open)[0]!
  const id = document.InvoiceMainID
  expect(tables(bill('ReferTrustAcceptQuerySub', { id })).ReturnTable![0]).toEqual({
    ReferSubMaterialInfo: expect.stringMatching(/^[^\d、]+ /) as string,
  })
  const cited = tables(bill('TrustAcceptCreate', { id }))
  const [map] = cited.MainTable!
  expect(map).toMatchObject({
    BaccName: document.BaccName,
    ReferBillCode: document.InvoiceCode,
    InOutMainID: '',
  })

  const Guid = 'a'
  const limit = cited.SubTable!.map(({ MatInCode }) => ({ MatInCode }))
  call('/CreateData', { Guid, datas: JSON.stringify({ title: '', LimitMaterialTable: limit }) })
  const scan = (BasicBarcode: unknown) => call('/ScanningBar', { Guid, BasicBarcode })
  const insert = (...codes: unknown[]) => {
    const InOutBarTable = codes.map(BasicBarcode => ({ BarServiceID: Guid, BasicBarcode }))
    return call('/InsertBar', { datas: JSON.stringify({ title: '', InOutBarTable }) })
  }
  // The first labels on the printed sheet fit the first document.
  const sheet = String((await demo.get('/erp/barcodes'))?.content)
  const [one, other] = [...sheet.matchAll(/data-code="(\w+)"/g)].map(([, code]) => code!)
  const ofOthers = cited.SubTable!.some(({ MatInCode }) => MatInCode === '10100') ? 'B2600011' : 'B2600001'
  expect(scan('12345')).toMatchObject(refusal('不存在'))
  expect(scan(ofOthers)).toMatchObject(refusal('不在引用的单据中'))
  expect(tables(scan(one!.toLowerCase() + '|x|y')).MainTable).toMatchObject([{ BasicBarcode: one }])
  expect(insert(one)).toEqual(success)
  expect(scan(one)).toMatchObject(refusal('重复'))
  expect(insert(one, other)).toEqual(success)
  expect(call('/RemoveBar', { Guid, BasicBarcode: other })).toEqual(success)
  expect(call('/RemoveBar', { Guid, BasicBarcode: other })).toMatchObject(refusal('不在本单中'))
  const batch = tables(call('/ServerData', { Guid }))
  expect(batch.BarDetailTable).toMatchObject([{ BasicBarcode: one }])

  expect(bill('Insert', { map, Guid: '' })).toMatchObject(refusal('请先扫描'))
  const saved = bill('Insert', { map, Guid }).data as Row
  expect(tables(bill('getOne', { id: saved.InOutMainID }))).toMatchObject({
    MainTable: [{ GenerationTypeName: '引用创建', ReferBillCode: document.InvoiceCode }],
    SubTable: [{ MatInCode: limit[0]!.MatInCode, InQuantity: batch.BarSummaryTable![0]!.InQuantity }],
    InOutBarTable: [{ BasicBarcode: one }],
  })
  expect(bill('Insert', { map, Guid })).toMatchObject(refusal('扫描批次不存在'))
  expect(bill('ReferTrustAccept', { page: 1 }).total).toBe(open.total! - 1)
  expect(bill('TrustAcceptCreate', { id })).toMatchObject(refusal('已被引用'))
})

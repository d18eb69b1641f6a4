import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { EnclosedPhotos } from '../kit/photos/enclosed'
import { openForm } from '../kit/testing'
import type { Row } from '../lib/server'
import { windows } from '../lib/windows'
import { answerDialog, comeBack, loggedInPhone, serve, settle, toasts } from '../testing'
import * as pages from './BXReimburseApply'

const ACTION = '/admin/BX_ReimburseApply_'

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 5, 9, 7, 3) })
  loggedInPhone({
    photos: {
      take: () => Promise.resolve([]),
      choose: () => Promise.resolve([]),
      shrink: photo => Promise.resolve({ photo, thumb: photo }),
      open: photo => Promise.resolve({ photo, thumb: photo }),
      toText: photo => photo.text(),
      fromText: text => Promise.resolve(new Blob([text])),
    },
  })
})
afterEach(() => void vi.useRealTimers())

async function open(page: keyof typeof pages, data?: object, handlers: Record<string, unknown> = {}) {
  const loads = ['QueryOne', 'LoanHandleCreate', 'StockInCreate'].map(load => [
    ACTION + load,
    { code: 200, data },
  ])
  const server = serve({ ...Object.fromEntries(loads), ...handlers })
  const { form, window, type, save } = await openForm(pages[page], { id: '7' })
  const tableOf = (name: string) => form.tables.find(table => table.name === name)!
  return {
    ...{ ...form, window, type, save },
    tableOf,
    /** Lets another page write a line of a table. */
    async write(table: string, line: Row) {
      void form.add(tableOf(table))
      await settle()
      await comeBack(line)
    },
    choose(...names: string[]) {
      const files = names.map(name => new File(['photo of ' + name], name))
      ;(form.enclosed as unknown as EnclosedPhotos).add(Promise.resolve(files))
      return settle()
    },
    sent: (action: string) => server.bodies(ACTION + action),
  }
}

it('brings the lines of an unsaved claim back, each to its kind', async () => {
  const tables = ['SubsidyTable', 'ExpenseTable', 'JourneyTable']
  const first = await open('BXReimburseApplyCreate')
  for (const table of tables) await first.write(table, { [table]: 1 })
  first.window.back()
  const { tableOf } = await open('BXReimburseApplyCreate')
  const back = tables.map(table => tableOf(table).rows())
  expect(back).toMatchObject(tables.map(table => [{ [table]: 1, ReimburseApplySubID: 1 }]))
})

const photo = (id: string, FileName: string, FileWithExtension = '.jpg') => ({
  ...{ FileData: '', FullFileName: '', FileWithExtension, FileSize: '', FileTypeCode: '', FileLevelCode: '' },
  ...{ FileCaption: '', UpdateTime: new Date().toISOString(), AttachmentGuid: id, FileName },
})

it('sends an application whole, its lines numbered as they stand in the end', async () => {
  const { values, tableOf, write, choose, type, save, sent } = await open('BXReimburseApplyCreate')
  Object.assign(values, { BusinessTypeID: '2' })
  const trip = (SubsidyMoney: string): Row => ({ ReimburseItemCode: '03', SubsidyMoney })
  for (const money of ['100', '50.5', '7']) await write('SubsidyTable', trip(money))
  await write('JourneyTable', { JourneyMoney: 20 })
  const { edit, delect, lines } = tableOf('SubsidyTable')
  void edit(lines[0]!)
  await settle()
  await comeBack(trip('99'))
  void delect(lines[1]!)
  await settle()
  expect(await answerDialog(1)).toBe('是否要删除第2行信息？')
  await choose('IMG_0001.JPG', '发票.png')
  type('Remark', ' 急 ')
  await save()

  const id = (count: number) => `U01${count}20242597` + '3'
  const map = {
    ReimburseApplyMainID: '',
    BillDate: '2024-03-05 9:7',
    ReimburseDescribe: '',
    DeptCode: 'D01',
    PersonCode: 'P01',
    PayerCode: 'P01',
    ApplyStatusCode: '',
    BusinessTypeID: '2',
    CompanyID: '1',
    Remark: ' 急 ',
  }
  const datas = JSON.stringify({
    title: '',
    SubsidyTable: [
      { ...trip('50.5'), ReimburseApplySubID: 1 },
      { ...trip('99'), ReimburseApplySubID: 2 },
    ],
    ExpenseTable: [],
    JourneyTable: [{ JourneyMoney: 20, ReimburseApplySubID: 1 }],
    LoanTable: [],
    attachments: [],
    PurchaseTable: [],
    ImageDocumentTable: [
      photo(id(2), 'IMG_0001.JPG', '.JPG'),
      photo(id(3), `${id(3)}${Date.now()}.png`, '.png'),
    ],
  })
  const identity = [
    { dbName: 'db', userName: 'U01' },
    { uuid: 'D1', unitType: 'HX' },
  ]
  expect(JSON.stringify(sent('Insert'))).toBe(
    JSON.stringify([{ ...identity[0], map, datas, ...identity[1] }]),
  )
})

it('stores an application once, however often its photos fail, and sends only those again that are left', async () => {
  const refused = [
    { code: 500, message: '存储已满' },
    { code: '200', message: '稍后再传' },
  ]
  const UpPhoto2 = ({ datas }: Row) => (String(datas).includes('second') && refused.shift()) || { code: 200 }
  const { values, write, choose, save, state, window, sent } = await open(
    'BXReimburseApplyCreate',
    undefined,
    {
      [ACTION + 'UpPhoto2']: UpPhoto2,
    },
  )
  Object.assign(values, { BusinessTypeID: '2' })
  await write('ExpenseTable', { ExpenseMoney: 5 })
  await choose('first.jpg', 'second.jpg', 'third.jpg')
  for (const reason of ['存储已满', '稍后再传']) {
    const failure = '单据保存成功！图片上传失败！\n' + reason
    expect(await save()).toEqual([failure])
    expect([state.made, window.round]).toEqual([failure, 0])
    expect(window.entries!.unsaved(), 'a photo would be lost').toBe(true)
  }
  expect(await save()).toEqual(['报销申请完成!'])
  expect(window.round).toBe(1)
  expect(sent('Insert')).toHaveLength(1)
  const uploads = sent('UpPhoto2').map(({ datas }) => JSON.parse(String(datas)) as Row)
  expect(uploads.map(({ FileName }) => FileName)).toEqual([
    ...['first.jpg', 'second.jpg', 'third.jpg'],
    ...['second.jpg', 'second.jpg'],
  ])
  expect(JSON.stringify(uploads[1])).toBe(JSON.stringify(uploads[4]))
  expect(Object.keys(uploads[0]!)).toEqual(['FileData', 'FileCode', 'FileTypeCode', 'FileName'])
})

it('corrects an application without losing what it does not change, nor a photo that did not come', async () => {
  const stored = {
    MainTable: [
      {
        ...{
          ReimburseApplyMainID: 7,
          ReimburseApplyCode: 'BX7',
          BillDate: '2024-01-01',
          ApplyStatusCode: '01  ',
        },
        ...{ DeptCode: 'D2', PersonCode: 'P2', PayerCode: 'P3', BusinessTypeID: 1, CompanyID: 1 },
        ReimburseDescribe: '赴沈阳',
      },
    ],
    SubsidyTable: [{ SubsidyMoney: '10.10', ControlModeCode: 'Norm' }],
    LoanTable: [{ LoanHandleCode: 'JK1', ReimburseApplySubID: 9 }],
    ...{ ExpenseTable: null, JourneyTable: [], PurchaseTable: null },
    ImageNoMarkingTable: [{ AttachmentGuid: 'A1  ' }, { AttachmentGuid: 'A2' }],
  }
  const Getphoto2 = ({ datas }: Row) =>
    String(datas).includes('A1')
      ? { code: 500 }
      : { code: 200, data: { AttachmentReturnTable: [{ FileData: 'two' }] } }
  const { save, sent } = await open('BXReimburseApplyUpdate', stored, { [ACTION + 'Getphoto2']: Getphoto2 })
  expect(await save()).toEqual(['修改完成!'])
  const [{ map, datas }] = sent('Update') as [Row]
  expect(JSON.stringify(map)).toBe(
    JSON.stringify({
      ...{ ReimburseApplyCode: 'BX7', ReimburseApplyMainID: '7', BillDate: '2024-03-05 9:7' },
      ...{ ReimburseDescribe: '赴沈阳', DeptCode: 'D2', PersonCode: 'P2', PayerCode: 'P3' },
      ...{ ApplyStatusCode: '01  ', BusinessTypeID: '1', CompanyID: '1', Remark: '' },
    }),
  )
  expect(JSON.parse(String(datas))).toMatchObject({
    SubsidyTable: [{ SubsidyMoney: '10.10', ControlModeCode: 'Norm', ReimburseApplySubID: 1 }],
    LoanTable: [{ LoanHandleCode: 'JK1', ReimburseApplySubID: 1 }],
    ImageDocumentTable: [photo('A1', 'A1jpg', 'jpg'), photo('A2', 'A2jpg', 'jpg')],
  })
  expect(sent('UpPhoto2').map(({ datas }) => (JSON.parse(String(datas)) as Row).FileCode)).toEqual(['A2'])

  const { MainTable, SubsidyTable, ImageNoMarkingTable } = stored
  const allowances = await open('BXReimburseApplyUpdate', { MainTable, SubsidyTable, ImageNoMarkingTable })
  expect(await allowances.save(), 'tables without lines may be left out').toEqual(['修改完成!'])
  const none = await open('BXReimburseApplyUpdate', { MainTable, ImageNoMarkingTable })
  expect(await none.save(), 'but not all').toEqual(['报销费用明细不允许为空'])
})

it('uploads every photo with each correction, and deletes on the server what it has got', async () => {
  const data = {
    MainTable: [{ DeptCode: 'D2', PersonCode: 'P2', PayerCode: 'P3', BusinessTypeID: 1, CompanyID: 1 }],
    ...{ SubsidyTable: [{ SubsidyMoney: 5 }], ExpenseTable: [], JourneyTable: [], LoanTable: [] },
    ...{ PurchaseTable: [], ImageNoMarkingTable: [{ AttachmentGuid: 'A1' }] },
  }
  let refused = 'second'
  const { choose, insert, values, enclosed, window, sent } = await open('BXReimburseApplyUpdate', data, {
    [ACTION + 'Getphoto2']: { code: 200, data: { AttachmentReturnTable: [{ FileData: 'stored' }] } },
    [ACTION + 'UpPhoto2']: ({ datas }: Row) =>
      String(datas).includes(refused) ? { code: 500, message: '照片太大' } : { code: 200 },
  })
  const { photos, deleteimg } = enclosed as unknown as EnclosedPhotos
  vi.spyOn(window, 'back').mockImplementation(() => {})
  /** How many uploads there were each time that the page below heard of something. */
  const told: number[] = []
  vi.spyOn(window, 'tell').mockImplementation(() => void told.push(sent('UpPhoto2').length))
  let seen = 0
  async function uploads() {
    await insert()
    const names = sent('UpPhoto2').map(({ datas }) => (JSON.parse(String(datas)) as Row).FileName)
    return names.slice(seen, (seen = names.length))
  }

  await choose('first.jpg', 'second.jpg')
  expect(await uploads()).toEqual(['A1jpg', 'first.jpg', 'second.jpg'])
  expect(toasts()).toEqual(['单据保存成功！图片上传失败！\n照片太大'])
  expect(photos.map(({ is }) => is)).toEqual(['stored', 'stored', 'refused'])
  refused = 'none'
  expect(await uploads(), 'of the same save only this one is left').toEqual(['second.jpg'])
  values.Remark = '急'
  expect(await uploads()).toEqual(['A1jpg', 'first.jpg', 'second.jpg'])
  expect(told).toEqual([0, 3, 4, 4, 7])

  const [, first] = photos
  void deleteimg(first!)
  expect([photos.length, sent('Deletephoto2')]).toEqual([3, []])
  await answerDialog(1)
  expect(sent('Deletephoto2')).toMatchObject([
    { datas: JSON.stringify({ FileCode: first!.row.AttachmentGuid }) },
  ])
  expect(photos).toHaveLength(2)
})

it('makes an application of goods that have come in, which needs a line of its own besides', async () => {
  const data = {
    MainTable: [{ DeptCode: 'D2', PersonCode: 'P2', PayerCode: 'P2', BusinessTypeID: 1, CompanyID: '' }],
    PurchaseTable: [{ InOutCode: 'RK1' }],
    ExpenseTable: [{ ExpenseMoney: '30' }, { ExpenseMoney: 45 }],
    JourneyTable: [{ JourneyMoney: 9 }],
  }
  const { values, tableOf, totals, save, write, sent } = await open('BXReimburseApplyCiteRKCreate', data)
  expect(totals.value.at(-1)).toEqual({ label: '报销金额', value: '75' })
  expect(await save()).toEqual(['请设置公司机构！'])
  values.CompanyID = '1'
  tableOf('ExpenseTable').renew([])
  expect(await save()).toEqual(['报销费用明细不允许为空'])
  await write('SubsidyTable', { SubsidyMoney: 1 })
  await save()
  expect(JSON.parse(String(sent('Insert')[0]!.datas))).toMatchObject({
    SubsidyTable: [{ SubsidyMoney: 1 }],
    LoanTable: [],
    PurchaseTable: [{ InOutCode: 'RK1', ReimburseApplySubID: 1 }],
  })
  expect(windows).toHaveLength(1)
})

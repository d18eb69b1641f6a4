/*
 * Tests the forms that check finished work, dividing it into good and scrapped pieces. Each test
 * serves a record, opens a form on it, changes or keeps the quantities, and inspects the request
 * that saving sends. Creation and correction are tested apart because they name the good quantity
 * differently and treat excess scrap differently.
 */
import { beforeEach, expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import { today } from '../lib/dates'
import { loggedInPhone, serve } from '../testing'
import { SCTaskVerifyCreate, SCTaskVerifyUpdate } from './SCTaskVerify'

beforeEach(() => void loggedInPhone())

it('splits what was made into good and scrapped, by reasons that begin at 0', async () => {
  const MainTable = [
    { TaskVerifyID: 7, PersonCode: 'P9', DeliveryQuantity: 10, VerifyDeliveryQuantity: 10, VerifyerCode: '' },
  ]
  // Both reasons are served with 3 pieces, so that the 0 expected later can only come from the
  // form. Their ids, 4 and 5, differ from their positions.
  const SubTable = [4, 5].map(TaskVerifyResultID => ({
    TaskVerifyResultID,
    ScrapVerifyQuantity: 3,
    RemarkSub: null,
  }))
  // Served only to show that the form does not send it back.
  const GradingTable = [{ GradeCode: 'B' }]
  const server = serve({
    '/SCTaskVerify/OutputCreate': { code: 200, data: { MainTable, SubTable, GradingTable } },
  })
  const { form, type, line: scrap, save } = await openForm(SCTaskVerifyCreate, { id: ['1,2,2'] })
  type('VerifyScrapQuantity', '12')
  scrap(1).type('ScrapVerifyQuantity', '')
  // The missing inspector is reported before the empty line. The second message then names the
  // line by its TaskVerifyResultID, 5, although it is the second in the table.
  expect(await save()).toEqual(['请填写质检人员'])
  form.values.VerifyerCode = 'P3'
  expect(await save()).toEqual(['报废信息第5条报废数量未填写'])
  scrap(1).type('ScrapVerifyQuantity', '2')
  await save()

  const { map, SubTable: sent, GradingTable: grades } = server.bodies('/SCTaskVerify/Insert')[0]!
  const keys = `TaskVerifyID TaskVerifyCode BillDate DeptCode PersonCode PRCTaskID TaskTypeCode MatInCode BatchNumber
    RoutingID SequenceID WorkCenterCode CapacityCode ResourceCode ProcessCode ProcessName ProductLineCode
    PartyEntryCode WIPCode MeasureUnitCode DeliveryQuantity VerifyerCode VerifyDate VerifyDeliveryQuantity
    VerifyScrapQuantity WorkDuration DeliveryDuration ScrapDuration TaskOutputMainID TaskOutputSubID ROSTaskID
    ROSDeliveryID ROSVerifyID Remark`
  // The order of the fields is part of the expectation. Splitting on any whitespace lets the list
  // run over several lines.
  expect(Object.keys(map as object)).toEqual(keys.split(/\s+/))
  // Scrapping 12 of 10 pieces leaves -2 good ones, which creation sends as they are. The served
  // person P9 gives way to the user, P01.
  expect(map).toMatchObject({
    BillDate: today(),
    PersonCode: 'P01',
    VerifyDeliveryQuantity: '-2',
    VerifyScrapQuantity: '12',
  })
  // TaskVerifyID is absent from the served lines and is filled from the header. The untouched
  // reason leaves with 0, not the served 3.
  const line = {
    TaskVerifyID: '7',
    TaskVerifyResultID: '4',
    ScrapVerifyTypeCode: '',
    ScrapVerifyQuantity: '0',
    ScrapVerifyDescribe: '',
    RemarkSub: '',
  }
  expect(JSON.parse(String(sent))).toMatchObject({
    title: '',
    data: [line, { ...line, TaskVerifyResultID: '5', ScrapVerifyQuantity: '2' }],
  })
  expect(grades, 'grades are entered elsewhere').toBe('{"title":"","data":[]}')
})

it('corrects a check: what is not scrapped is good, and the user has checked it today', async () => {
  const record = {
    TaskVerifyID: 7,
    TaskVerifyCode: 'ZJ7',
    BillDate: '2026-01-05',
    DeptCode: 'D9',
    PersonCode: 'P9',
    SequenceID: 10,
    DeliveryQuantity: '10.0000',
    VerifyerCode: 'P7',
    VerifyDate: '2026-01-06',
    VerifyGenuineQuantity: '9.0000',
    VerifyScrapQuantity: '1.0000',
    ScrapVerifyTypeCode: '02',
    ROSVerifyID: null,
  }
  const server = serve({ '/SCTaskVerify/getOne': { code: 200, data: { MainTable: [record] } } })
  const { form, type, leave } = await openForm(SCTaskVerifyUpdate, { id: '7' })
  const counts = () => [form.values.VerifyScrapQuantity, form.values.VerifyGenuineQuantity]
  const told = [counts()]
  for (const typed of ['12', '', '2.5']) {
    type('VerifyScrapQuantity', typed)
    told.push(counts())
  }
  leave('VerifyScrapQuantity')
  told.push(counts())
  // Opening changes nothing. Scrapping 12 of 10 is more than was made, so scrap returns to 0 and
  // all 10 are good; an emptied field counts the same. Typing 2.5 leaves 7.50 good at once, but
  // the typed value itself gets its second decimal only on leaving the field.
  expect(told).toEqual([
    ['1.0000', '9.0000'],
    ['0', '10'],
    ['0', '10'],
    ['2.5', '7.50'],
    ['2.50', '7.50'],
  ])

  await form.insert()
  const { map, ...rest } = server.bodies('/SCTaskVerify/Update')[0]!
  // Besides the record, a correction sends only who is asking: no table of reasons and none of
  // grades.
  expect(Object.keys(rest)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
  // SequenceID is in the served record but not among the fields sent, while the good quantity and
  // the scrap reason come near the end.
  const keys = `TaskVerifyID TaskVerifyCode BillDate DeptCode PersonCode PRCTaskID TaskTypeCode MatInCode BatchNumber
    RoutingID WorkCenterCode CapacityCode ResourceCode ProcessCode ProcessName ProductLineCode PartyEntryCode WIPCode
    MeasureUnitCode DeliveryQuantity VerifyerCode VerifyDate VerifyScrapQuantity WorkDuration DeliveryDuration
    ScrapDuration TaskOutputMainID TaskOutputSubID ROSTaskID ROSDeliveryID ROSVerifyID Remark VerifyGenuineQuantity
    ScrapVerifyTypeCode ScrapVerifyDescribe`
  expect(Object.keys(map as object)).toEqual(keys.split(/\s+/))
  expect(map).toMatchObject({
    TaskVerifyID: '7',
    BillDate: '2026-01-05',
    PersonCode: 'P9',
    DeliveryQuantity: '10.0000',
    VerifyerCode: 'P01',
    VerifyDate: today(),
    VerifyScrapQuantity: '2.50',
    VerifyGenuineQuantity: '7.50',
    ScrapVerifyTypeCode: '02',
    ROSVerifyID: '',
  })
})

// The good quantity is taken from the first name that has a value: 9.0000 wins over 8.0000, and
// null gives way to 8.0000. With neither name served it is worked out as 10.0000 less 0.5000,
// which is 9.5.
it.each([
  [{ VerifyGenuineQuantity: '9.0000', VerifyDeliveryQuantity: '8.0000' }, '9.0000'],
  [{ VerifyGenuineQuantity: null, VerifyDeliveryQuantity: '8.0000' }, '8.0000'],
  [{ VerifyScrapQuantity: '0.5000' }, '9.5'],
])('loses no good pieces, whatever the server calls them: %j', async (told, good) => {
  const MainTable = [{ TaskVerifyID: 7, DeliveryQuantity: '10.0000', VerifyerCode: 'P7', ...told }]
  const server = serve({
    '/SCTaskVerify/getOne': { code: 200, data: { MainTable } },
  })
  // Nothing is typed before saving, so the quantity sent is the one settled on when the form
  // opened.
  const { save } = await openForm(SCTaskVerifyUpdate, { id: '7' })
  expect(await save()).toEqual(['修改成功!'])
  expect(server.bodies('/SCTaskVerify/Update')).toMatchObject([{ map: { VerifyGenuineQuantity: good } }])
})

/*
 * Tests the two forms that report processes, creating and correcting, with one scenario run for
 * each. The served document is opened in a form, edited, refused twice for missing people and then
 * saved. The body sent is compared in full, including the order of its fields.
 */
import { beforeEach, expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import { today } from '../lib/dates'
import { loggedInPhone, serve } from '../testing'
import { SCTaskOutputCreate, SCTaskOutputUpdate } from './SCTaskOutput'

// Vitest runs a function returned from beforeEach as a cleanup, so void drops whatever
// loggedInPhone returns.
beforeEach(() => void loggedInPhone())

/**
 * WorkCenterName differs on purpose from that of the processes, to show which of the two the form
 * takes.
 */
const header = {
  TaskOutputMainID: 9,
  TaskOutputCode: 'GX9',
  BillDate: '2026-01-05',
  DeptCode: 'D9',
  DeptName: '机加工车间',
  PersonCode: 'P9',
  PartyEntryCode: 'S1',
  PRCTaskID: 70,
  PRCTaskCode: 'RW70',
  ProductLineCode: 'L1',
  WorkCenterName: '他处',
  UnitBaseRate: 1,
  TaskQuantity: '20.0000',
  Remark: null,
}
/** Processes of two tasks: their numbers repeat. */
const processes = ['RW70', 'RW71'].map((PRCTaskCode, place) => ({
  TaskOutputMainID: 0,
  TaskOutputSubID: 901 + place,
  TaskIndividMainID: 5,
  TaskIndividSubID: 51 + place,
  SequenceID: 10,
  PRCTaskCode,
  ProductLineCode: 'L1 ',
  PartyEntryCode: 'S2',
  WorkCenterCode: 'C1',
  WorkCenterName: '车削中心',
  CapacityCode: 'CL1',
  ResourceCode: 'R1',
  ProcessName: '车削',
  IsQualityVerify: place ? null : 'True',
  IndividQuantity: 20,
  PersonCode: 'P5',
  DeliveryQuantity: 20,
  VerifyDeliveryQuantity: 20,
  VerifyScrapQuantity: 0,
}))

it.each([
  {
    page: SCTaskOutputCreate,
    id: ['5,51,51', '5,52,52'],
    saves: '/SCTaskOutput/Insert',
    done: '创建成功!',
    made: { DeptCode: 'D01', PersonCode: 'P01' },
    ids: ['1', '2'],
  },
  {
    page: SCTaskOutputUpdate,
    id: '9',
    saves: '/SCTaskOutput/Update',
    done: '修改成功!',
    made: { DeptCode: 'D9', PersonCode: 'P9' },
    ids: ['901', '902'],
  },
])(
  'reports processes to $saves, each with who worked at what',
  async ({ page, id, saves, done, made, ids }) => {
    const document = { code: 200, data: { MainTable: [header], SubTable: processes } }
    const server = serve({ '/SCTaskOutput/IndividCreate': document, '/SCTaskOutput/getOne': document })
    const { form, table, line: process, save } = await openForm(page, { id })
    expect(server.calls[0]!.body.id).toEqual(id)
    expect(form.values.WorkCenterName, 'the first process tells the work centre').toBe('车削中心')

    process(1).type('DeliveryQuantity', '18.5')
    process(1).type('VerifyScrapQuantity', '1')
    process(1).type('IsRepareBucket', 1)
    // Both people are removed at once to show the order of the checks: the header's is reported
    // first, and the line's only after that is filled.
    table.lines[1]!.row.PersonCode = ''
    form.values.PersonCode = ''
    expect(await save()).toEqual(['请填写负责人'])
    form.values.PersonCode = made.PersonCode
    expect(await save()).toEqual(['工序10的生产工未填写'])
    table.lines[1]!.row.PersonCode = 'P6'
    expect(await save()).toEqual([done])

    const { SubTable, map, ...who } = server.bodies(saves)[0]!
    expect(who).toEqual({ dbName: 'db', userName: 'U01', uuid: 'D1', unitType: 'HX' })
    // Entries are compared instead of objects because toEqual ignores the order of keys. Numbers
    // leave as text, null and absent values as empty text, and DeptName and WorkCenterName are not
    // sent.
    expect(Object.entries(map as object)).toEqual(
      Object.entries({
        TaskOutputMainID: '9',
        TaskOutputCode: 'GX9',
        BillDate: today(),
        DeptCode: made.DeptCode,
        ProductLineCode: 'L1',
        PartyEntryCode: 'S1',
        ProductTeamCode: '',
        PersonCode: made.PersonCode,
        PRCTaskID: '70',
        PRCTaskCode: 'RW70',
        TaskTypeCode: '',
        RoutingID: '',
        MatInCode: '',
        BatchNumber: '',
        UnitCode: '',
        UnitBaseRate: '1',
        TaskQuantity: '20.0000',
        Remark: '',
      }),
    )
    // TaskOutputMainID comes from the header, not from the 0 in the served line, and 'L1 ' loses
    // its trailing space. The two switches stay numbers: 'True' becomes 1, while null or absent
    // becomes 0.
    const line = {
      TaskOutputMainID: '9',
      TaskOutputSubID: ids[0],
      TaskIndividMainID: '5',
      TaskIndividSubID: '51',
      TaskAssignMainID: '',
      TaskAssignSubID: '',
      ProductLineCode: 'L1',
      PartyEntryCode: 'S2',
      ROSTaskID: '',
      RoutingID: '',
      SequenceID: '10',
      WorkCenterCode: 'C1',
      CapacityCode: 'CL1',
      ResourceCode: 'R1',
      ProcessCode: '',
      ProcessName: '车削',
      WIPCode: '',
      MeasureUnitCode: '',
      IsQualityVerify: 1,
      IndividQuantity: '20',
      HandoverCode: '',
      PersonCode: 'P5',
      DeliveryDate: '',
      DeliveryQuantity: '20',
      VerifyDeliveryQuantity: '20',
      VerifyScrapQuantity: '0',
      IsRepareBucket: 0,
      RemarkSub: '',
    }
    // VerifyDeliveryQuantity stays at 20 although 18.5 were made and 1 scrapped, since the form
    // does not count good pieces. The spread keeps the order of keys, on which the text comparison
    // below depends.
    const other = {
      ...line,
      TaskOutputSubID: ids[1],
      TaskIndividSubID: '52',
      IsQualityVerify: 0,
      PersonCode: 'P6',
      DeliveryQuantity: '18.5',
      VerifyScrapQuantity: '1',
      IsRepareBucket: 1,
    }
    expect(SubTable).toBe(JSON.stringify({ title: '', data: [line, other] }))
  },
)

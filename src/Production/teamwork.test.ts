/*
 * Runs the four bills by which teams and workers get their tasks and report them through the same
 * two tests, one for a new bill and one for a correction, and then tries their finer rules one by
 * one. `cases` describes each bill by the names of its fields in the order in which they are sent,
 * and `filled` turns such a list into an object where each field holds its own name, so a mixed-up
 * field shows at once. `start` serves the document and opens the form, and the bodies that the
 * server received are compared afterwards.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { linesOf, openForm } from '../kit/testing'
import { today } from '../lib/dates'
import { NONE } from '../lib/choose'
import type { Page } from '../lib/pages'
import { answerDialog, loggedInPhone, serve, settle, toasts } from '../testing'
import { SCIndividYieldingCreate, SCIndividYieldingUpdate } from './SCIndividYielding'
import { SCTaskAssignCreate, SCTaskAssignUpdate } from './SCTaskAssign'
import { SCTaskIndividCreate, SCTaskIndividUpdate } from './SCTaskIndivid'
import { SCTeamYieldingCreate, SCTeamYieldingUpdate } from './SCTeamYielding'

/**
 * The order of the words is the order of the keys in the saved body, so moving a name here changes
 * what is expected. Line breaks do not matter, as `wordsOf` splits at any white space.
 */
const taskHeader = `BillDate GenerationTypeNumber CompanyID ProductBranchCode PersonCode DeptCode ProductTeamCode
  WorkCenterCode ProductLineCode PartyEntryCode PRCTaskID PRCTaskCode MatInCode BatchNumber Remark`
const taskLine = `ROSTaskID PRCTaskID SequenceID TaskQuantity WorkDuration PrepareDuration ProcessDuration
  DeliveryDate ProductLineCode BusyworkCenterCode ResourceCode`

const reportHeader = `BillDate CompanyID ProductBranchCode PRCTaskID PRCTaskCode MatInCode BatchNumber PersonCode
  DeptCode ProductTeamCode ProductLineCode PartyEntryCode Remark`
/**
 * Reports differ in their workers, either one `PersonCode` or the five of a team, and these stand
 * in the middle of the line. Hence a function and not a text to which they are added.
 */
const reportLine = (workers: string) => `ROSTaskID PRCTaskID SequenceID TaskQuantity ProductLineCode
  BusyworkCenterCode ResourceCode ${workers} DeliveryQuantity DeliveryDate VerifyerCode VerifyDate
  VerifyGenuineQuantity VerifyScrapQuantity WorkDuration GenuineDuration ScrapDuration IsQualityVerify
  IsRepareBucket TaskTeamMainID TaskTeamSubID`
const five = 'Person1Code Person2Code Person3Code Person4Code Person5Code'

/**
 * `proposes` is joined to `controller` for the path that a new bill is read from. `stored` needs
 * one name that ends in ID, because the correction test looks for it.
 */
interface Case {
  create: Page
  update: Page
  controller: string
  proposes: string
  /** What is saved of a new bill, and the ids that a corrected one has besides. */
  header: string
  stored: string
  lineId: string
  line: string
  /** Figures and flags that are worked out of those below. */
  worked: object
  /** What the server tells of such a figure: a stored line keeps it. */
  told: object
}

/**
 * Worked out from `process`: five pieces of 2 hours each and 3 to prepare make 13. A new line
 * sends a space for its production line, even where the proposal names one.
 */
const hours = { WorkDuration: 13, ProductLineCode: ' ' }
/**
 * 8 made less 7.5 good leaves 0.5 as scrap, sent as a number, while the flags true and false turn
 * into the texts '1' and '0'.
 */
const scrap = { VerifyScrapQuantity: 0.5, IsQualityVerify: '1', IsRepareBucket: '0' }

/**
 * The figures in `told` differ from those in `worked`, 14 against 13 hours and 1 against 0.5
 * scrap. With equal figures nobody could see whether a stored line keeps its own or has it worked
 * out again.
 */
const cases: Case[] = [
  {
    create: SCTaskAssignCreate,
    update: SCTaskAssignUpdate,
    controller: '/SCTaskAssign',
    proposes: '/SectionCreate',
    header: taskHeader,
    stored: 'TaskTeamMainID TaskTeamCode',
    lineId: 'TaskTeamSubID',
    line: `${taskLine} RemarkSub`,
    worked: hours,
    told: { WorkDuration: 14 },
  },
  {
    create: SCTaskIndividCreate,
    update: SCTaskIndividUpdate,
    controller: '/SCTaskIndivid',
    proposes: '/AssignCreate',
    header: taskHeader,
    stored: 'TaskIndividCode TaskIndividMainID',
    lineId: 'TaskIndividSubID',
    line: `${taskLine} PersonCode TaskTeamMainID TaskTeamSubID RemarkSub`,
    worked: hours,
    told: { WorkDuration: 14 },
  },
  {
    create: SCIndividYieldingCreate,
    update: SCIndividYieldingUpdate,
    controller: '/SCIndividYielding',
    proposes: '/SectionCreate',
    header: reportHeader,
    stored: 'IndividYieldingCode IndividYieldingMainID',
    lineId: 'IndividYieldingSubID',
    line: `${reportLine('PersonCode')} TaskIndividMainID TaskIndividSubID RemarkSub`,
    worked: scrap,
    told: { VerifyScrapQuantity: 1 },
  },
  {
    create: SCTeamYieldingCreate,
    update: SCTeamYieldingUpdate,
    controller: '/SCTeamYielding',
    proposes: '/SectionCreate',
    header: reportHeader,
    stored: 'TeamYieldingMainID TeamYieldingCode',
    lineId: 'TeamYieldingSubID',
    line: `${reportLine(five)} RemarkSub`,
    worked: scrap,
    told: { VerifyScrapQuantity: 1 },
  },
]

const wordsOf = (text: string) => text.split(/\s+/)
/** Every field holds its own name, but for those told otherwise. */
const filled = (fields: string, otherwise: object = {}) =>
  Object.fromEntries(wordsOf(fields).map(key => [key, { [key]: key, ...otherwise }[key]]))

/** What no new bill takes over from its document: a task belongs to no work centre, only its lines do. */
const fresh = { BillDate: today(), WorkCenterCode: '' }

/** What the server tells of a process: five pieces are wanted, two hours each after three to prepare. */
const process = {
  SequenceID: 10,
  PRCTaskCode: 'RW1',
  CapacityCode: 'C1',
  WorkCenterCode: 'W1',
  TaskQuantity: 5,
  PrepareDuration: '3.0',
  ProcessDuration: 2,
  DeliveryQuantity: 8,
  VerifyGenuineQuantity: '7.5',
  IsQualityVerify: true,
  IsRepareBucket: false,
}
/**
 * What is typed or carried over goes out as text, whether the server told it as a number or not,
 * and '3.0' keeps its decimal.
 */
const asTexts = {
  SequenceID: '10',
  TaskQuantity: '5',
  ProcessDuration: '2',
  PrepareDuration: '3.0',
  DeliveryQuantity: '8',
  VerifyGenuineQuantity: '7.5',
}

/**
 * Two ids are passed as if two rows had been ticked, for corrections as well; a single document
 * answers for both.
 */
async function start(page: Page, path: string, document: object) {
  const server = serve({ [path]: { code: 200, data: document } })
  return { server, ...(await openForm(page, { id: ['1,2', '3,4'] })) }
}

beforeEach(() => void loggedInPhone())

describe.each(cases)('$controller', bill => {
  const { controller, header, stored, lineId, line, worked, told } = bill
  // One document serves both tests. The spreads build on each other: `process` also adds what is
  // used but not saved, such as `CapacityCode`, then `told` replaces the figures, and the ids come
  // last so that the two lines can be told apart. The space after the line's id has to be gone
  // when a correction is saved.
  const document = {
    MainTable: [filled(`${header} ${stored}`)],
    // The same process of two tasks.
    SubTable: ['A', 'B'].map(task => ({
      ...filled(`${lineId} ${line}`, process),
      ...process,
      ...told,
      ROSTaskID: task,
      [lineId]: task + ' ',
    })),
  }
  /** Key by key, in this order. */
  const expectSaved = (body: Record<string, unknown>, map: object, lines: object[]) => {
    expect(Object.keys(body)).toEqual(['dbName', 'userName', 'SubTable', 'map', 'uuid', 'unitType'])
    // Compared as JSON because `toEqual` would accept the keys in another order. A number sent in
    // place of a text fails here too.
    expect(JSON.stringify(body.map)).toBe(JSON.stringify(map))
    expect(body.SubTable).toBe(JSON.stringify({ title: '', data: lines }))
  }

  it('is made of the ticked processes by whoever is logged in', async () => {
    // Renamed to `at`, since `line` is already the list of field names of this bill.
    const { server, form, line: at } = await start(bill.create, controller + bill.proposes, document)
    expect(server.bodies(controller + bill.proposes)).toMatchObject([{ id: ['1,2', '3,4'] }])
    at(1).type('RemarkSub', '急')
    await form.insert()
    // The proposal's line ids A and B give way to 1 and 2, and its 14 hours or 1 piece of scrap to
    // the figures in `worked`. `filled` picks from the second argument only what the list names,
    // so `fresh` can mention a work centre that the reports do not have.
    expectSaved(
      server.bodies(controller + '/Insert')[0]!,
      filled(header, { ...fresh, PersonCode: 'P01', DeptCode: 'D01' }),
      [
        filled(`${lineId} ${line}`, { ...asTexts, ...worked, [lineId]: '1', ROSTaskID: 'A' }),
        filled(`${lineId} ${line}`, {
          ...asTexts,
          ...worked,
          [lineId]: '2',
          ROSTaskID: 'B',
          RemarkSub: '急',
        }),
      ],
    )
  })

  it('keeps its people and its lines when it is corrected, and gets the day of the correction', async () => {
    const { server, form } = await start(bill.update, controller + '/getOne', document)
    await form.insert()
    // Each line of a corrected bill repeats the id of the bill as its last field; new lines go
    // without it.
    const id = wordsOf(stored).find(key => key.endsWith('ID'))!
    // Apart from the date the header stays as stored: its people are not replaced by whoever is
    // logged in, and its work centre is not emptied. In the lines `told` comes after `worked`, so
    // the stored figure is the one expected.
    expectSaved(
      server.bodies(controller + '/Update')[0]!,
      filled(`${header} ${stored}`, { BillDate: today() }),
      ['A', 'B'].map(task =>
        filled(`${lineId} ${line} ${id}`, {
          ...asTexts,
          ...worked,
          ...told,
          ProductLineCode: 'ProductLineCode',
          [lineId]: task,
          ROSTaskID: task,
        }),
      ),
    )
  })
})

it('counts the hours of a stored task anew when more is to be made, and leaves those of others', async () => {
  const { server, form, line } = await start(SCTaskAssignUpdate, '/SCTaskAssign/getOne', {
    MainTable: [filled(taskHeader)],
    SubTable: [1, 2].map(() => ({ ...process, WorkDuration: '14.00' })),
  })
  // 6 pieces of 2 hours and 3 to prepare make 15. The untouched line keeps its 14, although 5
  // pieces would come to 13.
  line(0).type('TaskQuantity', '6')
  await form.insert()
  expect(linesOf(server.bodies('/SCTaskAssign/Update')[0])).toMatchObject([
    { WorkDuration: 15 },
    { WorkDuration: 14 },
  ])
})

it('asks for the people first, then for the counts, line by line', async () => {
  // Each line lacks another count: the first has no good pieces, the second does not say how many
  // were made. Both lead to the same words, so the task's number is what tells them apart.
  const lines = [
    { ...process, VerifyGenuineQuantity: 0 },
    { ...process, PRCTaskCode: 'RW2 ', DeliveryQuantity: '' },
  ]
  const { server, form, line, save } = await start(SCTeamYieldingCreate, '/SCTeamYielding/SectionCreate', {
    MainTable: [{}],
    SubTable: lines,
  })
  // A new bill starts with the department and person of the user; they are emptied here so that
  // they are asked for as well.
  Object.assign(form.values, { DeptCode: '', PersonCode: '' })
  // The order of these entries is the order in which the form has to ask. Every turn expects one
  // message and then fills that field, which brings up the next.
  for (const [field, lacking] of Object.entries({
    DeptCode: '请填写生产车间',
    PersonCode: '请填写负责人',
    ProductTeamCode: '请填写生产班组',
    PartyEntryCode: '请填写生产班次',
  })) {
    expect(await save()).toEqual([lacking])
    form.values[field] = 'X'
  }
  expect(await save()).toEqual(['生产任务RW1的任务量未填写'])
  // A negative count is a valid entry for good pieces, so the check moves on to the second line.
  line(0).type('VerifyGenuineQuantity', '-3')
  expect(await save()).toEqual(['生产任务RW2的任务量未填写'])
  line(1).type('DeliveryQuantity', '8')
  await form.insert()
  expect(server.bodies('/SCTeamYielding/Insert')).toHaveLength(1)
})

it('asks once whether more good pieces than were made are meant, but not about what has been stored so', async () => {
  const SubTable = ['车削', '铣削'].map(ProcessName => ({
    ...process,
    ProcessName,
    VerifyGenuineQuantity: '9.0',
  }))
  const { server, form, line } = await start(SCTeamYieldingUpdate, '/SCTeamYielding/getOne', {
    MainTable: [{ DeptCode: 'D1', PersonCode: 'P1', ProductTeamCode: 'T1', PartyEntryCode: 'S1' }],
    SubTable,
  })
  const saved = () => server.bodies('/SCTeamYielding/Update').length
  // Both lines are stored with 9 good pieces of 8 made. Changing the second to 10 raises the
  // question for that line alone.
  line(1).enter('VerifyGenuineQuantity', '10')
  // Button 1 declines and nothing is saved; button 0 confirms and the bill goes out. Declining is
  // not remembered as an answer, so the second attempt asks again.
  for (const [button, times] of [
    [1, 0],
    [0, 1],
  ] as const) {
    // Not awaited yet: the save waits for the answer, and awaiting it here would block the test
    // before the dialog is answered. The count in the list below is read after the answer, since
    // its items are evaluated from left to right.
    const saving = form.insert()
    await settle()
    expect([await answerDialog(button), saved()]).toEqual([
      '生产任务RW1铣削的产出正品 10 大于完工数量 8，是否仍要保存？',
      times,
    ])
    await saving
  }
})

it('offers the workers of the team, and the machines of the place that the same line has', async () => {
  const { server, form, table, line } = await start(
    SCIndividYieldingCreate,
    '/SCIndividYielding/SectionCreate',
    { MainTable: [{ WorkCenterCode: 'W9', ProductTeamCode: '' }], SubTable: [process, process] },
  )
  const found = (stem: string) => ({ code: 200, rows: [{ [stem + 'Code']: 'N1', [stem + 'Name']: '甲' }] })
  Object.assign(server.handlers, {
    '/admin/getPersonRely': found('Person'),
    '/admin/getBusyworkCenterRely': found('BusyworkCenter'),
    '/admin/getResourceRely': found('Resource'),
  })
  const [first, second] = table.lines
  // No team is chosen yet, so this must end in a message and without a request; the single body
  // expected for `getPersonRely` proves it.
  await line(1).choose('PersonCode')
  form.values.ProductTeamCode = 'T1'
  await line(1).choose('PersonCode', '甲')
  await line(0).choose('BusyworkCenterCode', '甲')
  // The place was chosen in the first line, and the second must not borrow it: it gets a message,
  // not the machines of its neighbour.
  await line(1).choose('ResourceCode')
  await line(0).choose('ResourceCode', '甲')
  expect(toasts()).toEqual(['请先填写生产班组', '请先填写作业中心'])
  expect(server.bodies('/admin/getPersonRely')).toMatchObject([{ RelyInfo: 'T1' }])
  // W1 is the work centre of the line; the W9 in the header must not be used.
  expect(server.bodies('/admin/getBusyworkCenterRely')).toMatchObject([
    { CapacityCode: 'C1', RelyInfo: 'W1' },
  ])
  expect(server.bodies('/admin/getResourceRely')).toMatchObject([{ CapacityCode: 'C1', RelyInfo: 'N1' }])
  expect([first!.row.PersonCode, second!.row.PersonCode, second!.row.ResourceCode]).toEqual([
    undefined,
    'N1',
    undefined,
  ])
  expect(first!.row).toMatchObject({ BusyworkCenterName: '甲', ResourceCode: 'N1', ResourceName: '甲' })
})

it('lets a worker who was tapped by mistake be taken out of a line', async () => {
  const { server, table, line } = await start(SCTeamYieldingCreate, '/SCTeamYielding/SectionCreate', {
    MainTable: [{ ProductTeamCode: 'T1' }],
    SubTable: [process],
  })
  server.handlers['/admin/getPersonRely'] = { code: 200, rows: [{ PersonCode: 'N1', PersonName: '甲' }] }
  const [first] = table.lines
  await line(0).choose('Person2Code', '甲')
  expect(first!.row).toMatchObject({ Person2Code: 'N1', Person2Name: '甲' })
  // Taking a worker out has to empty the name along with the code, or the line would go on showing
  // somebody who is no longer saved.
  await line(0).choose('Person2Code', NONE)
  expect(first!.row).toMatchObject({ Person2Code: '', Person2Name: '' })
})

it('takes all that has been made for good, until somebody says otherwise, and the rest for scrap', async () => {
  const { server, form, table, line } = await start(
    SCIndividYieldingCreate,
    '/SCIndividYielding/SectionCreate',
    {
      MainTable: [{ ProductTeamCode: 'T1', PartyEntryCode: 'S1' }],
      SubTable: ['20.0000', '18'].map(VerifyGenuineQuantity => ({
        ...process,
        TaskQuantity: 20,
        DeliveryQuantity: 20,
        VerifyGenuineQuantity,
      })),
    },
  )
  // The first line starts with '20.0000' good of 20 made, which counts as equal, so its good
  // pieces follow the count. The second has 18 of 20 and stays as it is.
  const good = () => table.lines.map(({ row }) => row.VerifyGenuineQuantity)
  // On its way to another figure one may pass the good pieces.
  for (const place of [0, 1]) for (const typed of ['18', '']) line(place).type('DeliveryQuantity', typed)
  // `type` leaves the field open, `enter` completes the entry. The 18 typed above equals the good
  // pieces of the second line for a moment; if that counted, they would follow down to 5.
  for (const place of [0, 1]) line(place).enter('DeliveryQuantity', '5')
  expect(good()).toEqual(['5', '18'])
  // Emptying the field does not end the following: the next figure, 7, is taken over again.
  for (const typed of ['', '7']) line(0).enter('DeliveryQuantity', typed)
  expect(good()).toEqual(['7', '18'])
  // Now somebody has said 4, so the good pieces stay at 4 when the count changes to 6.
  line(0).enter('VerifyGenuineQuantity', '4')
  line(0).enter('DeliveryQuantity', '6')
  line(1).enter('VerifyGenuineQuantity', '5')
  expect(good()).toEqual(['4', '5'])

  // The tap that leaves a field of which there is news saves nothing yet.
  for (const saves of [0, 1]) {
    await form.insert()
    expect(server.bodies('/SCIndividYielding/Insert')).toHaveLength(saves)
  }
  // The scrap comes from the last entries: 6 less 4 is 2, and 5 less 5 is 0, sent as a number and
  // not left out.
  expect(linesOf(server.bodies('/SCIndividYielding/Insert')[0])).toMatchObject([
    { DeliveryQuantity: '6', VerifyGenuineQuantity: '4', VerifyScrapQuantity: 2 },
    { DeliveryQuantity: '5', VerifyGenuineQuantity: '5', VerifyScrapQuantity: 0 },
  ])
})

it('leaves workers and machines when another team or place is chosen, and asks to look at them', async () => {
  // Worker, place and machine are filled in from the start, as there would be nothing to look at
  // again if they were empty.
  const told = { PersonCode: 'P1', BusyworkCenterCode: 'B1', ResourceCode: 'R1' }
  const document = { MainTable: [{ ProductTeamCode: 'T1' }], SubTable: [{ ...process, ...told }] }
  const page = await start(SCIndividYieldingCreate, '/SCIndividYielding/SectionCreate', document)
  const found = (stem: string) => ({ code: 200, rows: [{ [stem + 'Code']: 'N1', [stem + 'Name']: '乙' }] })
  Object.assign(page.server.handlers, {
    '/admin/getProductTeamHelp': found('ProductTeam'),
    '/admin/getBusyworkCenterRely': found('BusyworkCenter'),
  })
  await page.choose('ProductTeamCode', '乙')
  await page.line(0).choose('BusyworkCenterCode', '乙')
  expect(toasts()).toEqual(['请核对生产工', '请核对生产设备'])
  // The machine R1 stays although the place is now N1, and P1 stays under the new team. The
  // messages leave the decision to the user, so emptying these fields would lose entries that may
  // still be right.
  expect(page.table.lines[0]!.row).toMatchObject({ ...told, BusyworkCenterCode: 'N1' })
})

/*
 * Checks the create and update forms of a single-process work report against prepared server
 * answers. start opens a form with the same document behind both load paths and lets a test
 * replace single answers. The tests cover the reckoning of quantities, the exact bodies that are
 * saved, and the people that come with a team or a machine, including late, repeated and failed
 * answers. Answers made with later are held back, so that a test decides the order of choices and
 * answers.
 */
import { beforeEach, expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import { today } from '../lib/dates'
import { NONE } from '../lib/choose'
import type { Page } from '../lib/pages'
import { later, loggedInPhone, serve, settle, toasts } from '../testing'
import { SCSingleYieldingCreate, SCSingleYieldingUpdate } from './SCSingleYielding'

// void drops the return value, since vitest takes a function returned from beforeEach for a
// cleanup.
beforeEach(() => void loggedInPhone())

const task = {
  SingleYieldingID: 3,
  SingleYieldingCode: 'DX3',
  BillDate: '2026-01-05',
  CompanyID: '1',
  ProductLineCode: 'L1',
  PersonCode: 'P9',
  PersonName: '刘铁柱',
  SequenceID: 10,
  TaskQuantity: 8,
  DeliveryQuantity: '',
  VerifyScrapQuantity: 1,
  VerifyerCode: 'Q1',
  Person1Code: 'P1',
  Person1Name: '张大伟',
}
/**
 * This row disagrees with task: create takes 7 and 6 from here but the TaskQuantity 8 from task,
 * not the 99. Update takes neither figure and saves both as empty.
 */
const counted = { TaskQuantity: 99, DeliveryQuantity: 7, VerifyGenuineQuantity: 6 }

async function start(page: Page, handlers = {}) {
  const document = { code: 200, data: { MainTable: [task], ReturnTable: [counted] } }
  const loads = { '/SCSingleYielding/ROSTaskCreate': document, '/SCSingleYielding/getOne': document }
  const server = serve({ ...loads, ...handlers })
  const opened = await openForm(page, { id: ['7,71'] })
  const figures = ['DeliveryQuantity', 'VerifyGenuineQuantity', 'VerifyScrapQuantity']
  return {
    ...opened,
    server,
    choose: (key: string, code: string) => opened.choose(key, { code, name: key + code }),
    takeOut: (key: string) => opened.choose(key, NONE),
    figures: () => figures.map(key => opened.form.values[key]),
  }
}

/**
 * Slots count from 1 and codes from 0. Missing codes become empty, so workers('P1') fills
 * Person1Code and leaves four blanks.
 */
const workers = (...codes: string[]) =>
  Object.fromEntries([1, 2, 3, 4, 5].map(slot => [`Person${slot}Code`, codes[slot - 1] ?? '']))

it('makes a report of what the server tells of a task in two tables', async () => {
  const { server, form, type, leave, save, figures } = await start(SCSingleYieldingCreate)
  expect(figures(), 'as the task says, until a figure changes').toEqual(['7', '6', '0'])
  // The total follows as good plus scrap: 3 and '2.' make 5, then 3 and 2.5 make 5.50. The typed
  // text stays as it is, even the unfinished '2.'.
  type('VerifyGenuineQuantity', '3')
  type('VerifyScrapQuantity', '2.')
  expect(figures()).toEqual(['5', '3', '2.'])
  type('VerifyScrapQuantity', '2.5')
  expect(figures()).toEqual(['5.50', '3', '2.5'])
  // A negative count has become 0 once the field is left, so the total falls to 0 + 2.5 = 2.50.
  type('VerifyGenuineQuantity', '-4')
  leave('VerifyGenuineQuantity')
  expect(figures()).toEqual(['2.50', '0', '2.5'])

  form.values.PersonCode = ''
  expect(await save()).toEqual(['请填写负责人'])
  form.values.PersonCode = 'P9'
  expect(await save()).toEqual(['创建成功!'])
  const { map, ...rest } = server.bodies('/SCSingleYielding/Insert')[0]!
  expect(Object.keys(rest)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
  // Comparing entries checks the order of the keys too, which comparing objects would ignore. The
  // date is today's and the worker slots are empty, although the task brings a date and P1.
  expect(Object.entries(map as object)).toEqual(
    Object.entries({
      BillDate: today(),
      Remark: '',
      CompanyID: '1',
      ProductBranchCode: '',
      DeptCode: '',
      PersonCode: 'P9',
      ProductLineCode: 'L1',
      PartyEntryCode: '',
      ProductTeamCode: '',
      ROSTaskID: '',
      PRCTaskID: '',
      SequenceID: '10',
      TaskQuantity: '8',
      BusyworkCenterCode: '',
      ResourceCode: '',
      DeliveryQuantity: '2.50',
      VerifyGenuineQuantity: '0',
      VerifyScrapQuantity: '2.5',
      ...workers(),
    }),
  )
})

it('corrects a report as it is stored', async () => {
  const { server, form, save } = await start(SCSingleYieldingUpdate)
  // An emptied scrap figure is saved as the number 0, while the other two quantities stay empty
  // strings.
  form.values.VerifyScrapQuantity = ''
  expect(await save()).toEqual(['保存成功!'])
  const { map } = server.bodies('/SCSingleYielding/Update')[0]!
  expect(Object.entries(map as object)).toEqual(
    Object.entries({
      BillDate: '2026-01-05',
      SingleYieldingID: '3',
      SingleYieldingCode: 'DX3',
      CompanyID: '1',
      ProductBranchCode: '',
      DeptCode: '',
      PersonCode: 'P9',
      ProductLineCode: 'L1',
      PartyEntryCode: '',
      ProductTeamCode: '',
      BusyworkCenterCode: '',
      ResourceCode: '',
      DeliveryQuantity: '',
      VerifyGenuineQuantity: '',
      VerifyScrapQuantity: 0,
      VerifyerCode: 'Q1',
      Remark: '',
      ...workers('P1'),
    }),
  )
})

it('takes over who belongs to a team or a machine, whichever was chosen last', async () => {
  const people = (IsExistsPerson: unknown, person: string, ...codes: string[]) => ({
    code: 200,
    data: {
      ReturnTable: [{ IsExistsPerson, PersonCode: person, PartyEntryCode: 'S2', ...workers(...codes) }],
    },
  })
  const slow = later()
  const teams: Record<string, unknown> = {
    T1: people(false, 'P4', 'P5'),
    T2: slow.promise,
    T3: { code: 500, message: '班组已停用' },
  }
  const { server, form, choose, takeOut } = await start(SCSingleYieldingUpdate, {
    '/SCSingleYielding/getProductTeam': (body: { ProductTeamCode: string }) => teams[body.ProductTeamCode],
    '/SCSingleYielding/getResource': people('1', 'P8', 'P6', 'P7'),
  })
  const { values } = form
  const atWork = () => [values.PersonCode, values.PartyEntryCode, values.Person1Code, values.Person2Code]
  await choose('ProductTeamCode', 'T1')
  await settle()
  // With IsExistsPerson false the leader and the shift are taken over but the workers are not: P1
  // stays and P5 is ignored.
  expect(atWork()).toEqual(['P4', 'S2', 'P1', ''])

  await choose('ProductTeamCode', 'T2')
  await choose('ResourceCode', 'R1')
  await settle()
  expect(atWork()).toEqual(['P4', 'S2', 'P6', 'P7'])
  // T2 answers after R1 but was chosen before it, so it still sets the leader and leaves the
  // machine's workers alone.
  slow.answer(people(true, 'P2', 'P2', 'P3'))
  await settle()
  expect(atWork(), 'the machine came after the team').toEqual(['P2', 'S2', 'P6', 'P7'])

  const late = later()
  teams.T4 = late.promise
  await choose('ProductTeamCode', 'T4')
  await choose('PersonCode', 'P2')
  // P2 was already the leader when chosen by hand, and still holds against the team's P4. The
  // workers do change, and the empty second slot clears P7.
  late.answer(people(true, 'P4', 'P5'))
  await settle()
  expect(atWork(), 'whoever was named by hand stays, also when nobody new').toEqual(['P2', 'S2', 'P5', ''])

  const asked = server.calls.length
  // Both answers are known from before, so the people change without a further call.
  for (const code of ['T4', 'T1']) await choose('ProductTeamCode', code)
  expect(atWork(), 'the same again, and a former one').toEqual(['P4', 'S2', 'P5', ''])
  expect(server.calls.length).toBe(asked)

  toasts()
  // The refused team leaves leader and shift alone; the first worker is empty because it was taken
  // out by hand.
  await choose('ProductTeamCode', 'T3')
  await takeOut('Person1Code')
  expect(atWork()).toEqual(['P4', 'S2', '', ''])
  expect(toasts()).toEqual(['请核对负责人、生产工1等3项', '班组已停用'])
  expect(server.bodies('/SCSingleYielding/getResource')).toEqual([
    { userName: 'U01', dbName: 'db', ResourceCode: 'R1', uuid: 'D1', unitType: 'HX' },
  ])
})

it.each([
  ['ProductTeamCode', 'T1', '/SCSingleYielding/getProductTeam'],
  ['ResourceCode', 'R1', '/SCSingleYielding/getResource'],
])('brings the people of the %s that a task names, once it is chosen', async (key, code, path) => {
  const answer = { code: 200, data: { ReturnTable: [{ IsExistsPerson: true, Person1Code: 'P5' }] } }
  // The task names this code already, so choosing it leaves the field as it was, yet the people
  // must come.
  const named = { code: 200, data: { MainTable: [{ ...task, [key]: code }] } }
  const { server, form, choose } = await start(SCSingleYieldingCreate, {
    '/SCSingleYielding/ROSTaskCreate': named,
    [path]: answer,
  })
  for (const time of ['once', 'again']) {
    await choose(key, code)
    await settle()
    expect(form.values.Person1Code, time).toBe('P5')
  }
  expect(server.bodies(path)).toHaveLength(1)
})

it('asks again with the save who belongs to a team, and leaves whoever was named meanwhile', async () => {
  // A function, not a promise, so that the rejection arises when the form asks. pop hands it out
  // once; from the second request on the list is empty and team is the answer.
  const answers = [() => Promise.reject(new Error('cut'))]
  const team = { code: 200, data: { ReturnTable: [{ PersonCode: 'P4', PartyEntryCode: 'S2' }] } }
  const { server, choose, save } = await start(SCSingleYieldingUpdate, {
    '/SCSingleYielding/getProductTeam': () => answers.pop()?.() ?? team,
  })
  await choose('ProductTeamCode', 'T1')
  await choose('PersonCode', 'P2')
  // This first save fetches the people again but stores nothing, because the shift S2 has only now
  // arrived.
  expect((await save()).at(-1), 'nobody has seen yet who came').toBe('请核对人员，再保存')
  await save()
  // toMatchObject compares array lengths too, so this also proves that the two saves sent one
  // update between them.
  expect(server.bodies('/SCSingleYielding/Update')).toMatchObject([
    { map: { ProductTeamCode: 'T1', PersonCode: 'P2', PartyEntryCode: 'S2' } },
  ])
})

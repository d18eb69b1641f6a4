/*
 * Checks the lists and pickers of processes against a server that answers from a table: which
 * filters they send and in what order, and which window a row leads to. `serve` comes before a
 * page is opened, because opening it already asks for rows. What was asked is read back from
 * `server.bodies`, what was opened from the shared `windows`.
 */
import { beforeEach, expect, it } from 'vitest'
import { openList, openRefer } from '../kit/testing'
import { windows } from '../lib/windows'
import { loggedInPhone, serve, settle } from '../testing'
import * as pages from './index'

beforeEach(() => void loggedInPhone())

const days = 'billDateStart billDateEnd'
const ofOutput = `${days} ProductLineCode ProductTeamCode MaterialCode PRCTaskCode MaterialSortCode PRCOrderCode
  WorkCenterCode BatchNumber PersonCode ProcessCode ResourceCode`
const alone = 'CompanyID ProductLineCode DeptCode PersonCode ProductTeamCode MaterialCode ProcessCode'

it.each([
  ['SCTaskOutput', '/SCTaskOutput/getList', ofOutput, {}],
  ['SCTaskOutputReferIndivid', '/SCTaskOutput/ReferIndivid', ofOutput, {}],
  [
    'SCTaskVerify',
    '/SCTaskVerify/getList',
    `${days} ${alone} VerifyerCode ResourceCode BatchNumber PRCTaskCode TaskVerifyCode`,
    { billDateEnd: ' ', CompanyID: ' ' },
  ],
  [
    'SCTaskVerifyReferOutput',
    '/SCTaskVerify/ReferOutput',
    `${days} ProductLineCode WorkCenterCode ProductTeamCode PersonCode MaterialCode MaterialSortCode ProcessCode
      ResourceCode PRCTaskCode PRCOrderCode BatchNumber`,
    { billDateEnd: ' ' },
  ],
  [
    'SCSingleYielding',
    '/SCSingleYielding/getList',
    `${days} ${alone} ResourceCode BatchNumber PRCTaskCode SingleYieldingCode`,
    { billDateEnd: ' ' },
  ],
  [
    'SCSingleYieldingPending',
    '/SCSingleYielding/PendingQuery',
    `PRCTaskCode MaterialCode ProductLineCode ProcessCode BatchNumber ProductBranchCode BaccCode ResourceCode Remark`,
    {},
  ],
] as const)(
  '%s asks by every filter in its order, until and after they are applied',
  async (page, path, keys, start) => {
    // The first body comes from opening the list, the second from `apply`; `settle` lets that
    // second request go out before the bodies are read.
    const server = serve()
    const { list } = await openList(pages[page])
    list.filters.apply()
    await settle()
    const [first, applied] = server.bodies(path).map(body => Object.entries(body))
    const none = keys.split(/\s+/).map(key => [key, ''])
    // The filters stand just before the last two entries of a body. With nine keys this is
    // `slice(-11, -2)`, so a missing, added or moved filter shifts the whole comparison.
    const filters = (body: unknown[] = []) => body.slice(-none.length - 2, -2)
    expect(filters(first)).toEqual(Object.entries({ ...Object.fromEntries(none), ...start }))
    expect(filters(applied)).toEqual(none)
  },
)

it('opens what is to be checked to be filled in, and what has been checked to be read', async () => {
  serve()
  const { list } = await openList(pages.SCTaskVerify, 'Production/SCTaskVerify')
  // `pop` takes each window off the stack, so the second tab cannot read what the first one
  // opened.
  const opened = ['01', '02'].map(tab => {
    list.state.tab = tab
    list.openRow({ TaskVerifyID: 7 })
    const { path, info } = windows.pop()!
    return [path, info]
  })
  expect(opened).toEqual([
    ['Production/SCTaskVerifyUpdate', { id: '7' }],
    ['Production/SCTaskVerifyDetails', { TaskVerifyID: '7' }],
  ])
})

it('hands a single process over by its own number and that of its task', async () => {
  // The two numbers differ so that the expected '20,21' also proves their order: the task's number
  // comes first.
  const rows = [{ ROSTaskID: 20, TaskIndividSubID: 21 }]
  serve({ '/SCSingleYielding/PendingQuery': { code: 200, pageCount: 1, rows } })
  const { refer } = await openRefer(pages.SCSingleYieldingPending)
  refer.marks.markAll(true)
  refer.getCheckBoxValues()
  expect(windows.at(-1)!.info).toEqual({ id: ['20,21'] })
})

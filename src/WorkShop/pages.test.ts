/*
 * Checks what the workshop pages send, by opening them against a fake server and reading the
 * recorded request bodies. The tests cover the list queries, the saved header and lines, the date
 * fields on offer, and the way from ticked transfers to the form that receives them. Most bodies
 * are compared with their keys in order, so moving a field in the shared definitions can fail a
 * test even when the values stay the same.
 */
import { beforeEach, expect, it } from 'vitest'
import { offers } from '../kit/form/record'
import { newLine } from '../kit/form/table'
import { definitionOf, linesOf, openForm, openList, openRefer } from '../kit/testing'
import { today } from '../lib/dates'
import { windows } from '../lib/windows'
import { loggedInPhone, serve, settle } from '../testing'
import type { Folder } from '../lib/pages'
import * as workshop from './index'
import type { FormDefinition, TableDefinition } from '../kit'

const pages: Folder = workshop

// `void` makes the hook return nothing, since vitest would run a returned function as a teardown.
beforeEach(() => void loggedInPhone())

// The last column holds the status codes of the tabs, where a single empty one means a list
// without tabs. YZInOutAccount differs from its controller's name, so page and path are given
// apart.
it.each([
  ['YZBeginIn', '/YZBeginIn', 'MoveOutStatusCode', ['']],
  ['YZMoveOut', '/YZMoveOut', 'MoveOutStatusCode', ['01', '02']],
  ['YZWorkShopIn', '/YZWorkShopIn', 'WorkshopInStatusCode', ['01', '03']],
  ['YZInOutAccount', '/YZInOutSum', 'MoveOutStatusCode', ['']],
])('%s asks for its bills', async (page, controller, status, tabs) => {
  // Opening, applying and turning to each further tab ask for the list once each: three requests
  // with two tabs, two without any.
  const server = serve()
  const { list } = await openList(pages[page]!)
  list.filters.apply()
  for (const tab of tabs.slice(1)) list.turnTo(tab)
  await settle()

  // Comparing entries instead of objects makes the order of the keys part of the check.
  const [first, applied, ...others] = server.bodies(controller + '/getList')
  expect(Object.entries(first!)).toEqual([
    ['userName', 'U01'],
    [status, tabs[0]],
    ['dbName', 'db'],
    ['page', 1],
    ['billDateStart', ' '],
    ['billDateEnd', ' '],
    ...['InOutCode', 'PersonCode', 'DeptCode', 'WareHouseCode', 'OperationTypeCode'].map(key => [key, '']),
    ['uuid', 'D1'],
    ['unitType', 'HX'],
  ])
  // Applying untouched filters changes one value only: the end date goes from a blank to an empty
  // string, while the start date stays one blank.
  expect(applied).toEqual({ ...first, billDateEnd: '' })
  expect(others.map(body => body[status])).toEqual(tabs.slice(1))
  expect(server.bodies(controller + '/getStatusDetail')).toHaveLength(tabs.length - 1)
})

/**
 * Serves both as the bill to update and as the transfer to cite. The trailing blank in `M1 ` and
 * the null remark must be gone when saved: the body holds `M1` and an empty string.
 */
const stored = {
  code: 200,
  data: {
    MainTable: [
      {
        BillDate: '2026-01-05',
        InOutMainID: 7,
        InOutCode: 'C-7',
        GenerationTypeNumber: 'ReferCreate',
        DeptCode: 'D9',
        PersonCode: 'P9',
        WareHouseCode: 'Y02',
        OperationTypeCode: 'T1',
        Remark: null,
      },
    ],
    SubTable: [{ InOutSubID: 701, MatInCode: 'M1 ', UnitCode: 'PCS', ProductNumber: 'B5' }],
  },
}
/**
 * Both quantities are filled in on every page, but only the one that the page has a field for may
 * be sent, and with four decimals: 2.5 becomes 2.5000. The blanks around the line's remark must
 * survive.
 */
const typed = { InQuantity: '2.5', OutQuantity: '2.5', RemarkSub: ' 急 ', ProductDate: '2026-01-02' }

/**
 * All three pages send the same header keys, whichever way the bill came about.
 */
const header =
  'BillDate InOutMainID InOutCode GenerationTypeNumber DeptCode PersonCode WareHouseCode OperationTypeCode Remark'
/**
 * Every sent line begins with these keys; what follows, up to `dates`, depends on the page.
 */
const goods = 'InOutSubID MatInCode UnitCode UnitBaseRate'
const dates = 'ProductDate InvalidityDate InOutMainID'

it.each([
  {
    page: 'YZWorkShopInCreate',
    extras: {},
    path: '/YZWorkShopIn/Insert',
    map: { BillDate: today(), InOutMainID: '', GenerationTypeNumber: 'ManuallyCreate', DeptCode: 'D01' },
    keys: `${goods} InQuantity RemarkSub LocationCode ProductNumber ${dates}`,
    line: { InOutSubID: '1', InQuantity: '2.5000', ProductNumber: '', InOutMainID: '' },
  },
  {
    page: 'YZSellOutUpdate',
    extras: { id: '7' },
    path: '/YZSellOut/Update',
    map: { BillDate: '2026-01-05', InOutMainID: '7', GenerationTypeNumber: 'ReferCreate', DeptCode: 'D9' },
    keys: `${goods} OutQuantity LocationCode RemarkSub ProductNumber ${dates}`,
    line: { InOutSubID: '701', OutQuantity: '2.5000', ProductNumber: 'B5', InOutMainID: '7' },
  },
  {
    page: 'YZMoveInCiteCreate',
    extras: { id: ['7'], code: 1 },
    path: '/YZMoveIn/Insert',
    map: { BillDate: today(), InOutMainID: '7', GenerationTypeNumber: 'ReferCreate', DeptCode: 'D01' },
    keys: `${goods} InQuantity RemarkSub ${dates}`,
    line: { InOutSubID: '1', InQuantity: '2.5000', InOutMainID: '7' },
  },
])('$page saves its header and lines in their order', async ({ page, extras, path, map, keys, line }) => {
  // A page that opens without lines gets one by hand. The warehouse and operation type are then
  // overwritten, so that Y01 and T2 must arrive instead of the stored Y02 and T1.
  const server = serve({ '/YZSellOut/getOne': stored, '/YZMoveIn/MoveOutCreate': stored })
  const { form, table } = await openForm(pages[page]!, extras)
  const { lines } = table
  if (!lines.length) lines.push(newLine({ InOutSubID: 1, MatInCode: 'M1', UnitCode: 'PCS' }))
  Object.assign(lines[0]!.row, typed)
  Object.assign(form.values, { WareHouseCode: 'Y01', OperationTypeCode: 'T2' })
  await form.insert()

  const body = server.bodies(path)[0]!
  expect(Object.keys(body)).toEqual(['dbName', 'userName', 'SubTable', 'map', 'uuid', 'unitType'])
  expect(Object.keys(body.map as object).join(' ')).toBe(header)
  expect(body.map).toMatchObject({ ...map, WareHouseCode: 'Y01', OperationTypeCode: 'T2', Remark: '' })

  // `more` must be empty: exactly one line is sent.
  const [sent, ...more] = linesOf(body)
  expect([Object.keys(sent!).join(' '), more]).toEqual([keys, []])
  expect(sent).toMatchObject({
    ...line,
    MatInCode: 'M1',
    UnitBaseRate: ' ',
    RemarkSub: ' 急 ',
    ProductDate: '2026-01-02',
    InvalidityDate: '',
  })
})

// Create, update and cite build their lines separately, so each is checked for the two date
// fields.
it.each(['YZMoveInCreate', 'YZMoveInUpdate', 'YZMoveInCiteCreate'])(
  '%s offers dates for goods without a shelf life',
  page => {
    // Fields without an editor are left out, as nobody can fill them in. Other fields may be
    // offered too; the check only asks that both dates are among them.
    const { fields } = definitionOf<FormDefinition>(pages[page]!).lines as TableDefinition
    const offered = fields.filter(field => field.editor && offers(field, { IsGuaranteePeriod: false }, {}))
    expect(offered.map(({ label }) => label)).toEqual(expect.arrayContaining(['生产日期', '失效日期']))
  },
)

// Unlike the bill lists, this query starts with an empty string as start date, not a blank.
it('receives what the ticked transfers have issued', async () => {
  const server = serve({ '/YZMoveIn/ReferMoveOut': { rows: [{ InOutMainID: 3 }, { InOutMainID: 4 }] } })
  const { refer } = await openRefer(pages.YZMoveInReferMoveOut!, 'WorkShop/YZMoveInReferMoveOut')
  expect(Object.entries(server.bodies('/YZMoveIn/ReferMoveOut')[0]!)).toEqual([
    ['userName', 'U01'],
    ['dbName', 'db'],
    ['page', 1],
    ['DeptCode', ''],
    ['billDateStart', ''],
    ['billDateEnd', ' '],
    ['WareHouseCode', ''],
    ['InOutCode', ''],
    ['uuid', 'D1'],
    ['unitType', 'HX'],
  ])
  // The numeric ids 3 and 4 reach the next page as strings, together with code 1, under which the
  // receiving form keeps its load path.
  refer.marks.markAll(true)
  refer.getCheckBoxValues()
  expect([windows.at(-1)!.path, windows.at(-1)!.info]).toEqual([
    'WorkShop/YZMoveInCiteCreate',
    { id: ['3', '4'], code: 1 },
  ])
})

/*
 * Checks how look-ups turn server rows into choices, and how a sheet ends. A sheet is opened over
 * a page and closed by a choice, by the back key or by the page's going; each of these settles the
 * promise of choose, with undefined where nothing was chosen. The last test holds answers back to
 * see whether they are still wanted when they come.
 */
import { beforeEach, expect, it } from 'vitest'
import { later, loggedInPhone, openPage, serve } from '../testing'
import { choose, ifStillWanted, sheet } from './choose'
import { askLookup, type LookupName } from './lookups'
import { signOfWaiting } from './tips'
import { startWith, windows, type PageWindow } from './windows'

const choices = [
  { code: '1', name: '现金' },
  { code: '2', name: '现金' },
]

beforeEach(() => {
  loggedInPhone()
  // The sheet is shared by the module; one left over a page on top would keep the next from
  // opening.
  sheet.value = undefined
})

// Each case gives the look-up, its given values, the path, the body fields expected, a server row
// and the resulting choice. PartyEntry falls back to KeyFieldCode and KeyFieldName; BOM fields
// that the row lacks come out as ''.
it.each<[LookupName, string[], string, object, object, object]>([
  [
    'BusinessType',
    [],
    '/admin/getBusinessTypeHelp',
    {},
    { BusinessTypeID: 3, BusinessTypeName: '一部', CompanyID: '9', CompanyName: '总厂' },
    { code: '3', name: '一部', also: { CompanyID: '9', CompanyName: '总厂' } },
  ],
  [
    'OperationType',
    ['NKMoveIn'],
    '/admin/getNKMoveInHelp',
    {},
    { OperationTypeCode: '1', OperationTypeName: '调入' },
    { code: '1', name: '调入' },
  ],
  [
    'PartyEntry',
    ['L1'],
    '/admin/getPartyEntryRely',
    { RelyInfo: 'L1' },
    { KeyFieldCode: '1', KeyFieldName: '白班' },
    { code: '1', name: '白班' },
  ],
  [
    'BOM',
    ['M1'],
    '/admin/getBOM_Help',
    { MatInCode: 'M1' },
    { BOMCode: 'B1', RoutingCode: 'R1', BOMMainID: 7 },
    {
      code: 'B1',
      name: 'BOM编号B1;工艺编号R1',
      also: {
        BOMCode: 'B1',
        BOMMainID: 7,
        BOMDescribe: '',
        RoutingDescribe: '',
        RoutingCode: 'R1',
        RoutingID: '',
      },
    },
  ],
])('the look-up %s reads its own fields', async (name, given, path, own, row, choice) => {
  const { calls } = serve({ [path]: { code: 200, rows: [row], total: 1 } })
  expect(await askLookup(name, ...given)).toEqual([choice])
  expect(calls[0]).toMatchObject({ path, body: own })
})

// The code 200 matters: without rows and without success askLookup would throw the refusal.
it.each(['', {}, null])('a look-up whose rows come as %j is an empty one', async rows => {
  serve({ '/admin/getSettleHelp': { code: 200, rows } })
  expect(await askLookup('Settle')).toEqual([])
})

it('a sheet gives what was chosen, and the back key closes it before the page', async () => {
  const page = openPage('Trustee/NKDelegateDeliverCreate')
  const chosen = choose(page, '结算方式', choices)
  // The first sheet is still open, so this call resolves to undefined at once.
  const secondTap = choose(page, '结算方式', choices)
  if (sheet.value?.kind === 'list') sheet.value.close(choices[1])
  expect([await chosen, await secondTap]).toEqual([choices[1], undefined])

  // The sheet takes the first back key, so both windows remain; the second closes the page, and a
  // closed page opens no sheet.
  const left = choose(page, '结算方式', choices)
  page.backKey()
  expect([await left, sheet.value, windows.length]).toEqual([undefined, undefined, 2])
  page.backKey()
  expect(windows).toHaveLength(1)
  expect(await choose(page, '结算方式', choices)).toBeUndefined()
})

it.each([
  ['closes', (page: PageWindow) => page.back()],
  ['starts anew', (page: PageWindow) => page.reload()],
  ['makes way for another start', () => startWith('login/login')],
])('a sheet goes with its page, when that %s under it', async (_, leave) => {
  const page = openPage('Trustee/NKDelegateDeliverCreate')
  const chosen = choose(page, '结算方式', choices)
  leave(page)
  expect(sheet.value).toBeUndefined()
  expect(await chosen).toBeUndefined()
})

it('what comes late is nothing to a user who has gone on, and until then it is seen to be on its way', async () => {
  let use = () => {}
  // Keeps the listener, so that calling `use` plays a touch of the phone.
  loggedInPhone({ onUse: listener => ((use = listener), () => {}) })
  const page = openPage('Trustee/NKDelegateDeliverCreate')
  const came = []
  for (const goesOn of [false, true]) {
    const slow = later<string>()
    const asked = ifStillWanted(page, slow.promise)
    expect(signOfWaiting()).toMatchObject({ free: true })
    if (goesOn) {
      use()
      expect(signOfWaiting()).toBeUndefined()
    }
    // The answer comes in both rounds; in the second it is discarded, because the use before it
    // ended the wait.
    slow.answer('现金')
    came.push(await asked)
  }
  expect([...came, signOfWaiting()]).toEqual(['现金', undefined, undefined])
})

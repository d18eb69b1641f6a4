/*
 * Tests the picker pages through `choosing` and their sources, without a component. `pick` opens a
 * window and promises the answer, `startPicker` binds to that window and asks for page 1 at once,
 * and `confirm` or the back key settles the promise. Tests about searching use fake timers, since
 * a search starts only after a pause in typing.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { pick, pickers, pickSorts, type PickerName } from '../lib/pickers'
import { windows, type Extras, type PageWindow } from '../lib/windows'
import { later, loggedInPhone, openPage, serve, settle } from '../testing'
import { choosing } from './choosing'
import { referenceSource, sortsSource } from './sources'

/**
 * What each request body carries besides the fields of its own list.
 */
const me = { userName: 'U01', dbName: 'db', uuid: 'D1', unitType: 'HX' }
const rows = (...codes: string[]) =>
  codes.map(code => ({ KeyFieldCode: code, KeyFieldName: `名称${code}`, CapacityCode: `C${code}` }))
/**
 * The default is worked out at each call, so `pick` must have opened its window before. The extras
 * are read from that window's `info`.
 */
const startPicker = (name: PickerName, window = windows.at(-1)!) =>
  choosing(window, referenceSource(pickers[name], window.info))

describe('a reference picker', () => {
  let opener: PageWindow
  beforeEach(() => {
    // Several tests below switch to fake timers and don't switch back.
    vi.useRealTimers()
    loggedInPhone()
    opener = openPage('Trustee/NKDelegateDeliver')
  })

  // Each case has the picker, its extras, the path and the body fields of its own. Lists that
  // depend on something send `RelyInfo` instead of `condition`. For the two general pickers the
  // path follows `urlName`, not `id`: 'Bacc' with 'Customer' asks for customers.
  it.each<[PickerName, Extras, string, object]>([
    ['DeptRef', {}, '/admin/getDeptConditionfilter', { condition: '' }],
    ['SupplierRef', {}, '/admin/getSupplierConditionfilter', { condition: '' }],
    ['CountermanRef', {}, '/admin/getCountermanConditionfilter', { condition: '' }],
    ['CityRef', {}, '/admin/getReimburseCityConditionfilter', { condition: '' }],
    ['ProductTeamRef', { id: 'ProductTeam' }, '/admin/getProductTeamHelp', { condition: '' }],
    ['LocationRef', { WareHouseCode: '' }, '/admin/getLocationRely', { RelyInfo: '' }],
    ['ProductNumberRef', { MatInCode: 'M1' }, '/admin/getProductNumberRely', { RelyInfo: 'M1' }],
    [
      'ReferFilter',
      { id: 'Bacc', title: '客户', urlName: 'Customer' },
      '/admin/getCustomerConditionfilter',
      { condition: '' },
    ],
    [
      'ReferRely',
      { id: 'PartyEntry', title: '班次', urlName: 'PartyEntry', RelyInfo: 'L1' },
      '/admin/getPartyEntryRely',
      { RelyInfo: 'L1' },
    ],
  ])('%s asks for its own list', async (name, extras, path, own) => {
    const { calls } = serve()
    void pick(opener, name, { title: '', ...extras })
    startPicker(name)
    await settle()
    // Compares the whole list of calls, so a second request on opening would fail here too.
    expect(calls).toEqual([{ path, body: { ...me, page: 1, ...own } }])
  })

  it('hands back the row that was confirmed, and nothing when it is left', async () => {
    serve({ '/admin/getResourceConditionfilter': { code: 200, rows: rows('1', '2'), pageCount: 1 } })
    const chosen = pick(opener, 'ResourceRef', { title: '' })
    const picker = startPicker('ResourceRef')
    await settle()
    picker.confirm()
    // Nothing was marked, so `confirm` did nothing and the picker's window is still on the stack.
    expect(windows).toHaveLength(3)
    // Marks both rows in turn; as only one may be chosen, the second replaces the first.
    for (const row of picker.list.pages[0]!) picker.marks.mark(row)
    expect(picker.count.value).toBe(1)
    picker.confirm()
    expect(await chosen).toEqual({ code: '2', name: '名称2', also: { CapacityCode: 'C2' } })

    const left = pick(opener, 'ResourceRef', { title: '' })
    const second = startPicker('ResourceRef')
    await settle()
    second.marks.mark(second.list.pages[0]![0]!)
    // The row is marked but not confirmed, so the opener gets undefined.
    windows.at(-1)!.backKey()
    expect(await left).toBeUndefined()
  })

  // A null date becomes an empty text, a lone `ProductNumber` serves as both code and name, and
  // `LotCode` is the code although a `RowNumberID` stands before it.
  it.each([
    [
      { KeyFieldCode: 'L2', KeyFieldName: 'L2', ProductDate: null },
      { code: 'L2', name: 'L2', also: { ProductDate: '' } },
    ],
    [{ ProductNumber: 'L2' }, { code: 'L2', name: 'L2', also: {} }],
    [
      { RowNumberID: 1, LotCode: '2', LotName: 'L2' },
      { code: '2', name: 'L2', also: {} },
    ],
  ])('reads %o, whatever its fields are called', (row, choice) => {
    expect(referenceSource(pickers.ProductNumberRef, {}).choiceOf(row)).toEqual(choice)
  })

  it('searches once typing pauses, and keeps later pages to the search that is shown', async () => {
    vi.useFakeTimers()
    // Holds back the answer for '仓' until a newer search has been answered.
    const slow = later()
    const { bodies } = serve({
      '/admin/getDeptConditionfilter': ({ condition, page }: Record<string, unknown>) =>
        condition === '仓' ? slow.promise : { code: 200, rows: rows(`${condition}${page}`), pageCount: 3 },
    })
    const asked = () => bodies('/admin/getDeptConditionfilter').map(body => [body.condition, body.page])
    const shown = () => picker.list.pages.flat().map(row => row.KeyFieldCode)
    void pick(opener, 'DeptRef', { title: '' })
    const picker = startPicker('DeptRef')
    await vi.advanceTimersByTimeAsync(0)

    picker.typed.text = '仓'
    // The pause isn't over yet, so this still loads page 2 of the list that is shown, the one for
    // ''.
    await picker.next()
    await vi.advanceTimersByTimeAsync(400)
    picker.typed.text = '仓储'
    // Typed within the same pause as '仓储', which is therefore never asked for.
    picker.typed.text = '仓储部'
    await vi.advanceTimersByTimeAsync(400)
    // The answer to '仓' arrives after that to '仓储部' and must not replace its rows.
    slow.answer({ code: 200, rows: rows('late') })
    await vi.advanceTimersByTimeAsync(0)
    await picker.next()

    expect(asked()).toEqual([
      ['', 1],
      ['', 2],
      ['仓', 1],
      ['仓储部', 1],
      ['仓储部', 2],
    ])
    expect(shown()).toEqual(['仓储部1', '仓储部2'])
  })

  it('keeps what is chosen while a search changes the list', async () => {
    vi.useFakeTimers()
    serve({
      '/admin/getResourceConditionfilter': ({ condition }: Record<string, unknown>) => ({
        code: 200,
        rows: rows('1', '2').filter(({ KeyFieldName }) => KeyFieldName.includes(String(condition))),
      }),
    })
    const chosen = pick(opener, 'ResourceRef', { title: '' })
    const picker = startPicker('ResourceRef')
    await vi.advanceTimersByTimeAsync(0)
    const search = (text: string) => {
      picker.typed.text = text
      return vi.advanceTimersByTimeAsync(400)
    }
    const { marks, list } = picker
    marks.mark(list.pages[0]![1]!)
    await search('2')
    // The row found is a new object with the same content, and counts as the marked one. `away`
    // holds marked rows that the list doesn't show, here none.
    expect([marks.has(list.pages[0]![0]!), marks.away.value]).toEqual([true, []])
    // Now only row 1 is listed; row 2 stays marked and moves to `away`, and `confirm` hands it
    // back from there.
    await search('1')
    expect([marks.has(list.pages[0]![0]!), picker.count.value, marks.away.value]).toMatchObject([
      ...[false, 1],
      rows('2'),
    ])
    picker.confirm()
    expect(await chosen).toMatchObject({ code: '2' })
  })

  it('follows what a keyboard composes, and takes no list away for half a syllable', async () => {
    vi.useFakeTimers()
    const all = ['G1 永盛', 'G2 锡南']
    const { bodies } = serve({
      '/admin/getSupplierConditionfilter': ({ condition }: Record<string, unknown>) => ({
        code: 200,
        rows: all.filter(name => name.includes(String(condition))).map(KeyFieldName => ({ KeyFieldName })),
      }),
    })
    void pick(opener, 'SupplierRef', { title: '' })
    const picker = startPicker('SupplierRef')
    await vi.advanceTimersByTimeAsync(0)
    // Types a text, waits long enough for a search even while composing, and returns the names
    // shown and the failure text.
    async function stands(text: string, composing: boolean) {
      Object.assign(picker.typed, { text, composing })
      await vi.advanceTimersByTimeAsync(800)
      return [picker.list.pages.flat().map(row => row.KeyFieldName), picker.list.failed]
    }
    expect(await stands('G2', true)).toEqual([['G2 锡南'], ''])
    // Composing ends with the same text and its result is already shown, so no request follows.
    expect(await stands('G2', false), 'nothing new is searched for').toEqual([['G2 锡南'], ''])
    expect(await stands('', false)).toEqual([all, ''])
    // No name contains 'yong'. While composing, an empty result leaves the list as it was.
    expect(await stands('yong', true)).toEqual([all, ''])
    expect(await stands('永盛', false)).toEqual([['G1 永盛'], ''])
    expect(await stands('xi', true)).toEqual([['G1 永盛'], ''])
    expect(await stands('xi', false), 'now it is a word').toEqual([[], ''])
    const asked = bodies('/admin/getSupplierConditionfilter').map(({ condition }) => condition)
    // 'xi' is asked for twice: its empty result was not shown while composing, so the finished
    // word needs a search of its own. 'G2' is there only once.
    expect(asked).toEqual(['', 'G2', '', 'yong', '永盛', 'xi', 'xi'])
  })

  it('asks for page 1 again when a search got no answer', async () => {
    vi.useFakeTimers()
    let cut = false
    const { bodies } = serve({
      '/admin/getDeptConditionfilter': ({ condition, page }: Record<string, unknown>) => {
        if (cut) throw new Error('no network')
        return { code: 200, rows: rows(`${condition}${page}`), pageCount: 2 }
      },
    })
    void pick(opener, 'DeptRef', { title: '' })
    const picker = startPicker('DeptRef')
    await vi.advanceTimersByTimeAsync(0)
    await picker.next()
    cut = true
    picker.typed.text = '仓'
    await vi.advanceTimersByTimeAsync(400)
    // The failed search leaves the two old pages in place, and `nomore` stays false so that `next`
    // can try again.
    expect(picker.list).toMatchObject({ failed: '网络不给力，请稍后再试', nomore: false })
    expect(picker.list.pages).toHaveLength(2)
    cut = false
    await picker.next()
    // Not page 3 of the old list: the new search has no page yet, so it starts at 1 and its rows
    // then replace the old ones.
    expect(bodies('/admin/getDeptConditionfilter').at(-1)).toMatchObject({ condition: '仓', page: 1 })
    expect(picker.list.pages.flat().map(row => row.KeyFieldCode)).toEqual(['仓1'])
  })

  it('of goods sorts hands back several', async () => {
    const sort = (code: string) => ({ MaterialSortCode: code, MaterialSortName: `类${code}` })
    const { calls } = serve({
      '/admin/getHelpMaterialSortMultiple': { code: 200, rows: [sort('1'), sort('2'), sort('3')] },
    })
    const chosen = pickSorts(opener)
    const picker = choosing(windows.at(-1)!, sortsSource)
    await settle()
    const [first, second, third] = picker.list.pages[0]!
    // The second row is marked and unmarked again. The third is marked before the first, yet the
    // answer follows the order of the list: 1, 3.
    for (const row of [third!, second!, first!, second!]) picker.marks.mark(row)
    picker.confirm()
    expect(await chosen).toEqual(['1', '3'].map(code => ({ code, name: `类${code}` })))
    // Unlike the other lists, this one is asked for without a page or a condition.
    expect(calls[0]!.body).toEqual({ ...me, PlugOrderID: 0, MobileID: 'D1' })
  })
})

/*
 * Checks the home menu, the entrances of a module and the choice of favourites without drawing a
 * component. A menu may be drawn from the store, then from the server's answer, and again when the
 * reminders tell what waits, so the tests hold answers back with later() and let them arrive in a
 * chosen order. The runtime store, the page registry and the list of windows are shared, and a
 * fresh phone is logged in before a test starts.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { registry } from '../../lib/pages'
import { runtimeStorage } from '../../lib/stores'
import { windows } from '../../lib/windows'
import { later, loggedInPhone, openPage, serve, settle, toasts } from '../../testing'
import { badge, entranceMenu, entrancePicker, homeMenu, moduleTold, type Group } from './menu'

const entrance = (id: string) => ({ MenuEntranceID: id, MenuEntranceName: id, MenuPage: '../Trustee/' + id })
const group = (ParentCode: string, ...ids: string[]): Group => ({
  ParentCode,
  MenuModuleID: ParentCode + '01',
  MenuModuleName: '入库',
  subData: ids.map(entrance),
})
/**
 * Joins id and number, one text for a group: 'a0,c7' means a with 0 and c with 7. An empty text is
 * a group whose entrances are all hidden.
 */
const shown = (menu: { groups: Group[] }) =>
  menu.groups.map(({ subData }) => subData.map(one => one.MenuEntranceID + (one.number ?? '')).join())

beforeEach(() => loggedInPhone())

describe('the menu of a module', () => {
  const open = () => entranceMenu(openPage('index/OldtwoHome', { MenuModuleID: '06 ' }), {})

  it('draws what it knows, then the answer, then what waits behind each entrance', async () => {
    runtimeStorage.setItem('datas', { code: 200, data: [group('06 ', 'old')] })
    const [menus, ...reminders] = [later(), later(), later(), later()]
    const turns = [...reminders]
    serve({ '/getMenuList': () => menus.promise, '/getMobileMenuRemind': () => turns.shift()!.promise })
    const { menu, start, open: enter } = open()
    start()
    expect(shown(menu)).toEqual(['old'])
    menus.answer({ code: 200, data: [group('06', 'a', 'b', 'c'), group('06', 'd')] })
    await settle()
    expect(shown(menu)).toEqual(['a,b,c', 'd'])
    const waits = (RemindNumber: number) => ({
      code: 200,
      data: [
        { MenuEntranceID: 'c ', RemindNumber },
        { MenuEntranceID: 'a', RemindNumber: 0 },
      ],
    })
    reminders[0]!.answer(waits(7))
    await settle()
    // The reminders name a and c but not b and d, so those two vanish. A number of 0 keeps an
    // entrance; being left out hides it.
    expect(shown(menu)).toEqual(['a0,c7', ''])
    expect(turns.length, 'whatever is drawn, it is asked once').toBe(2)
    enter(entrance('c'))
    windows.at(-1)!.tell()
    windows.at(-1)!.tell()
    // Two tells asked twice, and the later question is answered first. Its 5 must stand when the 6
    // of the earlier one arrives, as remind() drops an answer that is not to the latest question.
    reminders[2]!.answer(waits(5))
    await settle()
    // The first answer tells what has waited before.
    reminders[1]!.answer(waits(6))
    await settle()
    expect(shown(menu)).toEqual(['a0,c5', ''])
  })

  it('asks again what waits when something was done behind an entrance, and shows the former numbers until then', async () => {
    let RemindNumber = 7
    const server = serve({
      '/getMenuList': { code: 200, data: [group('06', 'a', 'b')] },
      '/getMobileMenuRemind': () => ({ code: 200, data: [{ MenuEntranceID: 'a', RemindNumber }] }),
    })
    const { menu, start, load, open: enter } = open()
    start()
    await settle()
    RemindNumber = 6
    enter(entrance('a'))
    windows.at(-1)!.tell()
    expect(shown(menu)).toEqual(['a7'])
    await settle()
    expect(shown(menu)).toEqual(['a6'])
    // A failed reminder keeps the old numbers, so the menu that load() brings anew is still drawn
    // with 6.
    server.handlers['/getMobileMenuRemind'] = () => Promise.reject(new Error('cut'))
    await load()
    await settle()
    expect(shown(menu)).toEqual(['a6'])
  })

  it("leaves another module's menu in the store, and says why nothing came", async () => {
    // The store holds one menu for all modules. This one has the ParentCode 0699 while the page is
    // for 06, so it must not be drawn.
    runtimeStorage.setItem('datas', { code: 200, data: [group('0699', 'favourite')] })
    const { handlers } = serve({
      '/getMenuList': () => {
        throw new Error('offline')
      },
    })
    const { menu, state, start, load } = open()
    start()
    await settle()
    expect([shown(menu), state]).toEqual([
      [],
      { loading: false, failed: '网络不给力，请稍后再试', content: undefined },
    ])
    handlers['/getMenuList'] = { code: 500, message: '登录已失效' }
    await load()
    expect(state.failed).toBe('登录已失效')
    handlers['/getMenuList'] = { code: 200, data: [group('06', 'a')] }
    await load()
    expect([shown(menu), state.failed]).toEqual([['a'], ''])
  })
})

/** A phone whose store takes nothing more. */
const fullPhone = () => {
  const { texts } = loggedInPhone()
  texts.set = () => {
    throw new DOMException('', 'QuotaExceededError')
  }
}

describe('a menu', () => {
  const broken = [
    null,
    { MenuModuleName: 'no entrances' },
    { ...group('06'), subData: '' },
    {
      ...group('06'),
      subData: [null, entrance('constructor'), { MenuEntranceID: 2 }, { ...entrance('3'), MenuPage: 7 }],
    },
  ]

  it('draws what can be used of an answer with gaps, now and from the store', async () => {
    // The id 'constructor' would find an inherited value in a plain object; the Map of numbers
    // does not. The id 3 comes as a number and must still match the text '3'.
    const reminders = [null, { MenuEntranceID: 'constructor', RemindNumber: '12' }, { MenuEntranceID: 3 }]
    serve({
      '/getMenu': {
        code: 200,
        data: [null, { MenuModuleID: 6, MenuModuleName: 7, MenuPage: 8 }, { MenuPage: null }],
      },
      '/getMenuList': { code: 200, data: broken },
      '/getMobileMenuRemind': { code: 200, data: reminders },
    })
    const home = homeMenu(openPage('index/home'))
    await home.load()
    home.open(home.home.modules[0]!)
    expect([home.home.modules.length, windows.at(-1)!.path]).toEqual([1, 'index/8'])

    const page = openPage('index/OldtwoHome', { MenuModuleID: '06' })
    // The second menu starts with the first one's answer in the store, so reading it back has to
    // bear the same gaps.
    for (const menu of [entranceMenu(page, {}), entranceMenu(page, {})]) {
      menu.start()
      await settle()
      // The null row is dropped, and two groups without a usable list stay empty. In the last one
      // null and entrance 2, which has no MenuPage, fall out.
      expect(shown(menu.menu)).toEqual(['', '', 'constructor12,3'])
    }
  })

  // An empty list counts only with a code of success. A refusal shows its own message, and an
  // answer without one gets the general words.
  it.each([
    ['is refused with an empty list', { code: 500, message: '登录已失效', data: [] }, '登录已失效'],
    ['comes as no list', { code: 200, data: {} }, '服务器没有给出菜单'],
  ])('that %s is no empty menu', async (_, answer, fault) => {
    serve({ '/getMenu': answer })
    const { state, load } = homeMenu(openPage('index/home'))
    await load()
    expect(state.failed).toBe(fault)
  })

  // The modules are written to the store before they are shown, so an error that escaped from the
  // write would leave the page empty.
  it('is there on a phone whose store is full', async () => {
    fullPhone()
    serve({ '/getMenu': { code: 200, data: [{ MenuPage: 'x' }] } })
    const { home, load } = homeMenu(openPage('index/home'))
    await load()
    expect(home.modules).toHaveLength(1)
  })
})

describe('the choice of favourites', () => {
  const open = () => {
    const told = vi.fn()
    const window = openPage('index/twoHomeDel', {}, told)
    const page = { module: '0699', action: '/deleteUserEntrance', hint: '' } as const
    return { window, told, ...entrancePicker(window, page) }
  }

  it('sends what is chosen, and closes when the server has taken it', async () => {
    const { bodies, handlers } = serve({ '/deleteUserEntrance': { code: 500, message: '最多收藏十二个' } })
    const { toggle, label, confirm, told } = open()
    // The second 'b' takes the first one back, which leaves a and c.
    for (const id of ['a', 'b', 'c', 'b']) toggle(entrance(id))
    expect(label.value).toBe('完成(2)')
    await confirm()
    // A refusal leaves the choice as it was and tells the opener nothing, so the user can try
    // again.
    expect([told.mock.calls.length, label.value]).toEqual([0, '完成(2)'])
    expect(toasts()).toEqual(['最多收藏十二个'])
    handlers['/deleteUserEntrance'] = { code: '200' }
    await confirm()
    expect(bodies('/deleteUserEntrance')[1]).toMatchObject({ userName: 'U01', Selected: ['a', 'c'] })
    expect(told).toHaveBeenCalledOnce()
  })

  it('tells of no change when nothing was taken out', () => {
    const { window, toggle, label, told } = open()
    toggle(entrance('a'))
    toggle(entrance('a'))
    expect(label.value).toBe('完成')
    window.back()
    expect(told).not.toHaveBeenCalled()
  })
})

it('tells the module of entrances whose names stand in several', () => {
  registry.modules = { Trustee: '受托库存', WareHouse: '仓库管理' }
  const to = (MenuPage: string, MenuEntranceName: string) => ({
    MenuEntranceID: '',
    MenuEntranceName,
    MenuPage,
  })
  const subData = [
    to('../Trustee/NKMoveOut', '调拨出库单'),
    to('../WareHouse/KFMoveOut.html', '调拨出库单 '),
    to('../Elsewhere/MoveOut', '调拨出库单'),
    to('../Trustee/NKSellOutReferDelivery', '选择通知单'),
    to('../Trustee/NKSellExitReferReject', '选择通知单'),
  ]
  const groups = [{ ...group('0699'), subData }]
  // The first three share a name once blanks are trimmed and lie in different folders, so the
  // module is told, except for Elsewhere, which the registry doesn't know. The last two share name
  // and folder, so a module would not tell them apart.
  expect(subData.map(entrance => moduleTold(entrance, groups))).toEqual([
    '受托库存',
    '仓库管理',
    undefined,
    undefined,
    undefined,
  ])
})

it('counts up to two digits', () => {
  // 100 becomes '99+' and '12 ' loses its blank. A missing number turns into NaN, which fails both
  // comparisons and shows nothing, as 0 does.
  expect([0, '0 ', 5, '12 ', 100, undefined].map(badge)).toEqual(['', '', '5', '12', '99+', ''])
})

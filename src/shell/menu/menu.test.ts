import { beforeEach, describe, expect, it } from 'vitest'
import { runtimeStorage } from '../../lib/stores'
import { later, loggedInPhone, openPage, serve, settle } from '../../testing'
import { badge, entranceMenu, entrancePicker, type Group } from './menu'

const entrance = (id: string) => ({ MenuEntranceID: id, MenuEntranceName: id, MenuPage: '../Trustee/' + id })
const group = (ParentCode: string, ...ids: string[]): Group => ({
  ParentCode,
  MenuModuleID: ParentCode + '01',
  MenuModuleName: '入库',
  subData: ids.map(entrance),
})
const shown = (menu: { groups: Group[] }) =>
  menu.groups.map(({ subData }) => subData.map(one => one.MenuEntranceID + (one.number ?? '')).join())

beforeEach(() => loggedInPhone())

describe('the menu of a module', () => {
  const open = () => entranceMenu(openPage('index/OldtwoHome', { MenuModuleID: '06 ' }), {})

  it('draws what it knows, then the answer, then what waits behind each entrance', async () => {
    runtimeStorage.setItem('datas', { code: 200, data: [group('06 ', 'old')] })
    const [menus, ...reminders] = [later(), later(), later()]
    const turns = [...reminders]
    serve({ '/getMenuList': () => menus.promise, '/getMobileMenuRemind': () => turns.shift()!.promise })
    const { menu, start } = open()
    start()
    expect(shown(menu)).toEqual(['old'])
    menus.answer({ code: 200, data: [group('06', 'a', 'b', 'c'), group('06', 'd')] })
    await settle()
    expect(shown(menu)).toEqual(['a,b,c', 'd'])
    const numbers = [
      { MenuEntranceID: 'c ', RemindNumber: 7 },
      { MenuEntranceID: 'a', RemindNumber: 0 },
    ]
    reminders[1]!.answer({ code: 200, data: numbers })
    await settle()
    expect(shown(menu)).toEqual(['a0,c7', ''])
    // The first answer belongs to the menu that was drawn before.
    reminders[0]!.answer({ code: 200, data: [{ MenuEntranceID: 'old', RemindNumber: 1 }] })
    await settle()
    expect(shown(menu)).toEqual(['a0,c7', ''])
  })

  it("leaves another module's menu in the store, and says why nothing came", async () => {
    runtimeStorage.setItem('datas', { code: 200, data: [group('0699', 'favourite')] })
    const { handlers } = serve({
      '/getMenuList': () => {
        throw new Error('offline')
      },
    })
    const { menu, state, start, load } = open()
    start()
    await settle()
    expect([shown(menu), state]).toEqual([[], { loading: false, fault: '网络不给力，请稍后再试' }])
    handlers['/getMenuList'] = { code: 500, message: '登录已失效' }
    await load()
    expect(state.fault).toBe('登录已失效')
    handlers['/getMenuList'] = { code: 200, data: [group('06', 'a')] }
    await load()
    expect([shown(menu), state.fault]).toEqual([['a'], ''])
  })
})

describe('the choice of favourites', () => {
  const open = () => {
    const window = openPage('index/twoHomeDel')
    const told: unknown[] = []
    window.opener!.on('xiugai', change => told.push(change))
    const page = { module: '0699', action: '/deleteUserEntrance', hint: '', tellsOpener: true } as const
    return { window, told, ...entrancePicker(window, page) }
  }

  it('sends what is chosen, and closes when the server has taken it', async () => {
    const { bodies, handlers } = serve({ '/deleteUserEntrance': { code: 500, message: 'no' } })
    const { toggle, label, confirm, told } = open()
    for (const id of ['a', 'b', 'c', 'b']) toggle(entrance(id))
    expect(label.value).toBe('完成(2)')
    await confirm()
    expect([told, label.value]).toEqual([[], '完成(2)'])
    handlers['/deleteUserEntrance'] = { code: '200' }
    await confirm()
    expect(bodies('/deleteUserEntrance')[1]).toMatchObject({ userName: 'U01', Selected: ['a', 'c'] })
    expect(told).toEqual([{ gai: 1 }])
  })

  it('tells of no change when nothing was taken out', () => {
    const { window, toggle, label, told } = open()
    toggle(entrance('a'))
    toggle(entrance('a'))
    expect(label.value).toBe('完成')
    window.back()
    expect(told).toEqual([{ gai: 0 }])
  })
})

it('counts up to two digits', () => {
  expect([0, '0 ', 5, '12 ', 100, undefined].map(badge)).toEqual(['', '', '5', '12', '99+', ''])
})

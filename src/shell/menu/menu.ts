import { computed, reactive, shallowReactive } from 'vue'
import { oneAtATime } from '../../lib/busy'
import { ask, codeOf, NoAnswer, succeeded, textOf, type Answer } from '../../lib/server'
import { runtimeStorage } from '../../lib/stores'
import type { PageWindow } from '../../lib/windows'

/** A module of the home menu. */
export interface Module {
  MenuModuleID: string
  MenuModuleName: string
  MenuPage?: string
}

export interface Entrance {
  MenuEntranceID: string
  MenuEntranceName: string
  /** The page it opens, seen from the menu pages. */
  MenuPage: string
  /** How much waits behind it. */
  number?: number | string
}

export interface Group {
  ParentCode: string
  MenuModuleID: string
  MenuModuleName: string
  subData: Entrance[]
}

export const hasEntrances = (groups: Group[]) => groups.some(group => group.subData.length)

interface Reminder {
  MenuEntranceID: string
  RemindNumber: number | string
}

/** A menu page: its module, where the window that opens it doesn't name one. */
export interface MenuPage {
  title?: string
  module?: string
}

export interface PickerPage extends MenuPage {
  action: '/insertUserEntrance' | '/deleteUserEntrance'
  hint: string
  /** Tells the page that opened it whether something has changed. */
  tellsOpener?: true
}

/** A menu call that can be tried again; `fault` tells why nothing came. */
function menuCall<T>(path: string, own: object, draw: (answer: Answer<T[]>) => void) {
  const state = shallowReactive({ loading: false, fault: '' })
  async function load() {
    Object.assign(state, { loading: true, fault: '' })
    try {
      const answer = await ask<T[]>(path, own)
      if (Array.isArray(answer.data)) draw(answer)
      else state.fault = answer.message || '服务器没有给出菜单'
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      state.fault = failure.message
    } finally {
      state.loading = false
    }
  }
  return { state, load }
}

/** The modules that the firm's server offers this user. */
export function homeMenu(window: PageWindow) {
  window.on('refreshPage', () => window.reload())
  runtimeStorage.setItem('indexId', 'HomePage')
  const home = shallowReactive({
    title: runtimeStorage.getItem<string>('CompanyName') ?? '',
    modules: [] as Module[],
  })
  const { state, load } = menuCall<Module>('/getMenu', {}, answer => (home.modules = answer.data))

  function open({ MenuPage, MenuModuleID, MenuModuleName }: Module) {
    if (MenuPage) window.openNew(MenuPage, { MenuModuleID, MenuModuleName })
  }
  return { home, state, load, open }
}

const moduleOf = (window: PageWindow, page: MenuPage) => ({
  id: page.module ?? codeOf(window.info.MenuModuleID),
  title: page.title ?? codeOf(window.info.MenuModuleName),
})

/** The last menu that came, whichever module it was asked for; a full phone does without it. */
function keep(answer: Answer<Group[]>) {
  try {
    runtimeStorage.setItem('datas', answer)
  } catch {
    runtimeStorage.removeItem('datas')
  }
}

const RELOAD_AFTER = 6_000_000

/** The entrances of one module with what waits behind each. */
export function entranceMenu(window: PageWindow, page: MenuPage) {
  const { id, title } = moduleOf(window, page)
  const menu = shallowReactive({ title, groups: [] as Group[] })
  const { state, load } = menuCall<Group>('/getMenuList', { MenuModuleID: id }, answer => {
    keep(answer)
    draw(answer.data)
  })

  function draw(groups: Group[]) {
    menu.groups = groups
    void remind(groups)
  }

  /** An entrance that the reminders don't name is not for this user. */
  async function remind(groups: Group[]) {
    const answer = await ask<Reminder[]>('/getMobileMenuRemind').catch(() => undefined)
    if (!Array.isArray(answer?.data) || menu.groups !== groups) return
    const numbers = new Map(answer.data.map(row => [codeOf(row.MenuEntranceID), row.RemindNumber]))
    menu.groups = groups.map(group => ({
      ...group,
      subData: group.subData
        .map(entrance => ({ ...entrance, number: numbers.get(codeOf(entrance.MenuEntranceID)) }))
        .filter(entrance => entrance.number !== undefined),
    }))
  }

  function start() {
    window.on('refreshPage', () => window.reload())
    window.on<{ gai: number }>('xiugai', ({ gai }) => gai === 1 && window.reload())
    const kept = runtimeStorage.getItem<Answer<Group[]>>('datas')?.data
    void load()
    if (kept?.length && codeOf(kept[0]?.ParentCode) === id) draw(kept)
    const untouched = runtimeStorage.getItem('indexId') === 'HomePage'
    const timer = untouched ? setTimeout(() => window.reload(), RELOAD_AFTER) : undefined
    return () => clearTimeout(timer)
  }

  function open(entrance: Entrance) {
    if (window.openNew(entrance.MenuPage)) runtimeStorage.setItem('indexId', 'NoHomePage')
  }

  const addFavourites = () => window.openNew('twoHomeEdit', { MenuModuleID: id, MenuModuleName: title })

  return { menu, state, load, start, open, addFavourites }
}

/** Chooses entrances and adds them to the favourites, or takes them out. */
export function entrancePicker(window: PageWindow, page: PickerPage) {
  const { id, title } = moduleOf(window, page)
  const menu = shallowReactive({ title, groups: [] as Group[] })
  const { state, load } = menuCall<Group>('/getMenuList', { MenuModuleID: id }, answer => {
    keep(answer)
    menu.groups = answer.data
  })
  const Selected = reactive<string[]>([])
  const { busy, alone } = oneAtATime()
  let gai = 0
  if (page.tellsOpener) window.beforeBack(() => window.fireOpener('xiugai', { gai }))

  function toggle({ MenuEntranceID }: Entrance) {
    const place = Selected.indexOf(MenuEntranceID)
    if (place < 0) Selected.push(MenuEntranceID)
    else Selected.splice(place, 1)
  }

  const confirm = () =>
    alone(async () => {
      if (!succeeded(await ask(page.action, { Selected }))) return
      gai = 1
      window.back()
    })

  const label = computed(() => (Selected.length ? `完成(${Selected.length})` : '完成'))
  return { menu, state, load, Selected, toggle, confirm, busy, label }
}

/** Counts of three digits and more would cover the name. */
export const badge = (number: Entrance['number']) => {
  const count = Number(number)
  return count > 99 ? '99+' : count > 0 ? textOf(number).trim() : ''
}

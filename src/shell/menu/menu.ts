import { computed, reactive, shallowReactive } from 'vue'
import { oneAtATime } from '../../lib/busy'
import {
  ask,
  change,
  codeOf,
  NoAnswer,
  rowsOf,
  succeeded,
  tellRefusal,
  textOf,
  type Answer,
} from '../../lib/server'
import { knownIn } from '../../lib/known'
import { loading } from '../../lib/loading'
import { registry, resolvePage } from '../../lib/pages'
import { runtimeStorage } from '../../lib/stores'
import type { PageWindow } from '../../lib/windows'
import { note } from '../../lib/note'

/** A module of the home menu. */
export interface Module {
  MenuModuleID: string
  MenuModuleName: string
  MenuPage: string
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

const folderOf = ({ MenuPage }: Entrance) => resolvePage(codeOf(MenuPage), 'index/').split('/')[0]!

/** The module of an entrance, where others that are shown bear its name and lead to another one. */
export function moduleTold(entrance: Entrance, groups: Group[]) {
  const folder = folderOf(entrance)
  const named = codeOf(entrance.MenuEntranceName)
  const twins = groups.flatMap(group => group.subData).filter(one => codeOf(one.MenuEntranceName) === named)
  return twins.some(twin => folderOf(twin) !== folder) ? knownIn(registry.modules, folder) : undefined
}

interface Reminder {
  MenuEntranceID: string
  RemindNumber: number | string
}

/** A refusal without rows is no empty list. */
const hasList = ({ code, data }: Answer<unknown>) =>
  Array.isArray(data) && (data.length > 0 || succeeded({ code }))

/** What leads nowhere is no entrance. */
const leading = <T extends { MenuPage?: unknown }>(rows: unknown) =>
  rowsOf<T>(rows).filter(({ MenuPage }) => codeOf(MenuPage))

/** A menu as it can be drawn. */
const groupsOf = (rows: unknown) =>
  rowsOf<Group>(rows).map(group => ({ ...group, subData: leading<Entrance>(group.subData) }))

/** A menu page: its module, where the window that opens it doesn't name one. */
export interface MenuPage {
  title?: string
  module?: string
}

export interface PickerPage extends MenuPage {
  action: '/insertUserEntrance' | '/deleteUserEntrance'
  hint: string
}

/** A menu call that can be tried again. */
const menuCall = (path: string, own: object, draw: (answer: Answer<unknown>) => void) =>
  loading(async () => {
    const answer = await ask<unknown>(path, own)
    if (!hasList(answer)) throw new NoAnswer(answer, true, codeOf(answer.message) || '服务器没有给出菜单')
    draw(answer)
  })

/** The modules that the firm's server offers this user; at first, and without network, those of the last time. */
export function homeMenu(window: PageWindow) {
  note(runtimeStorage, 'indexId', 'HomePage')
  const home = shallowReactive({
    title: runtimeStorage.getItem<string>('CompanyName') ?? '',
    modules: leading<Module>(runtimeStorage.getItem('modules')),
  })
  const { state, load } = menuCall('/getMenu', {}, ({ data }) => {
    note(runtimeStorage, 'modules', data)
    home.modules = leading(data)
  })

  function open({ MenuPage, MenuModuleID }: Module) {
    window.openNew(codeOf(MenuPage), { MenuModuleID })
  }
  return { home, state, load, open }
}

/** The firm's server names its modules, not the link that opens one. */
function moduleOf(window: PageWindow, { module, title }: MenuPage) {
  const id = module ?? codeOf(window.info.MenuModuleID)
  const known = rowsOf<Module>(runtimeStorage.getItem('modules'))
  const named = known.find(({ MenuModuleID }) => codeOf(MenuModuleID) === id)
  return { id, title: title ?? (codeOf(named?.MenuModuleName) || '菜单') }
}

/** The last menu that came, whichever module it was asked for. */
const keep = (answer: Answer<unknown>) => note(runtimeStorage, 'datas', answer)

const RELOAD_AFTER = 6_000_000

/** The entrances of one module with what waits behind each. */
export function entranceMenu(window: PageWindow, page: MenuPage) {
  const { id, title } = moduleOf(window, page)
  const menu = shallowReactive({ title, groups: [] as Group[] })
  const { state, load: loadMenu } = menuCall('/getMenuList', { MenuModuleID: id }, answer => {
    keep(answer)
    draw(groupsOf(answer.data))
  })

  let all: Group[] = []
  /** How much waits behind each entrance, once the server has said so. */
  let numbers: Map<string, Entrance['number']> | undefined
  let latest = 0

  /** An entrance that the reminders don't name is not for this user. */
  function draw(groups = all) {
    all = groups
    const named = ({ MenuEntranceID }: Entrance) => !numbers || numbers.has(codeOf(MenuEntranceID))
    menu.groups = all.map(group => ({
      ...group,
      subData: group.subData
        .filter(named)
        .map(entrance => ({ ...entrance, number: numbers?.get(codeOf(entrance.MenuEntranceID)) })),
    }))
  }

  async function remind() {
    const question = ++latest
    const answer = await ask<unknown>('/getMobileMenuRemind').catch(() => undefined)
    if (!answer || !hasList(answer) || question !== latest) return
    const reminders = rowsOf<Reminder>(answer.data)
    numbers = new Map(reminders.map(row => [codeOf(row.MenuEntranceID), row.RemindNumber]))
    draw()
  }

  const load = () => Promise.all([loadMenu(), remind()])

  function start() {
    const kept = groupsOf(runtimeStorage.getItem<Answer<unknown>>('datas')?.data)
    void load()
    if (kept[0] && codeOf(kept[0].ParentCode) === id) draw(kept)
    const untouched = runtimeStorage.getItem('indexId') === 'HomePage'
    const timer = untouched ? setTimeout(() => window.reload(), RELOAD_AFTER) : undefined
    return () => clearTimeout(timer)
  }

  function open(entrance: Entrance) {
    // What is done there changes how much waits.
    if (window.openNew(codeOf(entrance.MenuPage), {}, () => void remind()))
      note(runtimeStorage, 'indexId', 'NoHomePage')
  }

  const addFavourites = () => window.openNew('twoHomeEdit', { MenuModuleID: id })

  return { menu, state, load, start, open, addFavourites }
}

/** Chooses entrances and adds them to the favourites, or takes them out. */
export function entrancePicker(window: PageWindow, page: PickerPage) {
  const { id, title } = moduleOf(window, page)
  const menu = shallowReactive({ title, groups: [] as Group[] })
  const { state, load } = menuCall('/getMenuList', { MenuModuleID: id }, answer => {
    keep(answer)
    menu.groups = groupsOf(answer.data)
  })
  const Selected = reactive<string[]>([])
  const { busy, alone } = oneAtATime()

  function toggle({ MenuEntranceID }: Entrance) {
    const place = Selected.indexOf(MenuEntranceID)
    if (place < 0) Selected.push(MenuEntranceID)
    else Selected.splice(place, 1)
  }

  const confirm = () =>
    alone(async () => {
      if (tellRefusal(await change(page.action, { Selected }))) return
      window.tell()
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

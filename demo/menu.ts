/*
 * Numbers the menus that the modules declare, once, when this code loads, and answers menu
 * requests from the result. Groups and their entrances come from walking the modules in order.
 * homeMenu lists the modules, moduleMenu the groups of one of them or the entrances that a user
 * has chosen.
 */
import type { Row } from './answers.ts'
import { modules } from './modules/index.ts'

interface Entrance {
  MenuEntranceID: string
  MenuEntranceName: string
  /** Seen from the folder of the menu pages. */
  MenuPage: string
}

interface Group {
  module: string
  name: string
  id: string
  entrances: Entrance[]
}

/** The module whose entrances each user chooses. */
const FAVOURITES = '0699'

const two = (number: number) => String(number).padStart(2, '0')

const groups: Group[] = modules.flatMap(module =>
  Object.entries(module.menu).map(([name, entrances], place) => {
    // Ids are positions, not stored values: the second group of module 0606 is 060602, and its
    // third entrance 06060203. Moving a group or an entrance changes the ids after it, and
    // favourites are matched by these ids.
    const id = module.id + two(place + 1)
    return {
      module: module.id,
      name,
      id,
      entrances: Object.entries(entrances).map(([MenuEntranceName, page], number) => ({
        MenuEntranceID: id + two(number + 1),
        MenuEntranceName,
        MenuPage: `../${module.folder}/${page}`,
      })),
    }
  }),
)

export const entrances = groups.flatMap(group => group.entrances)

export const homeMenu = (): Row[] =>
  modules
    .filter(({ id }) => groups.some(({ module }) => module === id))
    .map(({ id, name }) => ({ MenuModuleID: id, MenuModuleName: name, MenuPage: 'OldtwoHome' }))

export function moduleMenu(module: string, favourites: Set<string>): Row[] {
  const shown =
    module === FAVOURITES
      ? [
          {
            id: FAVOURITES + '01',
            name: '常用功能',
            entrances: entrances.filter(entrance => favourites.has(entrance.MenuEntranceID)),
          },
        ]
      : groups.filter(group => group.module === module)
  return shown.map(({ id, name, entrances }) => ({
    ParentCode: module,
    MenuModuleID: id,
    MenuModuleName: name,
    subData: entrances,
  }))
}

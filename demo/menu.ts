import type { Row } from './answers.ts'

interface Entrance {
  MenuEntranceID: string
  MenuEntranceName: string
  /** Seen from the folder of the menu pages. */
  MenuPage: string
}

interface Module {
  id: string
  name: string
  /** The entrances of each group, as [name, page]. */
  groups: Record<string, [string, string][]>
}

/** What the home page offers; every module brings its entrances here. */
export const modules: Module[] = [
  {
    id: '0601',
    name: '受托库存',
    groups: {
      委外收货: [
        ['委外收货单', '../Trustee/NKDelegateDeliver'],
        ['选择验收单收货', '../Trustee/NKDelegateDeliverReferTrustAccept'],
        ['新建委外收货', '../Trustee/NKDelegateDeliverCreate'],
      ],
      委外退货: [
        ['委外退货单', '../Trustee/NKDelegateExit'],
        ['选择通知单退货', '../Trustee/NKDelegateExitReferTrustBack'],
        ['新建委外退货', '../Trustee/NKDelegateExitCreate'],
      ],
    },
  },
]

/** The module whose entrances each user chooses. */
export const FAVOURITES = '0699'

const two = (number: number) => String(number).padStart(2, '0')

interface Group {
  module: string
  name: string
  id: string
  entrances: Entrance[]
}

const groups: Group[] = modules.flatMap(module =>
  Object.entries(module.groups).map(([name, entrances], place) => {
    const id = module.id + two(place + 1)
    return {
      module: module.id,
      name,
      id,
      entrances: entrances.map(([MenuEntranceName, MenuPage], number) => ({
        MenuEntranceID: id + two(number + 1),
        MenuEntranceName,
        MenuPage,
      })),
    }
  }),
)

export const entrances = groups.flatMap(group => group.entrances)

export const homeMenu = (): Row[] =>
  modules.map(({ id, name }) => ({ MenuModuleID: id, MenuModuleName: name, MenuPage: 'OldtwoHome' }))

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

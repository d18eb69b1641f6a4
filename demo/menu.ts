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
  {
    id: '0634',
    name: '车间库存',
    groups: {
      车间调拨: [
        ['车间调拨出库单', '../WorkShop/YZMoveOut'],
        ['新建车间调拨出库', '../WorkShop/YZMoveOutCreate'],
        ['车间调拨入库单', '../WorkShop/YZMoveIn'],
        ['选择出库单入库', '../WorkShop/YZMoveInReferMoveOut'],
        ['新建车间调拨入库', '../WorkShop/YZMoveInCreate'],
      ],
      车间入库: [
        ['车间入库单', '../WorkShop/YZWorkShopIn'],
        ['新建车间入库', '../WorkShop/YZWorkShopInCreate'],
        ['车间其他入库单', '../WorkShop/YZOtherIn'],
        ['新建车间其他入库', '../WorkShop/YZOtherInCreate'],
        ['车间期初单', '../WorkShop/YZBeginIn'],
        ['新建车间期初', '../WorkShop/YZBeginInCreate'],
      ],
      车间出库: [
        ['车间出库单', '../WorkShop/YZWorkShopOut'],
        ['新建车间出库', '../WorkShop/YZWorkShopOutCreate'],
        ['车间其他出库单', '../WorkShop/YZOtherOut'],
        ['新建车间其他出库', '../WorkShop/YZOtherOutCreate'],
        ['车间销售出库单', '../WorkShop/YZSellOut'],
        ['新建车间销售出库', '../WorkShop/YZSellOutCreate'],
      ],
      车间查询: [['车间收发汇总', '../WorkShop/YZInOutAccount']],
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

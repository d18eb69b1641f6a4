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
      受托入库: [
        ['受托入库单', '../Trustee/NKStockIn'],
        ['选择收料单入库', '../Trustee/NKStockInReferRewinding'],
        ['新建受托入库', '../Trustee/NKStockInCreate'],
      ],
      受托退货: [
        ['受托退货单', '../Trustee/NKStockExit'],
        ['选择通知单退货', '../Trustee/NKStockExitReferReturnNotify'],
        ['新建受托退货', '../Trustee/NKStockExitCreate'],
      ],
      生产: [
        ['生产入库单', '../Trustee/NKDeliveryIn'],
        ['选择申请单入库', '../Trustee/NKDeliveryInReferIngoing'],
        ['新建生产入库', '../Trustee/NKDeliveryInCreate'],
        ['生产领料单', '../Trustee/NKPickingOut'],
        ['选择申请单领料', '../Trustee/NKPickingOutReferPickApprise'],
        ['选择仓库领料单', '../Trustee/NKPickingOutReferPickingApply'],
        ['生产退料单', '../Trustee/NKPickingBack'],
        ['选择申请单退料', '../Trustee/NKPickingBackReferIngoing'],
        ['新建生产退料', '../Trustee/NKPickingBackCreate'],
      ],
      调拨: [
        ['调拨出库单', '../Trustee/NKMoveOut'],
        ['新建调拨出库', '../Trustee/NKMoveOutCreate'],
        ['调拨入库单', '../Trustee/NKMoveIn'],
        ['选择出库单入库', '../Trustee/NKMoveInReferMoveOut'],
      ],
      销售: [
        ['销售出库单', '../Trustee/NKSellOut'],
        ['选择发货单出库', '../Trustee/NKSellOutReferDelivery'],
        ['新建销售出库', '../Trustee/NKSellOutCreate'],
        ['销售退货单', '../Trustee/NKSellExit'],
        ['选择退货单退货', '../Trustee/NKSellExitReferSellOut'],
        ['新建销售退货', '../Trustee/NKSellExitCreate'],
      ],
      查询: [['受托库存查询', '../Trustee/NKInventory']],
      委外发料: [
        ['委外发料单', '../Trustee/NKDelegateOut'],
        ['选择通知单发料', '../Trustee/NKDelegateOutReferTrustSend'],
        ['新建委外发料', '../Trustee/NKDelegateOutCreate'],
      ],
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
  {
    id: '0641',
    name: '合同管理',
    groups: {
      采购与委外: [
        ['采购合同', '../Contract/LCBuyContract'],
        ['付款合同', '../Contract/LCPayContract'],
        ['委外合同', '../Contract/LCTrustContract'],
      ],
      销售与受托: [
        ['销售合同', '../Contract/LCSellContract'],
        ['收款合同', '../Contract/LCRecContract'],
        ['受托合同', '../Contract/LCEntrustContract'],
      ],
    },
  },
  {
    id: '0642',
    name: '审批中心',
    groups: {
      采购审批: [
        ['采购申请审批', '../approve/PHRequisite'],
        ['报价比较审批', '../approve/PHCompare'],
        ['询价比价审批', '../approve/PHParity'],
        ['采购订单审批', '../approve/PHBuyOrder'],
        ['付款申请审批', '../approve/PHPayingApply'],
      ],
      销售审批: [['销售订单审批', '../approve/PHSellOrder']],
      合同审批: [
        ['采购合同审批', '../approve/PHBuyContract'],
        ['付款合同审批', '../approve/PHPayContract'],
        ['委外合同审批', '../approve/PHTrustContract'],
        ['销售合同审批', '../approve/PHSellContract'],
        ['收款合同审批', '../approve/PHRecContract'],
        ['受托合同审批', '../approve/PHEntrustContract'],
        ['项目合同审批', '../approve/PHProjectContract'],
        ['合同补充协议审批', '../approve/PHAllContractSupplement'],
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

import type { Folder, Part } from './lib/pages'
import * as login from './shell/login'
import * as menu from './shell/menu'
import * as my from './shell/my'
import * as root from './shell/root'

/**
 * Every folder of pages, loaded when one of its pages first opens. Those of the shell, whose root is "", come
 * with the app: one file is here sooner than ten.
 */
export const folders: Record<string, () => Promise<Folder>> = {
  '': async () => root,
  login: async () => login,
  index: async () => menu,
  my: async () => my,
  system: () => import('./shell/system'),
  refer: async () => (await import('./refer')).pages,
  kit: () => import('./refer/goods/pages'),
  Trustee: () => import('./Trustee'),
  TrusteeBar: () => import('./TrusteeBar'),
  Contract: () => import('./Contract'),
  approve: () => import('./approve'),
  Production: () => import('./Production'),
  Purchase: () => import('./Purchase'),
  Sell: () => import('./Sell'),
  Accounts: () => import('./Accounts'),
  reimburse: () => import('./reimburse'),
  WareHouse: () => import('./WareHouse'),
  WareHouseBar: () => import('./WareHouseBar'),
  SFLC: () => import('./SFLC'),
  BarManage: () => import('./BarManage'),
  WorkShop: () => import('./WorkShop'),
}

/** What users call the module of a folder. */
export const modules: Record<string, string> = {
  Trustee: '受托库存',
  TrusteeBar: '受托扫码',
  Contract: '合同管理',
  approve: '审批中心',
  Production: '生产报工',
  Purchase: '采购管理',
  Sell: '销售管理',
  Accounts: '收付管理',
  reimburse: '费用报销',
  WareHouse: '仓库管理',
  WareHouseBar: '仓库扫码',
  SFLC: '中心调拨',
  BarManage: '包装条码',
  WorkShop: '车间库存',
}

/** Neither the scanner nor the terminals of the shop floor need anything of the office. */
export const parts: Part[] = [
  { folder: 'kit', pages: /^saoma/, load: () => import('./kit/scan/pages') },
  {
    folder: 'Production',
    pages: /^(saoma|SCDevice|SCPersonBinding|SCScan|SCUnbindBarBrush)/,
    load: () => import('./Production/terminal'),
  },
]

/** All there is to load, with the folder to which its pages belong. */
export const sources = [
  ...Object.entries(folders).map(([folder, load]) => ({ folder, load })),
  ...parts.map(({ folder, load }) => ({ folder, load })),
]

/** Second names under which some menus and pages know a page. */
export const aliases: Record<string, string> = {
  'TrusteeBar/NKDeliveryInReferIngoing---': 'TrusteeBar/NKDeliveryInReferIngoing',
  'TrusteeBar/NKPickingBackReferIngoing--': 'TrusteeBar/NKPickingBackReferIngoing',
  'WareHouseBar/KFDeliveryInReferIngoing------': 'WareHouseBar/KFDeliveryInReferIngoing',
  'WareHouseBar/KFPickingBackReferIngoing-----': 'WareHouseBar/KFPickingBackReferIngoing',
}

import {
  given,
  type BillLine,
  type LineAction,
  type LineLookUp,
  type PairRows,
  type Section,
  type SubListDefinition,
} from '../kit'

/** The goods of a bill, as they are shown. */

export const goodsName = '{MaterialName}（{MaterialCode}）'
/** Steel bars of ten sizes have one name. */
export const goodsAndSize = '{MaterialName} {SpeciModel}'

/** Goods as a bill shows them, numbered by one of their fields. */
export const shownGoods = (number: string, pairs: BillLine['pairs']): BillLine => ({
  number,
  title: goodsName,
  pairs,
})

/** All goods of a bill; `more` is what can be done with a line, or be looked up of it. */
export const goodsSection = (
  number: string,
  pairs: BillLine['pairs'],
  { action, ...more }: Partial<BillLine> & { action?: LineAction } = {},
): Section => ({
  title: '货品信息',
  table: 'SubTable',
  always: true,
  line: { ...shownGoods(number, pairs), ...more },
  action,
})

/** Where the goods of a shown line lie and how long they keep, as far as that is noted. */
export const placeAndDates: PairRows = [
  { 货位: given('IsExistLocation', 'LocationName') },
  {
    生产日期: given('IsGuaranteePeriod', 'ProductDate'),
    失效日期: given('IsGuaranteePeriod', 'InvalidityDate'),
  },
]

/** What lies in which warehouse of a line's goods. */
export const stockOf = (controller: string): LineLookUp => ({
  label: '库存信息',
  path: controller + '/InventoryQuery',
  by: ['MatInCode', 'CompanyID'],
  table: 'InventorylTable',
  text: '仓库 {WareHouseName}-{WareHouseCode}，当前库存 {NowQuantity}{UnitName}',
  none: '暂无库存',
})

/** The goods of a document that may be cited, below its row. */
export const goodsOf = (path: string): SubListDefinition => ({
  label: '货品',
  path,
  table: 'ReturnTable',
  text: 'ReferSubMaterialInfo',
})

/** The goods of a bill, below its row. */
export const overviewOf = (path: string): SubListDefinition => ({
  label: '货品信息',
  path,
  table: 'OverviewDetailTable',
  text: 'OverviewDetail',
})

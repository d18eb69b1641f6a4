import { amount, blankAtFirst, list } from '../kit'
import * as by from './filters'
import { goodsAndSize } from './goods'

/** What is in stock, lot by lot. The filters are sent as one blank each until they are applied. */
export const stockQuery = (title: string, controller: string) =>
  list({
    title,
    path: controller + '/getList',
    filters: blankAtFirst(by.wareHouse, by.materialSort, by.material),
    row: {
      title: goodsAndSize,
      pairs: {
        数量: amount('{NowQuantity|Quantity} {UnitName}'),
        编码: 'MaterialCode',
        件数: 'VisualUnitQuantity',
        货品特征: 'MaterialCharacter',
        批号: 'ProductNumber',
        失效日期: 'InvalidityDate',
        仓库: 'WareHouseName',
        货位: 'LocationName',
      },
    },
    totals: { 合计: 'numberTotal' },
  })

import { list, blankAtFirst } from '../kit'
import * as by from '../bills/filters'

/** What is in stock of entrusted goods. The filters are sent as one blank each until they are applied. */
export const NKInventory = list({
  title: '受托库存查询',
  path: '/NKInventory/getList',
  filters: blankAtFirst(by.wareHouse, by.materialSort, by.material),
  id: 'MatInCode',
  row: {
    title: 'MaterialName',
    pairs: {
      编码: 'MaterialCode',
      规格型号: 'SpeciModel',
      数量: '{Quantity} {UnitName}',
      件数: 'VisualUnitQuantity',
      仓库: 'WareHouseName',
      库位: 'LocationName',
      批号: 'ProductNumber',
    },
  },
  totals: { 合计: 'numberTotal' },
})

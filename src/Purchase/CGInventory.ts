import { about, amount, fromMaster, list, blankAtFirst } from '../kit'
import { company } from '../bills/bill'
import { goodsAndSize } from '../bills/goods'
import { goodsFilters } from '../bills/office'

/** What lies in the warehouses. */
export const CGInventory = list({
  title: '货品库存记录',
  path: '/CGInventory/getList',
  filters: blankAtFirst(company, fromMaster('WareHouse', '仓库'), ...goodsFilters),
  sends: ['WareHouseCode', ...goodsFilters.map(({ key }) => key), 'uuid', 'CompanyID'],
  row: {
    title: '{RowNumberID} 货品编号—{MaterialCode}',
    pairs: {
      货品名称: about(goodsAndSize),
      数量: amount('{NowQuantity} {UnitName}'),
      仓库: 'WareHouseName',
      货品属性: 'MaterialCharacter',
      批号: 'ProductNumber',
    },
    more: { 分类编码: 'MaterialSortCode', 分类名称: 'MaterialSortName', 公司机构: 'CompanyName' },
  },
  sums: { 数量合计: 'NowQuantity' },
})

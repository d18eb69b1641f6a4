import type { Module } from '../firm.ts'
import * as customers from './sell/customers.ts'
import { recentPrices } from './sell/prices.ts'
import { queries } from './sell/queries.ts'
import { sales } from './sell/sales.ts'

/** What customers are offered and sold. */
export const sell: Module = {
  id: '0603',
  name: '销售管理',
  folder: 'Sell',
  menu: {
    客户: { 客户档案: 'CRCustomer', 新建客户: 'CRCustomerCreate', 客户跟进: 'CRCustomerTouch' },
    报价与订单: {
      销售报价: 'XSQuote',
      新建销售报价: 'XSQuoteCreate',
      选择报价订货: 'XSSellOrderReferQuote',
      选择合同订货: 'XSSellOrderReferContract',
      销售订单: 'XSSellOrder',
    },
    送货与出库: {
      选择订单送货: 'XSDeliveryReferOrder',
      销售送货: 'XSDelivery',
      销售出库记录: 'XSSellOut',
    },
    退货: {
      选择订单退货: 'XSRejectReferOrder',
      选择送货退货: 'XSRejectReferDelivery',
      销售退货: 'XSReject',
      选择退货退回: 'XSReturningReferReject',
      销售退回: 'XSReturning',
      选择退回卸货: 'XSUnloadingReferReturning',
      退货卸货: 'XSUnloading',
      销售退库记录: 'XSSellExit',
    },
    销售查询: { 货品供应状况: 'XSMaterialStatus', 客户余额: 'XSCustomerBalance' },
  },
  bills: { ...sales },
  lists: customers.customerLists,
  calls: { '/XSQuote/RecentQuery': recentPrices, ...customers.calls, ...queries },
}

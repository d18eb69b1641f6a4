import { Refusal, text, type Answer, type Row } from '../answers.ts'
import { goods, sold } from '../bills/shapes.ts'
import { goodsOf, itemOf } from '../masters.ts'
import { packagesOf } from '../packages.ts'
import type { Module } from './index.ts'
import * as customers from './sell/customers.ts'
import { queries } from './sell/queries.ts'

/** What goods cost a customer of late, and how much of them there is; asked for all lines at once. */
function recentPrices({ BaccCode, PersonCode, MatInCode }: Row): Answer {
  if (!itemOf('BaccCode', BaccCode)) throw new Refusal('请先选择客户')
  if (!itemOf('PersonCode', PersonCode)) throw new Refusal('请先选择经办人')
  const { data } = JSON.parse(text(MatInCode)) as { data: Row[] }
  const AvailableSellPriceTable = data.map(({ iRowNumber, MaterialPropertyCode }) => {
    const { name, more } = goodsOf(MaterialPropertyCode) ?? {}
    if (!more) throw new Refusal(`第${text(iRowNumber)}行：货品“${text(MaterialPropertyCode)}”不存在`)
    const price = Number(more.InTaxPrice)
    // Customers of long standing pay less.
    const standard = text(BaccCode) < 'K0008' ? price * 0.95 : price
    const stock = packagesOf(text(more.MatInCode)).reduce((sum, { quantity }) => sum + quantity, 0)
    return {
      MatInCode: text(more.MatInCode).padEnd(20),
      MaterialName: name,
      AvailableStock: stock,
      InPurchaseQuantity: stock / 2,
      RecentQuotePrice: price.toFixed(4),
      RecentSellPrice: (price * 0.98).toFixed(4),
      StandardSellingPrice: standard.toFixed(4),
    }
  })
  return { code: 200, data: { AvailableSellPriceTable } }
}

/** What customers are offered and sold. */
export const sell: Module = {
  id: '0603',
  name: '销售管理',
  folder: 'Sell',
  menu: {
    客户: { 客户档案: 'CRCustomer', 新建客户: 'CRCustomerCreate', 客户跟进: 'CRCustomerTouch' },
    销售报价: { 新建销售报价: 'XSQuoteCreate' },
    销售查询: { 货品供应状况: 'XSMaterialStatus', 客户余额: 'XSCustomerBalance' },
  },
  bills: {
    XSQuote: {
      title: '销售报价单',
      prefix: 'XSBJ',
      id: 'QuoteMainID',
      number: 'QuoteCode',
      status: 'Quote',
      states: { '01': '待提交', '02': '已提交', '03': '已订货', '04': '已关闭' },
      partners: 'Customer',
      header: `DeptCode PersonCode BusinessTypeID CompanyID BaccCode SellTypeCode DeliveryModeCode PaymentTermCode
        TransferWayCode DeadlineDate Remark ContactPerson TelephoneCode MobileTeleCode PostCode PostAddress Fax Email
        DeliveryContactPerson DeliveryTelephoneCode DeliveryMobileTeleCode DeliveryAddress`,
      required: `DeptCode PersonCode BusinessTypeID CompanyID BaccCode SellTypeCode DeliveryModeCode DeadlineDate`,
      tables: goods('QuoteSubID', 'Quantity', {
        ...sold,
        goods: 'MaterialPropertyCode',
        fields: 'SellingPrice FavorableRate DeliveryDays',
      }),
    },
  },
  texts: {
    DeliveryContactPerson: ['姜经理', '佟先生', '冉小姐'],
    DeliveryAddress: ['青岛市工业园区8号3号门', '沈阳市铁西区重工街21号'],
  },
  lists: customers.customerLists,
  calls: { '/XSQuote/RecentQuery': recentPrices, ...customers.calls, ...queries },
}

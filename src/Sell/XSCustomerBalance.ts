import { blankAtFirst, fromMaster, list, period, strong } from '../kit'
import { company, unit } from '../bills/stock'
import { customer } from './sales'

/** What customers owe the firm. */
export const XSCustomerBalance = list({
  title: '客户余额记录',
  path: '/XSCustomerBalance/getList',
  filters: [...period('业务日期'), customer, fromMaster('Person', '业务员'), unit, ...blankAtFirst(company)],
  sends: ['PersonCode', 'billDateStart', 'billDateEnd', 'BaccCode', 'BusinessTypeID', 'CompanyID'],
  id: 'RowNumberID',
  row: {
    title: '{RowNumberID} {BaccName}',
    pairs: [
      { 客户编码: 'BaccCode' },
      { 业务员: 'CountermanName', 公司机构: 'CompanyName' },
      { 业务单元: 'BusinessTypeName' },
      { 期初余额: 'StartMoney', 应收金额: 'ReceivableMoney' },
      { 收款金额: 'InceptMoney', 抹零金额: 'EffaceMoney' },
      { 冲销金额: 'HedgingMoney', 期末结余: 'EndMoney' },
    ],
    more: [
      { 确认应收: strong('DyeingReceivableMoney'), 暂估应收: strong('EstimateMoney') },
      { 预收金额: strong('DyeingInceptMoney'), 逾期应收: strong('DyeingOverdueMoney') },
    ],
  },
})

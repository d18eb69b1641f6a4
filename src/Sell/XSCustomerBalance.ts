import { amount, asideIfNone, blankAtFirst, fromMaster, list, period } from '../kit'
import { company, unit } from '../bills/bill'
import { branch } from '../bills/office'
import { customer } from './sales'

/** What customers owe the firm. */
export const XSCustomerBalance = list({
  title: '客户余额记录',
  path: '/XSCustomerBalance/getList',
  filters: [...period('业务日期'), customer, fromMaster('Person', '业务员'), unit, ...blankAtFirst(company)],
  sends: ['PersonCode', 'billDateStart', 'billDateEnd', 'BaccCode', 'BusinessTypeID', 'CompanyID'],
  row: {
    title: '{RowNumberID} {BaccName}',
    pairs: {
      期末结余: amount('EndMoney'),
      逾期应收: asideIfNone('DyeingOverdueMoney'),
      确认应收: asideIfNone('DyeingReceivableMoney'),
      暂估应收: asideIfNone('EstimateMoney'),
      预收金额: asideIfNone('DyeingInceptMoney'),
      业务员: 'CountermanName',
      ...branch,
    },
    more: {
      期初余额: 'StartMoney',
      应收金额: 'ReceivableMoney',
      收款金额: 'InceptMoney',
      抹零金额: 'EffaceMoney',
      冲销金额: 'HedgingMoney',
      客户编码: 'BaccCode',
    },
  },
})

import { amount, asideIfNone, blankAtFirst, fromMaster, list, period } from '../kit'
import { company, unit } from '../bills/bill'
import { branch } from '../bills/office'
import { supplier } from './purchases'

/** What the firm owes its suppliers. */
export const CGSupplierBalance = list({
  title: '供应商余额记录',
  path: '/CGSupplierBalance/getList',
  filters: [...period('业务日期'), unit, ...blankAtFirst(company), fromMaster('Person', '业务员'), supplier],
  sends: [
    'PersonCode',
    'billDateStart',
    'billDateEnd',
    'BaccCode',
    'uuid',
    'unitType',
    'BusinessTypeID',
    'CompanyID',
  ],
  row: {
    title: '{RowNumberID} {BaccName}',
    pairs: {
      期末结余: amount('EndMoney'),
      逾期应付: asideIfNone('DyeingOverdueMoney'),
      确认应付: asideIfNone('DyeingPayablesMoney'),
      暂估应付: asideIfNone('EstimateMoney'),
      预付金额: asideIfNone('DyeingPaymentMoney'),
      业务员名称: 'CountermanName',
      ...branch,
    },
    more: {
      期初余额: 'StartMoney',
      应付金额: 'PayablesMoney',
      付款金额: 'PaymentMoney',
      抹零金额: 'EffaceMoney',
      冲销金额: 'HedgingMoney',
      单位编码: 'BaccCode',
      业务员编号: 'CountermanCode',
    },
  },
})

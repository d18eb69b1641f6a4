import { typed } from '../kit'
import * as by from '../bills/filters'

/** Requests of production to take goods into a warehouse: receipts and picking returns cite them. */
export const productionRequests = (page: string) => ({
  title: '选择入库申请单',
  action: '/ReferIngoing',
  filters: [by.dept, ...by.date, by.material, by.materialSort, by.task, typed('IngoingCode', '入库申请单号')],
  id: 'IngoingMainID',
  number: 'IngoingCode',
  shows: { 日期: 'BillDate', 生产车间: 'DeptName', 生产任务单号: 'PRCTaskCode' },
  cites: { page, code: '1' },
})

import { looked, typed } from '../kit'
import * as by from '../bills/filters'
import { internalHeader, operationType, storedInternalLines } from '../bills/internal'
import { cited, more, outQuantity, project, references, threeTabs, wareHouse } from '../bills/stock'
import { stockBill } from '../bills/stockBill'

const type = operationType('NKPickingOut')

/** Entrusted goods that production fetches from a warehouse, always from a request or an application. */
const bill = stockBill({
  name: '生产领料',
  controller: '/NKPickingOut',
  status: 'PickingOut',
  tabs: threeTabs,
  shows: {
    日期: 'BillDate',
    业务类型: 'OperationTypeName',
    仓库: 'WareHouseName',
    领料部门: 'DeptName',
    领料员: 'CountermanName',
  },
  header: internalHeader(
    { dept: '领料部门', counterman: '领料员' },
    wareHouse,
    type,
    ...more(project, cited),
  ),
  lines: storedInternalLines(outQuantity, references('AddInOut', 'PickApprise', 'PickingApply')),
  checks: {
    DeptCode: '请填写领料部门',
    CountermanCode: '请填写领料员',
    WareHouseCode: '请填写仓库',
    OperationTypeCode: '请填写业务类型',
  },
})

export const NKPickingOut = bill.list({
  details: 'NKPickingOutDetails',
  filters: [...by.date, by.number, by.person, by.dept, type, by.wareHouse],
})

export const NKPickingOutDetails = bill.details({ update: 'NKPickingOutUpdate' })

export const NKPickingOutReferPickApprise = bill.refer({
  title: '选择领料申请单',
  action: '/ReferPickApprise',
  filters: [
    by.dept,
    ...by.date,
    by.material,
    by.materialSort,
    by.wareHouse,
    by.task,
    looked('PickingType', '领料类型', 'PickingType'),
    typed('PickAppriseCode', '领料申请单号'),
  ],
  id: 'PickAppriseMainID',
  number: 'PickAppriseCode',
  shows: { 日期: 'BillDate', 部门: 'DeptName', 领料类型: 'PickingTypeName', 生产任务单号: 'PRCTaskCode' },
  cites: { page: 'NKPickingOutCiteCreate', code: '3' },
})

export const NKPickingOutReferPickingApply = bill.refer({
  title: '选择仓库领料单',
  action: '/ReferPickingApply',
  filters: [
    by.dept,
    ...by.date,
    by.material,
    by.materialSort,
    by.wareHouse,
    typed('PickingApplyCode', '仓库领料单号'),
  ],
  id: 'PickingApplyMainID',
  number: 'PickingApplyCode',
  shows: { 日期: 'BillDate', 部门: 'DeptName', 仓库: 'WareHouseName' },
  cites: { page: 'NKPickingOutCiteCreate', code: '1' },
})

export const NKPickingOutCiteCreate = bill.cite({
  1: '/PickingApplyCreate',
  2: '/StockInCreate',
  3: '/PickAppriseCreate',
})

export const NKPickingOutUpdate = bill.update()

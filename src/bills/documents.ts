import { details, looked, typed, type BillAction } from '../kit'
import * as by from './filters'
import { transferCard } from './internal'
import { makers } from './stock'

/** Documents that stock bills cite, by whatever controller they are listed; `page` makes a bill of one. */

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

/** A request can also be accepted as it is, from its row or from a page of its own. */
export function acceptedRequests(controller: string) {
  const accept = { label: '接收', path: controller + '/Accept', done: '接收成功!' }
  const acceptOnce: BillAction = { ...accept, when: () => true, then: 'once' }
  return {
    refer: (page: string, details: string) => ({
      ...productionRequests(page),
      rowActions: [accept],
      opens: { page: details, extras: ['IngoingMainID'] },
    }),

    details: () =>
      details({
        title: '入库申请单详情',
        id: 'IngoingMainID',
        load: controller + '/getIngoingOne',
        header: {
          入库申请单号: 'IngoingCode',
          日期: 'BillDate',
          生产车间: 'DeptName',
          生产任务单号: 'PRCTaskCode',
          仓库: 'WareHouseName',
          备注: 'Remark',
          ...makers,
        },
        sections: [
          {
            title: '货品',
            table: 'SubTable',
            always: true,
            line: {
              title: 'MaterialName',
              pairs: {
                编码: 'MaterialCode',
                规格型号: 'SpeciModel',
                数量: '{OutQuantity} {UnitName}',
                净重: 'NetWeightQuantity',
              },
            },
          },
        ],
        totals: { table: 'SubTable', of: { 数量: 'OutQuantity', 净重: 'NetWeightQuantity' } },
        actions: [acceptOnce],
      }),
  }
}

/** Transfers that have left a warehouse, and are still to arrive in another. */
export const transferIssues = (page: string) => ({
  title: '选择调拨出库单',
  action: '/ReferMoveOut',
  filters: [by.dept, ...by.date, by.material, by.materialSort, by.outOf, by.number, by.into],
  id: 'InOutMainID',
  number: 'InOutCode',
  shows: transferCard,
  cites: { page, code: '1' },
})

/** What production asks a warehouse for. */
export const pickingRequests = (page: string) => ({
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
  cites: { page, code: '3' },
})

export const pickingApplications = (page: string) => ({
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
  cites: { page, code: '1' },
})

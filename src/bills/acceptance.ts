import { details, type BillAction } from '../kit'
import { productionRequests } from './documents'
import { makers } from './stock'

/** Requests of production that can also be accepted as they are, from their row or from a page of their own. */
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

/*
 * Supplies what a list and a details page need to let the user accept a document. `acceptance`
 * makes both halves from one path and one id field, so that the row and the page call the same
 * action. `acceptedRequests` applies it to production requests, adding the list's definition and
 * the content of the page.
 */
import { details, type Action, type BillAction, type DetailsDefinition } from '../kit'
import { makers } from './bill'
import { productionRequests, taskOf } from './documents'

/** Documents that can be accepted as they are, from their row or from a page of their own. */
export function acceptance(path: string, id: string) {
  const accept: Action = { label: '接收', path, done: '接收成功!' }
  // The page's button is the row's action with two more settings: it is offered whatever the
  // document holds, and `then` is 'once'.
  const acceptOnce: BillAction = { ...accept, when: () => true, then: 'once' }
  // Spread after the document in `details`, so a `kind` that a document brings gives way to this
  // path.
  const named = { id, kind: path }
  return {
    rows: (page: string) => ({ ...named, rowActions: [accept], opens: { page, extras: [id] } }),
    details: (document: Omit<DetailsDefinition, 'id' | 'actions'>) =>
      details({ ...document, ...named, actions: [acceptOnce] }),
  }
}

/** Requests of production, of which a bill can also be made otherwise. */
export function acceptedRequests(controller: string) {
  const accepted = acceptance(controller + '/Accept', 'IngoingMainID')
  // A controller '/X' makes the path '/X/Accept'. In `listed` the result is spread after
  // productionRequests, so its row actions and its way of opening a row win.
  return {
    /** `details` is the page of a single one. */
    listed: (details: string) => ({ ...productionRequests, ...accepted.rows(details) }),

    details: () =>
      accepted.details({
        title: '产入申请单详情',
        load: controller + '/getIngoingOne',
        header: {
          产入申请单号: 'IngoingCode',
          单据日期: 'BillDate',
          生产车间: 'DeptName',
          生产任务单号: taskOf,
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
                货品特征: 'MaterialCharacter',
                批号: 'ProductNumber',
                数量: '{OutQuantity} {UnitName}',
                净重: 'NetWeightQuantity',
                生产日期: 'ProductDate',
                失效日期: 'InvalidityDate',
                货位: 'LocationName',
                备注: 'RemarkSub',
              },
            },
          },
        ],
        totals: { table: 'SubTable', of: { 数量: 'OutQuantity', 净重: 'NetWeightQuantity' } },
      }),
  }
}

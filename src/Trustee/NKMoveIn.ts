import * as by from '../bills/filters'
import { transferIssues } from '../bills/documents'
import { internalHeader, into, operationType, outOf, transfer } from '../bills/internal'
import { moveIn } from '../bills/moving'
import { cited, fourTabs, more } from '../bills/stock'
import { stockBill } from '../bills/stockBill'

/** Entrusted goods that arrive from another warehouse. */
const bill = stockBill({ ...moveIn, controller: '/NKMoveIn', tabs: fourTabs })

export const NKMoveIn = bill.list({
  details: 'NKMoveInDetails',
  filters: [...by.date, by.number, by.person, by.dept, by.outOf],
})

export const NKMoveInDetails = bill.details({ update: 'NKMoveInUpdate' })

export const NKMoveInReferMoveOut = bill.refer(transferIssues('NKMoveInCiteCreate'))

export const NKMoveInCiteCreate = bill.cite(
  { 1: '/MoveOutCreate' },
  {
    header: internalHeader(transfer, outOf, operationType('NKMoveIn'), into, ...more(cited)),
    checks: {
      DeptCode: '请填写部门',
      CountermanCode: '请填写经办人',
      PersonCode: '请填写库管员',
      WareHouseCode: '请填写调出仓库',
      AimWareHouseCode: '请填写调入仓库',
    },
  },
)

export const NKMoveInUpdate = bill.update()

import { about, labelled } from '../kit'
import type { Roles } from './internal'

/** What tells a stock bill from others of its kind, in lists and first on its own page: by that it is looked for. */

/** A bill with another party. */
export const partyCard = (party: string, { name = 'BaccName', dept = '部门' } = {}) => ({
  单据日期: 'BillDate',
  [party]: about(name),
  [dept]: 'DeptName',
  库管员: 'PersonName',
  仓库: 'WareHouseName',
})

/** A bill with production: the workshop. */
export const workshopCard = ({ dept, counterman }: Roles) => ({
  单据日期: 'BillDate',
  业务类型: 'OperationTypeName',
  [dept]: about('DeptName'),
  [counterman]: labelled('CountermanName'),
  库管员: labelled('PersonName'),
  仓库: 'WareHouseName',
})

/** A transfer: both warehouses. */
export const transferCard = {
  单据日期: 'BillDate',
  调出仓库: about('WareHouseName'),
  调入仓库: about('AimWareHouseName'),
  部门: 'DeptName',
  库管员: 'PersonName',
}

/** A transfer that somebody has applied for. */
export const applicationCard = {
  单据日期: 'BillDate',
  调出仓库: about('WareHouseName'),
  调入仓库: about('AimWareHouseName'),
  申请部门: 'DeptName',
  申请人: 'PersonName',
}

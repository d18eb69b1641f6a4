/*
 * Sets up the pages for applications for material, where the sending warehouse is chosen once in
 * the header. The visible field keeps the key WareHouseCode and is itself not sent; sameAs repeats
 * its code as SendWareHouseCode, which is what the server gets. On update, bySender finds that
 * code in the stored bill.
 */
import {
  about,
  byToday,
  carried,
  dated,
  headerBesideLines,
  remark,
  required,
  sameAs,
  shown,
  unsent,
  type Field,
  type Source,
} from '../kit'
import { pickingApplication as application } from '../bills/applications'
import { itsCompany, more, unit } from '../bills/bill'
import * as by from '../bills/filters'
import { generation, project, wareHouse } from '../bills/header'
import { stockBill } from '../bills/stockBill'
import { isBlank } from '../lib/numbers'

/** The lines know the warehouse, the header calls it so. */
const sender = { ...wareHouse, name: 'SendWareHouseName' } satisfies Field

/** A bill may tell the sender's name alone; then its first line knows the code. */
const bySender: Source = ({ document: { MainTable, SubTable } = {} }) =>
  [MainTable?.[0]?.SendWareHouseCode, SubTable?.[0]?.WareHouseCode].find(code => !isBlank(code))

const bill = stockBill({
  ...application.bill,
  controller: '/KFPickingApply',
  shows: {
    单据日期: 'BillDate',
    部门: about('DeptName'),
    经办人: 'PersonName',
    业务单元: 'BusinessTypeName',
    仓库: sender.name,
  },
  header: [
    ...carried('PickingApplyMainID'),
    shown('PickingApplyCode', '单据号'),
    dated('BillDate', '单据日期', 'never empty'),
    ...more(generation),
    itsCompany,
    unit,
    by.dept,
    application.person,
    ...unsent(sender),
    sameAs('SendWareHouseCode', sender),
    ...more(project),
    remark('Remark', '备注'),
  ],
  checks: { BusinessTypeID: required, ...application.bill.checks },
  body: headerBesideLines,
})

export const KFPickingApply = bill.list(application.list)

export const KFPickingApplyDetails = bill.details(application.details)

export const KFPickingApplyCreate = bill.create({ draft: 'Pickinglsshuju', lines: application.newLines })

/**
 * The header's code wins, and the first line counts if that is blank. A header with ' ' and a
 * first line from W1 give W1; a header with W1 and a first line from W2 stay with W1. If both are
 * blank, nothing is found.
 */
export const KFPickingApplyUpdate = bill.update({ sources: { ...byToday, WareHouseCode: bySender } })

/*
 * Builds the list, details, create and update pages for transfer applications from shared
 * application settings, adding the controller and the draft name.
 */
import { transferApplication as application } from '../bills/applications'
import { stockBill } from '../bills/stockBill'

const bill = stockBill({ ...application.bill, controller: '/KFApplyMove' })

export const KFApplyMove = bill.list(application.list)

export const KFApplyMoveDetails = bill.details(application.details)

export const KFApplyMoveCreate = bill.create({ draft: 'Movelsshuju' })

export const KFApplyMoveUpdate = bill.update()

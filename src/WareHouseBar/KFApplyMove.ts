import { mapAndLines } from '../kit'
import { transferApplication as application } from '../bills/applications'
import { scannedBill } from '../bills/scannedBill'

/** Somebody scans what is wanted in another warehouse, and corrects it by typing. */
const bill = scannedBill({ ...application.bill, controller: '/BarKFApplyMove', body: mapAndLines })

export const KFApplyMove = bill.list(application.list)
export const KFApplyMoveDetails = bill.details(application.details)
export const KFApplyMoveBarCreate = bill.scan(application.scan)
export const KFApplyMoveUpdate = bill.update()

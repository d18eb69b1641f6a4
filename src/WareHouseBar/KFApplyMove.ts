import { mapAndLines } from '../kit'
import {
  scannedApplication,
  transferApplication,
  transferApplicationsFound,
  transferApplicationTold,
} from '../bills/applications'
import { scannedBill } from '../bills/scannedBill'

/** Somebody scans what is wanted in another warehouse, and corrects it by typing. */
const bill = scannedBill({ ...transferApplication, controller: '/BarKFApplyMove', body: mapAndLines })

export const KFApplyMove = bill.list(transferApplicationsFound)
export const KFApplyMoveDetails = bill.details(transferApplicationTold)
export const KFApplyMoveBarCreate = bill.scan(scannedApplication)
export const KFApplyMoveUpdate = bill.update()

import {
  transferApplication,
  transferApplicationsFound,
  transferApplicationTold,
} from '../bills/applications'
import { stockBill } from '../bills/stockBill'

const bill = stockBill({ ...transferApplication, controller: '/KFApplyMove' })

export const KFApplyMove = bill.list(transferApplicationsFound)

export const KFApplyMoveDetails = bill.details(transferApplicationTold)

export const KFApplyMoveCreate = bill.create('Movelsshuju')

export const KFApplyMoveUpdate = bill.update()

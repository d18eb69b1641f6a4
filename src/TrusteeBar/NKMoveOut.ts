/*
 * Derives the list, details and scanning pages from one scannedBill, while the update page is a
 * correction built separately on the same controller.
 */
import { into } from '../bills/internal'
import { asEntrusted, bothWarehouses, moveOut } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'
import { correction } from '../bills/stockBill'
import { entrustedTransferHeader, ofCustomer, transferChecks, transferFilters } from './moving'

const controller = '/BarNKMoveOut'

/** Entrusted goods that leave one warehouse for another. They are scanned once, and corrected by typing. */
const bill = scannedBill({
  ...ofCustomer(moveOut),
  controller,
  billCode: 'NK41',
  header: entrustedTransferHeader('NK41'),
  checks: transferChecks,
})

/**
 * The destination is added to the shared transfer filters for this list.
 */
export const NKMoveOut = bill.list({ details: 'NKMoveOutDetails', filters: [...transferFilters, into] })
/**
 * A single update page is named, as there is no citing page that could take a correction.
 */
export const NKMoveOutDetails = bill.details({ update: 'NKMoveOutUpdate' })
export const NKMoveOutBarCreate = bill.scan(bothWarehouses)
export const NKMoveOutUpdate = correction({ ...asEntrusted(moveOut), controller })

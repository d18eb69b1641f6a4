/** Transfers between the production centres of a group. */
export * from './SNTransferIn'
export * from './SNTransferOut'

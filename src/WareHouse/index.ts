/** The firm's own warehouse, by hand. */
export * from './KFDelegateDeliver'
export * from './KFDelegateExit'
export * from './KFDelegateOut'
export * from './KFStockIn'

/** The firm's own warehouse, by hand. */
export * from './KFDelegateDeliver'
export * from './KFDelegateExit'
export * from './KFDelegateOut'
export * from './KFSellExit'
export * from './KFSellOut'
export * from './KFStockExit'
export * from './KFStockIn'

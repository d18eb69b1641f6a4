/** The firm's own warehouse, by hand. */
export * from './KFSellExit'
export * from './KFSellOut'
export * from './KFStockExit'
export * from './KFStockIn'

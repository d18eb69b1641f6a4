/** The firm's own warehouse, by hand. */
export * from './KFStockIn'

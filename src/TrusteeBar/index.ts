/** Entrusted stock with the scanner in hand. Its pages are called like those of `Trustee`, and are others. */
export * from './NKDelegateDeliver'
export * from './NKDelegateExit'
export * from './NKDelegateOut'
export * from './NKStockExit'
export * from './NKStockIn'

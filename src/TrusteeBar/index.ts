/** Entrusted stock with the scanner in hand. Its pages are called like those of `Trustee`, and are others. */
export * from './NKStockExit'
export * from './NKStockIn'

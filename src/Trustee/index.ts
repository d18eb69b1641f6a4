/** Entrusted stock: goods that customers have entrusted to the firm. */
export * from './NKDelegateDeliver'
export * from './NKDelegateExit'

/** Contracts of the firm, from their draft to their end. */
export * from './LCBuyContract'
export * from './LCEntrustContract'
export * from './LCPayContract'
export * from './LCRecContract'
export * from './LCSellContract'
export * from './LCTrustContract'

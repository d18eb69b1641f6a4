/** The desk of an approver: documents of every kind that wait for a decision. */
export * from './contracts'
export * from './orders'
export * from './payments'
export * from './prices'
export * from './requisitions'
export * from './supplements'

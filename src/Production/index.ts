/** What the workshops make: from the plan to the finished goods. */
export * from './SCTaskVerify'
export * from './terminal'

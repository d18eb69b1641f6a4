/** What the workshops make: from the plan to the finished goods. */
export * from './SCIndividYielding'
export * from './SCTaskAssign'
export * from './SCTaskIndivid'
export * from './SCTaskVerify'
export * from './SCTeamYielding'

/** What the workshops make: from the plan to the finished goods. */
export * from './SCBookYielding'
export * from './SCPRCOrder'
export * from './SCPRCTask'
export * from './SCSimpleYielding'
export * from './SCSimplifyTask'
export * from './SCTaskVerify'

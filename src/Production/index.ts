/** What the workshops make: from the plan to the finished goods. */
export * from './SCSingleYielding'
export * from './SCTaskOutput'
export * from './SCTaskVerify'
export * from './SCPickApprise'
export * from './SCDeliveryOut'
export * from './SCSimplifyOut'

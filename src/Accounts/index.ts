/** The firm's money: what it receives, what it pays, and what it is asked to pay. */
export * from './HPIncept'
export * from './HPPayment'
export * from './HPPayingApply'

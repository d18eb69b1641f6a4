import ReportsPage from './ReportsPage.vue'
import StationPage from './StationPage.vue'

/** The phone as a terminal of the shop floor. */
export { SCDeviceBinding, SCDeviceRegister } from './devices'
export { SCPersonBinding, SCPersonBindingEdit } from './people'
export { SCScanPRCTaskUpdate, SCScanROSTaskUpdate } from './entries'
export { saoma, saoma2 } from './cameras'

export const SCScanYielding = { component: ReportsPage }
export const SCUnbindBarBrush = { component: StationPage }

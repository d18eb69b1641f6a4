import QueuePage from './QueuePage.vue'
import StationPage from './StationPage.vue'

/** The phone as a terminal of the shop floor. */
export { SCDeviceBinding, SCDeviceRegister } from './devices'
export { SCPersonBinding, SCPersonBindingEdit } from './people'
export { SCScanPRCTaskUpdate, SCScanROSTaskUpdate } from './entries'
export { saoma, saoma2 } from './cameras'

export const SCScanYielding = { component: QueuePage }
export const SCUnbindBarBrush = { component: StationPage }

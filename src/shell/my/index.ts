/*
 * Wraps three Vue components as page entries holding just their component.
 */
import Password from './Password.vue'
import Settings from './Settings.vue'
import User from './User.vue'

export const user = { component: User }
export const set = { component: Settings }
export const setPwd = { component: Password }

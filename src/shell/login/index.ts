/*
 * Wraps the login component in a page record without a definition.
 */
import Login from './Login.vue'

export const login = { component: Login }

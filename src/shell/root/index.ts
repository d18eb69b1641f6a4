/*
 * Wraps the Main and Hello components as page entries.
 */
import Hello from './Hello.vue'
import Main from './Main.vue'

export const main = { component: Main }
export const hello = { component: Hello }

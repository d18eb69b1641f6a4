/*
 * Wraps the Hello component as a page entry, nothing more.
 */
import Hello from './Hello.vue'
export const hello = { component: Hello }

/*
 * Wraps the Update component, the page for a major step.
 */
import Update from './Update.vue'

export const appUpdate = { component: Update }

/*
 * Pairs a terminal definition with one shared Vue component to form a page.
 */
import type { Page } from '../../lib/pages'
import type { TerminalDefinition } from './definition'
import TerminalPage from './TerminalPage.vue'

export const terminalPage = (definition: TerminalDefinition): Page<TerminalDefinition> => ({
  component: TerminalPage,
  definition,
})

import type { Action, Pairs } from '../../kit'
import type { Page } from '../../lib/pages'
import type { Row } from '../../lib/server'
import type { Terminal } from './calls'
import TerminalPage from './TerminalPage.vue'

/** What the user can do: open a page, fill in a form, or have the server do something to the terminal. */
export type TerminalAction = { label: string; when: (told: Terminal) => boolean } & (
  | { opens: string; extras: Row }
  | { fills: (terminal: Row) => Page }
  | Pick<Action, 'path' | 'confirm' | 'done' | 'kind'>
)

/** A page about the phone as a terminal. */
export interface TerminalDefinition {
  title: string
  load: string
  /** The terminal is shown once it has this. */
  has: string
  /** Said until then. */
  none: string
  shows: Pairs
  /** Who works there. */
  people?: { heading: string; title: string; shows: Pairs }
  actions: readonly TerminalAction[]
}

export const terminalPage = (definition: TerminalDefinition): Page<TerminalDefinition> => ({
  component: TerminalPage,
  definition,
})

import type { Tables } from '../../lib/server'
import type { PageWindow } from '../../lib/windows'
import type { Line } from '../definitions/effects'
import type { Values } from '../definitions/field'
import type { Enclosed } from '../definitions/form'
import type { ScannedGoods } from './scannedGoods'
import type { Table } from './table'
import type { Unsaved } from './unsaved'

/** Why a form can't be saved, and where. */
export interface Fault {
  message: string
  field?: string
  line?: Line
}

/** A form that is open, as those see it who load and save it. */
export interface OpenBill {
  window: PageWindow
  values: Values
  tables: readonly Table[]
  /** The scanned codes from which the server makes the lines. */
  scanned?: ScannedGoods
  enclosed?: Enclosed
  /** Where it stands until the server has it. */
  unsaved: Unsaved
  state: {
    /** Of a document that is used up no other bill can be made. */
    stage: 'loading' | 'ready' | 'failed' | 'used up'
    message: string
    /** The loaded document. */
    document: Tables
    fault?: Fault
    /** How many lines have come back from an earlier visit. */
    back: number
  }
  /** Whether it still stands on this page: another bill, or another user, may have come meanwhile. */
  isOpen(): boolean
  follow(moment: string): void
  /** Brings the dates that the page has proposed up to the day on which it is saved. */
  followDay(): void
  /** Resolves when everything has ended that a save must wait for: true when nothing failed. */
  done(lacksSomething: boolean): Promise<boolean>
}

import type { Tables } from '../../lib/server'
import type { PageWindow } from '../../lib/windows'
import type { ScanBatch } from './batch'
import type { Line } from '../definitions/effects'
import type { Values } from '../definitions/field'
import type { Enclosed } from '../definitions/form'
import type { Draft } from './draft'
import type { SaveFate } from './fate'
import type { Table } from './table'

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
  batch?: ScanBatch
  enclosed?: Enclosed
  /** What is kept of it until it is saved. */
  draft?: Draft
  /** What has become of its save. */
  fate: SaveFate
  state: {
    stage: 'loading' | 'ready' | 'failed'
    message: string
    /** The loaded document. */
    document: Tables
    fault?: Fault
    /** How many lines have come back from an earlier visit. */
    back: number
  }
  /** Whether it still is this page's to save: another one, or another user, may have come meanwhile. */
  isStillHere(): Promise<boolean>
  follow(moment: string): void
  /** Resolves when everything has ended that a save must wait for: true when nothing failed. */
  done(): Promise<boolean>
}

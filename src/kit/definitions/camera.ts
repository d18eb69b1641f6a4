import type { PageWindow } from '../../lib/windows'

/** What a page does with the codes that its camera reads. */
export interface Reading {
  /** Takes a code; the next one is read when it is done. `again` has this one read once more. */
  take(code: string, again?: () => void): unknown
  /** What is told below the camera: the code that was taken last, all of them, and those that will be sent again. */
  state?: { last?: string; texts?: readonly string[]; waiting?: readonly string[] }
}

export interface CameraDefinition {
  title: string
  /** The button at the foot with which the page is left. */
  leaves?: string
  /** It takes nothing then, not even what stands in the field. */
  cancels?: true
  reads(window: PageWindow): Reading
}

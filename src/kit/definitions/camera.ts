import type { PageWindow } from '../../lib/windows'

/** Codes that go to the server one after the other. */
export interface CodeQueue {
  codes: readonly { code: string }[]
  /** Why all of them wait. */
  stuck: string
}

/** What a page does with the codes that its camera reads. */
export interface CodeReader {
  /** Takes a code; the next one is read when it is done. */
  take(code: string): unknown
  /** What is told below the camera: the code that was taken last, and all of them. */
  state?: { last?: string; texts?: readonly string[] }
  queue?: CodeQueue
}

export interface CameraDefinition {
  title: string
  /** The button at the foot with which the page is left. */
  leaves?: string
  /** It takes nothing then, not even what stands in the field. */
  cancels?: true
  reads(window: PageWindow): CodeReader
}

import { shallowRef } from 'vue'
import { phone } from '../platform'
import type { Choice } from './lookups'
import { waiting } from './tips'
import type { PageWindow } from './windows'

/**
 * What a tap has asked for; nothing where the user has gone on before it came. The page shows that it is on its way.
 */
export async function ifStillWanted<T>(window: PageWindow, coming: Promise<T>): Promise<T | undefined> {
  let wanted = true
  const end = waiting(window, undefined, true)
  const stop = phone.onUse(() => {
    wanted = false
    end()
  })
  try {
    const came = await coming
    return wanted ? came : undefined
  } finally {
    stop()
    end()
  }
}

interface Days {
  /** The first year and the last one offered. */
  years?: [number, number]
  /** A day can be replaced, not taken out. */
  neverEmpty?: boolean
}

/** What drops up over a page to choose from. The shell draws it. */
export type Sheet = { title: string; window: PageWindow } & (
  | { kind: 'list'; choices: Choice[]; clears?: boolean; close(choice?: Choice): void }
  | ({ kind: 'date'; date: string; close(date?: string): void } & Days)
)

export const sheet = shallowRef<Sheet>()

/** Shows a sheet above its page until something is chosen or the back key closes it. */
function open<T>(window: PageWindow, show: (close: (chosen?: T) => void) => Sheet): Promise<T | undefined> {
  // An answer that came after the user went on, or a second tap, opens nothing.
  const isTaken = sheet.value?.window.isOnTop()
  if (!window.isOnTop() || isTaken) return Promise.resolve(undefined)
  return new Promise(resolve => {
    const uncover = window.cover(() => close())
    const shown = show(close)
    sheet.value = shown
    function close(chosen?: T) {
      uncover()
      if (sheet.value === shown) sheet.value = undefined
      resolve(chosen)
    }
  })
}

/** Takes out what has been chosen before. */
export const NONE: Choice = { code: '', name: '' }

/** Lets the user choose one of a few, or take out what has been chosen before; undefined when nothing was done. */
export function choose(
  window: PageWindow,
  title: string,
  choices: Choice[],
  clears?: boolean,
): Promise<Choice | undefined> {
  if (!choices.length && !clears) return Promise.resolve(undefined)
  return open<Choice>(window, close => ({ kind: 'list', title, window, choices, clears, close }))
}

/** Lets the user choose a day, written 2024-03-05, or none. */
export function chooseDate(
  window: PageWindow,
  title: string,
  date: string,
  days: Days = {},
): Promise<string | undefined> {
  return open<string>(window, close => ({ kind: 'date', title, window, date, ...days, close }))
}

import { rowsOf, type Row } from '../../lib/server'
import { runtimeStorage } from '../../lib/stores'
import { toast } from '../../lib/tips'

const PAUSE = 300

/**
 * Keeps the unsaved lines of one page until they are saved. Writing waits for a short pause in typing, so
 * that it never stands between two keys.
 */
export function lineDraft(word: string, page: string, rows: () => Row[]) {
  const key = `${word}/${page}`
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastChange = 0
  let full = false
  let saved = false

  function write() {
    clearTimeout(timer)
    timer = undefined
    try {
      runtimeStorage.setItem(key, { title: '', rows: rows() })
    } catch {
      if (!full) toast('手机存储已满，未保存的货品离开后不会保留')
      full = true
    }
  }

  /** Setting a timer anew for each key would take as long as working out a line. */
  function writeInPause() {
    const left = lastChange + PAUSE - Date.now()
    if (left > 0) timer = setTimeout(writeInPause, left)
    else write()
  }

  return {
    read: () => rowsOf(runtimeStorage.getItem<{ rows?: unknown }>(key)?.rows),
    changed() {
      lastChange = Date.now()
      if (!saved) timer ??= setTimeout(writeInPause, PAUSE)
    },
    /** Whether it could be written. */
    isKept: () => !full,
    /** Writes what is still waiting, when the page is left. */
    flush: () => timer && write(),
    /** The lines are saved: what still comes for them is not kept for the next bill. */
    remove() {
      saved = true
      clearTimeout(timer)
      timer = undefined
      runtimeStorage.removeItem(key)
    },
  }
}

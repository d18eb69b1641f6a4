import { note } from '../../lib/note'
import type { Row } from '../../lib/server'
import { runtimeStorage, tabStorage } from '../../lib/stores'
import { toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { FormDefinition } from '../definitions/form'

/** What is kept of a bill until it has been saved: the lines of its tables, or its scanned codes. */
export interface Kept {
  rows?: Row[]
  /** The lines of further tables. */
  more?: Row[][]
  /** The batches that may hold its codes, the latest first. */
  batches?: string[]
}

export function linesKept(tables: readonly { rows(): Row[] }[]): Kept | undefined {
  const [rows, ...more] = tables.map(table => table.rows())
  return [rows, ...more].some(rows => rows?.length) ? { rows, more } : undefined
}

const PAUSE = 300

/** Later ones sort behind earlier ones. */
const newMark = () => Date.now() + String(Math.random()).slice(1)

/**
 * Keeps a bill that is being made on a page. The bill has a mark, which goes with it from tab to tab, and so has the
 * page that holds it: what no longer stands under both has been taken over by another tab, or saved there. Writing
 * waits for a short pause in typing, so that it never stands between two keys. `begins` hears of a new bill before the
 * first of it is written.
 */
function billDraft(page: string, content: () => Kept | undefined, begins: (bill: string) => unknown) {
  const holder = newMark()
  let bill = newMark()
  /** Under which name it is kept, if it is. */
  let name: string | undefined
  let isNew = true
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastChange = 0
  let full = false

  const namesOf = (what: string) =>
    runtimeStorage.keys().filter(name => name === what || name.startsWith(what + ' '))
  const isGone = () => !!name && !runtimeStorage.keys().includes(name)

  function keepNothing() {
    if (name) runtimeStorage.removeItem(name)
    name = undefined
  }

  function write() {
    clearTimeout(timer)
    timer = undefined
    if (isGone()) return
    const kept = content()
    if (!kept) return keepNothing()
    const own = `${page} ${bill} ${holder}`
    try {
      runtimeStorage.setItem(own, { title: '', ...kept })
      // The page that held it until now must find it here, not nowhere.
      if (name !== own) keepNothing()
      name = own
      note(tabStorage, page, name)
    } catch {
      // Who finds some of it elsewhere would take it for all.
      keepNothing()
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

  function changed() {
    lastChange = Date.now()
    timer ??= setTimeout(writeInPause, PAUSE)
    if (isNew) begins(bill)
    isNew = false
  }

  /** Nobody holds a bill any more. */
  function drop(bill: string) {
    for (const name of namesOf(`${page} ${bill}`)) runtimeStorage.removeItem(name)
  }

  return {
    changed,
    isGone,
    isElsewhere: () => namesOf(`${page} ${bill}`).length > 0,
    /** The phone has lost all that it kept: what the page still shows is kept anew. */
    keepAnew() {
      name = undefined
      isNew = true
      changed()
    },
    /** The bills that are kept of the page, whoever holds them. */
    bills: () => namesOf(page).map(name => name.split(' ').at(-2)!),
    drop,
    /** By what the bill is known, if it is kept. */
    bill: () => name && bill,
    /** What this tab has kept of the page; one that has not been there takes over what another has. */
    take(): Kept {
      const own = tabStorage.getItem<string>(page)
      const names = namesOf(page).sort()
      name = own ? names.find(name => name === own) : names.at(-1)
      note(tabStorage, page, name ?? holder)
      if (!name) return {}
      bill = name.split(' ').at(-2) ?? bill
      isNew = false
      changed()
      return runtimeStorage.getItem<Kept>(name) ?? {}
    },
    /** Whether it could be written. */
    isKept: () => !full,
    /** Writes what is still waiting, when the app is closed. */
    flush: () => timer && write(),
    /** Writes what is still waiting, when the page is left. */
    leave() {
      if (timer) write()
      if (!name) tabStorage.removeItem(page)
    },
    /** The bill is saved, whoever holds it now: what still comes for it is not kept for the next one. */
    remove() {
      content = () => undefined
      name = undefined
      drop(bill)
    },
  }
}

export type Draft = ReturnType<typeof billDraft>

/** Where an unsaved bill is kept, if it is. Scanned codes belong to the document for which they are scanned. */
function placeOf({ lines, batch, corrects }: FormDefinition, { path, info }: PageWindow) {
  const word = [lines ?? []].flat().find(({ draft }) => draft)?.draft
  if (word) return `${word}/${path}`
  return batch && !batch.asCited && !corrects ? `codes/${path} ${JSON.stringify(info)}` : undefined
}

export function draftOf(
  definition: FormDefinition,
  window: PageWindow,
  content: () => Kept | undefined,
  begins: (bill: string) => unknown,
) {
  const place = placeOf(definition, window)
  return place ? billDraft(place, content, begins) : undefined
}

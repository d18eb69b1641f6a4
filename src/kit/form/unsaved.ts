import { shallowReactive } from 'vue'
import { storing, tellWhatIsLeft } from '../../lib/left'
import { note } from '../../lib/note'
import { textOf, type Row } from '../../lib/server'
import { tabStorage, unsent, type Unsent } from '../../lib/stores'
import { toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { Values } from '../definitions/field'
import type { FormDefinition } from '../definitions/form'
import type { Scanned } from '../scan/held'

/** What somebody has put on a bill: the lines of its tables, or its scanned codes. */
export interface Content {
  rows?: Row[]
  /** The lines of further tables. */
  more?: Row[][]
  scanned?: Scanned
}

/** What has become of the save of a bill. */
export interface Fate {
  /** 'refused': the last one was, and an earlier one had no answer. Nobody is asked about that before there is news. */
  save: 'none' | 'under way' | 'unsure' | 'refused' | 'stored'
  /** What is said of something that goes with a stored bill and is still to be stored. */
  left: string
}

/** A new bill as it stands on the phone until the server has it. */
interface UnsavedBill extends Content, Fate, Unsent {
  /** The opening of a page that holds it, and the tab, which finds it again when the page is opened anew. */
  page: string
  tab: string
}

/** In the place of lines and codes. */
const NOTHING: Content = { rows: undefined, more: undefined, scanned: undefined }

export function linesKept(tables: readonly { rows(): Row[] }[]): Content | undefined {
  const [rows, ...more] = tables.map(table => table.rows())
  return [rows, ...more].some(rows => rows?.length) ? { rows, more } : undefined
}

/** Later ones sort behind earlier ones. */
const newMark = () => Date.now() + String(Math.random()).slice(1)

const WEEK = 7 * 86_400_000
const isLongAgo = (name: string) => Number(name.split(' ').at(-1)) < Date.now() - WEEK

/** Nobody knows what became of a save that another page has begun. */
const known = ({ save }: Fate) => (save === 'under way' ? 'unsure' : save)
const isUnanswered = (bill: Fate) => known(bill) === 'unsure'
/** Whether somebody has to go on with it. */
const isUnfinished = (bill: UnsavedBill) => isUnanswered(bill) || !!bill.rows || !!bill.scanned

/**
 * Where the new bills of a page stand. What no address can open again, and no page brings back, stands nowhere, nor does
 * what the server can be asked about.
 */
function placeOf({ draft, corrects, saves }: FormDefinition, { path, info, holdsRecord }: PageWindow) {
  if (corrects || saves.isSaved) return undefined
  if (draft) return `${draft}/${path}`
  return holdsRecord ? undefined : `bill/${path} ${JSON.stringify(info)}`
}

/** Under this name a tab notes which bill another has taken over from it. */
const TAKEN = 'taken '

/** So long a pause in typing lasts before it is written what has been typed. */
const PAUSE = 300

/** The form on which the bill is made. */
interface Surroundings {
  window: PageWindow
  header: Values
  /** Whether it still stands there. Nothing is written for the next user, nor for a page that has begun anew. */
  isOpen(): boolean
  /** What is on the bill now. */
  content(): Content | undefined
  /** Another page holds the bill by now. */
  gone(): unknown
}

/**
 * A bill that is being made stands in one place until the server has it: as one record on the phone's disk, with what
 * has become of its save. It is written whole, and every page and tab reads it there. The page that opened it last
 * holds it.
 */
export function unsavedBill(
  definition: FormDefinition,
  { window, header, isOpen, content, gone }: Surroundings,
) {
  const place = placeOf(definition, window)
  const page = newMark()
  let tab = newMark()
  let name = `${place ?? 'photos'} ${page}`
  const state = shallowReactive<Fate>({ save: 'none', left: '' })
  let timer: ReturnType<typeof setTimeout> | undefined
  let due = 0
  let isFull = false
  /** What is on the bill has reached the disk. */
  let isWritten = true

  /** How the user knows it. */
  function says({ rows }: Content) {
    const lines = rows?.length ? ` ${rows.length}行` : ''
    const more = state.left ? '：' + state.left : lines + (isUnanswered(state) ? '（可能已经保存）' : '')
    const { title, number = '' } = definition
    return title + textOf(header[number]) + more
  }

  /** Nothing, where nothing is left to tell: of a stored bill only a page that had it before must hear. */
  function whole(): UnsavedBill | undefined {
    const isStored = state.save === 'stored'
    if (isStored && !state.left) return name.endsWith(page) ? undefined : { says: '', page, tab, ...state }
    const kept = isStored ? {} : content()
    return kept || isUnanswered(state) ? { says: says(kept ?? {}), page, tab, ...state, ...kept } : undefined
  }

  /** Nobody else has taken the bill over, or saved it. One that the phone has lost is still held here. */
  const isHeld = (bill?: UnsavedBill) =>
    !bill || (bill.page === page && (bill.save !== 'stored' || state.save === 'stored'))

  /** Writes the bill whole. Where another page holds it, `other` is made of what stands there. */
  async function write(other = (theirs: UnsavedBill): UnsavedBill => theirs) {
    clearTimeout(timer)
    timer = undefined
    // A correction can be opened again, but what has not gone with it is nowhere else.
    const stands = place ?? (definition.encloses && state.save === 'stored')
    if (!stands || !isOpen()) return true
    let isOurs = true
    const put = (own?: UnsavedBill) =>
      unsent.change<UnsavedBill>(name, now => {
        isOurs = isHeld(now)
        return isOurs ? own : other(now!)
      })
    isWritten = false
    const bill = whole()
    try {
      await put(bill)
      isFull = false
    } catch {
      if (!isFull && (bill?.rows || bill?.scanned)) toast('手机存储已满，未保存的货品离开后不会保留')
      isFull = true
      // Who finds some of it would take it for all.
      await put(bill && isUnanswered(bill) ? { ...bill, ...NOTHING } : undefined).catch(() => {})
    }
    isWritten = !timer
    return isOurs
  }

  /** Setting a timer anew for each key would take as long as working out a line. */
  function writeInPause() {
    const left = due - Date.now()
    if (left > 0) timer = setTimeout(writeInPause, left)
    else void write().then(isOurs => isOurs || gone())
  }
  function changed(pause = PAUSE) {
    if (!place) return
    due = Date.now() + pause
    timer ??= setTimeout(writeInPause, pause)
  }

  const close = () => void ((timer || !isWritten) && isOpen() && unsent.putNow(name, whole()))

  async function clearAway(bills: readonly { name: string; thing: UnsavedBill }[]) {
    await tellWhatIsLeft(bills)
    for (const { name, thing } of bills)
      if (!isUnfinished(thing) && isLongAgo(name)) await unsent.change(name, () => undefined)
  }

  return {
    state,
    changed,
    /** Whoever saves again is asked first. */
    get inDoubt() {
      return state.save === 'unsure'
    },
    /**
     * What this tab has left on the page. One that has not been there takes over what another has, and so does
     * whoever comes first to a bill that may have been saved.
     */
    async find(): Promise<Content> {
      if (!place) return {}
      const own = tabStorage.getItem<string>(place)
      tab = own ?? tab
      const bills = await unsent.find<UnsavedBill>(place + ' ').catch(() => undefined)
      // Whoever opens the page again looks once more, as if this tab had not been there.
      if (!bills) return {}
      void clearAway(bills).catch(() => {})
      const unfinished = bills.filter(
        ({ name, thing }) => isUnfinished(thing) && name !== tabStorage.getItem(TAKEN + place),
      )
      const found =
        unfinished.find(({ thing }) => thing.tab === own) ??
        unfinished.filter(({ thing }) => isUnanswered(thing) || !own).at(-1)
      tabStorage.removeItem(TAKEN + place)
      const hasBeenHere = () => note(tabStorage, place, tab)
      if (!found) {
        hasBeenHere()
        return {}
      }
      name = found.name
      state.save = known(found.thing)
      void unsent
        .change<UnsavedBill>(name, now => now && { ...now, page, tab })
        .then(hasBeenHere, hasBeenHere)
      return found.thing
    },
    /** Looks whether this page still holds the bill, and what has become of a save that another has begun. */
    async isHere() {
      if (!place) return true
      const [found] = await unsent.find<UnsavedBill>(name).catch(() => [])
      if (!found && whole()) changed()
      if (!isHeld(found?.thing)) {
        // The page starts anew, and must not take it back.
        note(tabStorage, TAKEN + place, name)
        return false
      }
      if (found) state.save = known(found.thing)
      return true
    },
    /** Right before the bill is sent; false where another page holds it by now. */
    async goesOut() {
      const { save } = state
      state.save = 'under way'
      const isOurs = await write()
      if (!isOurs) state.save = save
      return isOurs
    },
    /** What has become of the save is to be known by whichever page holds the bill. */
    async becomes(save: Fate['save'], left = '') {
      Object.assign(state, { save, left })
      const kept = save === 'stored' && NOTHING
      await write(theirs => ({ ...theirs, ...kept, says: says(theirs), save, left }))
    },
    /** While it is being saved, no other tab says what is left. */
    whileSaved: (save: Promise<unknown>) => storing(name, save),
    /** Whether it could be written. */
    isKept: () => !isFull,
    /** Writes what has not reached the disk yet: the page is left, or the app closed. */
    close,
    leave() {
      close()
      if (timer) void write()
    },
  }
}

export type Unsaved = ReturnType<typeof unsavedBill>

import { inject, provide, shallowReactive, watchEffect, type InjectionKey } from 'vue'
import { phone } from '../platform'
import { drawn } from './drawing'
import { loadPage, resolvePage, type Page } from './pages'
import { confirmYes, dismissDialog, tips } from './tips'

/**
 * What a page is opened with: ids and codes, which its address shows, and records, which stay in the memory of the tab.
 * No link can bring a record.
 */
export type Extras = Record<string, unknown>
const isRecord = (value: unknown) => [value].flat().some(one => Object(one) === one)

/** Runs before a window closes; answering false keeps it open. */
type BackHook = () => boolean | void

/** What the page below wants to know of the one that it opens. */
interface Opener {
  /**
   * Something has been done that concerns it, whether the page above then closes or stays. `still`: it keeps its place,
   * for a document was only corrected, or its user has come back by then.
   */
  told?: (still: boolean) => void
  /** The page above has closed, with its answer where it gives one. */
  closed?: (answer: unknown) => void
  window?: PageWindow
}

/** What somebody has entered on a page, and not saved. */
interface Entries {
  /** Whether there is something that would be gone with the page; a text says what, where it is not all. */
  unsaved(): boolean | string
  /** Whether it outlasts a look at the pages below. */
  kept(): boolean
  /** Writes down what can be, now that the app is closed. */
  write?(): void
  /** Another tab has written something. */
  lookAgain?(): void
}

/** One opening of a page: what it was opened with, and what it tells the page that opened it. */
export class PageWindow {
  private static last = 0
  readonly id = ++PageWindow.last
  /** The page to draw; undefined while its folder loads. */
  page: Page | undefined
  state: 'loading' | 'open' | 'missing' | 'failed' = 'loading'
  /** Counts the starts of the page; a reload begins the next one. */
  round = 0
  /** What the page hands back when it closes. */
  answer: unknown
  entries: Entries | undefined
  /** What its page does when something has been done above it, perhaps to one of its rows: each start has its own way. */
  hears: (still: boolean, row?: Extras) => void = () => {}
  /** How far its document is, as the page below has told it; nobody knows once something has been done to that. */
  status = ''
  private expected = 0
  private hooks: BackHook[] = []
  /** Closes what lies open above the page, such as a pop-up picker. */
  covers: readonly (() => void)[] = []

  private constructor(
    readonly path: string,
    public info: Extras,
    private opener: Opener,
    /** The window that shows this one inside itself, as the tab shell does. */
    readonly host: PageWindow | undefined,
  ) {}

  static create(path: string, info: Extras = {}, opener: Opener = {}, host?: PageWindow) {
    const window = shallowReactive(new PageWindow(resolvePage(path), info, opener, host))
    void window.load()
    return window as PageWindow
  }

  /** `again`: it has failed before, perhaps for good, since a newer app may have taken the place of its parts. */
  async load(again = false) {
    this.state = 'loading'
    try {
      const page = loadPage(this.path)
      this.page = page instanceof Promise ? await page : page
      this.state = this.page ? 'open' : 'missing'
    } catch {
      if (again && (await phone.packages.isReplaced()))
        await unlessLost(loses(...windows, ...aside), () => phone.packages.restart())
      this.state = 'failed'
    }
  }

  private open(page: string, extras: Extras, opener: Opener): PageWindow | undefined {
    // A covered window opens nothing: that was a second tap.
    if (!this.isOnTop()) return undefined
    const path = resolvePage(page, this.path)
    const isSame = (left: PageWindow) =>
      left.path === path && JSON.stringify(left.info) === JSON.stringify(extras)
    const window = [...aside].find(isSame) ?? PageWindow.create(path, extras)
    window.opener = { ...opener, window: this }
    // What it still has to give has been promised to the one before.
    window.answer = undefined
    aside.delete(window)
    windows.push(window)
    void drawn().then(() => showAddress())
    return window
  }

  /** Opens a page above this one; `told` hears what is done there, at once and each time. */
  openNew(page: string, extras: Extras = {}, told?: Opener['told']) {
    return this.open(page, extras, { told })
  }

  /** Opens a page and gives its answer when it has closed; undefined when it was left without one. */
  answerOf<T>(page: string, extras: Extras = {}): Promise<T | undefined> {
    return new Promise(resolve => {
      const closed = (answer: unknown) => resolve(answer as T | undefined)
      if (!this.open(page, extras, { closed })) resolve(undefined)
    })
  }

  /** Tells the pages that led here what has been done. They hear of it also when this one is closed. */
  tell(still = false) {
    this.status = ''
    this.opener.told?.(still || !windows.includes(this))
    this.opener.window?.tell(still)
  }

  /** It has been handed what no address can bring. */
  get holdsRecord() {
    return Object.values(this.info).some(isRecord)
  }

  /**
   * Where a refresh comes back to. A page that holds a record, or owes the page below an answer, is nothing by itself:
   * the way to it leads through the page that opened it.
   */
  get address(): string {
    const { info, opener } = this
    const below = opener.window?.host ?? opener.window
    if (below && (opener.closed || this.holdsRecord)) return below.address
    const query = Object.keys(info).length ? '?info=' + encodeURIComponent(JSON.stringify(info)) : ''
    return '/' + this.path + query
  }

  isOnTop() {
    return (this.host ?? this) === windows.at(-1)
  }

  /** Whether its user may come back to it. */
  isThere() {
    return windows.includes(this) || aside.has(this)
  }

  /** Tells whether its user may still come back to it, and find it as it is now. */
  asNow() {
    const { round } = this
    return () => this.isThere() && round === this.round
  }

  /** What a page consists of is asked before the page itself, which hands over what it has been told by then. */
  beforeBack(hook: BackHook) {
    this.hooks.unshift(hook)
  }

  /** Something now lies above the page: going back closes it first. */
  cover(close: () => void): () => void {
    if (this.host) return this.host.cover(close)
    this.covers = [...this.covers, close]
    return () => {
      this.covers = this.covers.filter(other => other !== close)
    }
  }

  /** Closes what lies above the page: it belongs to what the page was until now. */
  uncover() {
    for (const close of this.covers) close()
  }

  /** Starts the page anew with the same extras. */
  reload() {
    void this.load()
    this.begin()
  }

  /** Starts the page anew with other extras. */
  turnTo(info: Extras) {
    this.info = info
    this.reload()
    showAddress()
  }

  /** Shows another page in the place of this one, until it starts anew. */
  show(page: Page) {
    this.page = page
    this.begin()
  }

  private begin() {
    this.uncover()
    this.answer = undefined
    this.entries = undefined
    this.hooks = []
    aside.delete(this)
    this.round++
  }

  /** Goes back from this window: its hooks run, then it closes with all above it. */
  back() {
    aside.delete(this)
    const place = windows.indexOf(this)
    if (place < 0) return
    for (const hook of [...this.hooks]) if (hook() === false) return
    if (place === 0) return showAddress()
    const closed = windows.splice(place)
    closed.forEach(window => window.uncover())
    showAddress()
    // The page below may open another with what it has been given.
    for (const window of closed) window.opener.closed?.(window.answer)
  }

  /** Makes way with all others. Whoever waits for its answer gets none. */
  end() {
    this.uncover()
    this.opener.closed?.(undefined)
  }

  /** Closes the pages above this one. What they hand back was asked for by what the page has been until now. */
  closeAbove() {
    if (windows.includes(this)) windows[windows.indexOf(this) + 1]?.back()
  }

  /** Closes, and opens another page in its place. */
  giveWayTo(page: string) {
    const seen = this.isOnTop()
    this.back()
    if (seen) windows.at(-1)!.openNew('/' + resolvePage(page, this.path), {}, this.opener.told)
  }

  /** Something that the user has chosen is on its way to the page: it outlasts a look at the pages below. */
  async expects<T>(coming: Promise<T>): Promise<T> {
    this.expected++
    return coming.finally(() => this.expected--)
  }

  /** The back key: closes what lies above the page, else goes back. */
  backKey() {
    if (dismissDialog()) return
    const cover = this.covers.at(-1)
    if (cover) return cover()
    if (!this.expected && !this.entries?.kept()) return void unlessLost(loses(this), () => this.back())
    this.back()
    if (!windows.includes(this)) aside.add(this)
  }
}

/** The open windows, the one on top last. */
export const windows = shallowReactive<PageWindow[]>([])
/** Where the page of a window is open now, if it is: its user may have left it, and opened it again. */
export const nowOpen = (window: PageWindow) =>
  windows.includes(window) ? window : windows.find(({ path }) => path === window.path)
/** Pages that have been left for a look at those below. Whoever opens them again finds them as they were. */
export const aside = shallowReactive(new Set<PageWindow>())

type Lost = boolean | string | undefined
const loses = (...pages: PageWindow[]) =>
  pages.reduce<Lost>((lost, { entries }) => lost || entries?.unsaved(), false)

/** Goes on; whoever would lose entries by it is asked first. */
async function unlessLost(lost: Lost, go: () => void) {
  const what = lost === true ? '填写的内容还没有保存' : lost
  if (!what || (await confirmYes(what + '，确定离开吗？'))) go()
  else showAddress()
}

/** Closes everything and begins with one page, and perhaps one above it. */
export function startWith(path: string, extras?: Extras, above?: { path: string; extras: Extras }) {
  aside.clear()
  for (const closed of windows.splice(0, windows.length, PageWindow.create(path, extras))) closed.end()
  if (above) windows[0]!.openNew('/' + above.path, above.extras)
  showAddress()
  // A browser that reloads just as a page opens tells the depth of that one, and the way from there ends too low:
  // nobody has gone back.
  if (travelling) travelling.to = shown = -1
}

// --- the address bar ---------------------------------------------------------------------------------

/** What an address asks for. It may come from anybody. */
export function readAddress(address = phone.address.read()): { path: string; extras: Extras } | undefined {
  const [, path, query] = /^\/([^?]+)(?:\?(.*))?$/.exec(address) ?? []
  if (!path) return undefined
  try {
    const extras: unknown = JSON.parse(new URLSearchParams(query).get('info') ?? '{}')
    if (extras && typeof extras === 'object' && !Array.isArray(extras)) {
      const names = Object.entries(extras).filter(([, value]) => !isRecord(value))
      return { path: resolvePage(decodeURIComponent(path)), extras: Object.fromEntries(names) }
    }
  } catch {
    // An address that was cut off on its way opens nothing.
  }
  return undefined
}

/** The depth of the history entry shown, and whether the browser is still on its way to another. */
let shown = -1
let travelling: { to: number } | undefined
let leaving = false

/** Leaves the app. Where that fails, the next page opened shows its address again. */
export function quit() {
  leaving = true
  phone.packages.quit()
}

/** `ahead` is the last entry that is there already: browsers pass over one that was made without a tap. */
function showAddress(ahead = shown) {
  if (travelling || leaving || !windows.length) return
  const depth = windows.length - 1
  if (shown !== depth && ahead >= depth) {
    travelling = { to: depth }
    phone.address.travel(depth - shown)
    return
  }
  if (shown === depth) phone.address.replace(windows[depth]!.address, depth)
  for (; shown < depth; shown++) phone.address.push(windows[shown + 1]!.address, shown + 1)
}

/** Makes the browser's back the phone's back. `typed` opens an address that somebody typed. */
export function followAddress(typed: () => void) {
  phone.onClose(() => [...windows, ...aside].forEach(({ entries }) => entries?.write?.()))
  phone.texts.onChange(() => [...windows, ...aside].forEach(({ entries }) => entries?.lookAgain?.()))
  watchEffect(() => phone.holdOn(!!loses(...windows, ...aside)))
  const depth = phone.address.depth()
  if (depth === undefined) phone.address.replace(phone.address.read(), -1)
  shown = depth ?? -1
  phone.address.onTravel(depth => {
    if (depth === undefined) {
      shown++
      return void unlessLost(loses(...windows, ...aside), typed)
    }
    const before = shown
    shown = depth
    // A user who goes back at the same moment makes it one way with the app's own.
    const from = travelling?.to ?? before
    travelling = undefined
    for (let steps = from - depth; steps > 0; steps--) {
      windows.at(-1)?.backKey()
      // What has just been asked is not to be passed over.
      if (tips.dialogs.length) break
    }
    showAddress(before)
    leaving = false
  })
}

// --- the window of a component -----------------------------------------------------------------------

const WINDOW: InjectionKey<PageWindow> = Symbol('window')

export const provideWindow = (window: PageWindow) => provide(WINDOW, window)

/** The window in which the calling component is drawn. */
export const useWindow = () => inject(WINDOW)!

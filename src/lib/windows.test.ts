/*
 * Runs the stack of windows against a browser history kept in memory. Pages are opened through
 * `openPage` and `openNew`, then left from either side, by calls on the window or by
 * `history.back()`, and the stack and the shown address must agree afterwards. A new page's
 * address waits for a drawing and travelling takes a timer, so the tests let time pass before they
 * look at the address, mostly with `moment()`. The history is new for each test, while `windows`,
 * `aside` and `tips` are shared state of their modules.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { openPage, phoneInMemory } from '../testing'
import { phone } from '../platform'
import { registry, resolvePage } from './pages'
import { alert, tips } from './tips'
import { aside, followAddress, readAddress, startWith, windows } from './windows'

/** A browser's history: travelling takes a moment, as in a real one, and two ways at once are told as one. */
function browserHistory() {
  const entries: { address: string; depth?: number }[] = [{ address: '' }]
  let at = 0
  let tell: (depth: number | undefined) => void = () => {}
  let way = 0
  const travel = (steps: number) => {
    // Steps add up until the first timer fires, which goes the whole way and tells it once; the
    // timers after it find 0 and do nothing. Two calls of `back()` thus arrive as a single way of
    // -2.
    way += steps
    setTimeout(() => {
      if (!way) return
      at = Math.max(0, at + way)
      way = 0
      tell(entries[at]!.depth)
    })
  }
  return {
    bar: {
      read: () => entries[at]!.address,
      depth: () => entries[at]!.depth,
      // A new entry drops all that lay ahead of the current one, as in a browser.
      push: (address: string, depth: number) => void entries.splice(++at, Infinity, { address, depth }),
      replace: (address: string, depth: number) => void (entries[at] = { address, depth }),
      travel,
      onTravel: (listener: typeof tell) => void (tell = listener),
    },
    back: (steps = 1) => travel(-steps),
    /** Somebody types an address. */
    type(address: string) {
      // An entry without a depth is how `followAddress` tells a typed address from a step through
      // the app's own entries.
      entries.splice(++at, Infinity, { address })
      tell(undefined)
    },
    get shown() {
      return entries[at]!.address
    },
  }
}
/** Long enough for a few ways, each of which begins where the one before has ended. */
async function moment() {
  // A way started by the listener of another needs a further timer, so one turn would not be
  // enough.
  for (let turns = 0; turns < 5; turns++) await new Promise(resolve => setTimeout(resolve))
}
const open = () => windows.map(window => window.path)

describe('windows', () => {
  let history: ReturnType<typeof browserHistory>
  const typed = vi.fn()
  const holdOn = vi.fn()
  beforeEach(async () => {
    // The one before may still be on its way.
    await moment()
    history = browserHistory()
    phoneInMemory({ address: history.bar, holdOn })
    typed.mockClear()
    followAddress(typed)
  })

  it('resolve a page from the folder of the page that opens it', () => {
    expect(resolvePage('NKStockInDetails', 'Trustee/NKStockIn')).toBe('Trustee/NKStockInDetails')
    expect(resolvePage('../refer/DeptRef.html', 'Trustee/NKStockIn')).toBe('refer/DeptRef')
    // Climbing stops at the root: two folders too many are ignored.
    expect(resolvePage('../../../x/y', 'a/b')).toBe('x/y')
    expect(resolvePage('../constructor', 'index/home')).toBe('constructor')
  })

  it('show the top page in the address, and follow the back key', async () => {
    const list = openPage('Trustee/NKStockIn')
    list.openNew('NKStockInDetails', { InOutMainID: '7&8' })
    await moment()
    expect(readAddress(history.shown)).toEqual({
      path: 'Trustee/NKStockInDetails',
      extras: { InOutMainID: '7&8' },
    })
    history.back()
    await moment()
    expect(open()).toEqual(['main', 'Trustee/NKStockIn'])
    expect(history.shown).toBe('/Trustee/NKStockIn')
  })

  it('keep records, and pages that owe an answer, out of the address', async () => {
    const list = openPage('a/list')
    const bill = list.openNew('bill', { id: '7' })!
    const person = bill.openNew('person', { info: { RelatedID: 3 } })!
    void person.answerOf('picker', { title: '部门' })
    await moment()
    // The person holds a record and the picker owes an answer, so both show the address of the
    // bill. Each still has a history entry of its own, which is why it takes two steps back to
    // reach the bill.
    expect([open().length, readAddress(history.shown)]).toEqual([5, { path: 'a/bill', extras: { id: '7' } }])
    history.back()
    history.back()
    await moment()
    expect([windows.at(-1), history.shown]).toEqual([bill, bill.address])
  })

  it('keep step when a page closes and another opens at once', async () => {
    const list = openPage('a/list')
    // It closes before a drawing has put its address into the history, so `two` must end up
    // directly above the list, one step away.
    list.openNew('one')!.back()
    list.openNew('two')
    await moment()
    expect(open()).toEqual(['main', 'a/list', 'a/two'])
    expect(history.shown).toBe('/a/two')
    history.back()
    await moment()
    expect(open()).toEqual(['main', 'a/list'])
  })

  it('open nothing for a second tap, and wait for the page that was asked', async () => {
    const list = openPage('a/list')
    const answer = list.answerOf('picker')
    expect(list.openNew('picker')).toBeUndefined()
    expect(await list.answerOf('picker')).toBeUndefined()
    const picker = windows.at(-1)!
    picker.answer = 'chosen'
    // `back()` takes the picker off the stack before it hands over the answer. The list is on top
    // again by then, and `openNew` no longer takes the next page for a second tap.
    picker.back()
    expect(await answer).toBe('chosen')
    expect(list.openNew('next'), 'the answer may open the next page').toBeDefined()
  })

  it('open a page in place of one that closes, unless that has been left already', async () => {
    const form = openPage('a/orders').openNew('form')!
    form.giveWayTo('list')
    await moment()
    expect(open()).toEqual(['main', 'a/orders', 'a/list'])
    // The form is not on top any more, so `giveWayTo` opens nothing, and its `back()` finds no
    // window to close.
    form.giveWayTo('list')
    expect(open()).toHaveLength(3)
  })

  it('go back a further page when the user does so while one closes by itself', async () => {
    const form = openPage('a/list').openNew('choice')!.openNew('form')!
    await moment()
    form.back()
    // The form lies at depth 3, and its closing is already on the way to 2. The user's step makes
    // that one way to 1. Counted from the goal 2 and not from 3, this leaves one page to close,
    // the choice.
    history.back()
    await moment()
    expect([open(), history.shown]).toEqual([['main', 'a/list'], '/a/list'])
  })

  it('close a page that is left before its address is shown, and that page alone', async () => {
    const list = openPage('a/list')
    const bill = list.openNew('bill')!
    await moment()
    // A slow frame keeps the form out of the history, so the step back starts from the entry of
    // the bill. It must close the form all the same, and the bill must get its entry again.
    vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw, 20))
    bill.openNew('form')
    history.back()
    await vi.waitFor(() => expect([open(), history.shown]).toEqual([['main', 'a/list', 'a/bill'], '/a/bill']))
    // Lets the late drawing of the form pass, which calls `showAddress` once more and must change
    // nothing.
    await new Promise(resolve => setTimeout(resolve, 40))
    vi.unstubAllGlobals()
    expect([open(), history.shown]).toEqual([['main', 'a/list', 'a/bill'], '/a/bill'])
  })

  it.each([1, 2])('come back to a page that was reloaded with the depth of the next one: %i', async depth => {
    const first = openPage(depth > 1 ? 'a/list' : 'a/bill')
    if (depth > 1) first.openNew('bill')
    await moment()
    // With 1, the bill lies at depth 1 but its entry says 2. The app goes one step back to reach 1
    // and lands on 0. `startWith` sets the goal to -1 for this, since 0 would otherwise count as a
    // user's step back from 1 and close the bill.
    history.bar.replace('/a/bill', depth + 1)
    followAddress(typed)
    startWith('main', {}, { path: 'a/bill', extras: {} })
    await moment()
    expect([open(), history.shown]).toEqual([['main', 'a/bill'], '/a/bill'])
    history.back()
    await moment()
    expect([open(), history.shown]).toEqual([['main'], '/main'])
  })

  it('tell the pages below what is done above them, also when they have been left', () => {
    const list = vi.fn()
    const bill = vi.fn()
    const form = openPage('a/list').openNew('bill', {}, list)!.openNew('form', {}, bill)!
    form.tell()
    form.giveWayTo('list')
    form.tell()
    windows.at(-1)!.tell()
    // Three calls each: from the form while open, from the form once closed, and from the page in
    // its place, which took over the form's `told`. Each call climbs on from the bill to the list.
    expect([list.mock.calls.length, bill.mock.calls.length]).toEqual([3, 3])
  })

  it('close what covers a page before the page, and keep a page whose hook refuses', async () => {
    const form = openPage('a/form')
    let covered = true
    const uncover = form.cover(() => {
      covered = false
      uncover()
    })
    void alert('a question comes first')
    // One press takes one layer: first the dialog, then the cover, and the page itself last.
    form.backKey()
    expect([covered, tips.dialogs]).toEqual([true, []])
    form.backKey()
    expect([covered, open().length]).toEqual([false, 2])
    form.beforeBack(() => false)
    history.back()
    await moment()
    // The browser has already gone back when the hook refuses, so the app travels forward again to
    // the entry that is still there.
    expect(open()).toEqual(['main', 'a/form'])
    expect(history.shown).toBe('/a/form')
  })

  it.each([
    ['‹', () => windows.at(-1)!.backKey()],
    ['the gesture', () => history.back()],
    ['a step over several pages', () => history.back(2)],
    ['another address', () => history.type('/a/other')],
  ])('ask once before unsaved entries are lost, and only then: %s', async (way, leave) => {
    const form = openPage('a/list').openNew('form')!
    let unsaved = true
    form.entries = { unsaved: () => unsaved, kept: () => false }
    // `typed` is a mock that closes nothing, so its call counts as having left the page.
    const isOpen = () => windows.includes(form) && !typed.mock.calls.length
    const asked = []
    // The buttons are 否 and 是: 0 declines, -1 is the back key on the dialog, and 1 leaves.
    for (const answer of [0, -1, 1]) {
      await moment()
      leave()
      await moment()
      // A step over two pages must stop at the question, for a second `backKey()` would dismiss
      // the dialog that the first has opened.
      asked.push([tips.dialogs.length, isOpen()])
      tips.dialogs[0]!.close(answer)
      await moment()
      if (answer < 1) expect([isOpen(), history.shown]).toEqual([true, '/a/form'])
    }
    expect([asked, isOpen()]).toEqual([Array(3).fill([1, true]), false])

    unsaved = false
    const untouched = openPage('a/list').openNew('form')!
    untouched.entries = form.entries
    await moment()
    leave()
    await moment()
    expect([tips.dialogs, way === 'another address' || !windows.includes(untouched)]).toEqual([[], true])
  })

  it('have the phone ask as long as there is something to lose', async () => {
    const form = openPage('a/form')
    form.entries = { unsaved: () => true, kept: () => false }
    await moment()
    expect(holdOn.mock.lastCall).toEqual([true])
    // A reload drops the entries of the page, and with them the reason to ask.
    form.reload()
    await moment()
    expect(holdOn.mock.lastCall).toEqual([false])
  })

  it('keep a page for which its user looks at those below, until it is done with', () => {
    const list = openPage('a/list')
    const told = vi.fn()
    const open = () => list.openNew('form', { id: [7] }, told)!
    const form = open()
    form.entries = { unsaved: () => true, kept: () => true }
    form.backKey()
    expect([tips.dialogs, windows.at(-1)]).toEqual([[], list])
    // Pages left aside are matched by path and by the JSON of their extras, so another id opens a
    // new window, while an equal array built afresh finds the old one.
    const other = list.openNew('form', { id: [8] })!
    expect(other).not.toBe(form)
    other.back()
    expect(open()).toBe(form)
    form.tell()
    expect(told).toHaveBeenCalledOnce()
    form.backKey()
    // Its save has gone well meanwhile.
    form.reload()
    // `reload()` has taken the form out of `aside`, so the same extras now open a new window.
    expect([aside.size, open() === form]).toEqual([0, false])
  })

  it('begin the app anew where a newer one has replaced what they need, and ask before entries are lost', async () => {
    const form = openPage('a/form')
    form.entries = { unsaved: () => true, kept: () => true }
    // The form now stands in `aside` and no longer in `windows`; its entries must count before a
    // restart all the same.
    form.backKey()
    registry.folders = { b: () => Promise.reject(new Error('404')) }
    const page = windows[0]!.openNew('/b/page')!
    const restart = vi.fn()
    const tryAgain = (isReplaced: boolean) => {
      Object.assign(phone.packages, { restart, isReplaced: () => Promise.resolve(isReplaced) })
      void page.load(true)
      return moment()
    }
    await tryAgain(false)
    expect([page.state, tips.dialogs]).toEqual(['failed', []])
    for (const answer of [0, 1]) {
      await tryAgain(true)
      tips.dialogs[0]!.close(answer)
      await moment()
      // The answer doubles as the number of restarts expected so far: none after 0, one after 1.
      expect([page.state, restart.mock.calls.length]).toEqual(['failed', answer])
    }
  })

  it('take nothing from an address but a page with ids and codes', () => {
    // In turn: no path, JSON cut off, a list, a number, no leading slash, and a broken percent
    // code, which makes `decodeURIComponent` throw.
    for (const address of ['', '/x?info=%7B', '/x?info=[1]', '/x?info=3', 'x', '/%E0%A4%A'])
      expect(readAddress(address)).toBeUndefined()
    const named = { id: ['1,2', 3], code: null }
    // Flat lists of plain values and null pass. An object, a list of objects and a list within a
    // list count as records and are left out.
    const query = JSON.stringify({ ...named, info: { RelatedID: 3 }, lines: [{}], deep: [[1]] })
    expect(readAddress(`/a/../b/c?info=${query}`)).toEqual({ path: 'b/c', extras: named })
  })
})

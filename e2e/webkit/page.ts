import { setTimeout as sleep } from 'node:timers/promises'
import { SCRIPT, type Line } from './line.ts'

type Text = string | RegExp
interface Exactness {
  exact?: boolean
}
interface Filter {
  hasText?: Text
}

/** A text or a pattern, as Playwright's selectors write it. */
const quote = (what: Text, exact?: boolean) =>
  what instanceof RegExp ? String(what) : JSON.stringify(what) + (exact ? 's' : 'i')

/** What pages and locators have in common: ways to name an element. */
abstract class Place {
  abstract locator(selector: string, filter?: Filter): Locator
  getByText = (text: Text, { exact }: Exactness = {}) => this.locator('internal:text=' + quote(text, exact))
  getByLabel = (text: Text, { exact }: Exactness = {}) => this.locator('internal:label=' + quote(text, exact))
  getByRole = (role: string, { name, exact }: Exactness & { name?: Text } = {}) =>
    this.locator(`internal:role=${role}` + (name === undefined ? '' : `[name=${quote(name, exact)}]`))
}

/** Written into the page, where `walks` is what inside.js offers. */
declare const walks: {
  one(selector: string): HTMLElement
  all(selector: string): HTMLElement[]
  is(node: Element, state: string): boolean
  await(selector: string, state: string): void
  asked(): void
  point(node: Element): Promise<{ x: number; y: number }>
  fill(node: Element, text: string): Promise<void>
  choose(files: object[]): Promise<void>
}

class Locator extends Place {
  constructor(
    private readonly page: Page,
    private readonly selector: string,
  ) {
    super()
  }
  locator = (selector: string, filter: Filter = {}): Locator =>
    new Locator(this.page, `${this.selector} >> ${selector}`).filter(filter)
  nth = (place: number) => this.locator('nth=' + place)
  first = () => this.nth(0)
  last = () => this.nth(-1)
  filter = ({ hasText }: Filter) =>
    hasText === undefined ? this : this.locator('internal:has-text=' + quote(hasText))

  /** Does something with the one element that is meant, as soon as that can be done. */
  private use = <T>(how: (node: HTMLElement, argument: string) => T, argument = '') =>
    this.page.until<Awaited<T>>(`(selector, argument) => (${how})(walks.one(selector), argument)`, [
      this.selector,
      argument,
    ])
  textContent = () => this.use(node => node.textContent)
  innerText = () => this.use(node => node.innerText)
  fill = (text: string) => this.use((node, text) => walks.fill(node, text), text)
  evaluate = this.use
  dispatchEvent = (type: string) =>
    this.use((node, type) => void node.dispatchEvent(new Event(type, { bubbles: true })), type)
  waitFor = () => this.page.until(selector => walks.await(selector as string, 'visible'), [this.selector])

  /** Asks about all elements that are meant, without waiting for any. */
  private ask = <T>(how: (nodes: HTMLElement[]) => T) =>
    this.page.run<T>(`selector => (${how})(walks.all(selector))`, this.selector)
  count = () => this.ask(nodes => nodes.length)
  allTextContents = () => this.ask(nodes => nodes.map(node => node.textContent))

  async click() {
    const { x, y } = await this.use(node => walks.point(node))
    await this.page.press('pointer', [
      { type: 'pointerMove', duration: 0, x: Math.round(x), y: Math.round(y) },
      { type: 'pointerDown', button: 0 },
      { type: 'pointerUp', button: 0 },
    ])
  }
  async check() {
    const isChecked = () => this.use(node => walks.is(node, 'checked'))
    if (await isChecked()) return
    await this.click()
    if (!(await isChecked())) throw new Error(`${this.selector}: a click does not check it`)
  }
}

type Inside<T> = string | ((...args: never[]) => T)
interface Outcome {
  value: unknown
  fault?: string
  /** It may go well later. */
  notYet?: boolean
}

/** What a page needs of the phone on which it stands. */
interface Phone {
  line: Line
  send<T>(method: 'GET' | 'POST', path: string, body?: object): Promise<T>
}

export class Page extends Place {
  private timeout = 30_000
  private address = 'about:blank'
  constructor(private readonly context: Phone) {
    super()
  }
  url = () => this.address
  setDefaultTimeout = (timeout: number) => void (this.timeout = timeout)
  locator = (selector: string, filter: Filter = {}) => new Locator(this, selector).filter(filter)

  /** Runs a function in the page, which may use what inside.js offers. */
  async run<T>(how: Inside<T | Promise<T>>, ...args: unknown[]) {
    const script = `const [args, done] = arguments
      if (!window.walks) return done()
      const end = outcome => done(JSON.stringify({ ...outcome, address: location.href }))
      Promise.resolve().then(() => (${how})(...args)).then(
        value => end({ value }),
        fault => end({ fault: String(fault), notYet: fault instanceof walks.NotYet }))`
    for (let tries = 0; tries < 10; tries++) {
      const told = await this.execute('async', script, [args])
      if (told) {
        const { value, fault, notYet, address } = JSON.parse(told) as Outcome & { address: string }
        this.address = address
        if (fault) throw Object.assign(new Error(fault.replace(/^Error: /, '')), { notYet })
        return value as T
      }
      // The page did not come through the line, but out of a store.
      await this.execute('sync', SCRIPT)
    }
    throw new Error('The page does not come')
  }
  /** Nothing comes of it where the page has just gone on to another. */
  private execute = (how: 'async' | 'sync', script: string, args: unknown[] = []) =>
    this.context.send<string | null>('POST', '/execute/' + how, { script, args }).catch((failure: Error) => {
      if (failure.message.includes('crashed')) throw failure
      return sleep(100)
    })
  evaluate = <T>(how: Inside<T>, argument?: unknown) => this.run(how, argument)

  /** The same again and again, while it says that it has to wait. */
  async until<T>(how: Inside<T>, args: unknown[] = []): Promise<T> {
    const end = Date.now() + this.timeout
    const [what = 'The page'] = args
    for (;;)
      try {
        return (await this.run(how, ...args)) as T
      } catch (failure) {
        const { message, notYet } = failure as Error & { notYet?: boolean }
        if (!notYet) throw new Error(`${what}: ${message}`, { cause: failure })
        if (Date.now() > end)
          throw new Error(`${what} ${message} after ${this.timeout} ms`, { cause: failure })
        await sleep(50)
      }
  }

  async goto(url: string) {
    await this.context.send('POST', '/url', { url })
    this.address = await this.context.send('GET', '/url')
  }
  /** WebDriver's own way waits for a page to load, which an app in one page never does. */
  async goBack() {
    // No hand reaches the back key while the app itself is still on its way.
    await sleep(100)
    await this.run(() => void setTimeout(() => history.back()))
    await sleep(150)
  }

  on = (event: 'pageerror' | 'console', listener: (told: unknown) => void) =>
    void this.context.line.on(event, (words: string) =>
      listener(event === 'console' ? { type: () => 'error', text: () => words } : words),
    )

  async waitForEvent(event: string) {
    if (event !== 'filechooser') throw new Error(`waitForEvent('${event}') is not done for WebKit`)
    await this.until(() => walks.asked())
    return {
      setFiles: (files: { buffer: Buffer }[]) =>
        this.run(
          files => walks.choose(files),
          files.map(({ buffer, ...file }) => ({ ...file, buffer: buffer.toString('base64') })),
        ),
    }
  }

  press = (type: 'pointer' | 'key', actions: object[]) =>
    this.context.send('POST', '/actions', { actions: [{ type, id: type, actions }] })
  keyboard = {
    type: (text: string) =>
      this.press(
        'key',
        [...text].flatMap(value => ['keyDown', 'keyUp'].map(type => ({ type, value }))),
      ),
  }
}

/**
 * Stands in for playwright-core: the part of it that the chosen walks use, done on WebKitGTK, the engine nearest to
 * an iPhone's, by plain WebDriver calls. What a further walk lacks belongs here.
 */
import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import { setTimeout as sleep } from 'node:timers/promises'
import { inject } from 'vitest'
import { Line } from './line.ts'
import { Page } from './page.ts'

interface Size {
  width: number
  height: number
}

/**
 * Listening on port 0 lets the system choose a free port. The server is fully closed before the
 * number is returned, so that the driver can listen there itself.
 */
async function freePort() {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  await new Promise(resolve => server.close(resolve))
  return port
}

/** A phone: a browser of its own, with one page. */
export class Context {
  private driver?: ChildProcess
  /**
   * The address that send() puts before each path. It ends in "session" while the session is being
   * created, and in the session's id from then on.
   */
  private session = ''

  private constructor(readonly line: Line) {}

  /**
   * Builds a phone in a fixed order: the proxy first, because the browser is told its address when
   * the session starts, then the driver, the session and the window size.
   */
  static async open({ viewport, locale }: { viewport: Size; locale: string }, film?: string) {
    const context = new Context(new Line(film))
    const proxy = await context.line.open()
    const port = await freePort()
    context.driver = spawn('WebKitWebDriver', ['--port=' + port], {
      stdio: 'ignore',
      env: {
        ...process.env,
        ...inject('screen'),
        ...{ LANG: 'C.UTF-8', LANGUAGE: locale.replace('-', '_') },
        // Neither a desktop nor a graphics card is needed, nor protection from our own pages.
        ...{ DBUS_SESSION_BUS_ADDRESS: 'disabled:', NO_AT_BRIDGE: '1', LIBGL_ALWAYS_SOFTWARE: '1' },
        WEBKIT_DISABLE_SANDBOX_THIS_IS_DANGEROUS: '1',
      },
    })
    const driver = `http://127.0.0.1:${port}/`
    // A refused connection counts as not yet started, while an answer of whatever status ends the
    // wait. With pauses of 50 ms it gives up after some ten seconds.
    for (let tries = 0; !(await fetch(driver + 'status').catch(() => false)); tries++) {
      if (tries > 200) throw new Error('WebKitWebDriver does not start')
      await sleep(50)
    }
    context.session = driver + 'session'
    const options = { 'webkitgtk:browserOptions': { args: ['--automation', '--proxy=' + proxy] } }
    const { sessionId } = await context.send<{ sessionId: string }>('POST', '', {
      capabilities: { alwaysMatch: options },
    })
    context.session += '/' + sessionId
    await context.resize(viewport)
    return context
  }

  newPage = () => Promise.resolve(new Page(this))

  /**
   * WebDriver wraps results and errors alike in "value", so the HTTP status decides which of them
   * it is.
   */
  async send<T>(method: 'GET' | 'POST' | 'DELETE', path: string, body?: object) {
    const answer = await fetch(this.session + path, { method, body: body && JSON.stringify(body) })
    const { value } = (await answer.json()) as { value: T & { error: string; message: string } }
    if (answer.ok) return value as T
    // The word "crashed" is relied on elsewhere: Page stops trying when it reads it, and the test
    // configuration repeats a walk whose error says "browser has crashed".
    if (value.error === 'invalid session id') throw new Error('The browser has crashed')
    throw new Error(`${path}: ${value.error}: ${value.message}`)
  }

  /** The window has bars of its own around the page. */
  private async resize({ width, height }: Size) {
    let window = { x: 0, y: 0, width, height }
    for (let tries = 0; tries < 50; tries++) {
      window = await this.send('POST', '/window/rect', window)
      const script = 'return [innerWidth, innerHeight]'
      const [w, h] = await this.send<[number, number]>('POST', '/execute/sync', { script, args: [] })
      if (w === width && h === height) return
      // Adds what the page lacks to the window's reported size. If 360 is wanted and a window of
      // 360 leaves 340 for the page, the next attempt asks for 380.
      window = { ...window, width: window.width + width - w, height: window.height + height - h }
      await sleep(30)
    }
    throw new Error(`The window does not become ${width} × ${height}`)
  }

  /**
   * Replaced by launch() so that a closed phone leaves the set of open ones.
   */
  closed = () => {}
  async close() {
    this.closed()
    // Only the driver can end its browser in good order.
    await this.send('DELETE', '').catch(() => {})
    this.driver?.kill()
    this.line.close()
  }
}

const FILM = '--use-file-for-fake-video-capture='

/**
 * Launching starts no process. It only takes the film's path out of the arguments, and each new
 * context then starts a driver and a browser of its own.
 */
export const chromium = {
  launch({ args = [] }: { args?: string[] }) {
    const film = args.find(arg => arg.startsWith(FILM))?.slice(FILM.length)
    const contexts = new Set<Context>()
    return Promise.resolve({
      contexts: () => [...contexts],
      async newContext(settings: { viewport: Size; locale: string }) {
        const context = await Context.open(settings, film)
        contexts.add(context)
        context.closed = () => contexts.delete(context)
        return context
      },
      // Works on a copy of the set, since each context removes itself from it while closing.
      close: () => Promise.all([...contexts].map(context => context.close())),
    })
  },
}

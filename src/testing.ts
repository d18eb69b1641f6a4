/** What unit tests stand on: a phone in memory, a scripted server, a window to run a page's controller in. */
import { vi } from 'vitest'
import { registry } from './lib/pages'
import { ask, type Row } from './lib/server'
import { keepFor } from './lib/stores'
import { tips } from './lib/tips'
import { login, saveUrl, type Login } from './lib/user'
import { startWith, windows, type Extras } from './lib/windows'
import { usePhone, type DiskTexts, type Phone } from './platform'
import { textsInMemory } from './platform/texts'

function diskInMemory(): DiskTexts {
  const texts = new Map<string, string>()
  const putNow = (key: string, text?: string) =>
    void (text === undefined ? texts.delete(key) : texts.set(key, text))
  return {
    find: beginning => Promise.resolve([...texts].filter(([key]) => key.startsWith(beginning)).sort()),
    change: async (key, make) => putNow(key, make(texts.get(key))),
    putNow,
  }
}

export function phoneInMemory(changes: Partial<Phone> = {}) {
  const none = () => Promise.reject(new Error('not on this phone'))
  const phone: Phone = {
    texts: { ...textsInMemory(), lasting: true },
    ofTab: textsInMemory(),
    disk: diskInMemory(),
    credentials: {
      password: () => Promise.resolve(''),
      remember: () => Promise.resolve(),
      lock: () => Promise.resolve(),
    },
    device: { id: 'D1', model: 'P40', system: 'Android', resourceVersion: () => Promise.resolve('1.0.0') },
    address: { read: () => '', depth: () => undefined, push() {}, replace() {}, travel() {}, onTravel() {} },
    files: { download: none, open: none, emptyFolder: () => Promise.resolve() },
    packages: {
      ...{ keep() {}, started() {}, restart() {}, quit() {} },
      isReplaced: () => Promise.resolve(false),
      takesResources: () => Promise.resolve(true),
      ...{ installApp: none, installResources: none },
    },
    camera: { scan: none },
    photos: {
      take: none,
      choose: none,
      shrink: photo => Promise.resolve({ photo, thumb: photo }),
      open: photo => Promise.resolve({ photo, thumb: photo }),
      toText: photo => photo.text(),
      fromText: text => Promise.resolve(new Blob([text])),
    },
    online: () => true,
    comesFrom: address => address.startsWith(ERP),
    atWork() {},
    isAtWork: () => Promise.resolve(false),
    onClose() {},
    holdOn() {},
    onUse: () => () => {},
    statusBar() {},
    onView() {},
    ...changes,
  }
  usePhone(phone)
  return phone
}

type Handler = unknown | ((body: Record<string, unknown>) => unknown)
export const ERP = 'http://erp'

/**
 * Answers each path as scripted and keeps every call. A handler that throws gives no answer; one that
 * returns a promise answers when the promise does. A path without a handler answers a bare success.
 */
export function serve(handlers: Record<string, Handler> = {}) {
  const calls: { path: string; body: Record<string, unknown> }[] = []
  vi.stubGlobal('fetch', async (address: string, options: { body: string }) => {
    const path = address.replace(ERP, '')
    const body = JSON.parse(options.body) as Record<string, unknown>
    calls.push({ path, body })
    const handler = handlers[path] ?? { code: 200 }
    const answer: unknown =
      typeof handler === 'function' ? await (handler as (b: typeof body) => unknown)(body) : handler
    return new Response(JSON.stringify(answer), { status: 200 })
  })
  return {
    calls,
    /** The bodies sent to a path. */
    bodies: (path: string) => calls.filter(call => call.path === path).map(call => call.body),
    handlers,
  }
}

/** Lets the next call go out on a connection that has gone silent, before a web server that keeps its answers. */
export async function silenceNext() {
  const answered = fetch
  let isSilent = false
  vi.stubGlobal('fetch', async (address: string, options: RequestInit) => {
    if (isSilent) {
      isSilent = false
      await new Promise((_, reject) => (options.signal!.onabort = reject))
    }
    const { body } = await answered(address, options)
    return new Response(body, { headers: { 'X-Answers': 'kept' } })
  })
  await ask('/')
  isSilent = true
}

/** What becomes of a call: after how many milliseconds it arrives and is answered, and whether it does at all. */
export interface Fate {
  arrives: number
  answered: number
  /** 'late': it arrives when the phone has given it up. */
  lost?: 'call' | 'answer' | 'late'
  /** So much later. */
  late?: number
}

/**
 * Answers each call as its fate has it. What changes on the server does so when the call arrives. A web server before it
 * may keep the answers, and says so: then a call that comes again under its id gets the first one.
 */
export function serveLate<Its extends Fate>(
  answerTo: (path: string, body: Row, fate: Its) => object,
  fateOf: (path: string) => Its,
  areKept: boolean,
) {
  const kept = new Map<unknown, string>()
  const says = { headers: areKept ? { 'X-Answers': 'kept' } : undefined }
  vi.stubGlobal('fetch', (address: string, { body, headers }: { body: string; headers: Row }) => {
    const path = address.replace(ERP, '')
    const fate = fateOf(path)
    const { arrives, answered, lost, late = 2000 } = fate
    return new Promise((resolve, reject) => {
      const fail = () => reject(new TypeError('cut'))
      function arrive() {
        const id = areKept && headers['X-Request-Id']
        const answer = kept.get(id) ?? JSON.stringify(answerTo(path, JSON.parse(body) as Row, fate))
        if (id) kept.set(id, answer)
        setTimeout(() => (lost ? fail() : resolve(new Response(answer, says))), answered)
      }
      if (lost === 'call' || lost === 'late') setTimeout(fail, arrives)
      if (lost !== 'call') setTimeout(arrive, lost === 'late' ? arrives + late : arrives)
    })
  })
}

/**
 * How many random stories are told. Whoever asks for more by STORIES is told others each time, or those of a SEED; else they
 * are the same, lest a rare one fail for nobody's change.
 */
export function stories() {
  const { STORIES, SEED = STORIES ? Date.now() : 1 } = process.env
  return { numRuns: Number(STORIES ?? 500), seed: Number(SEED) }
}

/** An answer that the test gives when it wants to. */
export function later<T = unknown>() {
  let answer!: (value: T) => void
  const promise = new Promise<T>(resolve => (answer = resolve))
  return { promise, answer }
}

export const settle = () => new Promise(resolve => setTimeout(resolve))

/** The toasts since the last look. */
export const toasts = () => tips.toasts.splice(0).map(({ text }) => text)

/** All that the app has said since then, first what stands until it is closed. */
export const told = () => [...tips.dialogs.splice(0).map(({ text }) => text), ...toasts()]

/** Answers the question on top with one of its buttons; gives what it has asked. */
export async function answerDialog(button: number) {
  const { text, close } = tips.dialogs.at(-1)!
  close(button)
  await settle()
  return text
}

/** Logs 王芳 in, or somebody else, on a phone where nobody is: what has been open until now is over. */
export function logIn(other: Partial<Login> = {}) {
  keepFor('')
  saveUrl(ERP)
  login(
    {
      PlayerId: 'D1',
      UserName: 'U01',
      usercode: 'wang',
      dbName: 'db',
      Name: '王芳',
      PersonName: '王芳',
      PersonCode: 'P01',
      DeptCode: 'D01',
      DeptName: '仓储部',
      CompanyName: '总厂',
      CompanyID: '1',
      unitType: 'HX',
      ...other,
    },
    '',
  )
}

/** A logged-in user on a fresh phone. */
export function loggedInPhone(changes?: Partial<Phone>) {
  const phone = phoneInMemory(changes)
  Object.assign(tips, { toasts: [], dialogs: [] })
  logIn()
  return phone
}

/** The page on top hands something back, or nothing, and closes. */
export function comeBack(answer?: unknown) {
  const page = windows.at(-1)!
  page.answer = answer
  page.back()
  return settle()
}

/** Opens a page above another, as a menu does; pages draw nothing here. */
export function openPage(path: string, extras: Extras = {}, told?: () => void) {
  const everywhere = <T>(value: T): Record<string, T> =>
    new Proxy({}, { get: () => value, getOwnPropertyDescriptor: () => ({ configurable: true, value }) })
  const blank = everywhere({ component: {} })
  registry.folders = everywhere(() => Promise.resolve(blank))
  startWith('main')
  return windows[0]!.openNew('/' + path, extras, told)!
}

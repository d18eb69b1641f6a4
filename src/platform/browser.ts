import { textsOnDisk } from './disk'
import type { Download, DownloadOptions, Phone, TextStore, View } from './phone'
import { textsOfSite } from './texts'
import { isNewest, passTrial } from './versions'

const agent = globalThis.navigator as
  | (Navigator & { userAgentData?: { getHighEntropyValues(hints: string[]): Promise<{ model?: string }> } })
  | undefined

const DEVICE_ID = 'device/id'

const newId = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')

let texts: TextStore | undefined
let ofTab: TextStore | undefined

/** The id of a phone whose store is full, for as long as the app runs. */
let unkept = ''

function deviceId() {
  const known = browser.texts.get(DEVICE_ID)
  if (known) return known
  unkept ||= newId()
  try {
    browser.texts.set(DEVICE_ID, unkept)
  } catch {
    // The next start begins with another one.
  }
  return unkept
}

function systemOf(userAgent: string) {
  if (/Android/.test(userAgent)) return 'Android'
  return /iPhone|iPad|iPod/.test(userAgent) ? 'iOS' : 'other'
}

/** The model as browsers tell it: "(iPhone; CPU iPhone OS 17_0 ...)", "(Linux; Android 13; PGT-AN10 Build/...)". */
export const modelOf = (userAgent: string) =>
  (/\((iPhone|iPad|iPod)/.exec(userAgent) ?? /; (?!rv:)([^;)]+?)(?: Build\/[^)]*)?\)/.exec(userAgent))?.[1] ??
  ''

let model = modelOf(agent?.userAgent ?? '')
void agent?.userAgentData?.getHighEntropyValues(['model']).then(known => {
  model = known.model || model
})

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

async function download(address: string, options: DownloadOptions = {}): Promise<Download> {
  const { timeout = 60_000, retries = 0, progress } = options
  for (let left = retries; ; left--) {
    const patience = new AbortController()
    let timer: ReturnType<typeof setTimeout> | undefined
    const wait = () => {
      clearTimeout(timer)
      timer = setTimeout(() => patience.abort(new DOMException('No answer', 'TimeoutError')), timeout)
    }
    try {
      wait()
      const answer = await fetch(address, { signal: patience.signal })
      wait()
      const file = await received(answer, (size, total) => {
        wait()
        progress?.(size, total)
      })
      return { status: answer.status, file }
    } catch (failure) {
      if (left <= 0) throw failure
      await pause(1000)
    } finally {
      clearTimeout(timer)
    }
  }
}

async function received(answer: Response, progress: NonNullable<DownloadOptions['progress']>) {
  if (!answer.body) return answer.blob()
  const total = Number(answer.headers.get('content-length') ?? 0)
  const parts: BlobPart[] = []
  let size = 0
  const reader = answer.body.getReader()
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    parts.push(part.value)
    size += part.value.length
    progress(size, total)
  }
  return new Blob(parts, { type: answer.headers.get('content-type') ?? '' })
}

/**
 * What a browser shows itself; everything else it hands over as a download, with the file's own name. A page would
 * run with the rights of the app, and of "image/png, text/html" a browser believes the end.
 */
const SHOWN = /^(image\/(png|jpe?g|gif|webp|bmp|avif)|application\/pdf|text\/plain(; ?charset=[\w-]+)?)$/

const SHOWN_NAME = /\.(png|jpe?g|gif|webp|bmp|avif|pdf|txt)$/i

/** WebKit opens a tab only in the tap itself: one that waits for its file. */
function tabInTap(name: string) {
  if (!/^Apple/.test(navigator.vendor) || !SHOWN_NAME.test(name)) return undefined
  const tab = window.open()
  if (tab) Object.assign(tab.document, { title: name }).body.append('正在打开文件...')
  return tab
}

/** An address for as long as a browser takes to read what lies there. */
function lent(file: Blob) {
  const address = URL.createObjectURL(file)
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
  return address
}

/**
 * Drawings often have no ground of their own. That of browsers is black here: a tab opened by the app inherits its
 * policy, which refuses their style for pictures. It holds for this page, too, and nothing of the file stands in it.
 */
const onLight = (picture: string) =>
  new Blob(
    [
      '<!doctype html><meta name="viewport" content="width=device-width, minimum-scale=0.1"><title>图片</title>',
      `<body bgcolor="#e6e6e6"><img src="${picture}">`,
    ],
    { type: 'text/html; charset=utf-8' },
  )

async function open(coming: Promise<Blob | undefined>, name: string) {
  const tab = tabInTap(name)
  const file = await coming
  if (!file) return tab?.close()
  const address = lent(file)
  const isShown = SHOWN.test(file.type)
  const shown = () => (file.type.startsWith('image/') ? lent(onLight(address)) : address)
  if (tab && isShown) {
    tab.opener = null
    return tab.location.replace(shown())
  }
  tab?.close()
  const link = document.createElement('a')
  link.rel = 'noopener'
  // Long after the tap a browser opens no further tab, and says nothing.
  if (isShown && navigator.userActivation?.isActive !== false)
    Object.assign(link, { href: shown(), target: '_blank' })
  else Object.assign(link, { href: address, download: name })
  link.click()
}

/** What nobody holds while its dialog is open is thrown away, and its photos with it. */
const asking = new Set<HTMLInputElement>()

/** Browsers open their camera or gallery only while a tap lasts. */
const chosen = (how: { capture?: string; multiple?: true }) =>
  new Promise<File[]>(resolve => {
    const input = document.createElement('input')
    Object.assign<object, object>(input, { type: 'file', accept: 'image/*', ...how })
    const end = () => {
      asking.delete(input)
      resolve([...(input.files ?? [])])
    }
    input.onchange = input.oncancel = end
    // Browsers that lack this may not tell when nothing has been chosen, but whoever taps the page is back there.
    if (!('fromAsync' in Array))
      addEventListener('click', () => setTimeout(end, 5000), { capture: true, once: true })
    asking.add(input)
    input.click()
  })

const failed = (what: string) => (failure: Error) => {
  throw new Error(`${what} failed: ${failure.message}`, { cause: failure })
}

async function emptyFolder(name: string) {
  // Where nothing may be kept, nothing has been.
  if (!browser.texts.lasting) return
  // A page that came without encryption has no private documents.
  const documents = await navigator.storage?.getDirectory?.().catch(failed('Request file system'))
  const folder = await documents?.getDirectoryHandle(name).catch((failure: DOMException) => {
    if (failure.name !== 'NotFoundError') failed('Read entries')(failure)
  })
  if (folder) await removeEntries(folder).catch(failed('Read entries'))
}

async function removeEntries(folder: FileSystemDirectoryHandle) {
  for await (const entry of (folder as unknown as { keys(): AsyncIterable<string> }).keys())
    await folder.removeEntry(entry, { recursive: true })
}

type PasswordStore = CredentialsContainer & {
  get(options: { password: true; mediation: 'silent' }): Promise<{ id: string; password: string } | null>
}
declare const PasswordCredential: new (data: { id: string; password: string }) => Credential

function onView(listener: (view: View) => void) {
  const view = window.visualViewport
  if (!view) return
  const tallest = new Map<number, number>()
  const measure = () => {
    // Two fingers make letters larger, not the screen smaller.
    const { scale } = view
    const [width, height] = [view.width, view.height].map(side => Math.round(side * scale)) as [
      number,
      number,
    ]
    const full = Math.max(tallest.get(width) ?? 0, height)
    tallest.set(width, full)
    const above = scale < 1.01 ? Math.round(view.offsetTop) : 0
    const below = Math.max(0, document.documentElement.clientHeight - above - height)
    // A keyboard takes at least a quarter of the height; address bars that come and go take less.
    listener({ above, below, height, keyboard: height < full * 0.75 })
  }
  measure()
  view.addEventListener('resize', measure)
  view.addEventListener('scroll', measure)
  addEventListener('resize', measure)
}

/** Browsers keep apps only that came over https, and none where the user lets sites keep nothing. */
function worker() {
  try {
    return navigator.serviceWorker as ServiceWorkerContainer | undefined
  } catch {
    return undefined
  }
}

/** Milliseconds after which a phone has fetched what its user came for. */
const REST = 30_000

async function keep() {
  if (!import.meta.env.PROD) return
  await worker()?.register('/worker.js')
  const registration = await worker()?.ready
  setTimeout(() => registration?.active?.postMessage(import.meta.url), REST)
}

/** A notice, or a login, is no build. */
async function isReplaced() {
  const page = await fetch('/', { cache: 'reload', signal: AbortSignal.timeout(10_000) })
  const [script] = /\/assets\/index-[^"]+\.js/.exec(await page.text()) ?? []
  return !!script && !import.meta.url.endsWith(script)
}

const APP = 'application/vnd.android.package-archive'

export const browser: Phone = {
  get texts() {
    return (texts ??= textsOfSite('localStorage'))
  },
  get ofTab() {
    return (ofTab ??= textsOfSite('sessionStorage'))
  },
  disk: textsOnDisk(() => browser.texts),
  credentials: {
    async password(user) {
      if (typeof PasswordCredential === 'undefined') return ''
      const known = await (navigator.credentials as PasswordStore).get({
        password: true,
        mediation: 'silent',
      })
      return known?.id === user ? known.password : ''
    },
    async remember(user, password) {
      if (typeof PasswordCredential === 'undefined' || !user || !password) return
      await navigator.credentials.store(new PasswordCredential({ id: user, password }))
    },
    lock: async () => navigator.credentials?.preventSilentAccess(),
  },
  device: {
    get id() {
      return deviceId()
    },
    get model() {
      return model
    },
    system: systemOf(agent?.userAgent ?? ''),
    resourceVersion: () => Promise.resolve(__APP_VERSION__),
  },
  address: {
    read: () => location.hash.slice(1),
    depth: () => (history.state as { depth: number } | null)?.depth,
    push: (address, depth) => history.pushState({ depth }, '', '#' + address),
    replace: (address, depth) => history.replaceState({ depth }, '', '#' + address),
    travel: steps => history.go(steps),
    onTravel: listener =>
      addEventListener('popstate', event => listener((event.state as { depth: number } | null)?.depth)),
  },
  files: { download, open, emptyFolder },
  packages: {
    // Without network the next start keeps it.
    keep: () => void keep().catch(() => {}),
    started: () => void (worker()?.controller && passTrial().catch(() => {})),
    isReplaced: () => isReplaced().catch(() => false),
    takesResources: async version => !!worker()?.controller && isNewest(version),
    installApp: file => open(Promise.resolve(new Blob([file], { type: APP })), 'app.apk'),
    installResources: async (...wanted) => (await import('./packages')).installResources(...wanted),
    restart() {
      browser.holdOn(false)
      location.reload()
    },
    quit: () => history.back(),
  },
  photos: {
    take: () => chosen({ capture: 'environment' }),
    choose: () => chosen({ multiple: true }),
    shrink: async (photo, name) => (await import('./photos')).draw(photo, name),
    open: async photo => (await import('./photos')).draw(photo),
    toText: async photo => (await import('./photos')).toText(photo),
    fromText: async text => (await import('./photos')).fromText(text),
  },
  camera: { scan: async (...wanted) => (await import('./camera')).scan(...wanted) },
  statusBar(background) {
    document.querySelector('meta[name=theme-color]')?.setAttribute('content', background)
  },
  online: () => navigator.onLine,
  comesFrom: address => new URL(address, location.href).origin === location.origin,
  // A page that came without encryption knows nothing of other tabs.
  atWork: (name, work) => void navigator.locks?.request(name, () => work).catch(() => {}),
  async isAtWork(name) {
    const locks = await navigator.locks?.query().catch(() => undefined)
    return !!locks?.held?.some(lock => lock.name === name)
  },
  onClose: listener => addEventListener('pagehide', listener),
  onUse(listener) {
    const until = new AbortController()
    for (const event of ['click', 'input', 'focusin'])
      addEventListener(event, listener, { capture: true, signal: until.signal })
    return () => until.abort()
  },
  // An app that always listens is not kept for a quick way back.
  holdOn: asks => void (window.onbeforeunload = asks ? () => true : null),
  onView,
}

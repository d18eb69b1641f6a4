/**
 * Keeps the app on the phone and starts it from there: the newest of what the web server gave and the packages
 * laid over it.
 */
import { served } from './served'
import { compareVersion, fileOf, giveUp, isProven, mayStart, packages, START } from './versions'

/** What a worker has; the compiler knows a page's functions alone. */
declare const self: {
  readonly location: Location
  readonly clients: {
    claim(): Promise<void>
    matchAll(): Promise<unknown[]>
    get(id: string): Promise<{ navigate(address: string): Promise<unknown> } | undefined>
  }
  readonly registration: { readonly installing: unknown }
  skipWaiting(): Promise<void>
  oninstall: (event: Work & Routes) => void
  onactivate: (event: Work) => void
  onmessage: (event: Work & { readonly data: string }) => void
  onfetch: (event: Work & Call) => void
}
interface Work {
  waitUntil(end: Promise<unknown>): void
}
interface Routes {
  /** Not every browser has it. */
  addRoutes?(route: object): Promise<void>
}
interface Call {
  readonly request: Request
  /** The page that the answer will open. */
  readonly resultingClientId: string
  respondWith(answer: Promise<Response>): void
}

/** The build that this worker came with: what tells it from others, its start page, and the hashes of all other files. */
declare const __BUILD__: { id: string; html: string; files: Record<string, string> }
const { id, html, files } = __BUILD__

const OWN = 'app ' + id
/** The barcode reader weighs more than all the rest. */
const isReader = (file: string) => file.includes('reader')

/** Keeps files that are whole: a phone may start while a build is still being put on the web server. */
async function keep(wanted: (file: string) => boolean) {
  const cache = await caches.open(OWN)
  async function keepFile(file: string) {
    if (await cache.match(file)) return
    const given = (how: RequestCache) => fetch(file, { cache: how, integrity: files[file] })
    // The browser itself may remember half of it.
    await cache.put(file, await given('default').catch(() => given('reload')))
  }
  await Promise.all(Object.keys(files).filter(wanted).map(keepFile))
}

async function install() {
  await keep(file => !isReader(file))
  // What a web server gives under its address may be a notice, a login, or the page of another build.
  await (await caches.open(OWN)).put(START, served('index.html', html))
  await self.skipWaiting()
}

/** Drops the builds that no open page needs any more, on behalf of a page that names a file of its own build. */
async function dropFormer(file: string) {
  const builds = (await caches.keys()).filter(name => name.startsWith('app ') && name !== OWN)
  // Another page may run any of them, and a newer build may just be on its way.
  if ((await self.clients.matchAll()).length > 1 || self.registration.installing) return
  for (const build of builds)
    if (!(await caches.match(file, { cacheName: build }))) await caches.delete(build)
}

/** The newest package that starts, where one is newer than the build of this worker. */
async function packageInForce() {
  for (const version of await packages())
    if (compareVersion(__APP_VERSION__, version) && (await mayStart(version))) return version
  return undefined
}

/** Milliseconds that a new package has until its first page must stand. */
const PATIENCE = 10_000

/** Opens the app anew when its package is not up in time: then the version before has its turn. */
async function watch(page: string, version?: string) {
  if (!version || (await isProven(version))) return
  await new Promise(resolve => setTimeout(resolve, PATIENCE))
  const shown = await self.clients.get(page)
  if (!shown || (await isProven(version))) return
  await giveUp(version)
  await shown.navigate(START)
}

async function startPage(request: Request, version: string | undefined) {
  const page = version ? fileOf(version, START) : caches.match(START, { cacheName: OWN })
  return (await page) ?? fetch(request)
}

self.oninstall = event => {
  event.waitUntil(install())
  // A call to a server need not wait until the worker has woken up.
  void event.addRoutes?.({ condition: { requestMethod: 'POST' }, source: 'network' })
}
// Answers all pages from now on; those already open find the files of their own builds.
self.onactivate = event => event.waitUntil(self.clients.claim())
// A page says that the phone has nothing else to do.
self.onmessage = event => event.waitUntil(Promise.all([keep(isReader), dropFormer(event.data)]))

self.onfetch = event => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  // Only files of the app are answered here, never what belongs to a server.
  if (request.method !== 'GET' || origin !== self.location.origin) return
  if (request.mode === 'navigate' && pathname === START) {
    const version = packageInForce().catch(() => undefined)
    event.respondWith(version.then(version => startPage(request, version)))
    event.waitUntil(version.then(version => watch(event.resultingClientId, version)))
  } else if (pathname.startsWith('/assets/') || pathname === '/icon.svg')
    event.respondWith(caches.match(pathname).then(file => file ?? fetch(request)))
}

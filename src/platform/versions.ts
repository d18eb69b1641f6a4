/**
 * The packages laid over the app, each whole in a cache of its own. Pages install them, and the worker starts
 * the newest that works.
 */

/** How far the server's version, numbers joined by dots, is ahead of the phone's. */
export function compareVersion(local: string, server: string): 'major' | 'minor' | undefined {
  const [mine, theirs] = [local, server].map(version => version.split('.').map(part => parseInt(part) || 0))
  const places = Math.max(mine!.length, theirs!.length)
  for (let place = 0; place < places; place++) {
    const step = (theirs![place] ?? 0) - (mine![place] ?? 0)
    if (step) return step < 0 ? undefined : place ? 'minor' : 'major'
  }
  return undefined
}

const PACKAGE = 'package '
/** The address of the start page. It is stored last: a package without it is not whole. */
export const START = '/'
/**
 * Marks of a package that has yet to show that it starts, and of the starts it has for that. They are only ever
 * taken away: a full phone has room for that too.
 */
const UNPROVEN = '/unproven'
const CHANCES = ['/chance/1', '/chance/2', '/chance/3']

export const fileOf = (version: string, path: string) => caches.match(path, { cacheName: PACKAGE + version })

/** The versions of the packages on this phone, the newest first. */
export async function packages() {
  const versions = (await caches.keys())
    .filter(name => name.startsWith(PACKAGE))
    .map(name => name.slice(PACKAGE.length))
  const starts = await Promise.all(versions.map(version => fileOf(version, START)))
  return versions.filter((_, place) => starts[place]).sort((a, b) => (compareVersion(a, b) ? 1 : -1))
}

/** Whether a version is newer than the one that runs and all that have been installed, whether they start or not. */
export const isNewest = async (version: string) =>
  [__APP_VERSION__, ...(await packages())].every(known => compareVersion(known, version))

/** Lays a package over the app, its files by their addresses. What runs stays below it. */
export async function layOver(version: string, { [START]: start, ...files }: Record<string, Response>) {
  for (const old of await packages())
    if (compareVersion(old, __APP_VERSION__)) await caches.delete(PACKAGE + old)
  const cache = await caches.open(PACKAGE + version)
  try {
    await Promise.all(Object.entries(files).map(([path, file]) => cache.put(path, file)))
    for (const mark of [UNPROVEN, ...CHANCES]) await cache.put(mark, new Response())
    await cache.put(START, start!)
  } catch (failure) {
    await caches.delete(PACKAGE + version)
    throw failure
  }
}

export const isProven = async (version: string) => !(await fileOf(version, UNPROVEN))

/** Takes one of the chances of a package that has not shown yet that it starts: its user may leave too early. */
export async function mayStart(version: string) {
  if (await isProven(version)) return true
  const cache = await caches.open(PACKAGE + version)
  for (const chance of CHANCES) if (await cache.delete(chance)) return true
  return false
}

export async function giveUp(version: string) {
  const cache = await caches.open(PACKAGE + version)
  await Promise.all(CHANCES.map(chance => cache.delete(chance)))
}

/** The version that runs has drawn its first page. */
export async function passTrial() {
  if (!(await isProven(__APP_VERSION__)))
    await (await caches.open(PACKAGE + __APP_VERSION__)).delete(UNPROVEN)
}

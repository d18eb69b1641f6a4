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
const TRIAL = '/trial'
/** Milliseconds that a new package has until its first page must stand. */
const PATIENCE = 10_000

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
    await cache.put(START, start!)
  } catch (failure) {
    await caches.delete(PACKAGE + version)
    throw failure
  }
}

async function endTrial(version: string, time: number) {
  const cache = await caches.open(PACKAGE + version)
  await cache.put(TRIAL, new Response(String(time)))
  return time
}

/** Until when a package may still show that it starts: for ever once it has. The first question begins its time. */
export async function trialOf(version: string) {
  const end = await fileOf(version, TRIAL)
  return end ? Number(await end.text()) : endTrial(version, Date.now() + PATIENCE)
}

/** The version that runs has drawn its first page. */
export async function passTrial() {
  if (await fileOf(__APP_VERSION__, TRIAL)) await endTrial(__APP_VERSION__, Infinity)
}

import { phone } from '../platform'

/** A named store of JSON values. What cannot be read back counts as absent. */
export interface Store {
  getItem<T>(key: string): T | undefined
  setItem(key: string, value: unknown): void
  removeItem(key: string): void
  keys(): string[]
  clear(): void
}

/** Whose pages are open. What they keep stays with that user, whoever else logs in meanwhile. */
export let owner = ''
export const keepFor = (user: string) => void (owner = user)

function getInstance(name: string, isPersonal = false, texts = () => phone.texts): Store {
  const within = () => (isPersonal ? `${name} ${owner}/` : `${name}/`)
  const keys = () => {
    const prefix = within()
    const own = texts()
      .keys()
      .filter(key => key.startsWith(prefix))
    return own.map(key => key.slice(prefix.length))
  }
  return {
    getItem<T>(key: string) {
      const text = texts().get(within() + key)
      if (text === null) return undefined
      try {
        return JSON.parse(text) as T
      } catch {
        return undefined
      }
    },
    setItem: (key, value) => texts().set(within() + key, JSON.stringify(value)),
    removeItem: key => texts().remove(within() + key),
    keys,
    clear: () => keys().forEach(key => texts().remove(within() + key)),
  }
}

/** Something that isn't on the server yet. */
export interface Unsent {
  /** By what its user knows it. */
  says: string
}

/**
 * What isn't on the server yet stands here and nowhere else, each thing whole and under a name of its own, until it is:
 * bills, scanned codes, reported pieces. It survives a phone that dies, and belongs to its user, whoever else logs in
 * meanwhile.
 */
export const unsent = {
  /** Those whose names begin like this, the oldest first. */
  async find<Thing extends Unsent>(beginning = '') {
    const found = await phone.disk.find(`${owner}/${beginning}`)
    return found.map(([key, text]) => ({
      name: key.slice(owner.length + 1),
      thing: JSON.parse(text) as Thing,
    }))
  },
  /** Puts what is made of something in its place; nobody else touches it meanwhile. Fails on a full phone. */
  change: <Thing extends Unsent>(name: string, make: (now?: Thing) => Thing | undefined) =>
    phone.disk.change(`${owner}/${name}`, text => {
      const next = make(text === undefined ? undefined : (JSON.parse(text) as Thing))
      return next && JSON.stringify(next)
    }),
  /** Writes at once what an app that is being closed would lose on its way to the disk. */
  putNow: (name: string, thing?: Unsent) =>
    phone.disk.putNow(`${owner}/${name}`, thing && JSON.stringify(thing)),
}

/** Who is logged in, and where. No clearing of caches empties it. */
export const baseStorage = getInstance('baseStorageDate')
export const temporaryStorage = getInstance('temporaryStorageDate')
export const searchHistory = getInstance('vakstoragesearchhistory')
/** What the menus showed last, for whoever starts without an answer. A log-out empties it. */
export const runtimeStorage = getInstance('runtime', true)
/** What one tab remembers of a user's pages when it begins anew. */
export const tabStorage = getInstance('tab', true, () => phone.ofTab)
/** Marks of the app itself, which a log-out leaves alone. */
export const localFlags = getInstance('flags')

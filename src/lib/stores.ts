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

/**
 * What a user's pages must know even after a phone that died: what has become of a save, what was promised to be done.
 * Each call may fail. A log-out leaves it to the same user's next login.
 */
export const diskStorage = {
  async getItem<T>(key: string): Promise<T | undefined> {
    const text = await phone.disk.get(`${owner}/${key}`)
    return text === undefined ? undefined : (JSON.parse(text) as T)
  },
  setItem: (key: string, value: unknown) => phone.disk.set(`${owner}/${key}`, JSON.stringify(value)),
  /** False where another tab has come first. */
  replaceItem: (key: string, former: unknown, value: unknown) =>
    phone.disk.replace(`${owner}/${key}`, JSON.stringify(former), JSON.stringify(value)),
  removeItem: (key: string) => phone.disk.remove(`${owner}/${key}`),
  async keys() {
    const keys = await phone.disk.keys()
    return keys.filter(key => key.startsWith(owner + '/')).map(key => key.slice(owner.length + 1))
  },
}

/** Who is logged in, and where. No clearing of caches empties it. */
export const baseStorage = getInstance('baseStorageDate')
export const temporaryStorage = getInstance('temporaryStorageDate')
export const searchHistory = getInstance('vakstoragesearchhistory')
/** Shared by all pages of a user: drafts, the menu cache, marks from page to page. A log-out empties it. */
export const runtimeStorage = getInstance('runtime', true)
/** What one tab remembers of a user's pages when it begins anew. */
export const tabStorage = getInstance('tab', true, () => phone.ofTab)
/** Marks of the app itself, which a log-out leaves alone. */
export const localFlags = getInstance('flags')

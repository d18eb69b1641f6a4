import { phone } from '../platform'

/** A named store of JSON values. What cannot be read back counts as absent. */
export interface Store {
  getItem<T>(key: string): T | undefined
  setItem(key: string, value: unknown): void
  removeItem(key: string): void
  keys(): string[]
  clear(): void
}

function getInstance(name: string): Store {
  const prefix = name + '/'
  const keys = () =>
    phone.texts
      .keys()
      .filter(key => key.startsWith(prefix))
      .map(key => key.slice(prefix.length))
  return {
    getItem<T>(key: string) {
      const text = phone.texts.get(prefix + key)
      if (text === null) return undefined
      try {
        return JSON.parse(text) as T
      } catch {
        return undefined
      }
    },
    setItem: (key, value) => phone.texts.set(prefix + key, JSON.stringify(value)),
    removeItem: key => phone.texts.remove(prefix + key),
    keys,
    clear: () => keys().forEach(key => phone.texts.remove(prefix + key)),
  }
}

/** Who is logged in, and where. No clearing of caches empties it. */
export const baseStorage = getInstance('baseStorageDate')
export const temporaryStorage = getInstance('temporaryStorageDate')
export const searchHistory = getInstance('vakstoragesearchhistory')
/** Shared by all pages: drafts, the menu cache, marks from page to page. A log-out empties it. */
export const runtimeStorage = getInstance('runtime')
/** Marks of the app itself, which a log-out leaves alone. */
export const localFlags = getInstance('flags')

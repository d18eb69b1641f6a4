import type { TextStore } from './phone'

/** Texts that are gone when the app is closed. */
export function textsInMemory(): TextStore {
  const texts = new Map<string, string>()
  return {
    lasting: false,
    get: key => texts.get(key) ?? null,
    set: (key, text) => void texts.set(key, text),
    remove: key => void texts.delete(key),
    keys: () => [...texts.keys()],
    onChange() {},
  }
}

/** A store of this site. It throws where the user lets sites keep nothing, and some web views have none. */
export function textsOfSite(name: 'localStorage' | 'sessionStorage'): TextStore {
  let store: Storage
  try {
    store = globalThis[name]
    store.getItem('')
  } catch {
    return textsInMemory()
  }
  return {
    lasting: true,
    get: key => store.getItem(key),
    set: (key, text) => store.setItem(key, text),
    remove: key => store.removeItem(key),
    keys: () => Object.keys(store),
    onChange: listener =>
      ['storage', 'pageshow', 'visibilitychange'].forEach(event => addEventListener(event, listener)),
  }
}

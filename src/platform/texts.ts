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

/** The store of this site. It throws where the user lets sites keep nothing, and some web views have none. */
export function textsOfSite(): TextStore {
  try {
    localStorage.getItem('')
  } catch {
    return textsInMemory()
  }
  return {
    lasting: true,
    get: key => localStorage.getItem(key),
    set: (key, text) => localStorage.setItem(key, text),
    remove: key => localStorage.removeItem(key),
    keys: () => Object.keys(localStorage),
    onChange: listener => ['storage', 'pageshow'].forEach(event => addEventListener(event, listener)),
  }
}

import type { Store } from './stores'

/** Keeps what the app can do without: a phone whose store is full goes on without it. */
export function note(store: Store, key: string, value: unknown) {
  try {
    store.setItem(key, value)
  } catch {
    // What stood there before would now be wrong.
    store.removeItem(key)
  }
}

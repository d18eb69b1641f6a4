import type { DiskTexts } from './phone'

const TEXTS = 'texts'

const opened = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const asked = indexedDB.open('app')
    asked.onupgradeneeded = () => void asked.result.createObjectStore(TEXTS)
    asked.onsuccess = () => resolve(asked.result)
    asked.onerror = () => reject(asked.error!)
  })

/** Browsers write what a site stores elsewhere up to minutes later. */
export function textsOnDisk(): DiskTexts {
  let base: Promise<IDBDatabase> | undefined

  async function within<T>(mode: IDBTransactionMode, ask: (texts: IDBObjectStore) => IDBRequest<T>) {
    base ??= opened()
    // A phone that is short of memory closes it.
    const forget = () => void (base = undefined)
    base.then(open => (open.onclose = forget), forget)
    const work = (await base).transaction(TEXTS, mode, { durability: 'strict' })
    const asked = ask(work.objectStore(TEXTS))
    return new Promise<T>((resolve, reject) => {
      work.oncomplete = () => resolve(asked.result)
      work.onabort = () => reject(work.error!)
    })
  }

  return {
    get: key => within<string | undefined>('readonly', texts => texts.get(key)),
    set: async (key, text) => void (await within('readwrite', texts => texts.put(text, key))),
    async replace(key, former, text) {
      const found = await within('readwrite', texts => {
        const asked = texts.get(key) as IDBRequest<string | undefined>
        asked.onsuccess = () => asked.result === former && texts.put(text, key)
        return asked
      })
      return found === former
    },
    remove: key => within('readwrite', texts => texts.delete(key)),
    keys: async () => (await within('readonly', texts => texts.getAllKeys())).map(String),
  }
}

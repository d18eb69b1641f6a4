import type { DiskTexts, TextStore } from './phone'

const TEXTS = 'texts'
/** So long the disk may take. One that says nothing counts as missing until it answers after all. */
const PATIENCE = 2000
/** Whoever has written sets another mark here: other tabs hear of texts only. */
const MARK = 'disk'
/** Under these names wait texts for which the disk had no room, or no time before the app was closed. */
const WAITING = 'disk/'

const opened = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const asked = indexedDB.open('app')
    asked.onupgradeneeded = () => void asked.result.createObjectStore(TEXTS)
    asked.onsuccess = () => resolve(asked.result)
    asked.onerror = () => reject(asked.error!)
  })

/** Browsers write what a site stores in `texts` up to minutes later, and a base only while the app is open. */
export function textsOnDisk(texts: () => TextStore): DiskTexts {
  let base: IDBDatabase | undefined
  let isSilent = false
  /** All texts, and the mark that stood there when they were read. While it does, nobody else has written. */
  const known = { texts: new Map<string, string>(), mark: undefined as string | null | undefined }
  const hasAll = () => known.mark === texts().get(MARK)
  let last: Promise<unknown> = Promise.resolve()

  const begin = (mode: IDBTransactionMode) => base!.transaction(TEXTS, mode, { durability: 'strict' })
  function put(work: IDBTransaction, key: string, text?: string) {
    const store = work.objectStore(TEXTS)
    if (text === undefined) store.delete(key)
    else store.put(text, key)
  }
  const ended = (work: IDBTransaction) =>
    new Promise<void>((resolve, reject) => {
      work.oncomplete = () => resolve()
      work.onabort = () => reject(work.error!)
    })

  /** One after the other, so that whoever asks finds what has been written before. */
  function inTurn<T>(work: () => Promise<T>): Promise<T> {
    const turn = last.then(work)
    last = turn.catch(() => {})
    return turn
  }

  async function open() {
    if (base) return
    base = await opened()
    // A phone that is short of memory closes it.
    base.onclose = () => (base = undefined)
  }

  /** Fails where the disk does, or does not answer. */
  async function onDisk(work: () => Promise<void>) {
    if (isSilent) throw new Error('The disk is silent')
    const working = open().then(work)
    let timer: ReturnType<typeof setTimeout>
    const silence = new Promise<never>((_, reject) => {
      timer = setTimeout(() => {
        isSilent = true
        reject(new Error('The disk does not answer'))
      }, PATIENCE)
    })
    const answered = () => {
      clearTimeout(timer)
      isSilent = false
    }
    working.then(answered, answered)
    await Promise.race([working, silence])
  }

  async function readAll() {
    const mark = texts().get(MARK)
    const work = begin('readonly')
    const store = work.objectStore(TEXTS)
    const [keys, values] = [store.getAllKeys(), store.getAll() as IDBRequest<string[]>]
    await ended(work)
    known.texts = new Map(keys.result.map((key, place) => [String(key), values.result[place]!]))
    known.mark = mark
  }

  /** Tells the other tabs, and keeps up with what this one has written. */
  function written(key: string, text?: string) {
    if (text === undefined) known.texts.delete(key)
    else known.texts.set(key, text)
    const isWhole = hasAll()
    try {
      texts().set(MARK, String(Math.random()))
    } catch {
      texts().remove(MARK)
    }
    if (isWhole) known.mark = texts().get(MARK)
  }

  /** Lets a text wait for the disk, or nothing in the place of one that is to go. */
  function wait(key: string, text?: string) {
    // On a disk that is not there nothing is in the way.
    if (text === undefined && !base && !isSilent) texts().remove(WAITING + key)
    else texts().set(WAITING + key, text ?? '')
  }

  const change: DiskTexts['change'] = (key, make) =>
    inTurn(async () => {
      const waits = texts().get(WAITING + key)
      let former = waits ?? undefined
      let text: string | undefined
      try {
        await onDisk(async () => {
          const work = begin('readwrite')
          const asked = work.objectStore(TEXTS).get(key) as IDBRequest<string | undefined>
          asked.onsuccess = () => {
            former ??= asked.result
            text = make(former || undefined)
            put(work, key, text)
          }
          await ended(work)
        })
        if (waits !== null) texts().remove(WAITING + key)
        written(key, text)
      } catch {
        // A silent disk doesn't say what stands there.
        former ??= known.texts.get(key)
        wait(key, make(former || undefined))
      }
    })

  return {
    change,
    find: beginning =>
      inTurn(async () => {
        if (!hasAll()) await onDisk(readAll).catch(() => {})
        const all = new Map(known.texts)
        for (const name of texts().keys()) {
          if (!name.startsWith(WAITING)) continue
          const key = name.slice(WAITING.length)
          const text = texts().get(name)!
          all.set(key, text)
          // Nobody comes back to what is to go: it goes now, unless something has taken its place by then.
          if (!text) void change(key, now => now)
        }
        const found = [...all].filter(([key, text]) => text && key.startsWith(beginning))
        if (!found.length && isSilent && known.mark === undefined) throw new Error('The disk is silent')
        return found.sort(([one], [other]) => (one < other ? -1 : 1))
      }),
    putNow(key, text) {
      // Another tab has written since: this text may stand on what is no longer there.
      if (known.mark !== undefined && !hasAll()) return
      try {
        wait(key, text)
      } catch {
        // The disk may have room for it.
      }
      // Of some browsers this is all that is left of the last moment.
      if (!base) return
      const work = begin('readwrite')
      put(work, key, text)
      work.commit()
    },
  }
}

import type { DiskTexts, TextStore } from './phone'

const TEXTS = 'texts'
/** So long the disk may take. One that says nothing counts as missing until it answers after all. */
const PATIENCE = 2000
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
  let last: Promise<unknown> = Promise.resolve()

  function begin(mode: IDBTransactionMode) {
    const work = base!.transaction(TEXTS, mode, { durability: 'strict' })
    return [work, work.objectStore(TEXTS)] as const
  }

  async function done<T>(mode: IDBTransactionMode, ask: (texts: IDBObjectStore) => () => T): Promise<T> {
    if (!base) {
      base = await opened()
      // A phone that is short of memory closes it.
      base.onclose = () => (base = undefined)
    }
    const [work, store] = begin(mode)
    const answer = ask(store)
    return new Promise<T>((resolve, reject) => {
      work.oncomplete = () => resolve(answer())
      work.onabort = () => reject(work.error!)
    })
  }

  /** One after the other, so that whoever asks finds what has been written before. */
  function inTurn<T>(work: () => Promise<T>): Promise<T> {
    const turn = last.then(work)
    last = turn.catch(() => {})
    return turn
  }

  async function inTime<T>(work: Promise<T>): Promise<T> {
    let timer: ReturnType<typeof setTimeout>
    const late = new Promise<never>((_, reject) => {
      timer = setTimeout(() => {
        isSilent = true
        reject(new Error('The disk does not answer'))
      }, PATIENCE)
    })
    const answered = () => {
      clearTimeout(timer)
      isSilent = false
    }
    work.then(answered, answered)
    return Promise.race([work, late])
  }
  const within: typeof done = (mode, ask) =>
    isSilent ? Promise.reject(new Error('The disk is silent')) : inTime(done(mode, ask))

  /** What waits for the disk: a text, or nothing in the place of one that is to go. */
  const waiting = (key: string) => texts().get(WAITING + key)
  function wait(key: string, text?: string) {
    // On a disk that is not there nothing is in the way.
    if (text === undefined && !base && !isSilent) texts().remove(WAITING + key)
    else texts().set(WAITING + key, text ?? '')
  }

  /** Other tabs hear of texts only. */
  function tell() {
    try {
      texts().set('disk', String(Math.random()))
    } catch {
      // They look again before they save.
    }
  }

  return {
    find: beginning =>
      inTurn(async () => {
        const found = await within('readonly', store => {
          const range = IDBKeyRange.bound(beginning, beginning + '\uffff')
          const [keys, values] = [store.getAllKeys(range), store.getAll(range) as IDBRequest<string[]>]
          return () => keys.result.map((key, place) => [String(key), values.result[place]!] as const)
        }).catch(() => [])
        const all = new Map(found)
        for (const name of texts().keys())
          if (name.startsWith(WAITING + beginning)) {
            const key = name.slice(WAITING.length)
            all.set(key, waiting(key)!)
          }
        return [...all].filter(([, text]) => text).sort(([one], [other]) => (one < other ? -1 : 1))
      }),
    change: (key, make) =>
      inTurn(async () => {
        const waits = waiting(key)
        let former = waits ?? undefined
        try {
          await within('readwrite', store => {
            const asked = store.get(key) as IDBRequest<string | undefined>
            asked.onsuccess = () => {
              former ??= asked.result
              const text = make(former || undefined)
              if (text === undefined) store.delete(key)
              else store.put(text, key)
            }
            return () => {}
          })
          if (waits !== null) texts().remove(WAITING + key)
          tell()
        } catch {
          wait(key, make(former || undefined))
        }
      }),
    putNow(key, text) {
      try {
        wait(key, text)
      } catch {
        // The disk may have room for it.
      }
      // Of some browsers this is all that is left of the last moment.
      if (!base) return
      const [work, store] = begin('readwrite')
      if (text === undefined) store.delete(key)
      else store.put(text, key)
      work.commit()
    },
  }
}

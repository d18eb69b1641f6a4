/*
 * Simulates a phone's storage for tests: a stubbed `indexedDB` over the map `base`, and a text
 * store beside it. Both outlive the apps that `open` starts. A transaction collects its requests
 * as steps, runs them later on a copy of `base` and puts the copy in its place only when no step
 * threw. `is` switches the state that decides whether work runs, waits or fails.
 */
import { vi } from 'vitest'
import { textsOnDisk } from './disk'
import { textsInMemory } from './texts'

interface Request {
  result?: unknown
  onsuccess?(): void
}

/** A phone's disk, which outlives the app; it may be silent or full for a while. */
export function newDisk() {
  let base = new Map<string, string>()
  const texts = textsInMemory()
  let state: 'well' | 'silent' | 'full' = 'well'
  const due: (() => void)[] = []
  // Even when all is well the work runs in a later task, so the caller has time to set its
  // handlers and add requests.
  const run = (work: () => void) => void (state === 'silent' ? due.push(work) : setTimeout(work))
  function check() {
    // Only writing checks this, so a full disk still deletes. Within a transaction the throw ends
    // in `onabort`; from `set` it reaches the caller at once.
    if (state === 'full') throw new DOMException('', 'QuotaExceededError')
  }

  /** Opens the app, which replaces the one before. */
  function open() {
    let isOpen = true
    /** All that is asked at once is done, or nothing; of an app that has been closed only what it has committed. */
    function transaction() {
      const steps: (() => void)[] = []
      let all: typeof base
      let isCommitted = false
      function ask(does: () => unknown) {
        const request: Request = {}
        steps.push(() => {
          request.result = does()
          if (isOpen) request.onsuccess?.()
        })
        return request
      }
      const store = {
        get: (key: string) => ask(() => all.get(key)),
        put: (text: string, key: string) => ask(() => (check(), all.set(key, text))),
        delete: (key: string) => ask(() => all.delete(key)),
        getAllKeys: () => ask(() => [...all.keys()]),
        getAll: () => ask(() => [...all.values()]),
      }
      const work = {
        objectStore: () => store,
        commit: () => void (isCommitted = true),
        error: undefined as unknown,
        oncomplete() {},
        onabort() {},
      }
      run(() => {
        if (!isOpen && !isCommitted) return
        // Copied when the work runs, not when it is asked for, so it holds what earlier
        // transactions wrote.
        all = new Map(base)
        try {
          // A step may call `onsuccess`, which may ask for more; the loop reaches steps added
          // meanwhile.
          for (const step of steps) step()
          base = all
        } catch (failure) {
          work.error = failure
        }
        if (isOpen) work[work.error ? 'onabort' : 'oncomplete']()
      })
      return work
    }
    vi.stubGlobal('indexedDB', {
      open() {
        const request: Request = { result: { transaction } }
        run(() => isOpen && request.onsuccess!())
        return request
      },
    })
    const ofApp = {
      ...texts,
      lasting: true,
      set: (key: string, text: string) => isOpen && (check(), texts.set(key, text)),
      remove: (key: string) => isOpen && texts.remove(key),
    }
    return { texts: ofApp, disk: textsOnDisk(() => ofApp), close: () => void (isOpen = false) }
  }

  return {
    open,
    isFull: () => state === 'full',
    is(how: typeof state) {
      state = how
      // The state has to change first: `run` looks at it again and would put the work back into
      // `due`.
      if (how !== 'silent') due.splice(0).forEach(run)
    },
  }
}

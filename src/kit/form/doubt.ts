import { note } from '../../lib/note'
import { runtimeStorage } from '../../lib/stores'
import type { PageWindow } from '../../lib/windows'

const THIS_START = Date.now()

/**
 * Notes that a new bill may have been saved, from before the call until its answer: the app may be closed meanwhile,
 * and whoever comes back is asked. A bill `apart` has nothing to do with one that was begun since the app started.
 */
export function doubtOf({ path, info }: PageWindow, apart: boolean) {
  const key = `doubt/${path} ${JSON.stringify(info)}`
  return {
    isNoted() {
      const start = runtimeStorage.getItem<number>(key)
      return !!start && !(apart && start === THIS_START)
    },
    note(unsure: boolean) {
      if (unsure) note(runtimeStorage, key, THIS_START)
      else runtimeStorage.removeItem(key)
    },
  }
}

export type Doubt = ReturnType<typeof doubtOf>

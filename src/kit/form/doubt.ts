import { note } from '../../lib/note'
import { runtimeStorage } from '../../lib/stores'
import type { PageWindow } from '../../lib/windows'

/**
 * Notes that a new bill may have been saved, from before the call until its answer: the app may be closed meanwhile,
 * and whoever comes back is asked.
 */
export function doubtOf({ path, info }: PageWindow) {
  const key = `doubt/${path} ${JSON.stringify(info)}`
  return {
    isNoted: () => !!runtimeStorage.getItem(key),
    note(unsure: boolean) {
      if (unsure) note(runtimeStorage, key, true)
      else runtimeStorage.removeItem(key)
    },
  }
}

export type Doubt = ReturnType<typeof doubtOf>

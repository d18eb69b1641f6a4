import { shallowReactive } from 'vue'
import { note } from '../../lib/note'
import type { Answer } from '../../lib/server'
import { diskStorage, runtimeStorage } from '../../lib/stores'
import { alert } from '../../lib/tips'
import { turn } from '../../lib/user'
import type { PageWindow } from '../../lib/windows'
import type { FormDefinition } from '../definitions/form'
import type { Draft, Kept } from './draft'

/** What has become of the save of a bill. */
interface Fate {
  is: 'none' | 'under way' | 'unsure' | 'stored'
  /** What is said of something that goes with a stored bill and is still to be stored. */
  left: string
}

const DAY = 86_400_000

/** Forgets bills of former days: the phone has long written down that their lines are gone. */
async function forgetFormer() {
  for (const name of await diskStorage.keys()) {
    const [, bill = ''] = /^fate\/\S+ ([\d.]+)$/.exec(name) ?? []
    const isKept = () => runtimeStorage.keys().some(key => key.includes(` ${bill} `))
    if (bill && Number(bill) < Date.now() - DAY && !isKept()) await diskStorage.removeItem(name)
  }
}
void forgetFormer().catch(() => {})

/** What this tab has found out, so that the disk keeps no page waiting twice. */
const known = new Map<string, Fate | undefined>()

/**
 * Knows what has become of the save of one bill. Of a new one it stands on the disk, too, from before the call until
 * its end: whoever comes back, even after the phone has died, is asked where there may be a bill, and finds nothing
 * unsaved where there is one.
 */
export function fateOf(
  { corrects, saves }: FormDefinition,
  window: PageWindow,
  draft: () => Draft | undefined,
) {
  const state = shallowReactive<Fate>({ is: 'none', left: '' })
  // What is corrected can be saved twice, and some saves the server can be asked about.
  const lasts = !corrects && !saves.isSaved && !window.holdsRecord

  /** It goes with the bill that is kept; where none is, with the page, and the document of which that makes a bill. */
  const nameOf = (bill?: string) => `fate/${window.path} ${bill ?? JSON.stringify(window.info)}`
  const askDisk = (bill?: string) => diskStorage.getItem<Fate>(nameOf(bill)).catch(() => undefined)
  async function read(bill?: string) {
    const name = `${turn} ${nameOf(bill)}`
    if (!known.has(name)) known.set(name, await askDisk(bill))
    return runtimeStorage.getItem<Fate>(nameOf(bill)) ?? known.get(name)
  }

  async function write(bill = draft()?.bill(), fate: Fate = { ...state }) {
    if (!lasts) return
    const name = nameOf(bill)
    known.set(`${turn} ${name}`, fate)
    // The lines of a saved bill may still come back, the page and its document are there for another.
    const isSaid = bill || fate.left || ['under way', 'unsure'].includes(fate.is)
    // Other tabs see it there at once.
    if (isSaid && !bill) note(runtimeStorage, name, fate)
    else runtimeStorage.removeItem(name)
    try {
      await (isSaid ? diskStorage.setItem(name, fate) : diskStorage.removeItem(name))
    } catch {
      await diskStorage.removeItem(name).catch(() => {})
    }
  }

  /** Of an earlier bill that has been saved nothing is kept, whatever the phone has brought back. */
  async function dropSaved(bill?: string) {
    const fate = await read(bill)
    if (fate?.is !== 'stored') return
    if (bill) draft()!.drop(bill)
    if (!fate.left) return
    void alert(fate.left + '\n请修改该单据，重新添加图片。')
    await write(bill, { is: 'stored', left: '' })
  }

  return {
    state,
    /** What has been stored, and the answer to it: while something that goes with it is left, it is not stored again. */
    stored: undefined as { text: string; answer: Answer } | undefined,
    /** Whoever saves again is asked first, unless the server can be. */
    get inDoubt() {
      return state.is === 'unsure' && !saves.isSaved
    },
    /** A bill of which the disk knows nothing may have been saved, so it is told of each new one. */
    begins: (bill: string) => write(bill),
    async becomes(is: Fate['is'], left = '') {
      if (state.is === is && state.left === left) return
      Object.assign(state, { is, left })
      await write()
    },
    /** Whether the bill has been saved, by whichever page. */
    isOver: async () => (await askDisk(draft()?.bill()))?.is === 'stored',
    /** What is kept of an unsaved bill, once it is known what has become of it. */
    async find(): Promise<Kept> {
      if (!lasts) return draft()?.take() ?? {}
      for (const bill of [...(draft()?.bills() ?? []), undefined]) await dropSaved(bill)
      const kept = draft()?.take() ?? {}
      const bill = draft()?.bill()
      const { is } = (await read(bill)) ?? { is: bill ? 'unsure' : 'none' }
      state.is = is === 'under way' ? 'unsure' : is
      return kept
    },
  }
}

export type SaveFate = ReturnType<typeof fateOf>

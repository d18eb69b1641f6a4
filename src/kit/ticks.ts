import { oneAtATime } from '../lib/busy'
import { marks } from '../lib/marks'
import { ask, codeOf, succeeded, tell, type Answer, type Row } from '../lib/server'
import { confirm, toast, waiting } from '../lib/tips'
import type { PageWindow } from '../lib/windows'
import { opinions, stepKeys } from './opinion'
import { filled } from './show'

/** What can be done to all ticked rows of a tab. */
export interface Batch {
  label: string
  path: string
  /** The user gives one opinion for all of them, or confirms a question. */
  asks: 'opinion' | { confirm: string }
  /** Said of each row for which it is done; its fields stand in braces. */
  done: string
}

/**
 * Sends one call a row, each after the answer to the one before; a refusal concerns its own row only.
 * Tells whether the server was out of reach for all of them.
 */
async function oneByOne(rows: Row[], call: (row: Row) => Promise<Answer>, done: string) {
  const end = waiting()
  let unreached = rows.length > 0
  for (const row of rows)
    try {
      const answer = await call(row)
      unreached = false
      toast(succeeded(answer) ? filled(done, row) : answer.message)
    } catch (failure) {
      tell(failure)
    }
  end()
  return unreached
}

/** The ticks of a list, and what is done to the ticked rows. */
export function ticking(id: string, window: PageWindow, shown: () => Row[]) {
  const ticked = marks(true, shown)
  const { busy, alone } = oneAtATime()
  const asked = opinions(window)

  async function perform({ path, done }: Batch, keysOf: (row: Row) => object = () => ({})) {
    const call = (row: Row) => ask(path, { id: codeOf(row[id]), ...keysOf(row) })
    // Ticks and opinion wait for the network to come back.
    if (!(await oneByOne(ticked.chosen.value, call, done))) window.reload()
  }

  return {
    marks: ticked,
    busy,
    asked,
    run: (batch: Batch) =>
      alone(async () => {
        if (batch.asks !== 'opinion') {
          if (await confirm(batch.asks.confirm)) await perform(batch)
        } else if (ticked.chosen.value.length)
          asked.ask(opinion => alone(() => perform(batch, row => ({ ...stepKeys(row), ...opinion }))))
        else toast('请选择单据!')
      }),
  }
}

import { toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { ReferDefinition } from '../definitions/list'
import { billList } from './list'
import { show } from '../show'
import { ticksOf } from './ticks'

/** Hands the ticked documents to the page that makes a bill of them. */
export function referPage(definition: ReferDefinition, window: PageWindow) {
  const { id = '', apart = id, gives = apart, makes, many, inArray, keepsFilters } = definition
  const list = billList(definition, window)
  /** Where one document makes a bill, one tick is kept. */
  const ticked = ticksOf(list.list, !!many)
  // Such a list doesn't start anew: only its ticks go.
  const { hears } = window
  if (keepsFilters)
    window.hears = still => {
      if (!still) ticked.clear()
      hears(true)
    }

  return {
    ...list,
    marks: ticked,
    getCheckBoxValues() {
      if (ticked.chosen.value.some(list.isBusy)) return
      const given = ticked.chosen.value.map(row => show(gives, row))
      const [first] = given
      if (!first) return toast('请选择单据!')
      const code = makes.code === undefined ? {} : { code: makes.code }
      const id = many || inArray ? given : first
      list.create(makes.page, { id, ...code })
    },
  }
}

import { marks } from '../../lib/marks'
import type { Row } from '../../lib/server'
import { toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { ReferDefinition } from '../definitions/list'
import { billList } from './list'
import { show } from '../show'

/** Hands the ticked documents to the page that makes a bill of them. */
export function referPage(definition: ReferDefinition, window: PageWindow) {
  const { gives = definition.id, cites, many, inArray, keepsFilters } = definition
  const list = billList(definition, window)
  /** A page that cites one document keeps one tick. */
  const ticked = marks<Row>(!!many, () => list.list.pages.flat())

  return {
    ...list,
    marks: ticked,
    getCheckBoxValues() {
      if (ticked.chosen.value.some(list.isBusy)) return
      const given = ticked.chosen.value.map(row => show(gives, row))
      const [first] = given
      if (!first) return toast('请选择单据!')
      const code = cites.code === undefined ? {} : { code: cites.code }
      const id = many || inArray ? given : first
      // What has been cited is not offered again.
      const renew = () => (keepsFilters ? void list.renew() : window.reload())
      window.openNew(cites.page, { id, ...code }, renew)
    },
  }
}

import { marks } from '../../lib/marks'
import type { Row } from '../../lib/server'
import { toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import { billList, type ListDefinition } from './list'
import { show, type Shown } from '../show'

/** A list of documents from which a bill can be made. */
export interface ReferDefinition extends Omit<ListDefinition, 'creates' | 'rowsActions'> {
  /** What a ticked document hands over: its id, or a text made of several fields. */
  gives?: Shown
  /** One document as a text, or all ticked ones as an array. */
  many?: boolean
  /** One document stands in an array, too. */
  inArray?: true
  /** Whoever has made a bill of one goes on under the same filters. */
  keepsFilters?: true
  /** The page that makes a bill of them, and the code by which it knows their kind. */
  cites: { page: string; code?: string | number }
}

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

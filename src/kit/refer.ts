import { marks } from '../lib/marks'
import { paging } from '../lib/paging'
import type { Row } from '../lib/server'
import { toast } from '../lib/tips'
import type { PageWindow } from '../lib/windows'
import { filtering, type Filter } from './filter'
import { askPage, type RowCard } from './list'
import { show, type Shown } from './show'

export interface ReferDefinition {
  title: string
  path: string
  filters: readonly Filter[]
  row: RowCard
  /** The field that tells the documents apart. */
  id: string
  /** What a ticked document hands over: its id, or a text made of several fields. */
  gives?: Shown
  /** One document as a text, or all ticked ones as an array. */
  many?: boolean
  /** The page that makes a bill of them, and the code by which it knows their kind. */
  cites: { page: string; code?: string | number }
}

/** Lists the documents from which a bill can be made, and hands the ticked ones to the page that makes it. */
export function referPage(definition: ReferDefinition, window: PageWindow) {
  const { gives = definition.id, cites } = definition
  const filters = filtering(definition.filters, window, () => void rows.first())
  const rows = paging((page, waiting) => askPage(definition.path, page, {}, filters.inForce, waiting))
  /** A page that cites one document keeps one tick. */
  const ticked = marks<Row>(!!definition.many, () => rows.list.pages.flat())

  return {
    list: rows.list,
    filters,
    marks: ticked,
    next: rows.next,
    refresh: () => rows.first(false),
    start() {
      window.on<{ gai?: number }>('xiugai', saved => {
        if (saved.gai === 1) window.reload()
      })
      void rows.first()
      filters.prepare()
    },
    getCheckBoxValues() {
      const given = ticked.chosen.value.map(row => show(gives, row))
      const [first] = given
      if (!first) return toast('请选择单据!')
      const code = cites.code === undefined ? {} : { code: cites.code }
      window.openNew(cites.page, { id: definition.many ? given : first, ...code })
    },
  }
}

import { reactive, watch } from 'vue'
import type { Paging } from '../../lib/paging'
import { ask, reasonOf, rowsOf, succeeded, report, textOf } from '../../lib/server'
import { toast } from '../../lib/tips'

/** Lines that a row unfolds on a tap: an upstream document's goods, or a bill's overview. */
export interface SubListDefinition {
  label: string
  path: string
  table: string
  text: string
}

/** The goods of a document that may be cited. */
export const goodsOf = (path: string): SubListDefinition => ({
  label: '货品',
  path,
  table: 'ReturnTable',
  text: 'ReferSubMaterialInfo',
})

export const overviewOf = (path: string): SubListDefinition => ({
  label: '概览',
  path,
  table: 'OverviewDetailTable',
  text: 'OverviewDetail',
})

/** The lines, or why there are none. */
export type Unfolded = string[] | string

/** What the rows of a list have unfolded. Rows that are drawn anew are folded: their bills may have changed. */
export function subLists({ path, table, text }: SubListDefinition, list: Paging) {
  const open = reactive(new Map<string, Unfolded>())
  watch(
    () => list.pages[0],
    () => open.clear(),
  )

  async function unfold(id: string) {
    const answer = await ask(path, ({ dbName, userName }) => ({ dbName, userName, id }))
    if (succeeded(answer))
      open.set(
        id,
        rowsOf(answer.data?.[table]).map(row => textOf(row[text])),
      )
    else if (String(answer.code) === '901') toast(answer.message)
    else open.set(id, reasonOf(answer))
  }

  return {
    open,
    toggle: (id: string) => (open.delete(id) ? undefined : unfold(id).catch(report)),
  }
}

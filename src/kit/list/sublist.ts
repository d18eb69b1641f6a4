import { reactive, watch } from 'vue'
import type { Paging } from '../../lib/paging'
import { ask, reasonOf, rowsOf, succeeded, report, textOf, type Answer } from '../../lib/server'
import { toast } from '../../lib/tips'

/** What a row asks for on a tap and shows below itself. */
export type SubListDefinition = {
  label: string
  path: string
  /** The key that names the row's document. */
  key?: string
} & (
  | {
      /** Lines: an upstream document's goods, or a bill's overview. */
      table: string
      text: string
      /** What is said where there are none. */
      none?: string
    }
  /** The server looks something over, each time anew; this is said when it finds nothing wrong. */
  | { allWell: string }
)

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
export function subLists(definition: SubListDefinition, list: Paging) {
  const { path, key = 'id' } = definition
  const open = reactive(new Map<string, Unfolded>())
  watch(
    () => list.pages[0],
    () => open.clear(),
  )

  function told({ data }: Answer): Unfolded {
    if ('allWell' in definition) return definition.allWell
    const { table, text, none } = definition
    const lines = rowsOf(data?.[table]).map(row => textOf(row[text]))
    return lines.length ? lines : (none ?? lines)
  }

  async function unfold(id: string) {
    const answer = await ask(path, ({ dbName, userName }) => ({ dbName, userName, [key]: id }))
    if (succeeded(answer)) open.set(id, told(answer))
    else if (String(answer.code) === '901') toast(answer.message)
    else open.set(id, reasonOf(answer))
  }

  return {
    open,
    toggle: (id: string) =>
      !('allWell' in definition) && open.delete(id) ? undefined : unfold(id).catch(report),
  }
}

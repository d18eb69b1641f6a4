import { reactive, watch } from 'vue'
import { ask, reasonOf, report, rowsOf, succeeded, textOf, type Answer, type Row } from '../../lib/server'
import { refuse } from '../../lib/tips'
import type { SubListDefinition, LineLookUp } from '../definitions/list'
import { read } from '../show'

/** The lines, or why there are none. */
export type Unfolded = string[] | string

function unfoldedOf(definition: SubListDefinition, answer: Answer): Unfolded {
  const reason = reasonOf(answer)
  if ('allWell' in definition) return succeeded(answer) ? definition.allWell : reason
  const { table, text, none = '暂无数据' } = definition
  const lines = rowsOf(answer.data?.[table]).map(row => read(text, row))
  if (lines.length) return lines
  return succeeded(answer) ? none : reason
}

/** Asks for what is to be shown; undefined where the server has only something to say. */
async function lookUp(definition: SubListDefinition, keys: object) {
  const answer = await ask(definition.path, ({ dbName, userName }) => ({ dbName, userName, ...keys }))
  if (String(answer.code) !== '901') return unfoldedOf(definition, answer)
  refuse(textOf(answer.message))
}

/** Stands for what has been asked for. */
export const ON_ITS_WAY = '加载中...'

/** What rows have unfolded below themselves, by their ids. They fold when their bills may have changed. */
export function subLists(definition: SubListDefinition, mayHaveChanged: () => unknown = () => {}) {
  const { key = 'id', by } = definition
  const open = reactive(new Map<string, Unfolded>())
  /** The latest tap on each row that has no answer yet, with what stood there before. */
  const taps = new Map<string, { before?: Unfolded }>()
  function fold(id: string) {
    taps.delete(id)
    open.delete(id)
  }

  watch(mayHaveChanged, () => [...open.keys()].forEach(fold))

  async function unfold(id: string, keys: object) {
    const tap = { before: (taps.get(id) ?? { before: open.get(id) }).before }
    taps.set(id, tap)
    open.set(id, ON_ITS_WAY)
    const lines = (await lookUp(definition, keys).catch(report)) ?? tap.before
    if (taps.get(id) !== tap) return
    fold(id)
    if (lines) open.set(id, lines)
  }

  return {
    open,
    toggle(id: string, row: Row = {}) {
      if (!('allWell' in definition) && open.has(id)) return fold(id)
      return unfold(id, by ? Object.fromEntries(by.map(key => [key, textOf(row[key])])) : { [key]: id })
    },
  }
}

export function unfolding(definition: LineLookUp) {
  const { open, toggle } = subLists(definition)
  return { lines: () => open.get(''), toggle: (line: Row) => toggle('', line) }
}

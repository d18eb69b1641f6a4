import { computed } from 'vue'
import { isBlank, isZero, type Amount } from '../../lib/numbers'
import { codeOf, type Row } from '../../lib/server'
import type { Values } from '../definitions/field'
import type { ScanDefinition } from '../definitions/form'
import type { TableDefinition } from '../definitions/table'
import { MONEY, read, show, told } from '../show'
import { newsIn, newsOf } from './belongings'

/**
 * The lines that the server has made of scanned codes, as the page tells them. What stored ones say of somewhere or
 * somebody, such as a warehouse, goes where the header names another by now.
 */
export function linesOfCodes(
  { place: number, title = '', about = [], amount = '', pairs = [], fields = [] }: Partial<TableDefinition>,
  figures: ScanDefinition['figures'] = [],
  rows: () => readonly Row[],
  isAnother: (owner: string) => boolean,
) {
  const former = computed(() => fields.filter(({ belongsTo }) => belongsTo?.some(isAnother)))
  /** A line with its figures under all their names. */
  function known(line: Row): Row {
    const whole = { ...line }
    for (const { key, name = key } of former.value)
      if (codeOf(line[name])) Object.assign(whole, { [name]: '', [newsOf(key)]: '已清空' })
    for (const names of figures) {
      // Scanned goods are some, but they may cost nothing.
      const isMissing = (name: string) =>
        MONEY.test(name) ? isBlank(line[name]) : isZero(line[name] as Amount)
      const name = names.find(name => !isMissing(name))
      for (const other of names) if (name && isMissing(other)) whole[other] = line[name]
    }
    return whole
  }
  const lines = computed(() =>
    rows().map((line, place) => ({ ...known(line), ...(number && { [number]: place + 1 }) })),
  )
  /** What stands out in each line. */
  const cards = computed(() =>
    lines.value.map(line => ({
      title: show(title, line),
      marks: about.map(shown => show(shown, line)).filter(Boolean),
      amount: read(amount, line),
    })),
  )
  return {
    lines,
    cards,
    /** What the user has to know of the lines. */
    news: computed(() => newsIn(fields, lines.value as Values[])),
    /** What people read of them: servers give the lines of each batch other ids, and may know of other stocks by then. */
    shown: () => JSON.stringify([cards.value, lines.value.map(line => told(pairs, line))]),
  }
}

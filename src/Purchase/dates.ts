import { isBlank } from '../lib/numbers'
import { when, whenever, type Effect, type Field, type OpenForm } from '../kit'

type Table = OpenForm['tables'][number]

/**
 * Goods that have just been added are mostly needed on the same day: the first date given stands for all lines
 * that have none, until a line is taken out.
 */
export function fillsEmptyDates(date: Field): Effect[] {
  /** How many lines there were when goods were last added. */
  const counted = new WeakMap<Table, number>()
  return [
    when('lines added', ({ tables }) => {
      for (const table of tables) counted.set(table, table.lines.length)
    }),
    whenever(date, ({ tables }, [chosen]) => {
      const day = chosen?.row[date.key]
      if (!day) return
      for (const table of tables)
        if (counted.get(table) === table.lines.length)
          for (const line of table.lines)
            if (isBlank(line.row[date.key])) table.write(line, { [date.key]: day })
    }),
  ]
}

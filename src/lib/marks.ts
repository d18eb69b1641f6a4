import { computed, shallowReactive } from 'vue'

/**
 * The marked rows of those that a list shows. A change draws only the pages on which a marked row stands. Rows that
 * come anew have lost their mark, but where `nameOf` tells who they are: those stay chosen whatever the list shows.
 */
export function marks<T extends object>(many: boolean, shown: () => T[], nameOf?: (row: T) => string) {
  const marked = shallowReactive(new Map<T | string, T>())
  const keyOf = (row: T) => nameOf?.(row) ?? row
  const has = (row: T) => marked.has(keyOf(row))
  const entryOf = (row: T) => [keyOf(row), row] as const
  const here = computed(() => new Map(shown().filter(has).map(entryOf)))
  /** The marked rows that the list does not show now. */
  const away = computed(() =>
    nameOf ? [...marked].flatMap(([key, row]) => (here.value.has(key) ? [] : [row])) : [],
  )
  /** One by one: emptying all at once would draw every page anew. */
  const clear = () => [...marked.keys()].forEach(key => marked.delete(key))
  return {
    many,
    clear,
    has,
    mark(row: T) {
      if (many && marked.delete(keyOf(row))) return
      if (!many) clear()
      marked.set(...entryOf(row))
    },
    away,
    /** The marked rows, in the order of the list. */
    chosen: computed(() => [...away.value, ...here.value.values()]),
    all: computed(() => here.value.size > 0 && shown().every(has)),
    markAll(on: boolean): void | Promise<void> {
      for (const [key, row] of shown().map(entryOf))
        if (on) marked.set(key, row)
        else marked.delete(key)
    },
  }
}

export type Marks<T extends object> = ReturnType<typeof marks<T>>

import { computed, shallowReactive } from 'vue'

/**
 * The marked rows of those that a list shows. A change draws only the pages on which a marked row stands, and
 * rows that come anew have lost their mark.
 */
export function marks<T extends object>(many: boolean, shown: () => T[]) {
  const marked = shallowReactive(new Set<T>())
  /** One by one: emptying the set at once would draw every page anew. */
  const clear = () => [...marked].forEach(row => marked.delete(row))
  const chosen = computed(() => shown().filter(row => marked.has(row)))
  return {
    many,
    clear,
    has: (row: T) => marked.has(row),
    mark(row: T) {
      if (many && marked.delete(row)) return
      if (!many) clear()
      marked.add(row)
    },
    /** The marked rows, in the order of the list. */
    chosen,
    all: computed(() => chosen.value.length > 0 && chosen.value.length === shown().length),
    markAll(on: boolean) {
      clear()
      if (on) for (const row of shown()) marked.add(row)
    },
  }
}

export type Marks<T extends object> = ReturnType<typeof marks<T>>

import { shallowReactive } from 'vue'

/** The marked rows of a list. A change draws only the pages on which a marked row stands. */
export function marks<T extends object>(many: boolean) {
  const marked = shallowReactive(new Set<T>())
  /** One by one: emptying the set at once would draw every page anew. */
  const clear = () => [...marked].forEach(row => marked.delete(row))
  return {
    marked,
    clear,
    mark(row: T) {
      if (many && marked.delete(row)) return
      if (!many) clear()
      marked.add(row)
    },
  }
}

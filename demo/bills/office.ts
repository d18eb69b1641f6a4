import type { Package } from '../packages.ts'
import { actionsOf, type Actions } from './actions.ts'
import { createBook, type Book } from './book.ts'
import type { BillKind } from './kinds.ts'
import { trustee } from './trustee.ts'
import { workshop } from './workshop.ts'

const kinds: Record<string, BillKind> = { ...trustee, ...workshop }

interface Batches {
  packagesIn(batch: string): Package[]
  close(batch: string): void
}

/** All bills of the firm; those of a kind are written when somebody first asks for them. */
export function createOffice(batches: Batches) {
  const books = new Map<string, { book: Book; actions: Actions }>()

  function open(name: string) {
    const kind = kinds[name]
    if (!kind) throw new Error('no bills of the kind ' + name)
    const known = books.get(name)
    if (known) return known
    const book = createBook(name, kind)
    const opened = { book, actions: actionsOf(book, { book: bookOf, ...batches }) }
    books.set(name, opened)
    return opened
  }
  const bookOf = (name: string): Book => open(name).book

  return {
    bookOf,
    /** The action under a path, such as /NKDelegateDeliver/getList. */
    action(path: string) {
      const [, controller = '', action = ''] = path.split('/')
      return kinds[controller] && open(controller).actions[action]
    },
    /** How many bills the list under a page would have its user submit. */
    waitingOn(page: string) {
      const name = page.split('/').at(-1)!
      return kinds[name] ? bookOf(name).waiting() : 0
    },
    /** The books whose bills cite others. */
    citing: () =>
      Object.keys(kinds)
        .filter(name => kinds[name]!.cites)
        .map(bookOf),
  }
}

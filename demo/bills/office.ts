import { allBills } from '../modules/index.ts'
import { actionsOf, type Actions } from './actions.ts'
import { createBook, type Book } from './book.ts'
import type { Cite } from './kinds.ts'
import type { Firm } from './store.ts'

type Stores = Pick<Firm, 'packagesIn' | 'close' | 'photos'>

/** All bills of the firm; those of a kind are written when somebody first asks for them. */
export function createOffice(stores: Stores) {
  const books = new Map<string, { book: Book; actions: Actions }>()
  const firm: Firm = {
    book: controller => open(controller).book,
    takers: cited =>
      Object.entries(allBills).flatMap(([controller, { cites = [] }]) =>
        cites
          .filter(({ from, measured, debt }) => from === cited && (measured || debt))
          .map((cite): [Book, Cite] => [open(controller).book, cite]),
      ),
    ...stores,
  }

  function open(controller: string) {
    const kind = allBills[controller]
    if (!kind) throw new Error('no bills of the kind ' + controller)
    const known = books.get(controller)
    if (known) return known
    const book = createBook(controller, kind, firm)
    const actions = actionsOf(book, firm)
    const opened = { book, actions: { ...actions, ...kind.also?.(actions, book, firm) } }
    books.set(controller, opened)
    return opened
  }

  return {
    firm,
    /** The action under a path, such as /NKDelegateDeliver/getList or /admin/BX_LoanApply_getOne. */
    action(path: string): Actions[string] | undefined {
      const [, controller = '', name = ''] = /^\/(?:admin\/)?(\w+)[/_](\w+)$/.exec(path) ?? []
      if (!Object.hasOwn(allBills, controller)) return undefined
      const { book, actions } = open(controller)
      const action = actions[name]
      return action && ((body, user) => book.say(action(body, user)))
    },
    /** How many bills wait for the user in the first tab of the list under a page. */
    waitingOn(page: string) {
      const controller = page.split('/').at(-1)!.replace(/^BX/, 'BX_')
      const kind = allBills[controller]
      const [first] = Object.keys(kind?.states ?? {})
      return kind ? firm.book(controller).bills.filter(({ state }) => state === first).length : 0
    },
    /** The books whose bills cite others. */
    citing: () =>
      Object.keys(allBills)
        .filter(controller => allBills[controller]!.cites)
        .map(firm.book),
  }
}

import type { Actions, Book, Cite, Firm } from '../firm.ts'
import { Refusal, text, type Row } from '../answers.ts'
import { allBills } from '../modules/index.ts'
import { actionsOf } from './actions.ts'
import { createBook } from './book.ts'
import { words } from './kinds.ts'

type Stores = Pick<Firm, 'packagesIn' | 'billCodeOf' | 'close' | 'photos'>

/** All bills of the firm; those of a kind are written when somebody first asks for them. */
export function createOffice(stores: Stores) {
  const books = new Map<string, { book: Book; actions: Actions }>()
  const firm: Firm = {
    book: controller => open(controller).book,
    takers: cited =>
      Object.entries(allBills).flatMap(([controller, { cites = [] }]) =>
        cites
          .filter(({ from, measured, debt, work }) => from === cited && (measured || debt || work))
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

  /** Where scanned bills of several kinds are saved, the batch tells of which kind a new one is. */
  function makerOf(controller: string, { Guid }: Row) {
    const { billCode, savesOthers } = allBills[controller]!
    const scanned = stores.billCodeOf(text(Guid))
    if (!billCode || !scanned || scanned === billCode) return controller
    const maker = words(savesOthers).find(other => allBills[other]!.billCode === scanned)
    if (!maker) throw new Refusal(`条码是为${scanned}类单据扫描的，请重新扫描`)
    return maker
  }

  return {
    firm,
    /** The action under a path, such as /NKDelegateDeliver/getList or /admin/BX_LoanApply_getOne. */
    action(path: string): Actions[string] | undefined {
      const [, controller = '', name = ''] = /^\/(?:admin\/)?(\w+)[/_](\w+)$/.exec(path) ?? []
      if (!Object.hasOwn(allBills, controller)) return undefined
      if (!open(controller).actions[name]) return undefined
      return (body, user) => {
        const { book, actions } = open(name === 'Insert' ? makerOf(controller, body) : controller)
        return book.say(actions[name]!(body, user))
      }
    },
    /** How many bills wait for the user in the first tab of the list under a page. */
    waitingOn(page: string) {
      const [name = '', folder = ''] = page.split('/').reverse()
      const controller = (folder.endsWith('Bar') ? 'Bar' : '') + name.replace(/^BX/, 'BX_')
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

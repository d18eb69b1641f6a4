import app from '../package.json' with { type: 'json' }
import { Refusal, text, type Answer, type Row } from './answers.ts'
import { createBatches } from './batches.ts'
import { actionsOf } from './bills/actions.ts'
import { createBook, type Book } from './bills/book.ts'
import type { BillKind } from './bills/kinds.ts'
import { trustee } from './bills/trustee.ts'
import { lists, lookUp, named } from './masters.ts'
import { entrances, homeMenu, moduleMenu } from './menu.ts'
import { createUsers, type User } from './users.ts'

const kinds: Record<string, BillKind> = { ...trustee }

type Call = (body: Row, user: User) => Answer

function personRow(user: User): Row {
  const person = lists.Person!.find(({ code }) => code === user.person)!
  return named({ PersonCode: person.code, ...person.more })
}

/** A directory service and an ERP server with data of their own. */
export function createDemo({ demoPassword = 'demo' } = {}) {
  const users = createUsers(demoPassword)
  const found = (data: unknown): Answer => ({ code: 200, data })

  const batches = createBatches()
  const books = new Map<string, Book>()
  const controllers = new Map<string, ReturnType<typeof actionsOf>>()

  /** The bills of a kind; they are written when somebody first asks. */
  function book(name: string) {
    const kind = kinds[name]
    if (!kind) throw new Error('no bills of the kind ' + name)
    const known = books.get(name) ?? createBook(name, kind)
    books.set(name, known)
    return known
  }

  function controller(path: string) {
    const [name, kind] =
      Object.entries(kinds).find(([, { paths }]) => paths.some(start => path.startsWith(start))) ?? []
    if (!name || !kind) return undefined
    const actions = controllers.get(name) ?? actionsOf(book(name), { book, ...batches })
    controllers.set(name, actions)
    const start = kind.paths.find(start => path.startsWith(start))!
    return actions[path.slice(start.length)]
  }

  const directory: Record<string, (body: Row, address: string) => Answer> = {
    '/getUrl': (body, address) => found(users.find(text(body.username), text(body.password), address)),
    '/ERPentry': (_, address) => found(users.demo(address)),
    '/getVersion': () => found([{ Version: app.version, DownloadLink: '' }]),
  }

  const open: Record<string, (body: Row) => Answer> = {
    '/doLogin'(body) {
      const user = users.login(text(body.username), body.password, body.dbName)
      return found({
        ReturnTable: [{ UserName: user.name }],
        MobilePersonTable: [personRow(user)],
      })
    },
    '/Base/getAPPInfo': () => ({ code: 0, data: { Version: app.version, VersionUrl: '' } }),
  }

  const own: Record<string, Call> = {
    '/getMenu': () => found(homeMenu()),
    '/getMenuList': (body, user) => found(moduleMenu(text(body.MenuModuleID), user.favourites)),
    '/getMobileMenuRemind': () =>
      found(
        entrances.map(({ MenuEntranceID, MenuPage }) => ({
          MenuEntranceID,
          RemindNumber: waitingOn(MenuPage),
        })),
      ),
    '/insertUserEntrance'(body, user) {
      for (const id of body.Selected as string[]) user.favourites.add(id)
      return { code: 200 }
    },
    '/deleteUserEntrance'(body, user) {
      for (const id of body.Selected as string[]) user.favourites.delete(id)
      return { code: 200 }
    },
    '/admin/updatePassword'(body, user) {
      users.changePassword(user, body.password, body.VerifyPassword)
      return { code: 200 }
    },
  }

  /** How many bills a list page would have its user submit. */
  function waitingOn(page: string) {
    const name = page.split('/').at(-1)!
    return kinds[name] ? book(name).waiting() : 0
  }

  function erp(path: string, body: Row): Answer {
    if (open[path]) return open[path](body)
    const user = users.whoAsks(body)
    const call = own[path] ?? batches.actions[path] ?? controller(path)
    const answer = call ? call(body, user) : lookUp(path.replace(/^\/(admin|help)\//, ''), body)
    if (!answer) throw new Refusal('服务器没有此功能：' + path, undefined, 404)
    return answer
  }

  /** Answers one call; `address` is the one under which the client reached the servers. */
  return function post(path: string, body: Row = {}, address = ''): Answer {
    try {
      if (path.startsWith('/erp/')) return erp(path.slice(4), body)
      const call = directory[path.replace(/^\/directory/, '')]
      if (!call) throw new Refusal('', '目录服务没有此功能：' + path)
      return call(body, address)
    } catch (refusal) {
      if (!(refusal instanceof Refusal)) throw refusal
      return { code: refusal.code, message: refusal.message, data: refusal.data }
    }
  }
}

import app from '../package.json' with { type: 'json' }
import { Refusal, text, type Answer, type Row } from './answers.ts'
import { entrances, homeMenu, moduleMenu } from './menu.ts'
import { createUsers, type User } from './users.ts'

type Call = (body: Row, user: User) => Answer

/** A directory service and an ERP server with data of their own. */
export function createDemo({ demoPassword = 'demo' } = {}) {
  const users = createUsers(demoPassword)
  const found = (data: unknown): Answer => ({ code: 200, data })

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
        MobilePersonTable: [
          {
            PersonCode: user.person,
            PersonName: user.name,
            DeptCode: 'D04',
            DeptName: '仓储部',
            CompanyID: '1',
            CompanyName: '总厂',
          },
        ],
      })
    },
    '/Base/getAPPInfo': () => ({ code: 0, data: { Version: app.version, VersionUrl: '' } }),
  }

  const own: Record<string, Call> = {
    '/getMenu': () => found(homeMenu()),
    '/getMenuList': (body, user) => found(moduleMenu(text(body.MenuModuleID), user.favourites)),
    '/getMobileMenuRemind': () =>
      found(entrances.map(({ MenuEntranceID }) => ({ MenuEntranceID, RemindNumber: 0 }))),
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

  function erp(path: string, body: Row): Answer {
    if (open[path]) return open[path](body)
    const user = users.whoAsks(body)
    const call = own[path]
    if (!call) throw new Refusal('服务器没有此功能：' + path, undefined, 404)
    return call(body, user)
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

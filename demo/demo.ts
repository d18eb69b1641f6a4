/*
 * Answers calls to a directory service and an ERP server from maps of handlers keyed by path. A
 * posted call is tried in the directory first. Otherwise its /erp prefix is cut off and it passes
 * through the open calls, then, once the user is known, the demo's own calls, the office's actions
 * and at last the lookups. The handlers share stores made once per createDemo call, so later calls
 * find what earlier ones changed. A handler turns a call down by throwing a Refusal, which post
 * makes into an answer.
 */
import type { User } from './firm.ts'
import app from '../package.json' with { type: 'json' }
import { Refusal, text, type Answer, type Row } from './answers.ts'
import { createBatches } from './batches.ts'
import { dialectOf } from './bills/dialect.ts'
import { createOffice } from './bills/office.ts'
import { createFiles, type File } from './files.ts'
import { withoutPrices } from './hidden.ts'
import { lookUp } from './lookups.ts'
import { entrances, homeMenu, moduleMenu } from './menu.ts'
import { behind, ownCalls } from './modules/index.ts'
import { createPhotos } from './photos.ts'
import { barcodeSheet } from './sheet.ts'
import { createUsers } from './users.ts'

export type Demo = ReturnType<typeof createDemo>

const found = (data: unknown): Answer => ({ code: 200, data })
const done: Answer = { code: 200 }

/** Of tables without rows a stored document says null. */
const asStored = ({ data, ...answer }: Answer): Answer => {
  // The length of each value is read, so all must be arrays: { MainTable: [row], SubTable: [] }
  // keeps MainTable and gets null for SubTable.
  const tables = Object.entries(data as Record<string, Row[]>)
  return {
    ...answer,
    data: Object.fromEntries(tables.map(([name, rows]) => [name, rows.length ? rows : null])),
  }
}

/**
 * Nothing, one id or a list all become a list: undefined gives [], 'A' gives ['A'], and ['A', 'B']
 * stays two ids.
 */
const idsIn = (selected: unknown) => [selected ?? []].flat().map(text)

/** A directory service and an ERP server with data of their own. */
export function createDemo({ demoPassword = 'demo' } = {}) {
  const users = createUsers(demoPassword)
  const batches = createBatches()
  const photos = createPhotos()
  const office = createOffice({ ...batches, photos })
  const files = createFiles()

  const directory: Record<string, (body: Row, address: string) => Answer> = {
    '/directory/getUrl': (body, address) =>
      found(users.find(text(body.username), text(body.password), address)),
    '/directory/ERPentry': (_, address) => found(users.demo(address)),
    '/directory/getVersion': () => found([{ Version: app.version, DownloadLink: '' }]),
  }

  /** Calls that anybody may send. */
  const open: Record<string, (body: Row) => Answer> = {
    '/doLogin': body => found(users.login(text(body.username), body.password, body.dbName)),
    '/Base/getAPPInfo': () => ({ code: 0, data: { Version: app.version, VersionUrl: '' } }),
  }

  // These run only with a known user and go before office actions of the same path. For reminders,
  // the last part of an entrance's page picks its controllers from `behind`, else the whole
  // MenuPage counts as the one controller. A list in `behind` must not be empty, since reduce has
  // no start value.
  const own: Record<string, (body: Row, user: User) => Answer> = {
    '/getMenu': () => found(homeMenu()),
    '/getMenuList': (body, user) => found(moduleMenu(text(body.MenuModuleID), user.favourites)),
    '/getMobileMenuRemind': () =>
      found(
        entrances.map(({ MenuEntranceID, MenuPage }) => ({
          MenuEntranceID,
          RemindNumber: (behind[MenuPage.split('/').at(-1)!] ?? [MenuPage])
            .map(office.waitingOn)
            .reduce((sum, count) => sum + count),
        })),
      ),
    '/insertUserEntrance'(body, user) {
      for (const id of idsIn(body.Selected)) user.favourites.add(id)
      return done
    },
    '/deleteUserEntrance'(body, user) {
      for (const id of idsIn(body.Selected)) user.favourites.delete(id)
      return done
    },
    '/admin/updatePassword'(body, user) {
      users.changePassword(user, body.password, body.VerifyPassword)
      return done
    },
    ...batches.actions,
    ...files.actions,
  }

  function erp(path: string, body: Row): Answer {
    // Has to come before whoAsks, because whoever is just logging in cannot be told by a session
    // yet.
    if (open[path]) return open[path](body)
    const user = users.whoAsks(body)
    const call = own[path] ?? office.action(path)
    // The right side runs only when there is no such call or it returns nothing; likewise lookUp
    // is asked only when ownCalls has no answer.
    const answer =
      call?.(body, user) ?? dialectOf(path)(ownCalls[path]?.(body, office.firm) ?? lookUp(path, body))
    if (!answer) throw new Refusal(`服务器没有此功能：${path}`)
    const told = /(get|Query)One$/.test(path) ? asStored(answer) : answer
    // Payments and expenses are no prices.
    return user.seesNoPrices && !/\/(HP|BX_)/.test(path) ? withoutPrices(told) : told
  }

  return {
    restart: batches.restart,
    /** Answers one call; `address` is the one under which the client reached the servers. */
    post(path: string, body: Row = {}, address = ''): Answer {
      try {
        return directory[path]?.(body, address) ?? erp(path.replace(/^\/erp/, ''), body)
      } catch (refusal) {
        // Only refusals become answers with code 500; any other error goes on to the caller, so
        // that a programming fault is not mistaken for a server's no.
        if (!(refusal instanceof Refusal)) throw refusal
        return { code: 500, message: refusal.message, data: refusal.data }
      }
    },
    /** What a browser can open: the sheet of barcodes, attachments and photos. */
    async get(path: string): Promise<File | undefined> {
      if (path === '/erp/barcodes')
        return {
          type: 'text/html; charset=utf-8',
          content: barcodeSheet(office.citing(), office.firm),
        }
      // '/erp/public/upload/temp/1/A.png' gives the folder 'public/upload' and the file
      // 'temp/1/A.png'. Attachments get their leading slash back, because prepared copies are
      // remembered as '/temp/...'. A path that does not match leaves folder undefined.
      const [, folder, file = ''] = /^\/erp\/(public\/upload|photos)\/(.+)$/.exec(path) ?? []
      if (!folder) return undefined
      return folder === 'photos' ? photos.read(file) : files.read('/' + file)
    },
  }
}

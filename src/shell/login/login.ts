import { reactive } from 'vue'
import { phone } from '../../platform'
import { oneAtATime } from '../../lib/busy'
import { codeOf, NoAnswer, reasonOf, request, rowsOf, succeeded, textOf } from '../../lib/server'
import { settings } from '../../lib/settings'
import { runtimeStorage, unsent } from '../../lib/stores'
import { confirm, refuse, showTopTip } from '../../lib/tips'
import {
  forgetLogin,
  isAnother,
  knownPassword,
  loggedOut,
  login,
  saveUrl,
  storageUser,
  logins,
  type Employee,
  type Login,
} from '../../lib/user'
import { startWith, type PageWindow } from '../../lib/windows'
import { openShell } from '../launch'
import { note } from '../../lib/note'

/** Where a firm's ERP server stands, and how it knows the user. */
interface Company {
  RequestURL: string
  CountingRooms: string
  UserCode: string
  CustomerCode: string
  CustomerName: string
}

interface Welcome {
  ReturnTable?: { UserName: string }[]
  /** Empty for a user who is no employee. */
  MobilePersonTable?: Partial<Employee>[]
}

/** The words of a refusal that come in place of data. */
const wordsIn = (data: unknown) => (typeof data === 'object' ? '' : codeOf(data))

async function findCompany(path: string, own?: object): Promise<Company | undefined> {
  const answer = await request<Company[]>(settings.directoryService + path, own)
  if (!succeeded(answer)) {
    refuse(wordsIn(answer.data) || reasonOf(answer))
    return undefined
  }
  const company = answer.data?.[0]
  const RequestURL = codeOf(company?.RequestURL)
  if (!company || !RequestURL) throw new NoAnswer('no company')
  return { ...company, RequestURL }
}

/** Keeps who is logged in. A full phone gives up the menus kept there, which come again, before it refuses. */
function keepLogin(url: string, user: Login, password: string) {
  const keep = () => {
    saveUrl(url)
    login(user, password)
  }
  try {
    keep()
  } catch {
    for (const key of phone.texts.keys()) if (key.endsWith('/datas')) phone.texts.remove(key)
    try {
      keep()
    } catch (failure) {
      // Half of this login and half of the last one would be nobody's, and so would the pages below.
      forgetLogin()
      startWith('login/login')
      throw new NoAnswer(failure, true, '手机的存储空间已满，请清理后再登录')
    }
  }
}

/** Codes that still wait are left to whoever has scanned them. */
async function leavesCodes() {
  const things = await unsent.find().catch(() => [])
  const codes = things.flatMap(({ thing }) => ('code' in thing ? [thing.says] : []))
  const text = [
    '这些条码还没有提交，要等原用户再次登录才会继续，单件会记在那时在岗的人名下：',
    ...codes,
  ].join('\n')
  return !codes.length || confirm(text, ['仍要登录', '取消'])
}

/** Logs in at the firm's own server; a refusal is told and keeps everybody out. */
async function enter(
  window: PageWindow,
  company: Company,
  password: string,
  uuid: string,
  user: Pick<Login, 'PlayerId' | 'usercode' | 'unitType'>,
) {
  const UserName = codeOf(company.UserCode)
  const dbName = company.CountingRooms
  const answer = await request<Welcome>(
    company.RequestURL + '/doLogin',
    { username: UserName, password, dbName, uuid, unitType: phone.device.model },
    { waiting: window },
  )
  if (!succeeded(answer)) {
    const words = wordsIn(answer.data)
    refuse(words, showTopTip)
    if (!words || codeOf(answer.message)) refuse(reasonOf(answer))
    return false
  }
  if (!answer.data) throw new NoAnswer('no user')
  if (isAnother({ ...user, UserName, dbName }) && !(await leavesCodes())) return false
  const [person] = rowsOf(answer.data.MobilePersonTable)
  keepLogin(
    company.RequestURL,
    {
      ...person,
      ...user,
      UserName,
      dbName,
      Name: textOf(rowsOf(answer.data.ReturnTable)[0]?.UserName),
    },
    user.PlayerId === DEMO.PlayerId ? '' : password,
  )
  note(runtimeStorage, 'CompanyName', codeOf(company.CustomerName))
  return true
}

const DEMO = { PlayerId: 'adminTest', usercode: 'admin', unitType: '' }

/** Shows the demo firm to who has no account yet. */
export async function demoLogin(window: PageWindow) {
  const company = await findCompany('/ERPentry')
  if (company && (await enter(window, company, settings.demoPassword, 'UUID', DEMO))) openShell()
}

const missing = { company: '请输入企业代码', user: '请输入用户名', password: '请输入密码' }
type Field = keyof typeof missing
const fields = Object.keys(missing) as Field[]

export function loginPage(window: PageWindow) {
  const known = storageUser()
  const form = reactive({ company: known.unitType, user: known.usercode, password: '' })
  // Its keeper may still give the password of who has just logged out.
  if (!loggedOut) void knownPassword(known).then(password => (form.password ||= password))
  const { busy, alone } = oneAtATime()
  const opened = logins

  /** The browser's password store fills in whole accounts. What comes after the @ of a mail address has a dot. */
  function takeApart() {
    const [, user, company] = /^(.+?)(?:@([^@.]+))+$/.exec(form.user.trim()) ?? []
    if (user && company) Object.assign(form, { user, company })
  }

  const submit = () =>
    alone(async () => {
      takeApart()
      const { password } = form
      const empty = fields.find(field => !form[field].trim())
      if (empty) return showTopTip(missing[empty])
      const usercode = form.user.trim()
      const unitType = form.company.trim()
      const company = await findCompany('/getUrl', {
        username: `${usercode}@${unitType}`,
        password: password.trim(),
        Current: '06',
      })
      const uuid = phone.device.id
      if (!company || !(await enter(window, company, password, uuid, { PlayerId: uuid, usercode, unitType })))
        return
      // Without network the next login offers it.
      void import('../system/updates').then(
        updates => updates.offerApp(codeOf(company.CustomerCode)),
        () => {},
      )
      if (logins === opened) window.back()
      else openShell('/' + textOf(window.info.next))
    })

  return { form, busy, takeApart, submit }
}

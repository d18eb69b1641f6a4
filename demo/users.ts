/*
 * Keeps the accounts of the demo firm in one array that the returned methods share, so a password
 * set by `changePassword` counts at the next `find` and `login` alike. `find` takes a login name
 * with the company behind an @ and answers with the server address, the database and the user
 * code. `login` then expects that code and database, and `whoAsks` turns the same pair into the
 * user object on later calls. Whatever does not fit ends in a thrown `Refusal`.
 */
import type { User } from './firm.ts'
import { Refusal, text, type Row } from './answers.ts'
import { lists, named } from './masters.ts'
import { entrances } from './menu.ts'

const COMPANY = 'HX'
const DATABASE = 'HX_ERP'
const FIRM = '江苏恒信精密机械有限公司'

/**
 * The name must stand exactly so in `lists.Person`, or building the accounts throws. Every account
 * gets a `Set` of its own.
 */
function account(login: string, code: string, name: string, password: string): User {
  const person = lists.Person!.find(person => person.name === name)!.code
  const favourites = new Set(entrances.slice(0, 6).map(entrance => entrance.MenuEntranceID))
  return { login, code, name, password, person, favourites }
}

/** The accounts of one firm, for the directory service and its ERP server alike. */
export function createUsers(demoPassword: string) {
  const demo = account('admin', 'U0001', '周立群', demoPassword)
  // `demo` itself goes in, not a copy, since `changePassword` recognises it by identity.
  const users = [
    demo,
    account('wang', 'U0012', '王芳', '123456'),
    account('li', 'U0003', '李建国', '123456'),
    { ...account('ding', 'U0013', '丁小军', '123456'), seesNoPrices: true },
  ]

  // Codes are padded with blanks to ten characters, while `login` compares the bare code: the
  // padding must be gone by then.
  const place = (user: User, address: string): Row[] => [
    {
      RequestURL: address + '/erp',
      CountingRooms: DATABASE,
      UserCode: user.code.padEnd(10),
      CustomerCode: COMPANY.padEnd(10),
      CustomerName: FIRM,
    },
  ]

  return {
    // Case counts only in the password: 'Wang@hx' finds the login 'wang' of 'HX'.
    find(login: string, password: string, address: string) {
      const [name, company] = login.split('@')
      if (text(company).toUpperCase() !== COMPANY) throw new Refusal('', '企业代码不存在')
      const user = users.find(user => user.login === text(name).toLowerCase())
      if (!user || user.password !== password) throw new Refusal('', '用户名或密码错误')
      return place(user, address)
    },
    demo: (address: string) => place(demo, address),
    login(code: string, password: unknown, database: unknown) {
      const user = users.find(user => user.code === code)
      if (text(database) !== DATABASE) throw new Refusal('请联系系统管理员', '账套不存在')
      if (!user || user.password !== password) throw new Refusal('用户名或密码错误', '登录失败')
      const { more } = lists.Person!.find(person => person.code === user.person)!
      return {
        ReturnTable: [{ UserName: user.name }],
        MobilePersonTable: [
          named({ PersonCode: user.person, DeptCode: more.DeptCode, CompanyID: more.CompanyID }),
        ],
      }
    },
    /** Who asks; calls of strangers are refused. */
    whoAsks({ userName, dbName }: Row) {
      const user = users.find(user => user.code === text(userName))
      if (!user || text(dbName) !== DATABASE) throw new Refusal('没有这个用户')
      return user
    },
    // Needs the object from `whoAsks`, not a copy, or the new password would not reach the shared
    // array.
    changePassword(user: User, old: unknown, next: unknown) {
      if (user === demo) throw new Refusal('演示账号不能修改密码')
      if (user.password !== old) throw new Refusal('原密码不正确')
      if (typeof next !== 'string' || next.length < 6) throw new Refusal('新密码至少需要6位')
      if (next === old) throw new Refusal('新密码不能与原密码相同')
      user.password = next
    },
  }
}

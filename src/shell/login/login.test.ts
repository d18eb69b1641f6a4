/*
 * Drives the login form and the demo login against a server, a phone and a password store held in
 * memory, and checks what is sent, what is kept and which windows remain. A login takes two steps:
 * the directory tells where the firm's server stands, then /doLogin there takes the user. Tips,
 * windows and stores are state shared between modules, so the phone is replaced and the tips are
 * emptied before a test starts.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { runtimeStorage, unsent } from '../../lib/stores'
import { settings } from '../../lib/settings'
import { tips } from '../../lib/tips'
import { forgetLogin, loggedIn, storageUser } from '../../lib/user'
import { startWith, windows } from '../../lib/windows'
import { answerDialog, later, logIn, openPage, phoneInMemory, serve, settle } from '../../testing'
import { demoLogin, loginPage } from './login'

const ERP = 'http://hx'
/**
 * The trailing blanks must be gone from what is sent and kept: the tests expect 'U0012' and
 * '恒信精密'.
 */
const company = {
  RequestURL: ERP,
  CountingRooms: 'HX_ERP',
  UserCode: 'U0012   ',
  CustomerCode: 'HX  ',
  CustomerName: '恒信精密  ',
}
const found = { code: '200', data: [company] }
const welcome = {
  code: 200,
  data: {
    ReturnTable: [{ UserName: '王芳' }],
    MobilePersonTable: [{ PersonCode: 'P12', PersonName: '王芳', DeptCode: 'D4', DeptName: '仓储部' }],
  },
}

const secrets = new Map<string, string>()
beforeEach(() => {
  secrets.clear()
  settings.directoryService = ''
  phoneInMemory({
    credentials: {
      password: user => Promise.resolve(secrets.get(user) ?? ''),
      remember: (user, password) => Promise.resolve(void secrets.set(user, password)),
      lock: () => Promise.resolve(),
    },
  })
  // Tips belong to their module and outlive a test; old words would turn up in said().
  Object.assign(tips, { top: '', toasts: [] })
})

/**
 * The page takes the first values of its form from the stores while it is built, so what a test
 * wants kept or forgotten must be done before this call.
 */
function open(extras = {}) {
  startWith('login/login', extras)
  return loginPage(windows[0]!)
}
const said = () => [tips.top, tips.toasts.map(toast => toast.text).join()]

it('finds the firm, logs in there, and keeps the password where secrets are kept, though not for who comes after a log-out', async () => {
  const { calls } = serve({ '/getUrl': found, [ERP + '/doLogin']: welcome })
  const { form, submit } = open({ next: 'Trustee/NKStockIn?info={"a":1}' })
  Object.assign(form, { company: ' HX ', user: ' wang', password: ' 1 ' })
  await submit()
  const device = { uuid: 'D1', unitType: 'P40' }
  // The directory gets the password trimmed, the firm's server gets it as typed. Later calls are
  // left out, because a successful login goes on to offer an update.
  expect(calls.slice(0, 2)).toEqual([
    { path: '/getUrl', body: { username: 'wang@HX', password: '1', Current: '06' } },
    { path: ERP + '/doLogin', body: { username: 'U0012', password: ' 1 ', dbName: 'HX_ERP', ...device } },
  ])
  expect(storageUser()).toMatchObject({
    UId: 'D1',
    UserName: 'U0012',
    usercode: 'wang',
    unitType: 'HX',
    DeptCode: 'D4',
    CompanyID: '',
  })
  expect(runtimeStorage.getItem('CompanyName')).toBe('恒信精密')
  expect(windows.map(window => [window.path, window.info])).toEqual([
    ['main', {}],
    ['Trustee/NKStockIn', { a: 1 }],
  ])
  const again = open().form
  await settle()
  expect(again).toEqual({ company: 'HX', user: 'wang', password: ' 1 ' })

  // Once the user has logged out, the page no longer asks the store for the password; firm and
  // name still come back.
  forgetLogin()
  const afterLogOut = open().form
  await settle()
  expect(afterLogOut).toEqual({ company: 'HX', user: 'wang', password: '' })
})

describe('a login above a page', () => {
  // windows[1] is the page the user was on. The paths afterwards tell which way the login went:
  // back to that page for the same user, or a new shell for another.
  async function again(change = {}) {
    const { form, submit } = loginPage(windows[1]!.openNew('/login/login')!)
    Object.assign(form, { ...typed, ...change })
    await submit()
    return [windows.map(({ path }) => path), (await unsent.find()).length]
  }
  beforeEach(async () => {
    const codes: Record<string, string> = { 'wang@HX': 'U0012', 'li@HX': 'U0003' }
    serve({
      '/getUrl': ({ username }: { username: string }) => ({
        code: 200,
        data: [{ ...company, UserCode: codes[username] }],
      }),
      [ERP + '/doLogin']: welcome,
    })
    logIn({ UserName: 'U0012', dbName: 'HX_ERP' })
    openPage('Trustee/NKMoveOutCreate')
    await unsent.change('bill/1', () => ({ says: '新建调拨出库 3行' }))
  })

  it('lets the same user lose nothing, though the server has moved, and shows none of it to another', async () => {
    expect(await again()).toEqual([['main', 'Trustee/NKMoveOutCreate'], 1])
    // The count covers what the user now logged in may see, so 0 does not mean that the bill is
    // lost.
    expect(await again({ user: 'li' })).toEqual([['main'], 0])
  })

  it('names the codes that still wait before somebody else takes the phone over', async () => {
    await unsent.change('piece 1', () => ({ says: '条码 A', code: 'A' }))
    expect(await again(), 'the same user is not asked').toEqual([['main', 'Trustee/NKMoveOutCreate'], 2])

    const refused = again({ user: 'li' })
    await settle()
    // Button 1 cancels. The text ends with the one thing that has a code; the bill from beforeEach
    // has none and is not listed.
    expect(await answerDialog(1)).toMatch(/还没有提交.*：\n条码 A$/s)
    expect(await refused).toEqual([['main', 'Trustee/NKMoveOutCreate', 'login/login'], 2])
    expect(storageUser().UserName).toBe('U0012')

    windows[2]!.back()
    const taken = again({ user: 'li' })
    await settle()
    await answerDialog(0)
    expect(await taken).toEqual([['main'], 0])
    logIn({ UserName: 'U0012', dbName: 'HX_ERP' })
    expect(await unsent.find(), 'whoever has scanned them has them again').toHaveLength(2)
  })
})

it.each([
  ['wang@HX', 'wang', 'HX'],
  ['wang@HX@HX', 'wang', 'HX'],
  ['wang@hengxin.cn', 'wang@hengxin.cn', 'YZ'],
])('takes %s for what the password store or a user means by it', async (filled, user, firm) => {
  const { bodies } = serve({ '/getUrl': { code: 500 } })
  const { form, submit } = open()
  Object.assign(form, { company: 'YZ', user: filled, password: '1' })
  await submit()
  expect([bodies('/getUrl')[0]!.username, form]).toMatchObject([`${user}@${firm}`, { user, company: firm }])
})

const typed = { company: 'HX', user: 'wang', password: '1' }
const refusal = { code: 500, data: '密码错误', message: '登录失败' }
const NO_WORDS = '服务器没有接受，也没有说明原因'
// A row holds a name, a change to the form, the server's answers and the expected [top tip,
// toasts]. A refusal by the firm may fill both: the words in data go to the top and the message to
// a toast. Data alone leaves the toast out, and with neither a toast says that no reason was
// given.
it.each([
  ['an empty firm', { company: ' ' }, {}, ['请输入企业代码', '']],
  ['an empty name', { user: ' ' }, {}, ['请输入用户名', '']],
  ['an empty password', { password: '  ' }, {}, ['请输入密码', '']],
  [
    'a refusal by the directory',
    {},
    { '/getUrl': { code: 500, data: '企业代码不存在' } },
    ['', '企业代码不存在'],
  ],
  ['one with a message alone', {}, { '/getUrl': { code: 500, data: [], message: '已停用' } }, ['', '已停用']],
  ['one without a word', {}, { '/getUrl': { code: 500, data: null } }, ['', NO_WORDS]],
  ['a refusal by the firm', {}, { '/getUrl': found, [ERP + '/doLogin']: refusal }, ['密码错误', '登录失败']],
  [
    'one of few words',
    {},
    { '/getUrl': found, [ERP + '/doLogin']: { code: 500, data: '停用' } },
    ['停用', ''],
  ],
  ['one of none', {}, { '/getUrl': found, [ERP + '/doLogin']: { code: 500, data: {} } }, ['', NO_WORDS]],
  [
    'a welcome to nobody',
    {},
    { '/getUrl': found, [ERP + '/doLogin']: { code: 200 } },
    ['', '服务器累了，请稍后再试'],
  ],
  ['a firm that is nowhere', {}, { '/getUrl': { code: 200, data: [] } }, ['', '服务器累了，请稍后再试']],
])('stays on the page after %s', async (_, change, answers, texts) => {
  serve(answers)
  const { form, submit, busy } = open()
  Object.assign(form, typed, change)
  await submit()
  expect(said()).toEqual(texts)
  expect([windows[0]!.path, form, busy.value, loggedIn()]).toEqual([
    'login/login',
    { ...typed, ...change },
    false,
    false,
  ])
})

it('gives up the kept menu for the login when the store is full, and says when that is not enough', async () => {
  const phone = phoneInMemory()
  const { set } = phone.texts
  // Writing fails while the kept menu is there, so the login succeeds at the second try, after
  // keepLogin has removed the keys ending in '/datas'.
  phone.texts.set = (key, text) => {
    if (phone.texts.get('runtime/datas') !== null) throw new DOMException('', 'QuotaExceededError')
    set(key, text)
  }
  set('runtime/datas', '{}')
  serve({ '/getUrl': found, [ERP + '/doLogin']: welcome })
  const { form, submit } = open()
  Object.assign(form, typed)
  await submit()
  expect([loggedIn(), windows[0]!.path]).toEqual([true, 'main'])

  // Now the second try fails too, and the login kept before is dropped with it.
  phone.texts.set = () => {
    throw new DOMException('', 'QuotaExceededError')
  }
  const again = open()
  Object.assign(again.form, typed)
  await again.submit()
  expect([said()[1], loggedIn()]).toEqual(['手机的存储空间已满，请清理后再登录', false])
})

it('asks once for two taps', async () => {
  const answer = later()
  const { calls } = serve({ '/getUrl': () => answer.promise })
  const { form, submit } = open()
  Object.assign(form, typed)
  // Not awaited, as its answer never comes; the second submit must return without waiting for the
  // first.
  void submit()
  await submit()
  expect(calls).toHaveLength(1)
})

it('shows the demo firm without a form', async () => {
  const { calls } = serve({ '/ERPentry': found, [ERP + '/doLogin']: welcome })
  await demoLogin(openPage('hello'))
  expect(calls[1]?.body).toMatchObject({ username: 'U0012', uuid: 'UUID', unitType: 'P40' })
  expect(storageUser()).toMatchObject({ UId: 'adminTest', usercode: 'admin', unitType: '' })
  // enter() hands on an empty password for the demo user, so the one from the settings is not
  // stored.
  expect([windows[0]!.path, secrets.get('admin@')]).toEqual(['main', ''])
})

import { beforeEach, expect, it, vi } from 'vitest'
import { touch } from '../../lib/busy'
import { ask } from '../../lib/server'
import { baseStorage, runtimeStorage, searchHistory, temporaryStorage, unsent } from '../../lib/stores'
import { tips } from '../../lib/tips'
import { loggedIn, storageUser } from '../../lib/user'
import { aside, startWith, windows } from '../../lib/windows'
import { answerDialog, later, loggedInPhone, logIn, openPage, serve, settle } from '../../testing'
import { clearCache, logOut, passwordChange } from './account'

// Vitest runs a function returned from beforeEach as a cleanup, so void keeps the result away from
// it.
beforeEach(() => void loggedInPhone())
const said = () => tips.toasts.map(toast => toast.text)
const dialog = () => tips.dialogs[0]!
const open = () => windows.map(window => window.path)

it('leaves nothing of the user who logs out, neither a password for one tap nor a late answer', async () => {
  const lock = vi.spyOn(loggedInPhone().credentials, 'lock')
  // This request stays open across the whole logout and is answered only afterwards. Its then()
  // would write the menu into runtimeStorage, which must still be empty at the end.
  const answer = later()
  serve({ '/getMenuList': () => answer.promise })
  const page = openPage('Trustee/NKDelegateDeliverCreate')
  runtimeStorage.setItem('CompanyName', '恒信')
  searchHistory.setItem('goods', 'x')
  void ask('/getMenuList').then(menu => runtimeStorage.setItem('datas', menu))

  const refused = logOut(page)
  await settle()
  expect(dialog()).toMatchObject({
    text: '退出后您将不能查看个人数据，确定退出？',
    buttons: ['否', '是'],
  })
  // Button 0 is 否: logOut returns before it drops a draft or ends the login.
  dialog().close(0)
  await refused
  expect(loggedIn()).toBe(true)

  const done = logOut(page)
  await settle()
  dialog().close(1)
  await done
  answer.answer({ code: 200, data: [] })
  await settle()
  expect([loggedIn(), open(), runtimeStorage.keys(), searchHistory.keys()]).toEqual([
    false,
    ['login/login'],
    [],
    [],
  ])
  // The id falls back to 0, while the usercode outlives the logout.
  expect([storageUser().UId, storageUser().usercode]).toEqual([0, 'wang'])
  expect(lock).toHaveBeenCalledOnce()
})

it('waits for what is being saved before somebody logs out, and names what would be lost', async () => {
  const answer = later<void>()
  const page = openPage('a/Form')
  // As long as this promise is open, whatIsOpen waits in atRest, so no question may be up yet.
  void touch('bill 7', () => answer.promise)
  aside.add(page)
  await unsent.change('bill/1', () => ({ says: '新建调拨出库 3行' }))
  // A draft without words is dropped like the others, but lostBy filters it out of the text: two
  // drafts, one line in the question.
  await unsent.change('bill/2', () => ({ says: '' }))
  const leaving = logOut(page)
  await settle()
  expect(tips.dialogs).toEqual([])
  answer.answer()
  await settle()
  // The page in aside gives the first line, lostBy the next two, and the question itself comes
  // last.
  expect(dialog().text.split('\n')).toEqual([
    expect.stringContaining('有单据还没有保存成功'),
    expect.stringContaining('还没有提交到服务器'),
    '新建调拨出库 3行',
    '退出后您将不能查看个人数据，确定退出？',
  ])
  dialog().close(1)
  await leaving
  logIn()
  expect(await unsent.find()).toEqual([])
})

it('logs out also where a page has waited for another that made way with it', async () => {
  const page = openPage('a/Form')
  // The choice counts as work until a/Scan answers, which cannot happen once startWith has
  // replaced the pages. A logout that went on waiting for it would never ask.
  void touch('choice', () => page.answerOf('a/Scan'))
  startWith('main')
  const leaving = logOut(windows[0]!)
  await settle()
  dialog().close(1)
  await leaving
  expect(loggedIn()).toBe(false)
})

it('changes the password and asks for a new login', async () => {
  const { bodies, handlers } = serve({ '/admin/updatePassword': { code: 500, message: '原密码不正确' } })
  const page = openPage('my/setPwd')
  const { form, submit } = passwordChange(page)
  // The new passwords differ, so submit stops before any request and the list of bodies stays
  // empty.
  Object.assign(form, { old: '1', next: '2', again: '3' })
  await submit()
  expect([bodies('/admin/updatePassword'), said()]).toEqual([[], ['两次密码不相同请重新输入']])
  form.again = '2'
  await submit()
  expect([said().at(-1), form.old, loggedIn()]).toEqual(['原密码不正确', '1', true])
  // A lost answer leaves open whether the server has changed the password. The login and the form
  // therefore stay, and the user is told to try the new one first.
  handlers['/admin/updatePassword'] = () => Promise.reject(new Error('cut'))
  await submit()
  // The alert is not awaited by the action, so submit has ended while its dialog is still open.
  expect([dialog().text, form.next, loggedIn()]).toEqual([
    expect.stringMatching(/^没有收到答复，密码可能已经修改/),
    '2',
    true,
  ])
  dialog().close(0)
  handlers['/admin/updatePassword'] = { code: '200' }
  await unsent.change('bill/1', () => ({ says: '新建调拨出库 3行' }))
  await submit()
  // The third request, after the refused one and the one cut off; the mismatch sent none.
  // passwordChange itself supplies neither uuid nor unitType.
  expect(bodies('/admin/updatePassword')[2]).toEqual({
    userName: 'U01',
    dbName: 'db',
    MobileID: 'D1',
    password: '1',
    VerifyPassword: '2',
    uuid: 'D1',
    unitType: 'HX',
  })
  expect([said().at(-1), open(), loggedIn()]).toEqual(['修改成功请重新登录！', ['login/login'], false])
  logIn()
  expect(await unsent.find(), 'the same user finds it all').toHaveLength(1)
})

it('clears drafts and what is temporary, and keeps the login', async () => {
  const failed = new Error('Read entries failed: locked')
  const files = { download: later, open: later, emptyFolder: () => Promise.reject(failed) }
  loggedInPhone({ files: files as never })
  // The first two names begin with an entry of DRAFTS and go; RecDraft/ is not among them and
  // stays. None has words to show, so no question comes before the clearing.
  for (const name of ['lsshuju/Trustee/NKStockInCreate', 'Buylsshuju/a', 'RecDraft/a'])
    await unsent.change(name, () => ({ says: '' }))
  runtimeStorage.setItem('CompanyName', '恒信')
  temporaryStorage.setItem('x', 1)
  const done = clearCache()
  await settle()
  // A folder that cannot be emptied doesn't stop the rest: its message comes first, then the usual
  // notice.
  expect(dialog().text).toBe('Read entries failed: locked')
  dialog().close(0)
  await settle()
  expect(dialog()).toMatchObject({ title: '通知', text: '清理成功' })
  dialog().close(0)
  await done
  expect([runtimeStorage.keys(), temporaryStorage.keys()]).toEqual([['CompanyName'], []])
  expect((await unsent.find()).map(({ name }) => name)).toEqual(['RecDraft/a'])
  expect(baseStorage.getItem('user')).toBeTruthy()
})

it('clears no unsaved lines before their user has read which, once', async () => {
  await unsent.change('Quotelsshuju/Sell/XSQuoteCreate 1', () => ({ says: '新建销售报价 20行' }))
  const left = async (button: number) => {
    // Both calls start before either has asked. oneAtATime lets a single one through, otherwise a
    // second question would be left in tips.dialogs.
    const tappedTwice = Promise.all([clearCache(), clearCache()])
    await settle()
    const asked = await answerDialog(button)
    // After a yes the notice of success has to be closed too, or the action would not end.
    if (button) await answerDialog(0)
    expect(tips.dialogs).toEqual([])
    await tappedTwice
    return [asked, (await unsent.find()).length]
  }
  const question = expect.stringContaining('\n新建销售报价 20行\n') as string
  expect(await left(0)).toEqual([question, 1])
  expect(await left(1)).toEqual([question, 0])
})

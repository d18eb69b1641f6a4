import { reactive } from 'vue'
import { phone } from '../../platform'
import { atRest, isAtWork, oneAtATime } from '../../lib/busy'
import { change, outcomeOf } from '../../lib/server'
import { temporaryStorage, unsent, type Unsent } from '../../lib/stores'
import { alert, confirmYes, refuse, toast, waiting } from '../../lib/tips'
import { forgetLogin, storageUser } from '../../lib/user'
import { aside, startWith, type PageWindow } from '../../lib/windows'

/** Ends the login; nothing of the user stays open, and who comes next has to show who they are. */
function loginOut() {
  forgetLogin()
  void phone.credentials.lock().catch(() => {})
  startWith('login/login')
}

/** What is on its way has its answer first, so that its user hears what has become of it. */
async function whatIsOpen(window: PageWindow) {
  if (isAtWork()) await atRest(window)
  return aside.size ? '有单据还没有保存成功，填写的内容不会保留。\n' : ''
}

/** What isn't on the server yet, under names that begin so. A disk may take a while to look for it. */
async function whatIsUnsent(beginnings = ['']) {
  const done = waiting()
  const found = await Promise.all(beginnings.map(beginning => unsent.find(beginning).catch(() => [])))
  done()
  return found.flat()
}

const drop = (things: readonly { name: string }[]) =>
  Promise.all(things.map(({ name }) => unsent.change(name, () => undefined).catch(() => {})))

/** Names what nobody can get back afterwards. */
function lostBy(deed: string, things: readonly { thing: Unsent }[]) {
  const lost = things.map(({ thing }) => thing.says).filter(Boolean)
  return lost.length ? [`以下内容还没有提交到服务器，${deed}后不会保留：`, ...lost, ''].join('\n') : ''
}

export async function logOut(window: PageWindow) {
  const open = await whatIsOpen(window)
  const things = await whatIsUnsent()
  const lost = lostBy('退出', things)
  if (!(await confirmYes(open + lost + '退出后您将不能查看个人数据，确定退出？'))) return
  void drop(things)
  loginOut()
}

const DOUBT = '没有收到答复，密码可能已经修改。下次登录时请先试新密码，不行再用原密码。'

/** What isn't on the server yet stays on the phone: the same user finds it all after the next login. */
export function passwordChange(window: PageWindow) {
  const form = reactive({ old: '', next: '', again: '' })
  const { busy, alone } = oneAtATime()

  const send = () =>
    alone(async () => {
      const { old, next } = form
      const call = change('/admin/updatePassword', ({ dbName, userName }) => ({
        dbName,
        userName,
        MobileID: storageUser().UId,
        password: old,
        VerifyPassword: next,
      }))
      const { is, reason } = await outcomeOf(call)
      if (is === 'unsure') return void alert(DOUBT)
      if (is !== 'done') return refuse(reason)
      toast('修改成功请重新登录！')
      loginOut()
    })

  async function submit() {
    if (form.next !== form.again) return toast('两次密码不相同请重新输入')
    const open = await whatIsOpen(window)
    if (!open || (await confirmYes(open + '修改密码后需要重新登录，确定修改？'))) await send()
  }

  return { form, busy, submit }
}

/** Line drafts that clearing the cache removes, whichever page they belong to. */
const DRAFTS = ['Buylsshuju/', 'lsshuju/', 'RewMatInCodes/', 'Quotelsshuju/', 'SellOrderlsshuju/']

const { alone } = oneAtATime()

export const clearCache = () =>
  alone(async () => {
    const things = await whatIsUnsent(DRAFTS)
    const lost = lostBy('清理', things)
    if (lost && !(await confirmYes(lost + '确定清理？'))) return
    const done = waiting()
    temporaryStorage.clear()
    await drop(things)
    const failure = await phone.files.emptyFolder('headimg').catch((reason: Error) => reason)
    done()
    if (failure) await alert(failure.message)
    await alert('清理成功', '通知')
  })

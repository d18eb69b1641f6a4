import { reactive } from 'vue'
import { phone } from '../../platform'
import { atRest, isAtWork, oneAtATime } from '../../lib/busy'
import { change, outcomeOf } from '../../lib/server'
import { runtimeStorage, temporaryStorage } from '../../lib/stores'
import { alert, confirmYes, refuse, toast, waiting } from '../../lib/tips'
import { forgetLogin, storageUser } from '../../lib/user'
import { aside, startWith, type PageWindow } from '../../lib/windows'

/** Ends the login; nothing of the user stays open or stored, and who comes next has to show who they are. */
function loginOut() {
  forgetLogin()
  void phone.credentials.lock().catch(() => {})
  startWith('login/login')
}

/** What is on its way has its answer first, so that its user hears what has become of it. */
export async function logOut(window: PageWindow) {
  if (isAtWork()) await atRest(window)
  const left = aside.size ? '有单据还没有保存成功，填写的内容不会保留。' : ''
  if (await confirmYes(left + '退出后您将不能查看个人数据，确定退出？')) loginOut()
}

const DOUBT = '没有收到答复，密码可能已经修改。下次登录时请先试新密码，不行再用原密码。'

export function passwordChange() {
  const form = reactive({ old: '', next: '', again: '' })
  const { busy, alone } = oneAtATime()

  const submit = () =>
    alone(async () => {
      const { old, next, again } = form
      if (next !== again) return toast('两次密码不相同请重新输入')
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

  return { form, busy, submit }
}

/** Line drafts that clearing the cache removes, whichever page they belong to. */
const DRAFTS = ['Buylsshuju', 'lsshuju', 'RewMatInCodes', 'Quotelsshuju', 'SellOrderlsshuju']

export async function clearCache() {
  const done = waiting()
  temporaryStorage.clear()
  for (const key of runtimeStorage.keys())
    if (DRAFTS.includes(key.split('/')[0] ?? '')) runtimeStorage.removeItem(key)
  const failure = await phone.files.emptyFolder('headimg').catch((reason: Error) => reason)
  done()
  if (failure) await alert(failure.message)
  await alert('清理成功', '通知')
}

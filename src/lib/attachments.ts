import { phone } from '../platform'
import { ask, change, download, outcomeOf, report, tellRefusal, textOf } from './server'
import { alert, refuse, waiting } from './tips'
import type { PageWindow } from './windows'

const datas = (names: object) => ({ datas: JSON.stringify(names) })

/** Has the server prepare a copy of the file, shows it in the phone's viewer, and lets the copy go. */
export async function openAttachment(window: PageWindow, FileCode: string, FileName: string) {
  const done = waiting(window, '正在请求处理...')
  async function fetched() {
    const answer = await ask('/admin/BX_ReimburseApply_Getfile2', datas({ FileCode, FileName }))
    if (tellRefusal(answer)) return
    const FileFullPath = textOf(answer.data?.AttachmentReturnTable?.[0]?.FileFullPath).replaceAll('\\', '/')
    if (!FileFullPath) return void alert('服务器没有给出这个附件')
    done.says('正在打开文件...')
    const file = await copyOf(FileFullPath)
    if (!file) return void alert('打开失败,文件已被损坏')
    void drop(FileFullPath)
    // Whoever has left the page gets it above no other.
    return window.isOnTop() ? file : undefined
  }
  const file = fetched()
    .catch(failure => void report(failure))
    .finally(done)
  await phone.files
    .open(file, FileName)
    .catch((failure: Error) => void alert('无法打开此文件：' + failure.message, '我的软件'))
}

const copyOf = (path: string) =>
  download('/public/upload' + path, { timeout: 30_000, retries: 2 }).catch(() => undefined)

/** Without an answer nothing is said: the user has the file. */
async function drop(FileFullPath: string) {
  const { is, reason } = await outcomeOf(
    change('/admin/BX_ReimburseApply_Deletefile2', datas({ FileFullPath })),
  )
  if (is === 'refused') refuse(reason)
}

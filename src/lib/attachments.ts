import { phone } from '../platform'
import { accepted, ask, change, report, textOf } from './server'
import { alert, waiting } from './tips'
import { serverAddress } from './user'
import type { PageWindow } from './windows'

/** Names of files may hold what an address gives a meaning of its own. */
const addressOf = (path: string) =>
  serverAddress() + '/public/upload' + path.replace(/[%#?]/g, encodeURIComponent)

const datas = (names: object) => ({ datas: JSON.stringify(names) })

/** Has the server prepare a copy of the file, shows it in the phone's viewer, and lets the copy go. */
export async function openAttachment(window: PageWindow, FileCode: string, FileName: string) {
  const done = waiting(window, '正在请求处理...')
  async function fetched() {
    const answer = await ask('/admin/BX_ReimburseApply_Getfile2', datas({ FileCode, FileName }))
    if (!accepted(answer)) return
    const FileFullPath = textOf(answer.data?.AttachmentReturnTable?.[0]?.FileFullPath).replaceAll('\\', '/')
    if (!FileFullPath) return void alert('服务器没有给出这个附件')
    done.says('正在打开文件...')
    const file = await download(FileFullPath)
    if (!file) return void alert('打开失败,文件已被损坏')
    void drop(FileFullPath).catch(report)
    return file
  }
  const file = fetched()
    .catch(failure => void report(failure))
    .finally(done)
  await phone.files
    .open(file, FileName)
    .catch((failure: Error) => void alert('无法打开此文件：' + failure.message, '我的软件'))
}

async function download(path: string) {
  try {
    const { status, file } = await phone.files.download(addressOf(path), { timeout: 30_000, retries: 2 })
    return status === 200 ? file : undefined
  } catch {
    return undefined
  }
}

async function drop(FileFullPath: string) {
  accepted(await change('/admin/BX_ReimburseApply_Deletefile2', datas({ FileFullPath })))
}

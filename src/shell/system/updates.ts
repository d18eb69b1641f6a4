import { isAtWork } from '../../lib/busy'
import { codeOf, NoAnswer, request, succeeded } from '../../lib/server'
import { settings } from '../../lib/settings'
import { localFlags } from '../../lib/stores'
import { alert, confirm, tips, toast, waiting } from '../../lib/tips'
import { serverAddress } from '../../lib/user'
import { aside, windows, type PageWindow } from '../../lib/windows'
import { compareVersion, PackageError, phone, type Download } from '../../platform'
import { note } from '../../lib/note'

const bytesOf = (base64: string) => Uint8Array.from(atob(base64), letter => letter.charCodeAt(0))

/** The key in the settings that signs packages. */
const updateKey = async () =>
  crypto.subtle.importKey('raw', bytesOf(settings.updateKey), 'Ed25519', false, ['verify'])

/** Without a key, or a browser that can use it, no package could be installed: none is offered. */
const canVerify = () =>
  updateKey().then(
    () => true,
    () => false,
  )

/** Lets a package pass that carries a valid signature, in a file of its own beside it. */
async function verify(file: Blob, address: string) {
  const { status, file: signature } = await phone.files
    .download(address.replace(/(?=[?#]|$)/, '.sig'))
    .catch(() => {
      throw new PackageError(-6, '签名没有下载下来，请检查网络再试')
    })
  const signed = async () => {
    const [key, proof, content] = [await updateKey(), await signature.arrayBuffer(), await file.arrayBuffer()]
    return status === 200 && crypto.subtle.verify('Ed25519', key, proof, content)
  }
  if (!(await signed().catch(() => false))) throw new PackageError(-2, '安装包没有有效的签名')
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

// --- a new app, offered after the login --------------------------------------------------------------

interface Newest {
  Version: string
  DownloadLink: string
}

export async function offerApp(customer: string) {
  const answer = await request<Newest[]>(settings.directoryService + '/getVersion', {
    code: customer,
    Current: '06',
    uuid: phone.device.id,
    unitType: phone.device.model,
  }).catch(() => undefined)
  const newest = answer && succeeded(answer) ? answer.data?.[0] : undefined
  await pause(1000)
  const version = codeOf(newest?.Version)
  const address = codeOf(newest?.DownloadLink)
  if (phone.device.system !== 'Android' || !version || !address) return
  if (version === (await phone.device.resourceVersion()) || !(await canVerify())) return
  if (await confirm('是否现在更新', ['取消', '确定'], 1, '你有新版本')) await installApp(address)
}

async function installApp(address: string) {
  try {
    const { status, file } = await downloadWithProgress(address)
    if (status !== 200) throw new Error(String(status))
    toast('正在准备环境，请稍后！')
    await pause(1000)
    await verify(file, address)
    await phone.packages.installApp(file)
  } catch (failure) {
    await alert('Download failed: ' + (failure as Error).message)
  }
}

// --- new resources for the app that is there ---------------------------------------------------------

export interface AppInfo {
  Version: string
  VersionUrl: string
}

/** Asks once at the start, where there is a network; the first start after an update takes it as done. */
export async function checkAtStart() {
  if (localFlags.getItem('needwait') === '1') localFlags.removeItem('needwait')
  else if (phone.online()) await checkUpdate(await phone.device.resourceVersion())
}

const kindOf = ({ cause }: NoAnswer) => {
  const name = cause instanceof Error ? cause.name : ''
  return { TimeoutError: 'timeout', AbortError: 'abort', SyntaxError: 'parsererror' }[name] ?? 'error'
}

/** Takes what the server offers. Who asks on a page made for it gives that page, and is not asked back. */
export async function checkUpdate(version: string, page?: PageWindow) {
  try {
    const { code, data } = await request<AppInfo>(serverAddress() + '/Base/getAPPInfo', {}, { waiting: page })
    if (String(code) !== '0') return
    const step = compareVersion(version, codeOf(data?.Version))
    const address = codeOf(data?.VersionUrl)
    if (!step || !address || !(await installable(codeOf(data?.Version))))
      return void (page && toast('没有可安装的新版本'))
    if (step === 'major' && !page) windows.at(-1)?.openNew('/system/appUpdate', { info: data })
    else if ((page || (await agreed())) && (await downWgt(address))) {
      page?.back()
      void restartAtRest()
    }
  } catch (failure) {
    if (!(failure instanceof NoAnswer)) throw failure
    const kind = kindOf(failure)
    toast((['timeout', 'abort'].includes(kind) ? '请求超时：请检查网络：' : '服务器累了：') + kind)
  }
}

const installable = async (version: string) =>
  (await canVerify()) && (await phone.packages.takesResources(version))

async function agreed() {
  if (phone.device.system === 'Android') return confirm('有新的更新可用，是否升级', ['取消', '立即升级'], 1)
  await alert('有新的更新可用,请立即升级')
  return true
}

const megabytes = (bytes: number) => Math.floor((bytes / 1048576) * 100) / 100

async function downloadWithProgress(address: string): Promise<Download> {
  const dialog = waiting(undefined, '开始下载')
  let whole = 0
  try {
    return await phone.files.download(address, {
      progress(received, total) {
        whole = total || whole
        dialog.says(`已下载 ${megabytes(received)}M /${megabytes(whole)}M`)
      },
    })
  } finally {
    dialog()
  }
}

/** Whether the package is on the phone now. */
async function downWgt(address: string) {
  const download = await downloadWithProgress(address).catch(() => undefined)
  if (download?.status === 200) return installWgt(download.file, address)
  await alert('下载升级文件失败！请检查网络再试！')
  return false
}

async function installWgt(file: Blob, address: string) {
  const done = waiting(undefined, '更新中...')
  try {
    await verify(file, address)
    await phone.packages.installResources(file, settings.installation)
  } catch (failure) {
    done()
    const { code, message } = failure as PackageError
    await alert(`更新资源失败[${code}]：${message}`)
    return false
  }
  done()
  note(localFlags, 'needwait', '1')
  return true
}

/** Nobody fills anything in, nothing is being saved, and what has been told has been read. */
const isAtRest = () =>
  windows.at(-1)?.path === 'main' && !aside.size && !isAtWork() && !tips.dialogs.length && !tips.toasts.length

/** Who never comes to rest gets the next start. */
async function restartAtRest() {
  // The page that has asked for the update is just closing.
  await pause(500)
  if (!isAtRest()) toast('更新已安装，手头的事做完并回到首页后生效')
  // The browser may still be on its way back to the menu's own address.
  while (!isAtRest() || phone.address.depth()) await pause(500)
  phone.packages.restart()
}

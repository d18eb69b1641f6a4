import { beforeEach, describe, expect, it, vi } from 'vitest'
import { touch } from '../../lib/busy'
import { settings } from '../../lib/settings'
import { localFlags } from '../../lib/stores'
import { tips } from '../../lib/tips'
import { aside, windows } from '../../lib/windows'
import { PackageError, type Phone } from '../../platform'
import { later, loggedInPhone, openPage, serve, settle } from '../../testing'
import { checkAtStart, checkUpdate, offerApp } from './updates'

const PACKAGE = new TextEncoder().encode('new resources')
/**
 * The query is there on purpose: the signature's ending belongs before it, so app.wgt?v=2 has to
 * become app.wgt.sig?v=2.
 */
const ADDRESS = 'http://files/app.wgt?v=2'
const info = (Version: string) => ({ code: 0, data: { Version, VersionUrl: ADDRESS } })

const dialog = () => tips.dialogs[0]
async function press(button: number) {
  // The dialog comes after downloads and real cryptography, so press polls for it. It reads the
  // texts before it closes the dialog and hands them back.
  await vi.waitFor(() => expect(dialog()).toBeTruthy())
  const { text, title, buttons } = dialog()!
  dialog()!.close(button)
  return { text, title, buttons }
}

describe('a package', () => {
  let signature: BufferSource
  let status: number
  let installed: unknown[]
  let takes: boolean
  const download = (address: string) => {
    const signed = address === 'http://files/app.wgt.sig?v=2'
    // Only the package follows status; the signature is there even when the package is missing.
    return Promise.resolve({ status: signed ? 200 : status, file: new Blob([signed ? signature : PACKAGE]) })
  }

  beforeEach(async () => {
    const pair = (await crypto.subtle.generateKey('Ed25519', true, ['sign', 'verify'])) as CryptoKeyPair
    const key = new Uint8Array(await crypto.subtle.exportKey('raw', pair.publicKey))
    settings.directoryService = ''
    settings.updateKey = btoa(String.fromCharCode(...key))
    signature = await crypto.subtle.sign('Ed25519', pair.privateKey, PACKAGE)
    status = 200
    installed = []
    takes = true
    const install = (file: Blob) => Promise.resolve(void installed.push(file.size))
    const { packages } = loggedInPhone({ files: { download } as unknown as Phone['files'] })
    Object.assign(packages, {
      takesResources: () => Promise.resolve(takes),
      installApp: () => Promise.reject(new PackageError(-1, '没有安装权限')),
      installResources: install,
      restart: () => void installed.push('restarted'),
    })
    openPage('x/y')
  })

  it('is installed when the firm has signed it, and starts when nobody is at anything any more', async () => {
    // restartAtRest looks every half second, and the fake clock lets the test pass through those
    // looks at once.
    vi.useFakeTimers()
    const { calls } = serve({ '/Base/getAPPInfo': info('1.0.1') })
    const done = checkUpdate('1.0.0')
    expect(await press(1)).toEqual({
      text: '有新的更新可用，是否升级',
      title: '',
      buttons: ['取消', '立即升级'],
    })
    await done
    const form = windows.at(-1)!
    form.entries = { unsaved: () => true, kept: () => true }
    const save = later<void>()
    void touch('/KFStockIn 7', () => save.promise)
    // Each step takes away one thing that holds up the restart. The first does nothing and shows
    // that time alone is not enough; then the form is left, aside is emptied and the save gets its
    // answer. The five seconds after each leave room for ten looks.
    const steps = [() => {}, () => form.backKey(), () => aside.clear(), () => save.answer()]
    for (const step of steps) {
      expect(installed).toEqual([PACKAGE.length])
      step()
      await vi.advanceTimersByTimeAsync(5000)
    }
    expect(installed).toEqual([PACKAGE.length, 'restarted'])
    vi.useRealTimers()
    // The next start takes it as done.
    await checkAtStart()
    // checkAtStart has found the needwait flag, removed it and asked nothing: there is still the
    // one request from before.
    expect([calls, localFlags.keys()]).toEqual([[{ path: '/Base/getAPPInfo', body: {} }], []])
  })

  // The rows change the shared variables through functions, because beforeEach sets them anew and
  // would undo anything done earlier. A missing package fails before its signature is looked at.
  it.each([
    [
      'signed by somebody else',
      () => (signature = new Uint8Array(64)),
      '更新资源失败[-2]：安装包没有有效的签名',
    ],
    ['that is missing', () => (status = 404), '下载升级文件失败！请检查网络再试！'],
  ])('%s changes nothing', async (_, spoil, text) => {
    spoil()
    serve({ '/Base/getAPPInfo': info('1.0.1') })
    const done = checkUpdate('1.0.0')
    await press(1)
    expect((await press(0)).text).toBe(text)
    await done
    expect([installed, localFlags.keys()]).toEqual([[], []])
  })

  it('has a page of its own when it is a major step', async () => {
    serve({ '/Base/getAPPInfo': info('2.0') })
    await checkUpdate('1.0.0')
    const page = windows.at(-1)!
    expect([page.path, page.info.info]).toMatchObject(['system/appUpdate', { Version: '2.0' }])
    // Given the page, checkUpdate asks no question, installs and goes back, which uncovers x/y
    // again.
    await checkUpdate('1.0.0', page)
    expect([installed, windows.at(-1)!.path]).toEqual([[PACKAGE.length], 'x/y'])
  })

  it.each([
    ['no key is set', () => (settings.updateKey = ''), '1.0.1'],
    ['the phone does not take it', () => (takes = false), '2.0'],
  ])('is not offered when %s', async (_, spoil, version) => {
    spoil()
    serve({ '/Base/getAPPInfo': info(version) })
    await checkUpdate('1.0.0')
    // The count of windows matters for 2.0: a major step would open a page instead of a dialog.
    expect([dialog(), windows.length]).toEqual([undefined, 2])
  })

  it('of a new app is offered after a login, and its failure is told', async () => {
    // The clock moves on by itself here, since offerApp and installApp each pause for a second on
    // their way.
    vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 500 })
    // The blanks at the ends must go: with one left on the address, the signature would not be
    // found and the failure below would be another.
    serve({ '/getVersion': { code: 200, data: [{ Version: '0.9 ', DownloadLink: ADDRESS + ' ' }] } })
    const done = offerApp('HX')
    expect(await press(1)).toMatchObject({ text: '是否现在更新', title: '你有新版本' })
    expect((await press(0)).text).toBe('Download failed: 没有安装权限')
    await done
    vi.useRealTimers()
  })
})

it('names the kind of a failure', async () => {
  loggedInPhone()
  openPage('x/y')
  const { handlers } = serve()
  tips.toasts = []
  // A TimeoutError has a name of its own in kindOf; a TypeError has none and falls back to error.
  for (const name of ['TimeoutError', 'TypeError']) {
    handlers['/Base/getAPPInfo'] = () => {
      throw new DOMException('', name)
    }
    await checkUpdate('1.0.0')
  }
  await settle()
  expect(tips.toasts.map(toast => toast.text)).toEqual(['请求超时：请检查网络：timeout', '服务器累了：error'])
})

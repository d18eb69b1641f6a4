/*
 * Checks how the app gets newer code: by a service worker that follows its web server, and by
 * signed packages that a firm's server offers. Before the tests, version 1.0.1 is built and its
 * package is altered into a broken, a foreign and a forged one, all handed out from a temporary
 * folder. Tests begin with the first build, 1.0.0, bring in something newer through deploy() or
 * offer(), and ask versionOf() which build runs. Each test that deploys has a web server with its
 * own copy and port, so that none disturbs another.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { generateKeyPairSync, sign } from 'node:crypto'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { strToU8, unzipSync, zipSync } from 'fflate'
import { chromium, type Page } from 'playwright-core'
import { build, preview, type Plugin } from 'vite'
import { afterAll, beforeAll, expect, inject, it } from 'vitest'
import { button, goTo } from './forms.ts'
import { logIn } from './login.ts'
import { findChromium, phones } from './phone.ts'

const phone = phones({}, { serviceWorkers: 'allow' })
const phoneWithoutWorkers = phones()

/**
 * What a firm's server offers for download, each with its signature: a newer build, one that draws nothing, and some
 * that belong elsewhere.
 */
const folder = mkdtempSync(join(tmpdir(), 'packages-'))
const server = createServer(({ url }, answer) => {
  // The app comes from another port and thus another origin, so without this header the browser
  // would not let it read the packages.
  answer.setHeader('Access-Control-Allow-Origin', '*')
  answer.end(readFileSync(folder + url))
})

beforeAll(async () => {
  // Has to be set before build(), because Vite writes VITE_ variables into the code while it
  // builds.
  process.env.VITE_UPDATE_KEY = inject('updateKey')
  await build({
    logLevel: 'error',
    define: { __APP_VERSION__: '"1.0.1"' },
    build: { outDir: join(folder, 'build'), emptyOutDir: true },
  })
  // The build has left this package beside its output folder. It serves as the model for the
  // altered ones, which keep all files but those replaced here.
  const files = unzipSync(readFileSync(join(folder, 'app-1.0.1.wgt')))
  const broken = zipSync({ ...files, version: strToU8('1.0.2'), 'index.html': strToU8('<div id="app">') })
  const foreign = zipSync({ ...files, installation: strToU8('https://app.example.com/directory') })
  const own = readFileSync(process.env.SIGNING_KEY!)
  // broken and foreign bear a valid signature, so they can fail by their content alone. forged has
  // the very bytes of broken, but is signed with a key made up on the spot.
  for (const [name, content, key] of [
    ['broken.wgt', broken, own],
    ['foreign.wgt', foreign, own],
    ['forged.wgt', broken, generateKeyPairSync('ed25519').privateKey],
  ] as const) {
    writeFileSync(join(folder, name), content)
    // Ed25519 does its own hashing, which is why the algorithm is null. The signature lies beside
    // the package under the same name with .sig added.
    writeFileSync(join(folder, name + '.sig'), sign(null, content, key))
  }
  server.listen(0)
})
afterAll(() => {
  server.close()
  rmSync(folder, { recursive: true })
})

/**
 * Port 0 lets the system choose a free port, which is known once the server listens. So this is a
 * function, to be called inside tests and not while the module loads.
 */
const address = (name: string) => `http://localhost:${(server.address() as AddressInfo).port}/${name}`

const offer = (Version: string, name: string) =>
  phone.trouble('/erp/Base/getAPPInfo', {
    answer: { code: 0, data: { Version, VersionUrl: address(name) } },
  })

const homeMenu = (page: Page) => page.locator('.home-modules').waitFor({ timeout: 20_000 })
const says = (page: Page, text: string) => page.getByText(text).first().waitFor()

async function keptOnThePhone(page: Page) {
  await homeMenu(page)
  // ready waits for an active worker. void drops the registration, which cannot be passed from the
  // page to the test.
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
}

/** The app has been started once, and lives on the phone from now on. */
async function livingOnThePhone() {
  const page = await phone.openAsKeeper('#/main')
  await keptOnThePhone(page)
  return page
}

/** Starts the app and takes what it offers. */
async function update(page: Page) {
  await page.reload()
  await says(page, '有新的更新可用')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
}

/** The app names its own version where it offers a newer one. */
async function versionOf(page: Page) {
  // 9.0 is newer than every build here, so the page has something to offer and names its own
  // version beside it: 当前版本 1.0.1 becomes 1.0.1. The call leaves the current page and returns by
  // 返回.
  await page.evaluate(() => void (location.hash = '#/system/appUpdate?info={"Version":"9.0"}'))
  const text = await page.getByText(/^当前版本 \d/).innerText()
  await button(page, '返回').click()
  return text.replace('当前版本 ', '')
}

it('can be put on the home screen', async () => {
  // Chromium does not count pages in an incognito context as installable, and ordinary test
  // contexts are of that kind. An empty path gives a temporary profile instead.
  const context = await chromium.launchPersistentContext('', { executablePath: findChromium() })
  const page = await context.newPage()
  await page.goto(phone.address)
  const browser = await context.newCDPSession(page)
  expect(await browser.send('Page.getInstallabilityErrors')).toEqual({ installabilityErrors: [] })
  await context.close()
})

it('tells in the README what web servers send along', async () => {
  const { headers } = await fetch(phone.address)
  // The localhost entry is cut out first, so the README must quote the policy without it.
  const policy = headers.get('Content-Security-Policy')!.replace(' http://localhost:*', '')
  expect(readFileSync('README.md', 'utf8')).toContain(`"${policy}"`)
})

it('starts without network once it has been started, with pages that were never open', async () => {
  const page = await livingOnThePhone()
  await page.context().setOffline(true)
  await page.reload()
  await homeMenu(page)
  await says(page, '网络不给力，请稍后再试')
  // This page was not opened while there was a network, so its code has to be on the phone
  // already.
  await page.evaluate(() => void (location.hash = '#/Sell/XSQuoteCreate'))
  await button(page, '保存').waitFor()
})

/** A web server of its own, with the first build. It lets browsers remember parts of the app for long. */
async function webServer(name: string, port: number) {
  const web = join(folder, name)
  cpSync(inject('dist'), web, { recursive: true })
  const remembered: Plugin = {
    name: 'remembered',
    configurePreviewServer: ({ middlewares }) =>
      void middlewares.use('/assets', (_, response, next) => {
        // 31536000 seconds are 365 days. For that long the browser may take a file under /assets
        // from its own cache without asking.
        response.setHeader('Cache-Control', 'max-age=31536000')
        next()
      }),
  }
  const server = await preview({
    logLevel: 'error',
    plugins: [remembered],
    build: { outDir: web },
    preview: { port },
  })
  return {
    server,
    web,
    address: server.resolvedUrls!.local[0]!,
    /** Puts the newer build in place of what is there. */
    deploy() {
      // The old parts are removed and not just overwritten. A page of the first build can no
      // longer fetch from this server a part whose name has changed.
      rmSync(web, { recursive: true })
      cpSync(join(folder, 'build'), web, { recursive: true })
    },
  }
}

/** The phone looks for a newer build, and says what has become of it. */
const lookForBuild = (page: Page) =>
  page.evaluate(async () => {
    await (await navigator.serviceWorker.ready).update()
    // If no new worker is being installed, the active one is looked at, and the answer is
    // activated at once. A caller that wants to prove an update must therefore have changed
    // worker.js before.
    const { installing, active } = await navigator.serviceWorker.ready
    const worker = (installing ?? active)!
    // A worker passes through several states, so each change leads back to the test: activated
    // means that the build was taken, redundant that its installation failed.
    while (!/activated|redundant/.test(worker.state))
      await new Promise(resolve => (worker.onstatechange = resolve))
    return worker.state
  })

it('follows the web server to newer builds, while a page that is still open keeps the parts of its own', async () => {
  const { server, web, address, deploy } = await webServer('web', 6900)
  const page = await phone.open()
  await page.goto(address)
  await button(page, '立即体验').click()
  await keptOnThePhone(page)
  expect(await versionOf(page)).toBe('1.0.0')
  for (const build of ['00000002', '00000003']) {
    deploy()
    // A phone that meets a notice in place of the app keeps the app all the same.
    writeFileSync(join(web, 'index.html'), '系统维护中')
    const worker = join(web, 'worker.js')
    // Both rounds deploy the same build, and the new id makes worker.js differ so that the browser
    // installs it. The replacement reads $100000002; as there is one group, this means group 1
    // followed by 00000002, and id:"1a2b3c4d becomes id:"00000002.
    writeFileSync(worker, readFileSync(worker, 'utf8').replace(/(id:.)\w{8}/, '$1' + build))
    expect(await lookForBuild(page)).toBe('activated')
  }
  const rest = () =>
    page.evaluate(() => {
      const file = document.querySelector<HTMLScriptElement>('script[src^="/assets/"]')!.src
      // Tells the worker which script this page runs, then lists the caches. The message is not
      // waited for, so a cache may vanish after the list was read; that is why the last check
      // polls.
      navigator.serviceWorker.controller!.postMessage(file)
      return caches.keys()
    })
  await rest()
  // The page still runs 1.0.0 while the server has had two newer builds. The part it needs now
  // must come from what the phone has kept for the first one.
  await page.evaluate(() => void (location.hash = '#/Sell/XSQuoteCreate'))
  await button(page, '保存').waitFor()

  await page.reload()
  await button(page, '保存').waitFor()
  expect(await versionOf(page)).toBe('1.0.1')
  // The reloaded page runs the third build, so the caches of the first and the second must both be
  // gone.
  await expect.poll(rest).toEqual(['app 00000003'])
  await server.close()
})

it('keeps no half of a file that is just being put on the web server', async () => {
  const { server, web, address, deploy } = await webServer('slow', 6902)
  const page = await phone.open()
  await page.goto(address)
  await button(page, '立即体验').click()
  await keptOnThePhone(page)
  deploy()
  const [script] = /assets\/index-[^"]+\.js/.exec(readFileSync(join(web, 'index.html'), 'utf8'))!
  const whole = readFileSync(join(web, script))
  // Cuts the main script in half, as if the copying were still under way. The worker must then
  // give up the whole build, and the phone goes on with 1.0.0.
  writeFileSync(join(web, script), whole.subarray(0, whole.length / 2))
  expect(await lookForBuild(page)).toBe('redundant')
  await page.reload()
  await homeMenu(page)
  expect(await versionOf(page)).toBe('1.0.0')
  writeFileSync(join(web, script), whole)
  // worker.js is the same as at the failed attempt. That one never became active, so the browser
  // tries it again and now finds the script whole.
  expect(await lookForBuild(page)).toBe('activated')
  await page.reload()
  await homeMenu(page)
  expect(await versionOf(page)).toBe('1.0.1')
  await server.close()
})

it('begins anew with the newer build where no worker has kept the parts of its own', async () => {
  const { server, address, deploy } = await webServer('bare', 6901)
  const page = await phoneWithoutWorkers.open()
  await page.goto(address)
  await button(page, '立即体验').click()
  await homeMenu(page)
  deploy()
  // The open page asks for a part that deploy() has removed, and no worker can supply it. 重试 then
  // starts the newer build, on the page that was asked for.
  await page.evaluate(() => void (location.hash = '#/Sell/XSQuoteCreate'))
  await button(page, '重试').click()
  await button(page, '保存').waitFor()
  expect(await versionOf(page)).toBe('1.0.1')
  await server.close()
})

it('installs a newer package once, and starts the one before when a package does not start', async () => {
  const page = await livingOnThePhone()
  // An installation that broke off halfway counts for nothing.
  await page.evaluate(async () => (await caches.open('package 1.0.1')).put('/assets/x.js', new Response('')))
  await offer('1.0.1', 'app-1.0.1.wgt')
  await page.evaluate(() => void (location.hash = '#/my/setPwd'))
  await update(page)
  await page.getByLabel('原密码').fill('abc')
  await says(page, '更新已安装')
  expect(await page.getByLabel('原密码').inputValue(), 'a form is not lost to an update').toBe('abc')
  // Marks the body of the running document. A body without the mark shows that a new document has
  // taken its place.
  await page.evaluate(() => void document.body.classList.add('former'))
  await button(page, '返回').click()
  // Whoever leaves while it starts for the first time finds it when he comes back.
  await page.locator('body:not(.former)').waitFor({ state: 'attached' })
  await page.goto('about:blank')
  await page.waitForTimeout(10_500)
  await page.goto(phone.address + '#/main')
  await homeMenu(page)
  expect(await versionOf(page)).toBe('1.0.1')
  // It came without a web server that keeps strangers' code out.
  const runsTexts = () => {
    try {
      return !!new Function('')
    } catch {
      return false
    }
  }
  // The function travels as source text and runs from a timer. Chromium can exempt a debugger's
  // own evaluation from the content policy, so the attempt has to be made by a task of the page.
  expect(await page.evaluate(`new Promise(end => setTimeout(() => end((${runsTexts})())))`)).toBe(false)

  await offer('1.0.2', 'broken.wgt')
  await update(page)
  await page.waitForEvent('load')
  expect(await page.locator('#app').innerText()).toBe('')
  // Nothing is tapped here: the phone must return by itself from the empty page to 1.0.1, within
  // the 20 seconds that homeMenu() waits.
  await homeMenu(page)
  expect(await versionOf(page)).toBe('1.0.1')

  // The wait is set up before the reload, or a quick answer could be missed. The pause after it
  // gives a dialog time to appear, since its absence cannot be waited for.
  const asked = page.waitForResponse('**/getAPPInfo')
  await page.reload()
  await asked
  await page.waitForTimeout(300)
  expect(await page.getByRole('dialog').count(), 'what does not start is not offered again').toBe(0)
})

it('refuses packages that others have signed, that others are meant for, and that a link names', async () => {
  const page = await livingOnThePhone()
  for (const [name, reason] of [
    ['forged.wgt', '更新资源失败[-2]：安装包没有有效的签名'],
    ['foreign.wgt', '更新资源失败[-7]：安装包是为其他系统制作的'],
  ] as const) {
    await offer('1.0.1', name)
    await update(page)
    await says(page, reason)
  }
  // The server now offers nothing newer than 1.0.0, while the link names a newer package with a
  // valid signature. It is refused all the same, so what counts is the server's offer.
  await offer('1.0.0', '')
  const info = JSON.stringify({ Version: '1.0.1', VersionUrl: address('app-1.0.1.wgt') })
  await goTo(page, 'system/appUpdate?info=' + info)
  await button(page, '立即升级').click()
  await says(page, '没有可安装的新版本')
  // One cache is left, that of the app itself; none of the three attempts has left a package
  // behind.
  expect(await page.evaluate(() => caches.keys())).toEqual([expect.stringMatching(/^app /)])
})

it('hands a new app to Android', async () => {
  const page = await phone.open()
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setUserAgentOverride', { userAgent: 'Mozilla/5.0 (Linux; Android 14; K)' })
  // Leaves the app and opens it again, so that it starts under the Android user agent.
  await page.goto('about:blank')
  await page.goto(phone.address + '#/login/login')
  const DownloadLink = address('app-1.0.1.wgt')
  await phone.trouble('/directory/getVersion', {
    answer: { code: 200, data: [{ Version: '1.1', DownloadLink }] },
  })
  await logIn(page)
  await says(page, '是否现在更新')
  const handed = page.waitForEvent('download')
  await button(page, '确定').click()
  // The link ends in app-1.0.1.wgt, so the name app.apk is not taken from it.
  expect((await handed).suggestedFilename()).toBe('app.apk')
})

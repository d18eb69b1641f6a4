/*
 * Measures a cold start, by the size of the scripts and styles fetched and by the time to the home
 * menu, and then the tap from there to another page. Cold means that startAnew empties the
 * browser's cache and reloads before each measurement.
 */
import { gzipSync } from 'node:zlib'
import type { Page, Response } from 'playwright-core'
import { phones } from '../phone'
import { logIn } from '../login'
import { figure, fromTapTo, often, slowCpu } from './figure'

const phone = phones()
const HOME = '.home-modules button'

async function loggedIn(): Promise<Page> {
  const page = await phone.open('#/login/login')
  await logIn(page)
  await page.locator(HOME).first().waitFor()
  return page
}

/** Loads the app afresh, with nothing in the browser's cache. */
async function startAnew(page: Page, screen: string) {
  await (await page.context().newCDPSession(page)).send('Network.clearBrowserCache')
  // Returns as soon as the new document begins, so that the wait for the screen is not held up by
  // the load event.
  await page.reload({ waitUntil: 'commit' })
  await page.locator(screen).first().waitFor()
}

async function loadedUntil(page: Page, screen: string) {
  const files: Response[] = []
  // Has to listen before startAnew reloads, or the first files would go uncounted.
  page.on('response', answer => void (/\.(js|css)$/.test(answer.url()) && files.push(answer)))
  await startAnew(page, screen)
  // Copies the list at the moment the screen is there; files that arrive later are left out.
  const sizes = await Promise.all([...files].map(async file => gzipSync(await file.body()).length))
  return sizes.reduce((all, size) => all + size, 0) / 1000
}

figure('JavaScript and CSS up to the guide, compressed', 60, 'KB', async () =>
  loadedUntil(await phone.open(), '.guide'),
)

figure('JavaScript and CSS up to the home menu, compressed', 60, 'KB', async () =>
  loadedUntil(await loggedIn(), HOME),
)

figure('from the address to the home menu', 500, 'ms', async () => {
  const page = await loggedIn()
  await slowCpu(page)
  return often(async () => {
    await startAnew(page, HOME)
    // The page's clock starts with the reload, so its reading is the time since then.
    return page.evaluate(() => performance.now())
  }, 5)
})

figure('from a tap in the menu to the drawn page', 25, 'ms', async () => {
  const page = await loggedIn()
  await slowCpu(page)
  await page.getByRole('button', { name: '我的' }).click()
  return often(async () => {
    const time = await fromTapTo(page, '.user .leads', '.window:nth-of-type(2) .menu-rows')
    await page.goBack()
    // The next turn may tap only when the page it starts from is back.
    await page.getByText('退出登录').waitFor()
    return time
  })
})

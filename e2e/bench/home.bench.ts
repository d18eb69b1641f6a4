/*
 * Times a start of the app with the network cut off, so that what appears can come only from what
 * the browser has kept. The worker must be ready before the page goes offline.
 */
import { phones } from '../phone.ts'
import { figure, often, slowCpu } from './figure.ts'

const phone = phones({}, { serviceWorkers: 'allow' })

declare const stands: Promise<number>

/** Notes when the frame with the home menu has been drawn. */
function watchTheMenu() {
  const stands = new Promise<number>(resolve => {
    const look = () => {
      if (document.querySelector('.home-modules')) setTimeout(() => resolve(performance.now()))
      else requestAnimationFrame(look)
    }
    look()
  })
  Object.assign(window, { stands })
}

figure('from the home screen to the home menu, without network', 250, 'ms', async () => {
  const page = await phone.openAsKeeper('#/main')
  await page.locator('.home-modules').waitFor()
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  await page.context().setOffline(true)
  await page.addInitScript(watchTheMenu)
  await slowCpu(page)
  return often(async () => {
    // Leaving for a blank page makes the next step load a new document, whose clock starts at 0
    // and in which watchTheMenu runs again.
    await page.goto('about:blank')
    await page.goto(phone.address)
    return page.evaluate(() => stands)
  }, 20)
})

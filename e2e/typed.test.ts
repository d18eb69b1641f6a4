/*
 * Types codes into pages whose camera cannot be started, the way a hand scanner does: a few
 * milliseconds between keys, often with Enter at the end. Around the typing the tests place slow
 * or failing answers, reloads and a busy page, and then check that each code has arrived whole and
 * in its place. Every scan waits for the message 出现错误啦 first, or for an earlier code to show, so
 * that the page is ready for keys.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { packages } from '../demo/packages.ts'
import { button, goTo, lines } from './forms.ts'
import { phones, small } from './phone.ts'

/** No camera stands before these phones. */
const phone = phones()
/**
 * The cast promises four packages. With fewer in the demo data the compiler would stay silent and
 * a test would type undefined.
 */
const [first, second, third, fourth] = packages.map(({ code }) => code) as [string, string, string, string]
const scanInto = (page: Page, ...codes: string[]) =>
  page.keyboard.type(codes.map(code => code + '\n').join(''), { delay: 3 })

it('takes typed codes where there is no camera, as fast as a scanner types them', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKStockInBarCreate', small)
  const scan = (...codes: string[]) => scanInto(page, ...codes)
  await button(page, '扫码添加').click()
  await page.getByText('出现错误啦').waitFor()
  expect(await page.getByRole('dialog').count(), 'it is said once').toBe(0)

  // At 3 ms a key the second code is complete before the first has its answer, so the page has to
  // keep codes that come in meanwhile.
  await phone.trouble('/erp/ScanningBar', { delay: 300 })
  await scan(first, second)
  const codes = page.locator('.scan-list li')
  await codes.nth(1).waitFor()
  // What is scanned on counts, and does not close what nobody has read.
  await scan('X0000001')
  await page.getByRole('dialog').getByText('不存在').waitFor()
  await scan(third)
  await codes.nth(2).waitFor()
  await button(page, '确定').click()

  // What got no answer is sent again by itself.
  await phone.trouble('/erp/ScanningBar', { status: 502, times: 1 })
  await scan(fourth)
  // With the answer lost, the code stands among the waiting ones first and joins the list as its
  // fourth entry later, without another scan.
  await page.locator('.scan-waiting').getByText(fourth).waitFor()
  await codes.nth(3).waitFor()
  await button(page, '完成').click()
  await page.getByText('已扫条码 4').waitFor()
  // The phone closes the app, as it does when somebody calls.
  await page.reload()
  await page.getByText('上次没有保存的').waitFor()
  await page.getByText('已扫条码 4').waitFor()

  await goTo(page, 'BarManage/UCSplitingCreate')
  await button(page, '扫码').click()
  await page.getByText('出现错误啦').waitFor()
  await scan(first)
  await page.getByText('拆包货品信息').waitFor()
})

it('has all codes when the phone closes the app on the scanner, whose batch has begun without an answer', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKStockInBarCreate')
  await phone.trouble('/erp/CreateData', { status: 504, times: 1 })
  // place counts from 0: the first round finds its code at index 0 and 1 code after the reload,
  // the second finds index 1 and 2 codes. The reload comes while the scanner is still open.
  for (const [place, code] of [first, second].entries()) {
    await button(page, '扫码添加').click()
    await page.getByText('出现错误啦').waitFor()
    await scanInto(page, code)
    await page.locator('.scan-list li').nth(place).waitFor()
    await page.reload()
    await page.getByText(`已扫条码 ${place + 1}`).waitFor()
  }
  // Opening the scanner without scanning anything must neither change the count nor leave a
  // message behind after the reload.
  await button(page, '扫码添加').click()
  await page.getByText('出现错误啦').waitFor()
  await page.reload()
  await page.getByText('已扫条码 2').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
})

it('loses no package that is put with others, neither with the network nor when the phone closes the app', async () => {
  const page = await phone.openAsKeeper('#/BarManage/UCCombineCreate', small)
  await button(page, '扫码添加').click()
  await page.getByText('出现错误啦').waitFor()
  await phone.trouble('/erp/UCCombine/ScanningBar', { status: 502, times: 1 })
  await scanInto(page, first, second, third)
  await page.locator('.scan-waiting').getByText(third).waitFor()
  await page.locator('.scan-list li').nth(2).waitFor()
  // Nobody closes it between two codes.
  await page.waitForTimeout(500)
  await page.reload()
  await lines(page, '包号:').nth(2).waitFor()
  await page.getByText('上次没有保存的3行').waitFor()
})

it('takes a code whole when the page is busy, and when its scanner hesitates', async () => {
  const page = await phone.openAsKeeper('#/Production/SCScanYielding')
  await button(page, '扫码').click()
  await page.getByText('出现错误啦').waitFor()
  const [first, second, third] = ['RW26040002-20', 'RW26040003-20', 'RW26040001-20'] as const
  // Blocks the page for half a second at the first key. The other twelve characters follow at 3 ms
  // each, about 36 ms in all, so they pile up and are handled late, close together. No Enter ends
  // this code, so the page must find its end by itself.
  await page.evaluate(() => {
    const field = document.activeElement!
    const work = () => {
      for (const end = performance.now() + 500; performance.now() < end;);
    }
    field.addEventListener('keydown', work, { once: true })
  })
  await page.keyboard.type(first, { delay: 3 })
  const sent = async () =>
    (await phone.sent('/erp/SCScanYielding/ScanBar')).map(({ BasicBarcode }) => BasicBarcode)
  await expect.poll(sent).toEqual([first])

  await scanInto(page, second)
  // The parts make up RW26040001-20. Each pause lasts 500 ms, and still neither RW2 nor RW26040001
  // may be sent as a code of its own.
  for (const part of ['RW2', '6040001', '-20\n']) {
    await page.keyboard.type(part, { delay: 3 })
    await page.waitForTimeout(500)
  }
  await expect.poll(sent).toEqual([first, second, third])
})

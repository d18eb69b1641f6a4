/*
 * Tests scanning into a receipt, by a hand scanner that types like a keyboard and by a camera
 * whose film the test supplies. Each test sets the film before it opens the page, then scans and
 * compares the codes listed with those expected, often while chosen requests fail or are held up.
 * The tests share the document and packs found when the module loads. The last one leaves the bill
 * aside and checks only how labels of several kinds are read.
 */
import { expect, it } from 'vitest'
import { matrixText, type Package } from '../demo/packages.ts'
import { firstToCite, nameOf } from './documents.ts'
import { camera } from './film.ts'
import { button, cite, goTo, save } from './forms.ts'
import { phones, small } from './phone.ts'

const { document, packs } = firstToCite('NKDelegateDeliver', 'TrustAccept')
const [code, supplier] = [String(document.TrustAcceptCode), String(document.BaccName)]
/**
 * One pack is taken from each of the first two entries. The third and fourth below come from the
 * same entry as the first, so they differ from it by code.
 */
const [first, second] = packs.map(([pack]) => pack) as [Package, Package]
const [, third, fourth] = packs[0]! as [Package, Package, Package]
const { args, sees } = camera()
const phone = phones({ args })

it('takes what a hand scanner types while the camera works, without a keyboard on the screen', async () => {
  // After a blank second the camera sees the first pack for a minute. That puts it in the list, so
  // typing the same code below must bring the message 已扫描.
  sees([{ seconds: 1 }, { code: { bcid: 'code128', text: first.code }, seconds: 60 }])
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliverReferTrustAccept', small)
  await cite(page, code)
  await button(page, '扫码添加').click()
  await page.getByText('将条码放入框内').waitFor()
  const field = page.locator('.code-field')
  // The typed keys only arrive if the field has the focus, and inputmode "none" lets it keep the
  // focus without calling up the phone's keyboard.
  expect(await field.evaluate(it => it === document.activeElement)).toBe(true)
  expect(await field.getAttribute('inputmode')).toBe('none')
  await page
    .locator('.scan-list li')
    .filter({ hasText: nameOf(first) })
    .waitFor()
  const scan = async (code: string) => {
    await page.keyboard.type(code)
    await page.keyboard.press('Enter')
  }
  // Whoever looks at the goods scans on below a message.
  await scan(first.code)
  await page.getByRole('dialog').getByText('已扫描').waitFor()
  await scan(second.code)
  await page.locator('.scan-list li').nth(1).waitFor()
  await button(page, '确定').click()
  // The third code is typed once and its first request fails. It must wait in view and then join
  // the list by itself, without another scan.
  await phone.trouble('/erp/ScanningBar', { status: 502, times: 1 })
  await scan(third.code)
  await page.locator('.scan-waiting').getByText(third.code).waitFor()
  await page.locator('.scan-list li').nth(2).waitFor()
  // A hand types a code, and the scanner is left without Enter, and before the server knows it.
  await phone.trouble('/erp/ScanningBar', { delay: 1500 })
  // The keys come 90 ms apart and no Enter follows, so 完成 itself has to take over what stands in
  // the field. The fourth text can only appear after the delayed answer.
  await page.keyboard.type(fourth.code, { delay: 90 })
  await button(page, '完成').click()
  await expect.poll(() => page.locator('.scanned-texts small').count()).toBe(4)
})

it('loses no code to an answer that fails, nor to an app that is closed meanwhile', async () => {
  // The film holds no code at all, so whatever is listed here was typed.
  sees([{ seconds: 1 }])
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliverReferTrustAccept')
  await cite(page, code)
  const codes = page.locator('.scanned-texts small')
  // Returns right after Enter without waiting for the answer. The third pack needs that, as its
  // answer is held back on purpose.
  async function scan(pack: Package) {
    await button(page, '扫码添加').click()
    await page.locator('.code-field').waitFor()
    await page.keyboard.type(pack.code)
    await page.keyboard.press('Enter')
  }
  // Waits until the pack is listed and closes the scanner, so that the next call finds the page
  // ready to open it again.
  async function scanAndShow(pack: Package) {
    await scan(pack)
    await page
      .locator('.scan-list li', { hasText: nameOf(pack) })
      .last()
      .waitFor()
    await button(page, '完成').click()
  }
  await scanAndShow(first)
  await expect.poll(() => codes.count()).toBe(1)
  // The answer reports success but brings no data. The page must say so and still show both codes.
  await phone.trouble('/erp/ServerData', { answer: { code: 200, data: null }, times: 1 })
  await scanAndShow(second)
  await page.getByText('服务器没有给出完整的扫码结果').waitFor()
  await expect.poll(() => codes.count()).toBe(2)

  await phone.trouble('/erp/ServerData', { answer: { code: 500, message: '数据库忙' }, times: 1 })
  // Six seconds leave time to reload the page while the third code is still unanswered.
  await phone.trouble('/erp/InsertBar', { delay: 6000, times: 1 })
  await scan(third)
  // Each of the three packs sends one such request. Reloading before the third has gone out would
  // test a code that was never sent.
  await expect.poll(async () => (await phone.sent('/erp/InsertBar')).length).toBe(3)
  await page.reload()
  // The phone knows which codes the batch had, and which one got no answer.
  await expect.poll(() => codes.count()).toBe(3)
})

it('makes a bill of what the camera sees', async () => {
  // The first label stays for six seconds, which gives the app time to read it again after the
  // failed request below. The QR code belongs to no pack and must end in the message 不存在.
  sees([
    { seconds: 1 },
    { code: { bcid: 'code128', text: first.code }, seconds: 6 },
    { code: { bcid: 'qrcode', text: 'https://example.com/别家的码' }, seconds: 2 },
    { code: { bcid: 'datamatrix', text: matrixText(second) }, seconds: 3 },
  ])
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliverReferTrustAccept')
  await cite(page, code)
  await page.getByText('应扫货品').waitFor()
  const [scanner, header] = [button(page, '扫码添加'), page.getByText('单据日期')]
  // The scan button has to stand above the date of the bill; a smaller y is higher on the screen.
  expect((await scanner.boundingBox())!.y).toBeLessThan((await header.boundingBox())!.y)

  // The code that gets lost on its way is read again while it stays in view.
  await phone.trouble('/erp/InsertBar', { status: 502, times: 1 })
  await button(page, '扫码添加').click()
  const codes = page.locator('.scan-list li')
  await codes.filter({ hasText: nameOf(first) }).waitFor()
  await page.getByRole('dialog').getByText('不存在').waitFor()
  await button(page, '确定').click()
  await codes.filter({ hasText: nameOf(second) }).waitFor()
  await button(page, '完成').click()
  const lines = page.locator('.scanned-lines li')
  await lines.nth(1).waitFor()
  await page.getByText('应扫货品').click()
  await page.getByText(/^1、/).waitFor()

  // Goods are removed by scanning too: nothing is typed, and the first code leaves the list once
  // the camera has seen it. The second must remain as the only line.
  await button(page, '扫码移除').click()
  await codes.filter({ hasText: nameOf(first) }).waitFor({ state: 'detached' })
  await button(page, '完成').click()
  await lines.nth(1).waitFor({ state: 'detached' })
  expect(await lines.allTextContents()).toEqual([expect.stringContaining(nameOf(second))])

  await save(page)
  // The last batch begun is the one that counts, and the bill must be saved under its Guid.
  const begun = (await phone.sent('/erp/CreateData')).at(-1)
  const [saved] = await phone.sent('/erp/NKDelegateDeliver/Insert')
  // Comparing the keys as a list fixes their order as well and lets no further field slip in.
  expect(Object.keys(saved!)).toEqual(['dbName', 'userName', 'Guid', 'map', 'uuid', 'unitType'])
  expect(saved!.Guid).toBe(begun!.Guid)
  await goTo(page, 'Trustee/NKDelegateDeliver')
  await page.getByText(supplier).first().click()
  await page.getByText(nameOf(second)).waitFor()
  // The other goods have been waited for, so the details are there and a count of 0 means
  // something.
  expect(await page.getByText(nameOf(first)).count()).toBe(0)
})

it('reads labels as a hand scanner does, whatever they are printed with', async () => {
  // The keys are the texts that must reach the server, the values say how each label is drawn. The
  // last is given as raw bytes ending in a line break, and must arrive as its key without that
  // break.
  const labels = {
    '036000291452': { bcid: 'upca' },
    '01234565': { bcid: 'upce' },
    '6901234567892': { bcid: 'ean13' },
    'P/N-1': { bcid: 'code39' },
    深沟球轴承: { bcid: 'qrcode' },
    滚子6204: { bcid: 'qrcode', text: '\xb9\xf6\xd7\xd36204\r\n', binarytext: true },
  }
  // The key serves as the text unless the entry brings its own, which the spread puts in its
  // place.
  const codes = Object.entries(labels).map(([text, code]) => ({ code: { text, ...code }, seconds: 1 }))
  sees([{ seconds: 1 }, ...codes, { seconds: 30 }])
  // Both answers are fixed for the whole test, so it does not matter whether the server knows
  // these codes.
  await phone.trouble('/erp/ScanningBar', { answer: { code: 200, data: { MainTable: [{}] } } })
  await phone.trouble('/erp/InsertBar', { answer: { code: 200 } })
  await phone.openAsKeeper('#/kit/saoma')
  const read = async () => (await phone.sent('/erp/ScanningBar')).map(({ BasicBarcode }) => BasicBarcode)
  // The film takes 1 + 6 × 1 = 7 seconds to show all labels, hence the longer limit. Each is in
  // view for a whole second, yet must be asked for once, and in the order shown.
  await expect.poll(read, { timeout: 15_000 }).toEqual(Object.keys(labels))
})

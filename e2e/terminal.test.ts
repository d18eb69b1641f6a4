import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { cameraSees } from './film.ts'
import { button, cards, choose, decide, lines, openNewest, pick, save } from './forms.ts'
import { phones } from './phone.ts'

const PACKAGE = 'B2600011'
const OTHER = 'B2600021'
const TASK = 'RW26040001'
const PIECE = 'GJ260400010001'
const phone = phones({
  args: cameraSees([
    { seconds: 1 },
    { code: { bcid: 'code128', text: PACKAGE }, seconds: 3 },
    { code: { bcid: 'code128', text: TASK }, seconds: 3 },
    { code: { bcid: 'code128', text: PIECE }, seconds: 3 },
  ]),
})

/** The camera shows a code that means nothing here: the page says so, and goes on. */
async function refuse(page: Page, code: string) {
  await page.getByRole('dialog').getByText(code).waitFor({ timeout: 15_000 })
  await button(page, '确定').click()
}

it('turns the phone into a terminal that reports pieces', async () => {
  const page = await phone.openAsKeeper('#/Production/SCUnbindBarBrush')
  await page.getByText('暂无注册数据').waitFor()
  await button(page, '先注册终端').click()
  await button(page, '注册').click()
  await page.getByLabel('终端编号').fill('T-07')
  await page.getByLabel('终端名称').fill('车削三号岗')
  await choose(page, '生产中心', '车削一线')
  // It is registered, though the answer gets lost.
  await phone.trouble('/erp/SCDeviceRegister/Insert', { status: 502, times: 1 })
  await button(page, '注册').click()
  await button(page, '修改').waitFor()
  await button(page, '返回').click()

  await button(page, '先绑定设备').click()
  await button(page, '绑定').click()
  await button(page, '绑定').click()
  await page.getByText('请填写设备编号').waitFor()
  await pick(page, '设备名称', 'CK6150数控车床 R001')
  await button(page, '绑定').click()
  await button(page, '解绑').waitFor()
  await button(page, '返回').click()

  await button(page, '先绑定人员').click()
  await button(page, '上班').click()
  await pick(page, '员工卡号', '刘铁柱')
  await page.getByText('P0018').waitFor()
  await choose(page, '作业工种', '铣工')
  // Whoever goes back at once, and comes again, finds it done, too.
  await phone.trouble('/erp/SCPersonBinding/KnockOnSave', { delay: 2000, times: 1 })
  await button(page, '保存').click()
  for (let keys = 0; keys < 2; keys++) await page.goBack()
  await button(page, '先绑定人员').click()
  await page.getByText('暂无数据').waitFor()
  await page.getByText('卡号-K0001').waitFor()
  await button(page, '换班').waitFor()

  // A scanner types into the field that waits for it, whatever was tapped before.
  await button(page, '返回').click()
  await page.getByText('绑定人员').click()
  const field = page.getByLabel('单件条码')
  const waitsForScans = () => field.evaluate(it => it === document.activeElement)
  // No hand goes from the screen to the scanner within a frame.
  await expect.poll(waitsForScans).toBe(true)
  // Not every scanner ends its codes with a key.
  await page.keyboard.type('GJ260400010008', { delay: 3 })
  await page.getByText('扫码成功,工件码为GJ260400010008').waitFor()
  await phone.trouble('/erp/SCUnbindBarBrush/ScanningBar', { delay: 300 })
  const scan = (...codes: string[]) =>
    page.keyboard.type(codes.map(code => code + '\n').join(''), { delay: 3 })
  await scan('GJ260400010009', 'GJ26040001', 'GJ260400010008')
  await page.getByText('单件条码GJ26040001不存在').waitFor()
  await page.locator('.station-result').first().getByText('已报工').waitFor()
  expect(await field.getAttribute('inputmode'), 'no keyboard hides the result').toBe('none')

  // The phone closes the app before it has noticed that the network is back.
  await page.context().setOffline(true)
  await scan('GJ260400010011', 'GJ260400010012')
  await page.getByText(/还有 \d 件等待报工/).waitFor()
  await page.context().setOffline(false)
  await page.goto('about:blank')
  await page.goto(phone.address + '#/Production/SCUnbindBarBrush')
  const pieces = page.locator('.station-piece')
  for (const code of ['GJ260400010011', 'GJ260400010012']) await pieces.getByText(code).waitFor()
  const sent = (await phone.sent('/erp/SCUnbindBarBrush/ScanningBar')).map(one => one.BarPartNumber)
  const before = ['GJ260400010008', 'GJ260400010009', 'GJ26040001', 'GJ260400010008']
  expect(sent.slice(0, 4)).toEqual(before)
  // Where it has noticed after all, a piece that was on its way comes once more, and is refused.
  expect(new Set(sent.slice(4))).toEqual(new Set(['GJ260400010011', 'GJ260400010012']))
  expect(await pieces.count()).toBe(4)

  // A hand that has typed a code need not press Enter.
  await page.keyboard.type('GJ260400010010', { delay: 90 })
  await button(page, '扫码').click()
  await refuse(page, PACKAGE)
  await refuse(page, TASK)
  await page.getByText('条码:' + PIECE).waitFor({ timeout: 15_000 })
  await button(page, '返回').click()
  await pieces.nth(1).getByText('GJ260400010010').waitFor()
  await pieces.first().getByText(PIECE).waitFor()
  expect(await waitsForScans()).toBe(true)
})

it('corrects what was scanned before it is submitted', async () => {
  const page = await phone.openAsKeeper('#/Production/SCScanYielding')
  await page.getByText('暂无扫码数据').waitFor()
  await button(page, '扫码').click()
  await refuse(page, PACKAGE)
  await page.getByText('扫码成功' + TASK).waitFor({ timeout: 15_000 })
  await button(page, '扫码完成').click()
  await button(page, '修改').click()
  await page.getByLabel('完工数量').fill('0')
  await button(page, '确定').click()
  await page.getByText('请填写完工数量').waitFor()
  await page.getByLabel('完工数量').fill('7')
  await button(page, '确定').click()
  await page.getByText('7件').waitFor()
  await button(page, '提交').click()
  await page.getByText('暂无扫码数据').waitFor()
})

it('splits a package that the camera has read', async () => {
  const page = await phone.openAsKeeper('#/BarManage/UCSpliting')
  await button(page, '新建').click()
  await button(page, '扫码').click()
  await page.getByText('拆包货品信息').waitFor()
  const parts = lines(page, '包号:')
  await parts.nth(1).waitFor()
  // A scanner that types replaces the code, wherever the cursor stands, and need not end it.
  await page.getByLabel('包号').press('ArrowRight')
  await page.keyboard.type(OTHER, { delay: 3 })
  await lines(page).getByText('40Cr圆钢').waitFor()
  const copies = page.getByRole('textbox', { name: '分解分数' })
  await copies.fill('3')
  await copies.press('Tab')
  await parts.nth(2).waitFor()
  await parts.nth(2).getByLabel('净重').fill('40.5')
  await save(page)
  await button(page, '返回').click()

  await cards(page).first().getByText(OTHER).waitFor()
  const code = await openNewest(page)
  await page.getByText('40.5').waitFor()
  await decide(page, '提交', code)
  await cards(page, code).waitFor({ state: 'detached' })
})

it('puts packages together under a new barcode', async () => {
  const page = await phone.openAsKeeper('#/BarManage/UCCombineCreate')
  await button(page, '生成').click()
  await expect.poll(() => page.getByLabel('合包条码').inputValue()).toMatch(/^B28/)
  await button(page, '扫码添加').click()
  await page.locator('.scan-list').getByText(PACKAGE).waitFor({ timeout: 15_000 })
  await refuse(page, TASK)
  await button(page, '完成').click()
  await lines(page).getByText('45#圆钢').waitFor()
  await save(page)
})

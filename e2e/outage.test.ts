/*
 * Lets the server fail, vanish or restart while codes are scanned and bills saved, and checks that
 * nothing is lost or done twice. The tests set the trouble for calls under a path, type codes
 * followed by Enter, then bring the server back and wait for the app to catch up. Messages on the
 * page tell when the app has noticed an outage, and the next step waits for them. One helper
 * drives the outages in turn, another sets up a terminal by calling the server directly.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { lists } from '../demo/masters.ts'
import { packages, type Package } from '../demo/packages.ts'
import { nameOf } from './documents.ts'
import {
  button,
  choose,
  goTo,
  inSight,
  lines,
  openNewest,
  pick,
  save,
  saveFromTheEnd,
  tab,
  top,
} from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

/** What becomes of calls: a gateway answers in place of the server, nobody does, or the answer gets lost. */
const OUTAGES = [{ status: 502, answer: 'Bad Gateway' }, { cut: true }, { cut: 'done' }] as const
const [away] = OUTAGES

/**
 * An empty object stands for a server that answers again.
 */
const server = (is: (typeof OUTAGES)[number] | object) => phone.trouble('/erp', is)

/** Scans codes while the server comes and goes; it is away at the end. */
async function scan(page: Page, codes: readonly string[]) {
  // Codes 0 and 1 meet a server, 2 and 3 an outage, and so on by fours. Places 2, 6 and 10 take
  // the three outages in turn, and 14 begins again with the first: (14 - 2) / 4 = 3, and 3 % 3 =
  // 0.
  for (const [place, code] of codes.entries()) {
    if (place % 4 === 0) await server({})
    if (place % 4 === 2) await server(OUTAGES[((place - 2) / 4) % 3]!)
    await page.keyboard.type(code + '\n', { delay: 3 })
    await page.waitForTimeout(200)
  }
}

it('brings each code onto a bill once, though the server comes and goes and the app is closed meanwhile', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKPickingOutBarCreate')
  const codes = packages.slice(0, 28).map(({ code }) => code)
  await button(page, '扫码添加').click()
  await page.locator('.code-field').waitFor()
  await scan(page, codes.slice(0, 16))
  await button(page, '完成').click()
  await page.getByText('个条码还没有添加，会自动重试').waitFor()
  await button(page, '扫码添加').click()
  // The twelve codes left end on the outage in which only the answer gets lost.
  await scan(page, codes.slice(16))
  // The page is loaded anew while the server is still away, so waiting codes must outlast it.
  await page.reload()
  await server({})
  const scanned = page.locator('.scanned-texts small')
  await expect.poll(() => scanned.count(), { timeout: 30_000 }).toBe(codes.length)
  // Only the scanned side is sorted, so the demo packages must come in the order of their codes. A
  // code brought twice would spoil the comparison.
  expect((await scanned.allTextContents()).sort()).toEqual(codes)

  const unfolds = page.getByText('已扫条码')
  await unfolds.evaluate(it => it.scrollIntoView({ block: 'end' }))
  await unfolds.click()
  await inSight(scanned.first())
})

it('saves bills as their pages show them, though the server restarts and has lost their codes', async () => {
  const page = await phone.openAsKeeper('#/WareHouseBar/KFStockInBarCreate')
  const [first, second] = packages as [Package, Package]
  const scanned = page.locator('.scanned-texts small')
  async function change(is: '添加' | '移除', { code }: Package) {
    await button(page, '扫码' + is).click()
    await page.locator('.code-field').waitFor()
    // Between opening the field and typing, so the code meets a server that has lost the batch.
    await phone.restart()
    await page.keyboard.type(code + '\n', { delay: 3 })
    await button(page, '完成').click()
    const has = is === '添加' ? 1 : 0
    await expect.poll(() => scanned.filter({ hasText: code }).count(), { timeout: 15_000 }).toBe(has)
    // One restart at a time: after a second one within a look at the lines, a save says that the server is tired.
    await page.getByText('正在读取扫码结果').waitFor({ state: 'hidden' })
  }
  await change('添加', first)
  await choose(page, '采购类型', '生产采购')
  await pick(page, '供应商', '苏州永盛特钢有限公司')
  await choose(page, '仓库', '原材料库')
  await phone.restart()
  await save(page)

  await goTo(page, 'WareHouseBar/KFStockIn')
  await openNewest(page, nameOf(first))
  await button(page, '修改').click()
  await change('添加', second)
  await change('移除', first)
  await phone.restart()
  await save(page, '修改成功!')
  await tab(page, '条码').click()
  await page.getByText(second.code).waitFor()
  expect(await page.getByText(first.code).count()).toBe(0)
})

it('has nobody scan again when the server restarts during a save, nor anything new before they have looked for the bill', async () => {
  const page = await phone.openAsKeeper('#/WareHouseBar/KFStockInBarCreate')
  await choose(page, '采购类型', '生产采购')
  await pick(page, '供应商', '苏州永盛特钢有限公司')
  await choose(page, '仓库', '原材料库')
  await button(page, '扫码添加').click()
  await page.locator('.code-field').waitFor()
  // With a second's delay both codes are still being worked on when the button is pressed.
  await phone.trouble('/erp/ScanningBar', { delay: 1000 })
  for (const { code } of packages.slice(0, 2)) await page.keyboard.type(code + '\n', { delay: 3 })
  await page.getByText('正在处理 2 个').waitFor()
  await button(page, '完成').click()
  await expect.poll(() => page.locator('.scanned-texts small').count()).toBe(2)
  // Before it tells the lines, the restart would lose a batch with which nobody saves.
  await page.locator('.scanned-lines li').first().waitFor()

  // Fails a single time, so the save confirmed further down gets through.
  await phone.trouble('/erp/BarKFStockIn/Insert', { status: 502, answer: 'Bad Gateway', times: 1 })
  await phone.restart()
  await saveFromTheEnd(page)
  await button(page, '确定').click()
  await inSight(page.getByText('很可能已经保存'))
  // While it is unclear whether the bill was saved, no new codes may be added to it.
  expect(await button(page, '扫码添加').isDisabled()).toBe(true)
  await button(page, '保存').click()
  await button(page, '列表中没有，保存').click()
  await page.getByText('创建成功!').waitFor()
})

/** Makes the phone a terminal at which somebody works. */
async function station(page: Page) {
  await page.getByText('暂无注册数据').waitFor()
  // The page's first question carries its device number and the fields that go with a call; the
  // calls below reuse them. The message awaited above shows that it has been asked.
  const [asked] = await phone.sent('/erp/SCUnbindBarBrush/getOne')
  const { code: line } = lists.ProductLine![0]!
  const of = (list: string) => lists[list]!.find(({ more }) => more.ProductLineCode === line)!.code
  function call(path: string, map: object) {
    const body = JSON.stringify({ ...asked, map: { ScanDeviceID: asked!.ScanDeviceID, ...map } })
    return fetch(phone.address + 'erp/' + path, { method: 'POST', body })
  }
  const terminal = { ScanDeviceCode: 'T-1', ScanDeviceName: '一号岗', ProductLineCode: line }
  // The terminal is registered on a line first, then gets equipment and a person of that same
  // line.
  await call('SCDeviceRegister/Insert', terminal)
  await call('SCDeviceBinding/Insert', { EquipmentCode: of('Equipment') })
  const work = { PartyEntryCode: of('PartyEntry'), RecordWorkCode: lists.RecordWork![0]!.code }
  await call('SCPersonBinding/KnockOnSave', { PersonCardCode: of('PersonCard'), ...work })
  await page.reload()
  await page.getByLabel('单件条码').waitFor()
}

it('reports each piece once, and before anybody goes off duty, though the server comes and goes', async () => {
  const page = await phone.openAsKeeper('#/Production/SCUnbindBarBrush')
  await station(page)
  // Runs from GJ260400010101 to GJ260400010119. The padding gives all the same length, so sorting
  // as text keeps their order.
  const pieces = Array.from({ length: 19 }, (_, place) => `GJ26040001${String(place + 101).padStart(4, '0')}`)
  const reported = page.locator('.station-piece .line-head strong')
  // Nine codes end at place 8, where the server has just come back, so all can be reported without
  // further help.
  await scan(page, pieces.slice(0, 9))
  await expect.poll(() => reported.count(), { timeout: 20_000 }).toBe(9)

  await server(away)
  for (const piece of pieces.slice(9)) await page.keyboard.type(piece + '\n', { delay: 3 })
  await button(page, '返回').click()
  await page.getByRole('dialog').getByText('还有10件没有报工').waitFor()
  await server({})
  await goTo(page, 'Production/SCPersonBinding')
  await button(page, '下班').click()
  await pick(page, '员工卡号', '刘铁柱')
  await save(page, '操作完成!')
  await goTo(page, 'Production/SCUnbindBarBrush')
  const codes = async () => (await reported.allTextContents()).map(text => text.replace('单件条码-', ''))
  await expect.poll(async () => (await codes()).sort()).toEqual(pieces)
  // The person went off duty after the last scan, yet the ten pieces that waited must bear the
  // name too.
  expect(await page.locator('.station-piece').getByText('刘铁柱').count()).toBe(pieces.length)
})

it('submits no report twice whose answer was lost, and brings packages onto a bill that was left for them', async () => {
  const page = await phone.openAsKeeper('#/Production/SCScanYielding')
  await button(page, '扫码').click()
  const field = top(page).locator('.code-field')
  await field.waitFor()
  // The gateway gives up before the server has reported.
  await phone.trouble('/erp/SCScanYielding/ScanBar', { status: 504 })
  await page.keyboard.type('RW26040002\n', { delay: 3 })
  // The outage may begin only when the server has the call; otherwise there would be no report
  // whose answer could be lost.
  await expect.poll(async () => (await phone.sent('/erp/SCScanYielding/ScanBar')).length).toBeGreaterThan(0)
  await server(away)
  await button(page, '扫码完成').click()
  await page.getByRole('dialog').getByText('会自动继续').waitFor()
  await button(page, '确定').click()
  await server({})
  await button(page, '提交').click()
  await page.getByText('提交成功').waitFor()
  await button(page, '扫码').click()
  await field.waitFor()
  await button(page, '扫码完成').click()
  // An empty list shows that the code isn't offered for a second report.
  await page.getByText('暂无扫码数据').waitFor()

  await goTo(page, 'BarManage/UCCombineCreate')
  await button(page, '扫码添加').click()
  await field.waitFor()
  await server(away)
  for (const { code } of packages.slice(0, 3)) await page.keyboard.type(code + '\n', { delay: 3 })
  await button(page, '完成').click()
  await page.getByText('3个条码还没有处理，会自动继续').waitFor()
  await server({})
  // Nobody presses anything here: the waiting codes go on once the server answers.
  await page.getByText('会自动继续').waitFor({ state: 'hidden', timeout: 15_000 })
  await expect.poll(() => lines(page, '包号:').count()).toBe(3)
})

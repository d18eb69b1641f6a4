/*
 * Covers reporting work and checking it: a report is split into good and scrap, two processes are
 * reported and corrected before inspection, and a single process is reported with its team and
 * withdrawn. Each test works through the pages and then looks either at what was sent to the
 * server or at what the lists show afterwards. The tests pick their rows from the lists by place
 * or text, so they rely on the demo data holding such rows.
 */
import { expect, it } from 'vitest'
import { listed } from './documents.ts'
import {
  button,
  cards,
  decide,
  goTo,
  lines,
  linesOf,
  numberIn,
  pick,
  refused,
  save,
  tab,
  withInfo,
} from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

it('splits a report into good and scrap, once', async () => {
  const [report] = listed('/SCTaskVerify/ReferOutput')
  const { TaskOutputMainID, TaskOutputSubID, DeliveryQuantity, BatchNumber } = report!
  // The page expects a list of joined keys. With main 7 and sub 1 the single entry would read
  // "7,1,1", the sub key standing twice.
  const id = [[TaskOutputMainID, TaskOutputSubID, TaskOutputSubID].join()]
  const address = withInfo('Production/SCTaskVerifyCreate', { id })

  const page = await phone.openAsKeeper('#/' + address)
  await page.getByText(String(BatchNumber)).waitFor()
  await page.getByText('暂无数据').waitFor()
  await page.getByLabel('废品量').fill('2.5')
  // Number drops trailing zeros, so a delivery of "10.0000" less 2.5 is looked for as "7.5". The
  // exact match keeps "17.5" from passing for it.
  const good = String(Number(DeliveryQuantity) - 2.5)
  await page.locator('.cell', { hasText: '正品量' }).getByText(good, { exact: true }).waitFor()
  await button(page, '工序信息填写').click()
  await refused(page, '请填写质检人员', '质检员')
  await pick(page, '质检员', '潘晓东')
  const ofWork = lines(page, '工废').getByLabel('报废数量')
  // Emptying the line makes the form name it as the second one, which is also the place where 2.5
  // must appear in the lines sent below.
  await ofWork.fill('')
  await refused(page, '报废信息第2条报废数量未填写', '报废数量')
  await ofWork.fill('2.5')
  await save(page)

  const [sent] = await phone.sent('/erp/SCTaskVerify/Insert')
  expect(sent!.map).toMatchObject({ VerifyDeliveryQuantity: good, VerifyScrapQuantity: '2.5' })
  // All the scrap lines are sent, those without scrap as "0", and they add up to the 2.5 of the
  // head.
  expect(linesOf(sent).map(line => line.ScrapVerifyQuantity)).toEqual(['0', '2.5', '0', '0'])

  // The same address is opened a second time: a report that has been checked must not be saved
  // again, so the button has to be disabled.
  await goTo(page, address)
  await page.getByText('已被引用').waitFor()
  expect(await button(page, '保存').isDisabled()).toBe(true)
})

it('reports the processes of a worker, corrects the report and lets it go to be checked', async () => {
  const page = await phone.openAsKeeper('#/Production/SCTaskOutputReferIndivid')
  for (const place of [0, 1]) await cards(page).nth(place).click()
  await button(page, '创建').click()

  const processes = lines(page)
  // Two cards were chosen, so two processes must be there before last() is used; sooner, it could
  // hit the wrong one.
  await expect.poll(() => processes.count()).toBe(2)
  await processes.last().getByLabel('完工量').fill('3.5')
  await processes.last().getByLabel('检验废品').fill('0.5')
  await processes.last().getByLabel('质检').check()
  await save(page)

  await goTo(page, 'Production/SCTaskOutput')
  const number = await numberIn(cards(page).first())
  await page.getByText('显示执行信息').first().click()
  await cards(page).first().locator('strong').click()
  await button(page, '修改').click()
  await page.getByLabel('完工量').last().fill('4')
  await save(page, '修改成功!')
  // The stored quantity may carry zeros: 4 and 4.0000 pass, 40 and 4.5 do not.
  await page
    .getByText(/^完工量4(\.0+)?$/)
    .last()
    .waitFor()
  await decide(page, '提交', number, '报工')
  await tab(page, '待质检').click()
  await cards(page, number).first().waitFor()

  await goTo(page, 'Production/SCTaskVerifyReferOutput')
  const onMachine = cards(page, 'Y3150滚齿机').first()
  await onMachine.waitFor()
  expect(await onMachine.getByText('生产设备').count(), 'a name needs no label').toBe(0)
  // The one report comes back as two cards, one for each process reported. Both must be listed
  // before the first is unfolded.
  await expect.poll(() => cards(page, number).count()).toBe(2)
  await cards(page, number).first().getByRole('button', { name: '更多' }).click()
  await cards(page, number).locator('[aria-expanded=true]').first().waitFor()
  // Unfolding one card must leave the other closed, though both belong to the same report. The
  // wait above comes first because count() does not wait.
  expect(await cards(page, number).locator('[aria-expanded=true]').count()).toBe(1)
})

it('reports a single process with its team, and takes the report back', async () => {
  const page = await phone.openAsKeeper('#/Production/SCSingleYieldingPending')
  const first = cards(page, '部装区').first()
  // The text is kept because the locator is resolved anew at each use: after saving, whatever card
  // then stands first must read differently.
  const process = (await first.textContent())!
  await first.click()
  await button(page, '创建').click()
  await page.getByLabel('废品数量').fill('1')
  await pick(page, '生产班组', '乙班')
  await page.getByRole('button', { name: '生产工1' }).click()
  // The team fills in its workers, and clearing the first one must empty only that place:
  // Person1Code is sent as "" while Person2Code stays.
  await button(page, '清空').click()
  await save(page)
  const [sent] = await phone.sent('/erp/SCSingleYielding/Insert')
  // The good quantity depends on the process chosen, so it is taken out and used to work out the
  // delivery: with 9 good and 1 scrap, 10 must be sent.
  const { VerifyGenuineQuantity, ...map } = sent!.map as Record<string, string>
  expect(map).toMatchObject({
    DeliveryQuantity: String(Number(VerifyGenuineQuantity) + 1),
    Person1Code: '',
    Person2Code: 'P0028',
  })
  await expect.poll(() => first.textContent()).not.toBe(process)

  await goTo(page, 'Production/SCSingleYielding')
  await cards(page).first().click()
  const number = await numberIn(page.locator('.bill-head'))
  // The order matters: the report is submitted, must be withdrawn again, and is deleted last, all
  // under one number.
  await decide(page, '提交', number, '报工')
  await decide(page, '撤回', number, '报工')
  await decide(page, '删除', number, '报工')
})

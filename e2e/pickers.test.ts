/*
 * Fills forms and filters from sheets and searched lists, partly at moments that are hard to get
 * right: without network, with late answers, during unfinished typing or under a double click.
 * Delays set on the demo server stretch such a moment until the test has acted in it. What was
 * chosen is then read from the fields of the page or, for filters and pages of goods, from the
 * calls that the server noted.
 */
import { expect, it } from 'vitest'
import { button } from './forms.ts'
import { phones, small } from './phone'

const phone = phones()

it('fills a form from sheets, which need no network and the back key closes first, and from searched lists', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliverCreate', small)
  const field = (label: string) => page.getByRole('button', { name: label })

  // The network may go only after the choices were asked for; the pause that follows gives their
  // answer time to arrive.
  await expect.poll(() => phone.sent('/erp/admin/getPurchaseTypeHelp')).toHaveLength(1)
  await page.waitForTimeout(200)
  await page.context().setOffline(true)
  await field('采购类型').tap()
  await page.getByRole('button', { name: '委外加工' }).tap()
  await page.context().setOffline(false)
  await field('采购类型').filter({ hasText: '委外加工' }).waitFor()

  await field('仓库').tap()
  await page.getByText('原材料库').waitFor()
  await page.goBack()
  await page.getByText('原材料库').waitFor({ state: 'detached' })
  await field('仓库').filter({ hasText: '请选择' }).waitFor()

  await field('供应商').tap()
  await page.getByPlaceholder('搜索').fill('精工')
  await page.getByText('永盛').waitFor({ state: 'detached' })
  await page.getByText('昆山精工表面处理有限公司').tap()
  const done = (await page.getByRole('button', { name: '完成(1)' }).boundingBox())!
  const twice = { clickCount: 2, delay: 60 }
  // The picker closes on the first click, so the second lands on what lies beneath, 12 pixels from
  // the right end of the button.
  await page.mouse.click(done.x + done.width - 12, done.y + done.height / 2, twice)
  await field('供应商').filter({ hasText: '昆山精工' }).waitFor()
  // The save button lies where the picker's was.
  await page.waitForTimeout(300)
  // Had the second click saved, the form would complain about its empty fields.
  expect(await page.getByText('请填写').count()).toBe(0)
})

it('opens no late list over what somebody types, and replaces what is typed after a tap', async () => {
  // Must be set before the page opens, as the page asks for these choices while loading.
  await phone.trouble('/erp/admin/getPurchaseTypeHelp', { delay: 2500, times: 1 })
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliverCreate')
  const type = page.getByRole('button', { name: '采购类型' })
  const choices = page.getByRole('button', { name: '委外加工' })
  const address = page.getByLabel('送货地址')
  await page.getByText('联系信息').tap()
  await type.tap()
  await page.getByText('加载中...').waitFor()
  await address.tap()
  // Nine characters at 200 ms each take 1.8 s, time in which the late answer can come. An opened
  // list would show its choices, or leave the address short.
  await page.keyboard.type('昆山市玉山镇三号门', { delay: 200 })
  expect([await address.inputValue(), await choices.count()]).toEqual(['昆山市玉山镇三号门', 0])
  await type.tap()
  await choices.tap()

  await page.getByRole('button', { name: '选择货品' }).tap()
  await page.locator('.mark-row').first().tap()
  await page.getByRole('button', { name: '确定(1)' }).tap()
  const quantity = page.getByLabel('数量')
  for (const figure of ['12', '21']) {
    await quantity.tap()
    await page.waitForTimeout(50)
    // The second round finds 12 in the field; if the tap did not select it, 21 would be added to
    // it.
    await page.keyboard.type(figure)
  }
  expect(await quantity.inputValue()).toBe('21')
})

it('searches for what a keyboard is composing, and keeps the row that is tapped meanwhile', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliverCreate', small)
  await page.getByRole('button', { name: '供应商' }).tap()
  const rows = page.getByRole('radio')
  const compose = (text: string) =>
    page.getByPlaceholder('搜索').evaluate((field, text) => {
      // No end of the composition is sent, so the search must go by the input event alone.
      field.dispatchEvent(new CompositionEvent('compositionstart'))
      ;(field as HTMLInputElement).value = text
      field.dispatchEvent(new InputEvent('input', { isComposing: true }))
    }, text)
  await rows.first().waitFor()
  // Leaves 600 ms in which the old rows can still be tapped after the search text has changed.
  await phone.trouble('/erp/admin/getSupplierConditionfilter', { delay: 600 })
  await compose('G0007')
  await page.getByText('昆山精工').tap()
  await expect.poll(() => rows.count()).toBe(1)
  expect(await rows.first().isChecked()).toBe(true)
  // This search is for another supplier; the earlier choice must stay and be named beside the
  // rows.
  await compose('永盛')
  await page.getByText('已选 昆山精工').waitFor()
  await page.getByRole('button', { name: '完成(1)' }).tap()
  await page.getByRole('button', { name: '供应商' }).filter({ hasText: '昆山精工' }).waitFor()
})

it('tells choices of one name apart by their codes', async () => {
  const page = await phone.openAsKeeper('#/Production/SCTaskOutput')
  await page.getByRole('button', { name: '筛选' }).tap()
  const choices = page.getByRole('dialog').getByRole('listitem')
  await page.getByRole('button', { name: '生产班组' }).tap()
  await choices.filter({ hasText: '甲班' }).filter({ hasText: 'T0201' }).getByRole('button').tap()
  await button(page, '确认').tap()
  await expect
    .poll(async () => (await phone.sent('/erp/SCTaskOutput/getList')).at(-1)?.ProductTeamCode)
    .toBe('T0201')
  await page.getByRole('button', { name: '筛选' }).tap()
  await page.getByRole('button', { name: '生产线' }).tap()
  await choices.first().waitFor()
  expect(await choices.first().innerText()).toBe('车削一线')
})

it('takes one of several filters out again', async () => {
  const page = await phone.openAsKeeper('#/Production/SCTaskOutput')
  const choices = page.getByRole('dialog').getByRole('listitem')
  await button(page, '筛选').tap()
  for (const name of ['生产班组', '生产线']) {
    await page.getByRole('button', { name }).tap()
    await choices.first().getByRole('button').tap()
  }
  await button(page, '确认').tap()
  await button(page, '重置').waitFor()
  await button(page, '筛选').tap()
  expect(await button(page, '重置').count(), 'that of the open layer alone').toBe(1)
  await page.getByRole('button', { name: '生产班组' }).tap()
  await button(page, '清空').tap()
  await button(page, '确认').tap()
  // The team is emptied while the line keeps some code; which one doesn't matter, so a single
  // character is enough.
  await expect
    .poll(async () => (await phone.sent('/erp/SCTaskOutput/getList')).at(-1))
    .toMatchObject({ ProductTeamCode: '', ProductLineCode: expect.stringMatching(/./) as string })
})

it('gathers goods by their sort and from later pages', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliverCreate')
  const goods = page.locator('.mark-row')
  await page.getByRole('button', { name: '选择货品' }).tap()

  await page.getByRole('button', { name: '货品分类' }).tap()
  await page.getByText('标准件', { exact: true }).tap()
  await page.getByRole('button', { name: '完成(1)' }).tap()
  // Until the steel goods are gone, the first row may still be one of the unfiltered list.
  await page.getByText('类别:钢材').first().waitFor({ state: 'detached' })
  const gather = page.getByRole('button', { name: '选择', exact: true })
  await gather.tap()
  await page.getByText('请选择货品!').waitFor()
  await goods.first().tap()
  await gather.tap()
  await page.getByText('选择完成!').waitFor()
  expect(await page.getByText('请选择货品!').count(), 'the new toast takes the place of the old one').toBe(0)

  await page.getByRole('button', { name: '去掉标准件' }).tap()
  const end = page.getByText('没有更多了')
  // Each scroll to the last row may bring a further page; the loop ends with the text that closes
  // the list.
  while (!(await end.count())) {
    await goods.last().scrollIntoViewIfNeeded()
    await page.waitForTimeout(50)
  }
  const name = (await goods.last().locator('b').textContent()) ?? ''
  await goods.last().tap()
  // One from the filtered sort and one from the end: taking the filter off must not lose the
  // first.
  await page.getByRole('button', { name: '已选货品(2)' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()

  await page.getByText(name).waitFor()
  const pages = (await phone.sent('/erp/admin/getHelpMaterial_Multiple')).map(body => body.page)
  // At least three pages were asked for, so scrolling went well beyond the first.
  expect(pages).toContain(3)
})

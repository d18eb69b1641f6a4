/*
 * Goes through approvals on a phone, one document at a time and several at once, and checks what
 * the user meets meanwhile: where the focus is, whether a tap counts, what stays in the list.
 * `phone.trouble` delays or replaces answers of the server and has to be set before the request it
 * is meant for; with `times: 1` only the next one is affected. `phone.sent` tells afterwards which
 * requests went out. Since lists are renewed after a decision, many checks poll instead of looking
 * once.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { button, cards, decide, numberIn, openNewest, tab, takesTyping } from './forms.ts'
import { phones, small } from './phone.ts'

const phone = phones()
/**
 * Polls, because the focus may move only after the dialog is drawn or gone. Inside, `it` is the
 * locator and then its element, not the test function.
 */
const hasFocus = (it: Locator) =>
  expect.poll(() => it.evaluate(it => it === document.activeElement)).toBe(true)

it('approves an order with an opinion of its own, shows it on the road, and takes it back', async () => {
  const page = await phone.openAsKeeper('#/approve/PHBuyOrder')
  const code = await openNewest(page)
  // Opened by key, so that the way of the focus can be followed: to the heading, on to the first
  // choice, and back to the button after Escape.
  await button(page, '审批').press('Enter')
  await hasFocus(page.getByRole('dialog', { name: '审批意见' }).getByRole('heading', { name: code }))
  await page.keyboard.press('Tab')
  await hasFocus(page.getByLabel('同意', { exact: true }))
  await page.keyboard.press('Escape')
  await hasFocus(button(page, '审批'))
  // The second tap closes neither the question nor the page.
  await button(page, '审批').dblclick()
  await page.getByLabel('不同意').check()
  await page.getByLabel('同意', { exact: true }).check()
  const words = page.getByLabel('批示内容')
  // The tags must come back as plain characters: the text is looked for below with its `<b>` in
  // sight.
  await words.fill('同意，<b>月底前</b>到货')
  // Holds the answer back for 800 ms, which leaves time to look at the text field while the
  // decision is on its way.
  await phone.trouble('/erp/PHBuyOrder/approval', { delay: 800, times: 1 })
  await button(page, '确定').click()
  expect(await takesTyping(words), 'it would be lost').toBe(false)
  await page.getByText('审批完成!', { exact: true }).waitFor()
  await tab(page, '审批流程').click()
  await page.getByText('同意，<b>月底前</b>到货').waitFor()

  await page.goBack()
  await tab(page, '审批中').click()
  await page.getByText(code).click()
  await button(page, '撤回').press('Enter')
  await page.getByText('确认要撤回').waitFor()
  await page.keyboard.press('Escape')
  await hasFocus(button(page, '撤回'))
  await decide(page, '撤回', '', '审批')
  await button(page, '审批').waitFor()
  await page.goBack()
  await page.getByText(code).waitFor()
})

it('keeps a number in one piece beside a long status, and its tabs whole, on a narrow phone', async () => {
  const row = { OrderMainID: 1, OrderCode: 'CG2026030500012', ApprovalStatusName: '等待总经理办公会集体审批' }
  // Both answers are set before the page opens, as it asks for them at once.
  await phone.trouble('/erp/PHBuyOrder/getList', { answer: { code: 200, pageCount: 1, rows: [row] } })
  await phone.trouble('/erp/PHBuyOrder/getStatusDetail', {
    answer: {
      code: 200,
      data: ['01', '02', '03', '04'].map(ApprovalStatusCode => ({
        ApprovalStatusCode,
        ApprovalStatusCount: 12345,
      })),
    },
  })
  const page = await phone.openAsKeeper('#/approve/PHBuyOrder', small)
  // The tabs are measured only with their long counts in them.
  await tab(page, '审批中').getByText('12345').waitFor()
  // A number or a tab that wraps onto a second line would be taller than the limits below.
  const heightOf = async (it: Locator) => (await it.boundingBox())!.height
  expect(await heightOf(page.getByText(row.OrderCode))).toBeLessThan(30)
  expect(await heightOf(tab(page, '审批中'))).toBeLessThan(46)
})

it('decides on several contracts at once, though one is refused, and keeps open what was opened', async () => {
  const page = await phone.openAsKeeper('#/approve/PHBuyContract')
  const answer = { code: 500, message: '单据已作废' }
  // Only the first of the three requests is refused, so the first contract ticked stays in the
  // list and the other two leave it.
  await phone.trouble('/erp/PHBuyContract/approval', { answer, times: 1 })
  await button(page, '审批').click()
  await page.getByText('请选择单据!').waitFor()
  const codes = await cards(page).locator('.row-number').allTextContents()
  for (const code of codes.slice(0, 3)) await page.getByLabel(code).check()
  // What unfolds pushes the button away: the second of two quick taps would open the contract.
  const { x, y } = (await cards(page, codes[3]).getByRole('button', { name: '更多' }).boundingBox())!
  for (let taps = 0; taps < 2; taps++) {
    await page.touchscreen.tap(x + 9, y + 9)
    await page.waitForTimeout(100)
  }
  await button(page, '审批').click()
  await hasFocus(page.getByRole('heading', { name: '审批 3 张单据' }))
  await button(page, '确定').click()
  await page.getByText('单据已作废').waitFor()
  for (const code of codes.slice(1, 3)) await page.getByText(code + '审批完成!').waitFor()
  // Places 1 and 2 are gone; the refused contract at place 0 and all the others keep their order.
  await expect
    .poll(() => cards(page).locator('.row-number').allTextContents())
    .toEqual(codes.filter((_, place) => place !== 1 && place !== 2))
  expect(await numberIn(cards(page).filter({ has: page.locator('[aria-expanded=true]') }))).toBe(codes[3])
  // One request for each contract: the refusal neither stops those after it nor is tried again.
  expect(await phone.sent('/erp/PHBuyContract/approval')).toHaveLength(3)
})

/** Whether the list takes a tap, at its first row or further down, as soon as it begins with another row than now. */
const takesTap = (page: Page, down = 0) =>
  cards(page)
    .first()
    .locator('.tick')
    .evaluate(async ({ ariaLabel }, down) => {
      // Lists that lie covered under another page have ticks as well and must not be taken for the
      // one in sight.
      const first = () => document.querySelector('.window:not(.covered) .tick')
      // Looks at every frame. While no row is there, the old label stands in for it, so an empty
      // list counts as unchanged; a waiting tip prolongs the wait too.
      while ((first()?.ariaLabel ?? ariaLabel) === ariaLabel || document.querySelector('.tip-waiting'))
        await new Promise(requestAnimationFrame)
      const { x, y } = first()!.getBoundingClientRect()
      // Asks what lies at the point, so anything laid over the rows makes this false. With `down`
      // at 0 the point is in the first row, otherwise at that height of the screen.
      return !!document.elementFromPoint(x + 9, down || y + 9)?.closest('.row-card')
    }, down)

it('takes no tap on a contract that has just moved up into the place of one that was decided on', async () => {
  const page = await phone.openAsKeeper('#/approve/PHSellContract')
  await cards(page).first().click()
  // The answer is held for two seconds, so the list is in sight again, still with the decided
  // contract, when `takesTap` notes the first row.
  await phone.trouble('/erp/PHSellContract/approval', { delay: 2000, times: 1 })
  await button(page, '审批').click()
  await button(page, '确定').click()
  for (let keys = 0; keys < 2; keys++) await page.goBack()
  expect(await takesTap(page), 'its page was left at once').toBe(false)

  await cards(page).first().locator('.tick').check()
  await button(page, '审批').click()
  // Started before the decision is confirmed and awaited after it, because it has to see the old
  // first row to notice the new one.
  const tapped = takesTap(page)
  await button(page, '确定').click()
  expect(await tapped, 'the list begins anew').toBe(false)
  // `check` waits until the tick can be tapped, so this shows that the list takes taps again.
  await cards(page).first().locator('.tick').check()
})

it('takes taps all the time where the documents in sight stay', async () => {
  const page = await phone.openAsKeeper('#/approve/PHSynthesis')
  await cards(page).first().click()
  // Set after the list was first loaded, so the delay hits its renewal, and the user is back and
  // has scrolled before the new rows arrive.
  await phone.trouble('/erp/PHSynthesis/getAll', { delay: 2000, times: 1 })
  await button(page, '审批').click()
  await button(page, '确定').click()
  await page.getByText('审批完成!', { exact: true }).waitFor()
  await page.goBack()
  await page.locator('.page-body:visible').evaluate(it => it.scrollTo(0, 900))
  expect(await takesTap(page, 400)).toBe(true)
})

it('brings a contract from its audit into force, and opens what is attached to it', async () => {
  const page = await phone.openAsKeeper('#/Contract/LCBuyContract')
  const code = await openNewest(page)
  await tab(page, '附件').click()
  // Not awaited yet: the listener has to be there before the tap, or the new tab could open
  // unnoticed.
  const opened = page.context().waitForEvent('page')
  await page.locator('.files button').first().click()
  const viewer = await opened
  expect(viewer.url()).toMatch(/^blob:/)
  await viewer.close()
  await expect.poll(() => phone.sent('/erp/admin/BX_ReimburseApply_Deletefile2')).toHaveLength(1)

  // Each step names the button to press and the one that must take its place. Waiting for the
  // latter keeps the next round from acting on the former state.
  for (const [action, next] of [
    ['审核', '生效'],
    ['生效', '撤销'],
  ] as const) {
    await button(page, action).click()
    await page.getByText(`确认要${action}合同`).waitFor()
    await button(page, '确定').click()
    await page.getByText(action + '成功!').waitFor()
    await button(page, next).waitFor()
  }
  await page.goBack()
  await tab(page, '已结案').click()
  await page.getByText(code).waitFor()
})

/** The rows of the inbox are drawn as they come near. */
const scrollTo = (row: Locator) =>
  expect
    .poll(async () => {
      // Going to the last card drawn so far brings the next ones, until the row wanted is among
      // them or the poll gives up.
      await cards(row.page()).last().scrollIntoViewIfNeeded()
      return row.count()
    })
    .toBeGreaterThan(0)

it('looks at the photos of a claim in the inbox of all kinds, and decides on it there', async () => {
  const page = await phone.openAsKeeper('#/approve/PHSynthesis')
  const claim = cards(page, '报销申请').first()
  await scrollTo(claim)
  // Noted now, as the claim will have left the list by the time it is needed.
  const code = await numberIn(claim)
  await claim.click()
  await tab(page, '电子发票').click()
  await page.getByLabel('图片2').click()
  const viewer = page.getByRole('dialog', { name: '图片' })
  await viewer.getByText(/^2\/\d$/).waitFor()
  await page.goBack()
  // Going back closes the viewer alone; the claim stays open under it.
  await viewer.waitFor({ state: 'detached' })

  // Meanwhile the claim has been recalled, and handed in with other photos.
  const photos = page.locator('.photos li')
  const before = await photos.count()
  const path = '/erp/PHReimburseApply/getOne'
  // Repeats the page's own request outside the browser to get a genuine answer, takes the first
  // photo out of it and has the page served with that from now on.
  const [asked] = await phone.sent(path)
  const told = await fetch(new URL(path, phone.address), { method: 'POST', body: JSON.stringify(asked) })
  const answer = (await told.json()) as { data: { ImageMarkingTable: object[] } }
  answer.data.ImageMarkingTable.shift()
  await phone.trouble(path, { answer })
  // The first try does not decide yet: it tells that the rows have changed and, once confirmed,
  // shows the claim with one photo less. The decision takes a second try.
  await button(page, '审批').click()
  await page.getByText('电子发票行数').waitFor()
  await button(page, '确定').click()
  await expect.poll(() => photos.count()).toBe(before - 1)

  await button(page, '审批').click()
  await button(page, '确定').click()
  await page.getByText('审批完成!', { exact: true }).waitFor()
  await page.goBack()
  // Without a card in sight, a list still empty would pass for one that has lost the claim.
  await cards(page).first().waitFor()
  await expect.poll(() => page.getByText(code).count()).toBe(0)
})

it('decides on documents of three kinds at once, and names the one that is refused', async () => {
  const page = await phone.openAsKeeper('#/approve/PHSynthesis')
  const answer = { code: 500, message: '借款额度已用完' }
  await phone.trouble('/erp/PHLoanApply/approval', { answer, times: 1 })
  // Each kind counts its documents by itself: these three have the same id.
  const ticks = ['FKSQ', 'JKSQ', 'FYBX'].map(prefix => page.getByLabel(new RegExp(`^${prefix}\\d+0016$`)))
  const [payment, loan, claim] = ticks as [Locator, Locator, Locator]
  for (const tick of ticks) {
    await scrollTo(tick)
    await tick.check()
  }
  expect(await cards(page, '2026年度备货').getByText('项目名称').count(), 'a name needs no label').toBe(0)
  await button(page, '审批').click()
  await button(page, '确定').click()
  // Those that passed are named first and the refused one last, though the loan was ticked second.
  await page.getByText(/^FKSQ\d+审批完成!\s+FYBX\d+审批完成!\s+JKSQ\d+：借款额度已用完$/).waitFor()
  await button(page, '确定').last().click()
  await button(page, '关闭').click()
  // The refused loan stays ticked. This wait has to come before the counts below, which look only
  // once.
  await page.getByText('已选 1').waitFor()
  expect([await payment.count(), await loan.isChecked(), await claim.count()]).toEqual([0, true, 0])
  // The same id goes to three addresses, so a document is known only by its kind and id together.
  for (const kind of ['PayingApply', 'LoanApply', 'ClaimingExpense'])
    expect(await phone.sent(`/erp/PH${kind}/approval`)).toMatchObject([{ id: '10016', IsPass: 1 }])
})

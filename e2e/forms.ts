import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/** Starts the app anew at a page, so that nothing of the pages before is found there. */
export async function goTo(page: Page, path: string) {
  const { origin } = new URL(page.url())
  async function start() {
    await page.goto('about:blank')
    await page.goto(`${origin}/#/${path}`)
  }
  // A form that closes itself may just be going back, and any navigation ends the one before it.
  const started = () =>
    start()
      .then(() => true)
      .catch(() => false)
  await expect.poll(started, { timeout: 10_000, interval: 200 }).toBe(true)
}

/** Fills a field from its short list. */
export async function choose(page: Page, field: string, choice: string) {
  await page.getByRole('button', { name: field }).click()
  await page.getByRole('dialog').getByText(choice, { exact: true }).click()
}

/** Fills a field from its picker page. */
export async function pick(page: Page, field: string, name: string) {
  await page.getByRole('button', { name: field }).click()
  await page.getByRole('radio', { name }).check()
  await button(page, '完成(1)').click()
}

/** Puts some goods on the bill. */
export async function addGoods(page: Page, name: string) {
  await button(page, '添加货品').click()
  await page.getByText(name).first().click()
  await button(page, '确定(1)').click()
}

export async function save(page: Page, done = '创建成功!') {
  await button(page, '保存').click()
  await page.getByText(done).last().waitFor()
}

/** Whether the user can type into a field now. */
export const takesTyping = (field: Locator) =>
  field.evaluate(it => {
    it.focus()
    return it === document.activeElement
  })

/** Waits until the middle of something can be seen and tapped. */
export const inSight = (it: Locator) =>
  expect
    .poll(() =>
      it.evaluate(it => {
        const { x, y, width, height } = it.getBoundingClientRect()
        return it.contains(document.elementFromPoint(x + width / 2, y + height / 2))
      }),
    )
    .toBe(true)

/** A save from the end of a form is refused: it says why, and brings the field that it lacks into sight, marked. */
export async function refused(page: Page, reason: string, field: string) {
  const form = page.locator('.page-body:visible')
  await form.evaluate(it => it.scrollTo(0, it.scrollHeight))
  await button(page, '保存').click()
  await page.getByText(reason).last().waitFor()
  const lacking = page.locator('.wrong', { hasText: field })
  await inSight(lacking)
  const colours = await lacking.evaluate(it =>
    [it, ...it.children].map(part => getComputedStyle(part).backgroundColor),
  )
  expect(colours).toContain('rgb(253, 236, 236)')
}

/** The number at the head of a document's row; where the row is about nothing else, it stands out. */
export const numberIn = async (row: Locator) =>
  (await row.locator('.row-number:not(:empty), .row-about strong').first().textContent())!

/** Opens the newest bill of a list, which has these goods, and gives its number. */
export async function openNewest(page: Page, goods: string) {
  const newest = page.locator('.row-card').first()
  const code = await numberIn(newest)
  await newest.click()
  await page.getByText(goods).first().waitFor()
  return code
}

/** Does something to the open bill that is asked about first. */
export async function decide(page: Page, decision: '提交' | '撤回' | '删除', code: string, called = '申请') {
  await button(page, decision).click()
  await page.getByText(`确认要${decision}${called}${code}吗？`).waitFor()
  await button(page, '确定').click()
  await page
    .getByText(decision + '成功!')
    .last()
    .waitFor()
}

import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/** The page in front; those that it covers stay in the document. */
export const top = (page: Page) => page.locator('.window:not(.covered)')

/** The documents that the list in front shows. */
export const cards = (page: Page, hasText?: string) => top(page).locator('.row-card', { hasText })

/** The lines of the form in front. */
export const lines = (page: Page, hasText?: string) => top(page).locator('.form-line', { hasText })

/** A tab of the page in front. */
export const tab = (page: Page, name: string) => top(page).getByRole('navigation').getByText(name)

/** An address with what the page before hands over. */
export const withInfo = (path: string, info: object) =>
  `${path}?info=${encodeURIComponent(JSON.stringify(info))}`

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

/** Fills a date with the one that the wheels offer. */
export async function today(page: Page, field: string) {
  await button(page, new RegExp('^' + field)).click()
  await page.locator('.wheels').waitFor()
  await button(page, '确定').click()
}

/** Puts some goods on the bill. */
export async function addGoods(page: Page, name: string) {
  await button(page, '选择货品').click()
  await page.getByText(name).first().click()
  await button(page, '确定(1)').click()
}

export async function save(page: Page, done = '创建成功!') {
  await button(page, '保存').click()
  // A refusal names its reason here.
  const told = new Set<string>()
  const hear = async () => {
    for (const text of await page.locator('.tip-toasts p, .tip-text').allTextContents()) told.add(text)
    return [...told].join('\n')
  }
  await expect.poll(hear).toContain(done)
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

/** Saves from the end of a form, where its user has arrived who fills it in. */
export async function saveFromTheEnd(page: Page) {
  await page.locator('.page-body:visible').evaluate(it => it.scrollTo(0, it.scrollHeight))
  await button(page, '保存').click()
}

/** A save is refused: it says why, and brings the field that it lacks into sight, marked. */
export async function refused(page: Page, reason: string, field: string) {
  await saveFromTheEnd(page)
  await page.getByText(reason).last().waitFor()
  const lacking = page.locator('.wrong', { hasText: field })
  await inSight(lacking)
  const colours = await lacking.evaluate(it =>
    [it, ...it.children].map(part => getComputedStyle(part).backgroundColor),
  )
  expect(colours).toContain('rgb(253, 236, 236)')
}

/** Where a document's row says which one it is. */
const headOf = (row: Locator) => row.locator('.row-number:not(:empty), .row-about strong').first()

/** The number of a document in a list, without the name of its kind. */
export const numberIn = async (row: Locator) => /\w+$/.exec((await headOf(row).textContent())!.trim())![0]

/** Opens the newest bill of the list in front, which tells this, and gives its number. */
export async function openNewest(page: Page, tells?: string) {
  const newest = cards(page).first()
  const code = await numberIn(newest)
  await headOf(newest).click()
  if (tells) await top(page).getByText(tells).first().waitFor()
  return code
}

/** All that the open bill says at its head, 更多 included. */
export async function headOfBill(page: Page) {
  const head = top(page).locator('.bill-head')
  await head.getByText('更多').click()
  return head.innerText()
}

/** The numbers of the first two documents of the list in front that are about the same people. */
export async function twoOfOne(page: Page) {
  await cards(page).first().waitFor()
  const people = await cards(page).locator('.row-about strong').allTextContents()
  const ofOne = cards(
    page,
    people.find((one, place) => people.indexOf(one) < place),
  )
  return [await numberIn(ofOne.first()), await numberIn(ofOne.nth(1))]
}

/** Begins a bill of documents that wait for one. */
export async function cite(page: Page, ...documents: string[]) {
  for (const document of documents) await cards(page, document).first().locator('.tick').check()
  await button(page, '创建').click()
}

/** The list of documents that wait for a bill is back, and does not offer this one again. */
export async function usedUp(page: Page, document: string) {
  await button(page, '创建').waitFor()
  await expect.poll(() => page.getByText(document).count()).toBe(0)
}

/** The goods that the list of documents that wait for a bill still offers of one. */
export async function goodsLeft(page: Page, document: string) {
  const row = cards(page, document)
  await row.getByRole('button', { name: '货品', exact: true }).click()
  await row.locator('.sub-lines li').first().waitFor()
  return row.locator('.sub-lines li').allTextContents()
}

/** Does something to the open bill that is asked about first. */
export async function decide(
  page: Page,
  decision: string,
  code: string,
  called = '申请',
  done = decision + '成功!',
) {
  await button(page, decision).click()
  await page.getByText(`确认要${decision}${called}${code}吗？`).waitFor()
  await button(page, '确定').click()
  await page.getByText(done).last().waitFor()
}

/** Two people look over the newest bill of the list in front, the second of them in the next tab. */
export async function review(page: Page) {
  const code = await openNewest(page)
  await decide(page, '审核', code)
  await tab(page, '待复审').click()
  await cards(page, code).click()
  await decide(page, '复审', code, '申请', '复审完成!')
  return code
}

/** Goes through an entrance of a module that tells how many documents wait behind it. */
export const enter = (page: Page, entrance: string) =>
  button(page, new RegExp(`^${entrance}\\D*\\d+$`)).click()

/** The lines that a bill was sent with. */
export const linesOf = (sent?: Record<string, unknown>) =>
  (JSON.parse(String(sent?.SubTable)) as { data: Record<string, string>[] }).data

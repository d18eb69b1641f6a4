/*
 * Checks on a small phone screen that enlarged letters cut no figure and that unfolded parts come
 * into sight. The first cases open a list, enlarge the root font, and look for cut figures in the
 * list, in the opened bill and, where it can be changed, in its form. The others tap an unfolding
 * button at the lower edge and look for the last text beneath it.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { button, cards, inSight } from './forms.ts'
import { phones, small } from './phone.ts'

const phone = phones()

/** Codes, dates and figures that stand in two lines or beyond the screen, and those wider than their fields. */
const cutFigures = (page: Page) =>
  page.evaluate(() => {
    const cut: string[] = []
    const texts = document.createTreeWalker(document.querySelector('#app')!, NodeFilter.SHOW_TEXT)
    const place = document.createRange()
    while (texts.nextNode()) {
      const text = texts.currentNode as Text
      if (text.parentElement!.closest('.tabs, .long-text')) continue
      // At least two digits or marks must follow the first digit, so 12.5 is measured and 12 is
      // not.
      for (const { 0: figure, index } of text.data.matchAll(/[A-Z]*\d[\d.,:-]{2,}/g)) {
        place.setStart(text, index)
        place.setEnd(text, index + figure.length)
        // Text broken over two lines has a rectangle for each; hidden text has none, and is passed
        // over.
        const [first, more] = place.getClientRects()
        if (more || (first && first.right > innerWidth)) cut.push(figure)
      }
    }
    // What stands in an input is no text node, so it is measured by itself.
    for (const field of document.querySelectorAll<HTMLInputElement>('[inputmode=decimal]'))
      if (field.scrollWidth > field.clientWidth) cut.push(field.value)
    return cut
  })

it.each([
  'Sell/XSSellOrder',
  'Contract/LCBuyContract',
  'Trustee/NKDelegateDeliver',
  'Production/SCSingleYielding',
])(
  'shows every figure of %s whole, and its first line at once, with letters enlarged by a third',
  async path => {
    const page = await phone.openAsKeeper('#/' + path, small)
    await page.evaluate(() => {
      const { style } = document.documentElement
      // A root size of 16px becomes 20.8px.
      style.fontSize = 1.3 * parseFloat(getComputedStyle(document.documentElement).fontSize) + 'px'
    })
    await cards(page).first().waitFor()
    expect(await cutFigures(page)).toEqual([])
    await cards(page).first().click()
    await inSight(page.locator('.block:not(.bill-head)').locator('strong, dt').first())
    expect(await cutFigures(page)).toEqual([])
    // A bill that offers no change has no form to look at.
    if (!(await button(page, '修改').count())) return
    await button(page, '修改').click()
    await page.locator('.form:not([inert])').waitFor()
    expect(await cutFigures(page)).toEqual([])
  },
)

it.each([
  ['Accounts/HPPayment', '更多', '业务单元'],
  ['Sell/XSQuoteCreate', '联系信息', 'Email'],
])('brings into sight what is unfolded at the lower edge of %s', async (path, unfolds, last) => {
  const page = await phone.openAsKeeper('#/' + path, small)
  const tapped = button(page, unfolds).last()
  await tapped.evaluate(it => it.scrollIntoView({ block: 'end' }))
  await tapped.click()
  const unfolded = page.locator('article, section', { has: page.locator('[aria-expanded=true]') })
  await inSight(unfolded.getByText(last))
})

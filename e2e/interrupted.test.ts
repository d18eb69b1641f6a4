/*
 * Checks what becomes of a form when a save is cut off, the app is closed, another tab steps in or
 * the login disappears. phone.trouble delays or breaks chosen requests, and phone.sent counts what
 * really went out, which is how a bill booked twice would show. Reloads stand for closing the app,
 * while new pages and frames of the same context stand for other tabs, as they share its storage.
 * Goods lines come back after a reload but header fields do not, so many tests fill the header
 * again before they save.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { listed } from './documents.ts'
import {
  addGoods,
  button,
  cards,
  choose,
  goTo,
  lines,
  linesOf,
  numberIn,
  pick,
  save,
  tab,
  today,
  withInfo,
} from './forms.ts'
import { fillLogin } from './login.ts'
import { phones } from './phone.ts'
import { photo } from './photos.ts'

const phone = phones()

/**
 * Shown on the form after a reload, and again in the dialog that 保存 opens while the doubt lasts.
 */
const DOUBT = '单据可能已经保存'

/** The app is closed after 保存 has been tapped and before the answer is there, and opened again. */
async function closeInTheMiddle(page: Page, insert: string) {
  // Three seconds leave room to reload before the answer; only one request is held, so a later
  // save is answered normally.
  await phone.trouble(insert, { delay: 3000, times: 1 })
  await button(page, '保存').click()
  // The reload must wait until the request has left, or there might be no save to be in doubt
  // about. Expecting exactly one means that the test may not have sent this insert before.
  await expect.poll(() => phone.sent(insert)).toHaveLength(1)
  await page.reload()
  await page.getByText(DOUBT).waitFor()
}

async function thinkBetter(page: Page) {
  // The form has to be filled in by now; cancelling must leave the number of inserts as it was.
  await button(page, '保存').click()
  await page.getByRole('dialog').getByText(DOUBT).waitFor()
  await button(page, '取消').click()
}

async function fillHeader(page: Page) {
  await pick(page, '经办人', '丁小军')
  await choose(page, '调出仓库', '成品库')
  await choose(page, '调入仓库', '半成品库')
  await choose(page, '业务类型', '仓间调出')
}

/** A bill that only has to be saved. */
async function fillMoveOut(page: Page) {
  await fillHeader(page)
  await addGoods(page, '轴承')
  // The label is looked for on the whole page, which works as long as there is a single line.
  await page.getByLabel('数量').fill('4')
}

// Before the walks that leave a save under way: its bill would join the list later.
it('books once what is sent again because the connection broke after the server had booked, and says so', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKMoveOut')
  const before = await numberIn(cards(page).first())
  await goTo(page, 'Trustee/NKMoveOutCreate')
  await fillMoveOut(page)
  // The server books, but its answer is lost, so the app has to send the same bill again.
  await phone.trouble('/erp/NKMoveOut/Insert', { cut: 'done', times: 1 })
  await save(page)
  await goTo(page, 'Trustee/NKMoveOut')
  await cards(page).nth(1).waitFor()
  expect(await numberIn(cards(page).first())).not.toBe(before)
  // The former first bill is now exactly second: one new bill came in. Had both requests been
  // booked, it would be third.
  expect(await numberIn(cards(page).nth(1))).toBe(before)
})

it('asks whoever comes back to a bill that was being saved when the app was closed', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKMoveOutCreate')
  await fillMoveOut(page)
  await closeInTheMiddle(page, '/erp/NKMoveOut/Insert')
  await fillHeader(page)
  await thinkBetter(page)
  expect(await phone.sent('/erp/NKMoveOut/Insert')).toHaveLength(1)
})

it('asks so also where no lines are kept, until the next save has an answer', async () => {
  const { CustomerID } = listed('/CRCustomer/getList')[0]!
  const address = withInfo('#/Sell/CRCustomerPersonCreate', { CustomerID })
  const page = await phone.openAsKeeper(address)
  const name = page.getByRole('textbox', { name: '联系人', exact: true })
  await name.fill('储明远')
  await closeInTheMiddle(page, '/erp/CRCustomerPerson/Insert')
  // A plain field is not kept over the reload, so the name is typed again.
  await name.fill('储明远')
  await thinkBetter(page)
  await button(page, '保存').click()
  // Unlike 取消, this sends the form again, and the answer to it settles the doubt.
  await button(page, '列表中没有，保存').click()
  await page.getByText('新增完成!').last().waitFor()
  // Going by way of a blank page loads the app anew; a change after the # alone would keep the
  // running one.
  await page.goto('about:blank')
  await page.goto(phone.address + address)
  // The form has to stand before the doubt is counted, as count() does not wait.
  await name.waitFor()
  expect(await page.getByText(DOUBT).count()).toBe(0)
})

/** What browsers may do of what stands on the disk. */
const disks = {
  'as it is': undefined,
  'that is missing': () => Object.defineProperty(window, 'indexedDB', { value: undefined }),
  'that never answers': () => (indexedDB.open = () => ({}) as IDBOpenDBRequest),
}

it.each(Object.entries(disks))(
  'finds again what was typed last before the app was closed, and asks about a save, on a disk %s',
  async (_, disk) => {
    const page = await phone.openAsKeeper()
    // An init script runs only in documents loaded after it is added, hence the blank page and the
    // new start.
    if (disk) await page.addInitScript(disk)
    await page.goto('about:blank')
    await page.goto(phone.address + '#/Trustee/NKMoveOutCreate')
    await fillMoveOut(page)
    // The reload follows at once, without a pause for writing things down; finding 4 instead of 7
    // would mean that the last change was lost.
    await page.getByLabel('数量').fill('7')
    await page.reload()
    await page.getByText('上次没有保存的1行').waitFor()
    expect(await page.getByLabel('数量').inputValue()).toBe('7')
    await fillHeader(page)
    await closeInTheMiddle(page, '/erp/NKMoveOut/Insert')
    await fillHeader(page)
    await button(page, '保存').click()
    // Here the user goes on instead of cancelling, so the bill is booked and its goods must not
    // return after the next reload.
    await button(page, '列表中没有，保存').click()
    await page.getByText('创建成功!').last().waitFor()
    await page.reload()
    await page.getByText('选择货品').waitFor()
    expect(await lines(page).count()).toBe(0)
  },
)

it('tells at the next start that photos were still on their way when the app was closed, and says nothing before', async () => {
  const { ReimburseApplyMainID: id, ReimburseApplyCode: code } = listed(
    '/admin/BX_ReimburseApply_QueryCondition',
    {
      ApplyStatusCode: '01',
    },
  )[0]!
  const page = await phone.openAsKeeper('#/' + withInfo('reimburse/BXReimburseApplyUpdate', { id }))
  const asked = page.waitForEvent('filechooser')
  await button(page, '从手机相册选择').click()
  await (await asked).setFiles([await photo(page, { name: 'receipt.jpg', width: 400, height: 300 })])
  const upload = '/erp/admin/BX_ReimburseApply_UpPhoto2'
  // No limit of times: whatever is uploaded hangs for 20 seconds, far longer than the two-second
  // check below.
  await phone.trouble(upload, { delay: 20_000 })
  await button(page, '保存').click()
  await expect.poll(() => phone.sent(upload)).toHaveLength(1)

  const tab = await page.context().newPage()
  await tab.goto(phone.address)
  // Absence cannot be waited for, so the app gets two seconds in which it might speak up wrongly.
  await tab.waitForTimeout(2000)
  expect(await tab.getByRole('dialog').count()).toBe(0)
  // With this page its upload ends too, and the tab's next start has something to tell.
  await page.close()
  await tab.reload()
  await tab.getByText(`报销申请『修改』${String(code)}：单据保存成功！图片还没有全部上传`).waitFor()
})

/** Opens the page in another tab; the goods are there, too. */
async function openTab(page: Page) {
  // Goods are written down when somebody pauses.
  await page.waitForTimeout(500)
  const tab = await page.context().newPage()
  await tab.goto(page.url())
  await lines(tab).waitFor()
  return tab
}

/** The goods are elsewhere now, and whoever comes back to them reads why. */
async function gone(page: Page) {
  // The dialog comes first: once it is there the lines must already be gone.
  await page.getByRole('dialog').getByText('已在其他窗口中').waitFor()
  expect(await lines(page).count()).toBe(0)
}

it('books goods once that another tab has taken over', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKMoveOutCreate')
  await fillMoveOut(page)
  const tab = await openTab(page)
  await gone(page)
  await fillHeader(tab)
  await save(tab)
  await button(page, '确定').click()
  // The header here is still filled in, but the goods are gone, so the save is refused and the
  // single insert is the other tab's.
  await button(page, '保存').click()
  await page.getByText('请填写').waitFor()
  expect(await phone.sent('/erp/NKMoveOut/Insert')).toHaveLength(1)
})

it('books no goods that another tab has booked while this one was still waiting for their prices', async () => {
  const page = await phone.openAsKeeper('#/Sell/XSQuoteCreate')
  async function fillQuote(page: Page) {
    await pick(page, '客户', '青岛海瀚纺织机械有限公司')
    await choose(page, '业务单元', '减速机事业部')
    await choose(page, '销售类型', '国内销售')
    await choose(page, '提货方式', '客户自提')
    await today(page, '有效期限')
  }
  await fillQuote(page)
  // Holds the first page's query for eight seconds, while the second tab fills in and saves the
  // same goods.
  await phone.trouble('/erp/XSQuote/RecentQuery', { delay: 8000, times: 1 })
  await addGoods(page, '行星减速机')
  await lines(page).getByLabel('数量').fill('5')
  await lines(page).getByLabel('交货期').fill('15')
  // This save is tapped with the query still unanswered, and must not go out once the goods have
  // been taken over.
  await button(page, '保存').click()
  const tab = await openTab(page)
  await fillQuote(tab)
  await save(tab)
  await gone(page)
  expect(await phone.sent('/erp/XSQuote/Insert')).toHaveLength(1)
})

it('has goods gone in another tab that were being saved when it took them over', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKMoveOutCreate')
  await fillMoveOut(page)
  await phone.trouble('/erp/NKMoveOut/Insert', { delay: 3000, times: 1 })
  await button(page, '保存').click()
  const tab = await openTab(page)
  await tab.getByText(DOUBT).waitFor()
  // The save under way belongs to the first page and still succeeds there; the tab that took the
  // goods over has to give them up.
  await page.getByText('创建成功!').last().waitFor()
  await gone(tab)
  // The page that saved is not told that its goods are elsewhere, and the tab no longer doubts a
  // save that has been answered.
  expect([await page.getByRole('dialog').count(), await tab.getByText(DOUBT).count()]).toEqual([0, 0])
})

it('brings no goods back that another tab has booked while this one was asleep', async () => {
  const page = await phone.openAsKeeper()
  // Who sleeps hears nothing of other tabs.
  await page.addInitScript(() => addEventListener('storage', event => event.stopImmediatePropagation()))
  await page.goto('about:blank')
  await page.goto(phone.address + '#/Trustee/NKMoveOutCreate')
  await fillMoveOut(page)
  const tab = await openTab(page)
  await fillHeader(tab)
  await save(tab)
  // The sleeping page still shows the line and changes it; that must not write the booked goods
  // back into the store.
  await page.getByLabel('数量').fill('5')
  await page.reload()
  await button(page, '选择货品').waitFor()
  expect(await lines(page).count()).toBe(0)
})

it('loses nothing that somebody has entered by a gesture, another address or a reload', async () => {
  const page = await phone.openAsKeeper('#/Sell/XSSellOrderCreate')
  await addGoods(page, '轴承')
  await page.getByLabel('数量').fill('4')
  // Lines are kept, so nobody need be asked.
  await page.reload()
  await page.getByText('上次没有保存的1行').waitFor()
  expect(await page.getByLabel('数量').inputValue()).toBe('4')

  // A header field is not kept as lines are, so from here on leaving would lose something and has
  // to be asked about.
  await choose(page, '提货方式', '客户自提')
  const typeAddress = () => page.evaluate(() => (location.hash = '#/Sell/XSSellOrder'))
  for (const leave of [() => page.goBack(), typeAddress]) {
    await leave()
    await page.getByText('填写的内容还没有保存').waitFor()
    await button(page, '否').click()
    // Going back or typing an address has already changed the hash by the time the question
    // appears; 否 has to restore it.
    await expect.poll(() => page.evaluate(() => location.hash)).toContain('XSSellOrderCreate')
  }
  const mayClose = () => {
    // A cancelable event made by hand: dispatchEvent gives false if a listener prevented it, which
    // is how a page makes the browser ask before closing.
    const closing = document.createEvent('BeforeUnloadEvent')
    closing.initEvent('beforeunload', false, true)
    return dispatchEvent(closing)
  }
  expect(await page.evaluate(mayClose), 'the browser asks in its own words').toBe(false)
  await page.goBack()
  await button(page, '是').click()
  await page.locator('.shell-bar').getByText('首页').waitFor()
  expect(await page.evaluate(mayClose)).toBe(true)
})

/** Another tab logs somebody in; a frame shares the phone's store with the page as a tab does. */
const logInElsewhere = (page: Page, user: object, heard = true) =>
  page.evaluate(
    ([user, heard]) => {
      // A storage event reaches other documents but not the one that writes. Writing through a
      // frame therefore lets the page hear of the login, and writing through its own window leaves
      // it unaware.
      const tab = heard ? document.body.appendChild(document.createElement('iframe')).contentWindow! : window
      for (const [key, value] of Object.entries(user))
        tab.localStorage.setItem('baseStorageDate/' + key, JSON.stringify(value))
    },
    [user, heard] as const,
  )

it('takes no tap for somebody who has logged in in another tab, and starts anew for them', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKStockIn')
  await cards(page).first().click()
  await button(page, '提交').click()
  // The tap comes before the page has heard of it.
  await logInElsewhere(page, { username: 'U0003', Name: '李建国' }, false)
  // The question was opened by one user and is confirmed under another's login, so no Check may be
  // sent.
  await button(page, '确定').click()
  await button(page, '我的').click()
  await page.getByText('李建国').waitFor()
  expect(await phone.sent('/erp/NKStockIn/Check')).toEqual([])

  await button(page, '设置').click()
  // This time the page hears of the change, and has to switch without a tap on anything being
  // refused first.
  await logInElsewhere(page, { username: 'U0012', Name: '王芳' })
  await button(page, '我的').click()
  await page.getByText('王芳').waitFor()
})

/** All that the phone has kept is cleared; gives who was logged in. */
const clearPhone = (page: Page) =>
  page.evaluate(() => {
    // Read before the clearing, which leaves nothing to read.
    const login = Object.entries(localStorage).filter(([key]) => key.startsWith('baseStorageDate/'))
    document.body.appendChild(document.createElement('iframe')).contentWindow!.localStorage.clear()
    // Gives the shape that logInElsewhere takes: baseStorageDate/username becomes username, with
    // its value parsed.
    return Object.fromEntries(login.map(([key, text]) => [key.split('/')[1], JSON.parse(String(text))]))
  })

it('saves a form as it was once its user has logged in again above it', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKMoveOutCreate')
  await fillMoveOut(page)
  await clearPhone(page)
  await button(page, '保存').click()
  await page.getByText('登录信息已被清除').waitFor()
  await fillLogin(page, 'HX', 'wang', '123456')
  // The form has to be back with its contents, as nothing is filled in again before the save.
  await button(page, '选择货品').waitFor()
  await save(page)
  expect(linesOf((await phone.sent('/erp/NKMoveOut/Insert')).at(-1))).toHaveLength(1)
})

it('leaves a form to be read when all that the phone kept has been cleared, and says why it cannot be saved', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKMoveOutCreate')
  await fillMoveOut(page)
  await clearPhone(page)
  await button(page, '保存').click()
  await page.getByText('登录信息已被清除').waitFor()
  await button(page, '返回').click()
  expect(await page.getByLabel('数量').inputValue()).toBe('4')
  // Leaving still asks about the unsaved form, even with nobody logged in.
  await page.goBack()
  await button(page, '是').click()
  await page.getByText('立即体验').waitFor()
})

it('leaves a list and a document to be read by whoever goes back from the login, and asks again once they are in', async () => {
  const page = await phone.openAsKeeper('#/approve/PHBuyOrder')
  // Both taps need something new from the server: the first another tab of the list, the second a
  // document. The locators are looked up when tapped, so the card is one from the tab chosen
  // before.
  for (const asked of [tab(page, '审批中'), cards(page).first()]) {
    await cards(page).first().waitFor()
    await clearPhone(page)
    await asked.click()
    await page.getByLabel('密码').waitFor()
    await button(page, '返回').click()
    // Back from the login the page stays readable; 重试 asks again, which leads to the login once
    // more.
    await button(page, '重试').click()
    await fillLogin(page, 'HX', 'wang', '123456')
  }
  await button(page, '撤回').waitFor()
})

it('saves a form that was left to be read once its user has logged in again in another tab', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKMoveOutCreate')
  await fillMoveOut(page)
  // The login is taken out and put back by frames, so the page hears of both and its form is saved
  // without the login page being filled in.
  await logInElsewhere(page, await clearPhone(page))
  await save(page)
  const [sent] = await phone.sent('/erp/NKMoveOut/Insert')
  expect(linesOf(sent)).toHaveLength(1)
})

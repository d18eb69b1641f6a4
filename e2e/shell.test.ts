/*
 * Checks what surrounds the single bills: guide, login, menu, dialogs, sheets, waiting signs, and
 * the loading of pages. The tests open a page through phones, let phone.trouble delay, cut or
 * replace a server's answer, and read phone.sent to see what was asked. Checks that something is
 * absent mostly follow a wait for something present, since a count or a text is read at once.
 * Several tests depend on exact timing or screen positions, so their pauses and sizes are part of
 * what they test.
 */
import { describe, expect, it } from 'vitest'
import type { Locator, Page } from 'playwright-core'
import { button, cards, goTo, top, withInfo } from './forms.ts'
import { fillLogin, logIn } from './login'
import { phones, small } from './phone'

const phone = phones()

/**
 * Matches part of a text and takes the first hit, so it passes when the words stand in several
 * places. It fails by running out of time.
 */
const says = (page: Page, text: string) => page.getByText(text).first().waitFor()
/**
 * Puts the whole of localStorage into one string, so that a search covers each key and value.
 */
const stored = (page: Page) => page.evaluate(() => JSON.stringify(localStorage))
const entrances = (page: Page) => page.locator('.entrances button:visible')

/**
 * Needs the home page with its modules in sight. Returning only after an entrance is visible lets
 * callers click or count at once.
 */
async function openModule(page: Page) {
  await page.locator('.home-modules button').first().click()
  await entrances(page).first().waitFor()
}

it('leads a new user from the guide to the menu of the demo firm', async () => {
  const page = await phone.open()
  await says(page, '扫一扫，货就入账')
  await button(page, '立即体验').click()
  await says(page, '江苏恒信精密机械有限公司')
  await openModule(page)
  // After a reload nothing is left in memory, so the module has to be found again from the
  // address, which carries it in info.
  await page.reload()
  await entrances(page).first().waitFor()
  expect(page.url()).toContain('#/index/OldtwoHome?info=')
})

it('says who refuses a login and why, and keeps what was typed', async () => {
  const page = await phone.open()
  await button(page, '跳过').click()
  // A password of one space counts as none, and the form must ask for it.
  await fillLogin(page, 'HX', 'wang', ' ')
  await says(page, '请输入密码')
  await fillLogin(page, 'HX', 'wang', 'wrong')
  await says(page, '用户名或密码错误')
  // The answer explains itself in two fields, data and message, and both texts must reach the
  // user.
  await phone.trouble('/erp/doLogin', { answer: { code: 500, data: '账号已停用', message: '登录失败' } })
  await fillLogin(page, 'HX', 'wang', '123456')
  await says(page, '账号已停用')
  await says(page, '登录失败')
  expect(await page.getByLabel('用户名').inputValue()).toBe('wang')
  await page.reload()
  expect(await page.getByLabel('用户名').count(), 'the guide has been left').toBe(1)
})

it('opens the page of an address after the login, and keeps nothing after the log-out', async () => {
  // The address asks for a page that needs a login. After logging in, the user must land there and
  // not on the home page.
  const page = await phone.open('#/my/set')
  await logIn(page)
  await button(page, '修改密码').waitFor()
  await page.goBack()
  await button(page, '我的').click()
  await says(page, '王芳')
  // Looks for the typed password in the store while the user is still logged in.
  expect(await stored(page)).not.toContain('123456')

  await button(page, '退出登录').click()
  // Answering no must leave the user logged in; otherwise the button for logging out would be gone
  // on the next line.
  await button(page, '否').click()
  await button(page, '退出登录').click()
  await button(page, '是').click()
  await button(page, '登录').waitFor()
  expect(await page.getByLabel('用户名').inputValue()).toBe('wang')
  expect(await page.locator('body').innerText()).not.toContain('王芳')
  // Going forward could bring back a page of the former user. A failing navigation is ignored,
  // because what counts is that the login is shown afterwards.
  await page.goForward().catch(() => {})
  await button(page, '登录').waitFor()

  // A second user on the same page must see their own name, not one kept from the first.
  await logIn(page, 'li')
  await button(page, '我的').click()
  await says(page, '李建国')
})

it('shows nothing that a link says as words of its own', async () => {
  // The same words are put under several keys of info, so a page that prints one of them as its
  // title, version or barcode is caught.
  const words = '请致电财务'
  const page = await phone.openAsKeeper('#/main')
  for (const [path, shown] of [
    ['index/OldtwoHome', '添加常用'],
    ['index/twoHomeEdit', '选择要加入常用功能的入口'],
    ['system/appUpdate', '当前版本'],
    ['refer/DeptRef', '首页'],
    ['kit/saomaDel', '移除条码'],
  ] as const) {
    await goTo(
      page,
      withInfo(path, { MenuModuleName: words, Version: words, title: words, BasicBarcodeArr: [words] }),
    )
    // Waiting for the page's own text comes first. The check below reads the body once, and an
    // empty page would pass it.
    await top(page).getByText(shown).first().waitFor()
    expect(await page.locator('body').innerText(), path).not.toContain(words)
  }
})

it('changes the password, with which the next login works', async () => {
  const page = await phone.open('#/my/setPwd')
  await logIn(page, 'li')
  // Fills the three password fields in their order on the page: old, new, and new again.
  const type = async (old: string, next: string, again: string) => {
    const fields = page.locator('.password input[type=password]')
    for (const [place, text] of [old, next, again].entries()) await fields.nth(place).fill(text)
    await button(page, '确定').click()
  }
  // Two refusals come before the success. Neither may change anything, since the third attempt
  // still gives 123456 as the old password.
  await type('123456', '654321', '654322')
  await says(page, '两次密码不相同请重新输入')
  await type('111111', '654321', '654321')
  await says(page, '原密码不正确')
  await type('123456', '654321', '654321')
  await says(page, '修改成功请重新登录！')
  // The old password must fail before the new one is tried; success with the new one alone would
  // not show that the old one has ended.
  await fillLogin(page, 'HX', 'li', '123456')
  await says(page, '用户名或密码错误')
  await logIn(page, 'li', '654321')
})

describe('the menu', () => {
  it('comes from the store at once, then from the server', async () => {
    const page = await phone.openAsKeeper('#/main')
    // This first visit fills the store. The trouble is set up afterwards, so that it meets the
    // second visit.
    await openModule(page)
    await page.goBack()
    await phone.trouble('/erp/getMenuList', {
      delay: 1500,
      answer: {
        code: 200,
        data: [
          {
            MenuModuleID: '1',
            MenuModuleName: '新',
            subData: [
              { MenuEntranceID: '1', MenuEntranceName: '新的入口<b>', MenuPage: 'x' },
              { MenuEntranceID: '2', MenuEntranceName: '不通的入口', MenuPage: '../constructor' },
            ],
          },
        ],
      },
    })
    // A lost answer about reminders must not keep the menu itself from being shown.
    await phone.trouble('/erp/getMobileMenuRemind', { cut: true })
    const start = Date.now()
    await openModule(page)
    // The server's answer is held back for 1500 ms, so entrances seen within 1400 ms can only be
    // those kept on the phone.
    expect(Date.now() - start).toBeLessThan(1400)
    // The tag belongs to the name looked for: it must appear as plain characters and not be taken
    // as markup.
    await button(page, '新的入口<b>').waitFor()
  })

  it('takes a favourite in and out again', async () => {
    const page = await phone.openAsKeeper('#/main')
    const favourites = entrances(page)
    await page.locator('.home-modules').waitFor()
    expect(await phone.sent('/erp/getMenuList'), 'nobody has looked at them yet').toEqual([])
    await button(page, '常用').click()
    await favourites.first().waitFor()
    // An entrance may show more lines below its name, so the first line alone is used to find it
    // again.
    const name = (await favourites.first().innerText()).split('\n')[0] ?? ''

    await button(page, '我的').click()
    await button(page, '设置').click()
    await button(page, '移除常用功能').click()
    await button(page, name).click()
    // The number on the button counts the entrances picked, so it also proves that the tap was
    // taken.
    await button(page, '完成(1)').click()
    await button(page, '修改密码').waitFor()
    await page.goBack()
    await button(page, '常用').click()
    await favourites.first().waitFor()
    // What the phone has kept is shown until the server's answer comes.
    await expect.poll(async () => (await favourites.allInnerTexts()).join()).not.toContain(name)

    await button(page, '首页').click()
    await openModule(page)
    await button(page, '添加常用').click()
    await button(page, name).click()
    await button(page, '完成(1)').click()
    await button(page, '添加常用').waitFor()
    await page.goBack()
    await button(page, '常用').click()
    await favourites.filter({ hasText: name }).waitFor()
  })

  // Each row gives the end of the test's title, the trouble to set up, and the start of the
  // message expected. An error page with a good status must be told from data, hence the row with
  // HTML.
  it.each([
    ['that does not answer', { cut: true }, '网络不给力'],
    ['that answers a page', { answer: '<html>502 Bad Gateway</html>' }, '服务器累了'],
    ['that answers an error', { status: 500 }, '服务器累了'],
  ])('can be asked for again after a server %s', async (_, how, reason) => {
    // Set before the page is opened, so that the first request for the menu already fails.
    await phone.trouble('/erp/getMenu', how)
    const page = await phone.openAsKeeper('#/main')
    await says(page, reason + '，请稍后再试')
    await fetch(phone.address + 'demo/calm', { method: 'POST' })
    await button(page, '重试').click()
    await page.locator('.home-modules').waitFor()
  })
})

describe('above the pages', () => {
  // Tells the class of the topmost element at a point, which shows what a finger would hit there.
  // The numbers are handed over as an argument because the function runs in the browser.
  const at = (page: Page, x: number, y: number) =>
    page.evaluate(([x, y]) => document.elementFromPoint(x!, y!)?.className, [x, y])

  it('a sign of waiting lies over its filter layer, and leaves the way back free', async () => {
    const page = await phone.openAsKeeper('#/Trustee/NKStockIn')
    await cards(page).first().waitFor()
    // Five seconds keep the list waiting long enough to open the filter layer and measure while
    // the sign is shown.
    await phone.trouble('/erp/NKStockIn/getList', { delay: 5000 })
    await page.getByText('已完成').first().click()
    await button(page, '筛选').click()
    await page.locator('.filter-layer').waitFor()
    // Samples the screen at three heights, so a sign that covers just a part of the layer is
    // noticed.
    for (const y of [80, 200, 800]) expect(await at(page, 100, y)).toContain('tip-waiting')
    // Both taps must get through although the list is still waiting; the sign must then go without
    // being left over the next page.
    await button(page, '返回').click()
    await button(page, '返回').click()
    await expect.poll(() => page.locator('.tip-waiting').count()).toBe(0)
    await page.locator('.shell-bar').waitFor()
  })

  it('a toast lies over a dialog that opens after it', async () => {
    const page = await phone.openAsKeeper('#/Trustee/NKStockInCreate')
    // Saving an empty form raises the toast, and the dialog is opened while it is shown.
    await button(page, '保存').click()
    await button(page, /^备注/).click()
    await page.getByRole('dialog').waitFor()
    const browser = await page.context().newCDPSession(page)
    // The browser hands out node ids for the top layer after the document has been requested, so
    // this call has to come first.
    await browser.send('DOM.getDocument')
    const { nodeIds } = await browser.send('DOM.getTopLayerElements')
    const layers = await Promise.all(nodeIds.map(nodeId => browser.send('DOM.getOuterHTML', { nodeId })))
    const place = (text: string) => layers.findIndex(({ outerHTML }) => outerHTML.includes(text))
    // The top layer is listed from bottom to top, so a higher index lies above. A missing toast
    // gives -1 and fails too.
    expect(place('tip-toasts')).toBeGreaterThan(place('<dialog'))
  })

  it('a question has its answer on the right, and a long text leaves room for it', async () => {
    const page = await phone.openAsKeeper('#/Trustee/NKStockIn', small)
    await cards(page).first().click()
    // Sixty lines are more than the small screen can hold, which forces the text to scroll.
    await phone.trouble('/erp/NKStockIn/Delete', {
      answer: { code: 500, message: '第1行已被引用\n'.repeat(60) },
    })
    await button(page, '删除').click()
    const [no, yes] = await Promise.all(['取消', '确定'].map(name => button(page, name).boundingBox()))
    expect(yes!.x).toBeGreaterThan(no!.x)
    await button(page, '确定').click()
    await says(page, '第1行已被引用')
    // The text must be taller than its box and scroll inside it. The button clicked next would
    // otherwise be pushed out of reach.
    expect(await page.locator('.tip-text').evaluate(it => it.scrollHeight > it.clientHeight)).toBe(true)
    await button(page, '确定').click()
    expect(await page.getByRole('dialog').count()).toBe(0)
  })

  it('a sheet outlives the second of two quick taps, and empties a date that may be empty', async () => {
    const page = await phone.openAsKeeper('#/Sell/XSQuoteCreate')
    const date = button(page, /^有效期限/)
    // The first sheet waits for its code.
    await date.click()
    await page.locator('.wheels').waitFor()
    await button(page, '确定').click()
    await date.filter({ hasNotText: '请选择' }).waitFor()
    // The position is kept as numbers because the second tap has to land on the same spot,
    // whatever lies there by then. Clicking the locator would wait for the button to be free and
    // hide the problem.
    const { x, y } = (await date.boundingBox())!
    await page.waitForTimeout(400)
    await page.touchscreen.tap(x + 20, y + 20)
    await page.getByRole('dialog').waitFor()
    // With 60 ms between the taps, the second one arrives when the sheet has just opened over the
    // field.
    await page.waitForTimeout(60)
    await page.touchscreen.tap(x + 20, y + 20)
    await button(page, '清空').click()
    await button(page, '有效期限 请选择').waitFor()

    await button(page, /^单据日期/).click()
    await page.locator('.wheels').waitFor()
    expect(await button(page, '清空').count(), 'every bill has its date').toBe(0)
  })

  it('the wheels of a date keep its day through a shorter month, and leave room on a phone held sideways', async () => {
    const page = await phone.openAsKeeper('#/Sell/XSQuoteCreate', { width: 640, height: 300 })
    const date = button(page, /^有效期限/)
    await date.click()
    // Scrolls a wheel as a finger would and waits until the value is selected. Without that wait
    // the next wheel could be turned before this one has settled.
    const turn = async (to: string) => {
      const value = page.getByRole('option', { name: to, exact: true })
      await value.evaluate(it => it.scrollIntoView({ block: 'center', behavior: 'smooth' }))
      await expect.poll(() => value.getAttribute('aria-selected')).toBe('true')
    }
    // February has no 31st, so the day must give way there and return in March: 31 January ends as
    // 31 March, which the field then shows as -03-31.
    for (const to of ['1月', '31日', '2月', '3月']) await turn(to)
    await page.getByRole('option', { name: '31日', selected: true }).waitFor()
    await button(page, '确定').click()
    await date.filter({ hasText: '-03-31' }).click()
    await button(page, '清空').click()
    await button(page, '有效期限 请选择').waitFor()
  })

  it('a second quick tap reaches neither the choices of a sheet nor the rows below a filter layer', async () => {
    // Older phones have no top layer for anything but dialogs.
    async function openOlder(at: string, height: number) {
      const page = await phone.openAsKeeper(at, { width: 360, height })
      await page.evaluate(() => {
        // Without its popover attribute the element stays in the normal flow of layers, where it
        // can be covered or tapped through as on such a phone.
        HTMLElement.prototype.showPopover = function () {
          this.removeAttribute('popover')
        }
      })
      return page
    }
    // Waits 400 ms before the pair, so that an earlier tap does not count with it, and 400 ms
    // after it, so that a late effect can show itself.
    async function tapTwice(page: Page, it: Locator) {
      await it.waitFor()
      await page.waitForTimeout(400)
      const { x, y } = (await it.boundingBox())!
      await page.touchscreen.tap(x + 20, y + 20)
      await page.waitForTimeout(60)
      await page.touchscreen.tap(x + 20, y + 20)
      await page.waitForTimeout(400)
    }
    const list = await openOlder('#/Trustee/NKStockIn', 844)
    await cards(list).first().waitFor()
    await button(list, '筛选').click()
    await tapTwice(list, button(list, '确认'))
    // The filter button must still be there. Had the second tap reached a row below, the list
    // would have been left for a bill.
    await button(list, '筛选').click()

    const form = await openOlder('#/Trustee/NKDelegateDeliverCreate', 420)
    const warehouse = button(form, /仓库/)
    // Repeated three times because the outcome hangs on timing. Each round cancels the sheet, and
    // at the end no warehouse may have been chosen.
    for (let time = 0; time < 3; time++) {
      await tapTwice(form, warehouse)
      await button(form, '取消').click()
    }
    await warehouse.filter({ hasText: '请选择' }).waitFor()
  })
})

it('shows the way back while the code of a folder is on its way, and gets it after a cut', async () => {
  const page = await phone.open('#/login/login')
  // What is fetched ahead may fail: nobody is waiting for it.
  await page.route('**/assets/updates*.js', route => route.abort())
  await logIn(page)
  await openModule(page)
  // Holds the requests for code until arrive is called, so the state of waiting lasts as long as
  // the test needs it.
  let arrive = () => {}
  const way = new Promise<void>(resolve => (arrive = resolve))
  // The route added last is asked first, so from here on it also handles the files that the
  // earlier route aborted.
  await page.route('**/assets/*.js', async route => {
    await way
    await route.continue()
  })
  await entrances(page).first().click()
  await page.getByRole('status').getByText('加载中').waitFor()
  // Leaving and entering again while the code is still held must work, and the second visit must
  // show the list once it arrives.
  await button(page, '返回').click()
  await entrances(page).first().click()
  arrive()
  await cards(page).first().waitFor()
  // Objects inherit a property called constructor, so a plain lookup of pages by name would find
  // something here. It must be reported as no page.
  await goTo(page, 'Contract/constructor')
  await says(page, '没有这个页面')
  await button(page, '返回').click()
  await page.locator('.home-modules').waitFor()

  await page.context().setOffline(true)
  await page.evaluate(() => void (location.hash = '#/Trustee/NKStockIn'))
  await says(page, '页面没有打开')
  // The wait is set up before the click, or the event could pass unseen. It proves that the retry
  // asks the network again while it is still cut.
  const cut = page.waitForEvent('requestfailed')
  await button(page, '重试').click()
  await cut
  await page.context().setOffline(false)
  await button(page, '重试').click()
  await cards(page).first().waitFor()
})

it('has room for the login beside the keyboard of a low phone', async () => {
  const page = await phone.open('#/login/login', { width: 360, height: 340 })
  const bottom = await button(page, '登录').evaluate(it => it.getBoundingClientRect().bottom)
  // The lower edge of the button must lie within the 340 pixels of height, and the first field
  // must not slip out at the top.
  expect(bottom).toBeLessThanOrEqual(340)
  expect((await page.getByLabel('企业代码').boundingBox())!.y).toBeGreaterThan(0)
})

it('stays in sight as a whole where the keyboard lies over it, as on an iPhone', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKSellOutCreate')
  await button(page, '保存').waitFor()
  const [top, height] = [210, 508]
  await page.evaluate(
    view => {
      // The browser's own values cannot be assigned, so getters are laid over them. The resize
      // event then makes the page read them.
      for (const [side, value] of Object.entries(view))
        Object.defineProperty(visualViewport!, side, { get: () => value })
      visualViewport!.dispatchEvent(new Event('resize'))
    },
    { offsetTop: top, height },
  )
  await button(page, '保存').click()
  const title = page.getByText('新建受托销售出库')
  // The visible strip runs from 210 to 718. Title, button, marked field and toast must each lie
  // wholly inside it.
  for (const it of [title, button(page, '保存'), page.locator('.wrong'), page.locator('.tip-toasts p')]) {
    const box = (await it.first().boundingBox())!
    expect(box.y).toBeGreaterThanOrEqual(top)
    expect(box.y + box.height).toBeLessThanOrEqual(top + height)
  }
})

it('waits for a late answer once, however often the button is tapped', async () => {
  const page = await phone.open('#/login/login')
  await phone.trouble('/directory/getUrl', { delay: 800 })
  await fillLogin(page, 'HX', 'wang', '123456')
  // The form has been sent once and its answer is held back for 800 ms; Enter tries to send it
  // again meanwhile.
  await page.getByLabel('密码').press('Enter')
  await page.getByRole('navigation').waitFor()
  expect(await phone.sent('/directory/getUrl')).toHaveLength(1)
})

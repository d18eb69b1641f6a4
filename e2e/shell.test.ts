import { describe, expect, it } from 'vitest'
import type { Page } from 'playwright-core'
import { button } from './forms.ts'
import { fillLogin, logIn } from './login'
import { phones } from './phone'

const phone = phones()

const says = (page: Page, text: string) => page.getByText(text).first().waitFor()
const stored = (page: Page) => page.evaluate(() => JSON.stringify(localStorage))
const entrances = (page: Page) => page.locator('.entrances button:visible')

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
  await page.reload()
  await entrances(page).first().waitFor()
  expect(page.url()).toContain('#/index/OldtwoHome?info=')
})

it('says who refuses a login and why, and keeps what was typed', async () => {
  const page = await phone.open()
  await button(page, '跳过').click()
  await fillLogin(page, 'HX', 'wang', ' ')
  await says(page, '请输入密码')
  await fillLogin(page, 'HX', 'wang', 'wrong')
  await says(page, '用户名或密码错误')
  await phone.trouble('/erp/doLogin', { answer: { code: 500, data: '账号已停用', message: '登录失败' } })
  await fillLogin(page, 'HX', 'wang', '123456')
  await says(page, '账号已停用')
  await says(page, '登录失败')
  expect(await page.getByLabel('用户名').inputValue()).toBe('wang')
  await page.reload()
  expect(await page.getByLabel('用户名').count(), 'the guide has been left').toBe(1)
})

it('opens the page of an address after the login, and keeps nothing after the log-out', async () => {
  const page = await phone.open('#/my/set')
  await logIn(page)
  await button(page, '修改密码').waitFor()
  await page.goBack()
  await button(page, '我的').click()
  await says(page, '王芳')
  expect(await stored(page)).not.toContain('123456')

  await button(page, '退出登录').click()
  await button(page, '否').click()
  await button(page, '退出登录').click()
  await button(page, '是').click()
  await button(page, '登录').waitFor()
  expect(await page.getByLabel('用户名').inputValue()).toBe('wang')
  expect(await page.locator('body').innerText()).not.toContain('王芳')
  await page.goForward().catch(() => {})
  await button(page, '登录').waitFor()

  await logIn(page, 'li')
  await button(page, '我的').click()
  await says(page, '李建国')
})

it('changes the password, with which the next login works', async () => {
  const page = await phone.open('#/my/setPwd')
  await logIn(page, 'li')
  const type = async (old: string, next: string, again: string) => {
    const fields = page.locator('.password input[type=password]')
    for (const [place, text] of [old, next, again].entries()) await fields.nth(place).fill(text)
    await button(page, '确定').click()
  }
  await type('123456', '654321', '654322')
  await says(page, '两次密码不相同请重新输入')
  await type('111111', '654321', '654321')
  await says(page, '原密码不正确')
  await type('123456', '654321', '654321')
  await says(page, '修改成功请重新登录！')
  await fillLogin(page, 'HX', 'li', '123456')
  await says(page, '用户名或密码错误')
  await logIn(page, 'li', '654321')
})

describe('the menu', () => {
  it('comes from the store at once, then from the server', async () => {
    const page = await phone.openAsKeeper('#/main')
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
            subData: [{ MenuEntranceID: '1', MenuEntranceName: '新的入口<b>', MenuPage: 'x' }],
          },
        ],
      },
    })
    await phone.trouble('/erp/getMobileMenuRemind', { cut: true })
    const start = Date.now()
    await openModule(page)
    expect(Date.now() - start).toBeLessThan(1400)
    await button(page, '新的入口<b>').waitFor()
  })

  it('takes a favourite in and out again', async () => {
    const page = await phone.openAsKeeper('#/main')
    const favourites = entrances(page)
    await button(page, '常用').click()
    await favourites.first().waitFor()
    const name = (await favourites.first().innerText()).split('\n')[0] ?? ''

    await button(page, '我的').click()
    await button(page, '设置').click()
    await button(page, '移除常用功能').click()
    await button(page, name).click()
    await button(page, '完成(1)').click()
    await button(page, '修改密码').waitFor()
    await page.goBack()
    await button(page, '常用').click()
    await favourites.first().waitFor()
    expect((await favourites.allInnerTexts()).join()).not.toContain(name)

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

  it.each([
    ['that does not answer', { cut: true }],
    ['that answers a page', { answer: '<html>502 Bad Gateway</html>' }],
    ['that answers an error', { status: 500 }],
  ])('can be asked for again after a server %s', async (_, how) => {
    await phone.trouble('/erp/getMenu', how)
    const page = await phone.openAsKeeper('#/main')
    await says(page, '网络不给力，请稍后再试')
    await fetch(phone.address + 'demo/calm', { method: 'POST' })
    await button(page, '重试').click()
    await page.locator('.home-modules').waitFor()
  })
})

it('waits for a late answer once, however often the button is tapped', async () => {
  const page = await phone.open('#/login/login')
  await phone.trouble('/directory/getUrl', { delay: 800 })
  await fillLogin(page, 'HX', 'wang', '123456')
  await page.getByLabel('密码').press('Enter')
  await page.getByRole('navigation').waitFor()
  expect(await phone.sent('/directory/getUrl')).toHaveLength(1)
})

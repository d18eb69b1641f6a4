/*
 * Walks through the customer pages: creating, correcting and deleting customers and the people
 * there, and noting talks with them. The tests work through the screen as a user does, and the
 * last one also compares the requests sent. Names typed early in a test are looked for later, so
 * its steps build on one another.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { button, cards, choose, goTo, pick, refused, save, tab, today, withInfo } from './forms.ts'
import { addressShown, phones } from './phone.ts'

const phone = phones()

/** A field of the page on top. */
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })

async function fillCustomer(page: Page, name: string) {
  for (const title of ['客户名称', '客户全称', '客户别称']) await field(page, title).fill(name)
  await choose(page, '业务单元', '苏州销售中心')
  await field(page, '联系人').fill('储工')
}

it('keeps a new customer with the first person there, and goes on with another one', async () => {
  const page = await phone.openAsKeeper('#/main')
  await page.getByText('销售管理').click()
  await button(page, '新建客户').click()
  await refused(page, '请填写客户名称', '客户名称')
  await fillCustomer(page, '嘉兴秀洲传动科技有限公司')
  await button(page, '客户分类').click()
  await pick(page, '省份', '浙江')
  await pick(page, '城市', '宁波')
  // Changes the province after a city has been picked, so the city has to be picked again from
  // those of the new province.
  await pick(page, '省份', '江苏')
  await pick(page, '城市', '无锡')
  await save(page)

  // The customer's page lies above the form, which is ready for the next one.
  await button(page, '添加联系人').click()
  await page.getByText('嘉兴秀洲传动科技有限公司').last().waitFor()
  await field(page, '联系人').fill('储明远')
  await choose(page, '性别', '男')
  await button(page, /^生日/).click()
  await page.getByRole('option', { name: '1968年' }).click()
  // The year must be marked as selected before the date is confirmed, or the earlier one could be
  // taken.
  await page.locator('[aria-selected=true]', { hasText: '1968年' }).waitFor()
  await button(page, '确定').click()
  await button(page, /^生日 1968-/).waitFor()
  await save(page, '新增完成!')
  await page.getByText('储明远').click()
  await button(page, '修改').first().click()
  await field(page, '职务').fill('设备主管')
  await save(page, '修改完成!')
  await page.getByText('设备主管').waitFor()

  await button(page, '新建客户').click()
  await field(page, '客户名称').waitFor()
  // Going back from the empty form must lead to the customer just kept, with the person still
  // there.
  await page.goBack()
  await page.getByText('储明远').waitFor()
  await button(page, '新建客户').click()
  await fillCustomer(page, '湖州南浔电机厂')
  await save(page)
  await page.getByText('暂无联系人信息').waitFor()
  await button(page, '修改').click()
  // Waits until the form holds the stored customer; typing earlier could be overwritten when the
  // data arrives.
  await expect.poll(() => field(page, '客户名称').inputValue()).toBe('湖州南浔电机厂')
  await field(page, '客户别称').fill('南浔电机')
  await save(page, '修改成功!')
  await button(page, '删除').click()
  await page.getByText(/确认要删除客户K\d+吗？/).waitFor()
  await button(page, '确定').click()
  await page.getByText('删除成功!').last().waitFor()
  await field(page, '客户名称').waitFor()
  // After the deletion the form must be empty, without the deleted customer's name.
  expect(await field(page, '客户名称').inputValue()).toBe('')

  // The first customer was not deleted, and must now be on offer in another module.
  await goTo(page, 'Sell/XSQuoteCreate')
  await pick(page, '客户', '嘉兴秀洲传动科技有限公司')
})

it('lets no link write over a person, and comes back to the customer when the app starts anew', async () => {
  const person = { CustomerID: '1', RelatedID: '3', RelatedName: '改掉的人' }
  // Gives the person both as separate fields and as a whole under info, so that neither way fills
  // the form.
  const address = withInfo('#/Sell/CRCustomerPersonCreate', { ...person, info: person })
  const page = await phone.openAsKeeper(address)
  await page.getByText('联系人『新建』').waitFor()
  expect(await field(page, '联系人').inputValue()).toBe('')

  await goTo(page, 'Sell/CRCustomer')
  await cards(page, '济南泉城数控机具有限公司').first().locator('strong').click()
  await button(page, '修改').first().click()
  await expect.poll(() => field(page, '联系人').inputValue()).not.toBe('')
  // The reload starts from the address alone, so the address has to be up to date first.
  await addressShown(page)
  await page.reload()
  await button(page, '修改').first().click()
  await expect.poll(() => field(page, '联系人').inputValue()).not.toBe('')
})

it('notes what has been spoken with somebody, and corrects it', async () => {
  const page = await phone.openAsKeeper('#/Sell/CRCustomerTouch')
  await cards(page, '济南泉城数控机具有限公司').first().locator('strong').click()
  await tab(page, '联系人').click()
  await button(page, '跟进').click()
  await page.getByText('孔德林').last().waitFor()
  await refused(page, '请填写联系日期', '联系日期')
  await today(page, '联系日期')
  await pick(page, '联系类别', '首次接洽')
  await pick(page, '联系方式', '电话')
  await today(page, '下次联系')
  await button(page, /沟通内容/).click()
  await page.getByRole('dialog', { name: '输入' }).getByRole('textbox').fill('<b>试样</b> 两台')
  await button(page, '确定').click()
  await save(page, '新增完成!')

  // The tags must appear as they were typed: if they were taken for markup, this text would not be
  // found.
  await page.getByText('<b>试样</b> 两台').waitFor()
  await button(page, '修改').click()
  await pick(page, '联系方式', '上门拜访')
  await save(page, '修改完成!')
  await page.getByText('上门拜访').waitFor()
  await page.goBack()
  await tab(page, '跟进中').click()
  await cards(page, '济南泉城数控机具有限公司').first().waitFor()
  const [noted] = await phone.sent('/erp/CRCustomerTouch/Insert')
  const [corrected] = await phone.sent('/erp/CRCustomerTouch/Update')
  // The correction must carry all that the first note sent. The matchers after the spread replace
  // its values for the same names, so the contact way, changed in between, is held against its new
  // code, which begins with 05.
  expect(corrected!.map).toMatchObject({
    ...(noted!.map as object),
    TouchID: expect.stringMatching(/\d/) as string,
    ContactWayCode: expect.stringMatching(/^05/) as string,
    ContactCategoryCode: expect.stringMatching(/^01/) as string,
    PersonCode: expect.stringMatching(/^P/) as string,
    CustomerID: expect.stringMatching(/^20\d\d/) as string,
  })
})

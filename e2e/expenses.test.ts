/*
 * Walks expenses through the app in stages: an application with receipts is filled in and
 * submitted, a claim cites an application, and a payment cites two claims of one person. A further
 * test sends a transparent picture with the page's Worker replaced. What the screens show is
 * checked together with the requests that phone.sent gives back. The documents to cite are read
 * from the lists as they stand, so no number is passed from one test to another.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { listed } from './documents.ts'
import {
  button,
  cards,
  choose,
  cite,
  decide,
  enter,
  lines,
  numberIn,
  openNewest,
  pick,
  review,
  save,
  tab,
  twoOfOne,
  withInfo,
} from './forms.ts'
import { phones, small } from './phone.ts'
import { look, photo } from './photos.ts'

const phone = phones()
/**
 * Requests are matched by their full path, while listed puts /erp in front itself and is given the
 * path without it.
 */
const APPLICATION = '/erp/admin/BX_ReimburseApply_'

/** The module of expenses, from one of its entrances on. */
async function openExpenses(entrance: string) {
  const page = await phone.openAsKeeper('#/main', small)
  await page.getByText('费用报销', { exact: true }).first().click()
  await enter(page, entrance)
  return page
}

/** Says what a line is for, and who bears it. */
async function charge(page: Page, item: string) {
  // Needs the form of one line open and leaves it open: the caller adds the amount and confirms.
  await pick(page, '报销项目', item)
  await pick(page, '费用部门', '仓储部')
  await pick(page, '项目名称', '渭河泵业多级泵壳体开发')
}

it('applies for what a trip has cost, with photos of the receipts, and hands it in', async () => {
  const page = await openExpenses('报销申请')
  await button(page, '新建').click()
  await choose(page, '业务单元', '减速机事业部')

  await button(page, '添加报销补助').click()
  await pick(page, '城市', '上海')
  await page.getByLabel('出差天数').fill('3')
  await charge(page, '伙食补助')
  // No amount is typed for an allowance: three days at 120 make 360.00.
  await page.getByText('360.00').waitFor()
  await button(page, '确定').click()
  await button(page, '添加报销费用').click()
  await charge(page, '住宿费')
  await page.getByLabel('费用金额').fill('616')
  await page.getByLabel('税率').fill('6')
  // The tax appears as the rate is left, and the tap counts all the same.
  await button(page, /^备注/).click()
  await page.getByRole('dialog').getByRole('textbox').fill('两晚')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  // The tax is part of the amount, not added to it: 616 - 616 / 1.06 = 34.87.
  await page.getByText('34.87').waitFor()
  await button(page, '确定').click()
  await button(page, '添加行程费用').click()
  await charge(page, '城际交通')
  await choose(page, '交通工具', '高铁')
  await page.getByLabel('费用金额').fill('426.5')
  await button(page, '确定').click()
  // 360 + 616 + 426.5 = 1402.5. Lowering the lodging to 596 then takes off 20, which shows that a
  // changed line replaces its old amount.
  await page.getByText('报销金额 1402.5').waitFor()
  await lines(page, '住宿费').getByRole('button', { name: '修改' }).click()
  await page.getByLabel('费用金额').fill('596')
  await button(page, '确定').click()
  await page.getByText('报销金额 1382.5').waitFor()

  // Waiting starts before the tap, or the event could pass unheard; awaiting it here would block
  // the tap that causes it.
  const asked = page.waitForEvent('filechooser')
  await button(page, '从手机相册选择').click()
  await (
    await asked
  ).setFiles([
    await photo(page, { name: 'image.jpg', width: 3264, height: 2448, upright: true }),
    await photo(page, { name: 'image.jpg', width: 800, height: 600 }),
  ])
  // Just one upload fails, so of two photos one arrives and one is left for 重新上传.
  await phone.trouble(APPLICATION + 'UpPhoto2', { answer: { code: 500, message: '存储已满' }, times: 1 })
  await save(page, '单据保存成功！图片上传失败！')
  await button(page, '重新上传').click()
  await page.getByText('报销申请完成!').waitFor()

  const [application, ...more] = await phone.sent(APPLICATION + 'Insert')
  // Sending a photo again must not insert the application a second time.
  expect(more).toEqual([])
  const { ImageDocumentTable } = JSON.parse(String(application!.datas)) as Record<
    string,
    { AttachmentGuid: string }[]
  >
  const [tall = '', wide = ''] = ImageDocumentTable!.map(({ AttachmentGuid }) => AttachmentGuid)
  const uploads = (await phone.sent(APPLICATION + 'UpPhoto2')).map(
    ({ datas }) => JSON.parse(String(datas)) as { FileCode: string; FileData: string },
  )
  const codes = uploads.map(({ FileCode }) => FileCode)
  // The two first uploads may go out in either order, hence the sorting. The third must repeat the
  // code of the first, the one that was refused.
  expect(codes.slice(0, 2).sort()).toEqual([tall, wide].sort())
  expect(codes.slice(2)).toEqual([codes[0]])
  const sent = uploads.find(({ FileCode }) => FileCode === tall)!
  // The upright photo of 3264 by 2448 arrives in portrait, shrunk so that its long side is 2600.
  expect(await look(page, sent.FileData)).toEqual({ width: 1949, height: 2600, top: 'red', bottom: 'blue' })

  await page.goBack()
  await cards(page).first().getByText('1382.5').waitFor()
  const code = await openNewest(page)
  await tab(page, '电子发票').click()
  await button(page, '图片2').click()
  await page.getByRole('dialog', { name: '图片' }).getByText('2/2').waitFor()
  await page.goBack()
  await decide(page, '提交', code, '单号')
  await tab(page, '待审批').click()
  await cards(page, code).waitFor()
})

it('sends a picture without a ground on white, also where the browser writes no such format, or starts no such worker', async () => {
  const { ReimburseApplyMainID: id } = listed('/admin/BX_ReimburseApply_QueryCondition', {
    ApplyStatusCode: '01',
  }).at(-1)!
  const page = await phone.openAsKeeper('#/' + withInfo('reimburse/BXReimburseApplyUpdate', { id }))
  await page.evaluate(() => {
    // The subclass drops the options, so a worker asked for as a module is started as a classic
    // one.
    const { Worker } = window
    window.Worker = class extends Worker {
      constructor(file: string | URL) {
        super(file)
      }
    }
  })
  const asked = page.waitForEvent('filechooser')
  await button(page, '从手机相册选择').click()
  const picture = { name: 'ticket.webp', width: 400, height: 300, transparent: true } as const
  await (await asked).setFiles([await photo(page, picture)])
  await save(page, '修改完成!')
  const [{ datas } = {}] = await phone.sent(APPLICATION + 'UpPhoto2')
  const { FileData } = JSON.parse(String(datas)) as { FileData: string }
  // Either format will do, but the text has to start with the picture itself, without a data:
  // prefix.
  expect(FileData, 'WebP or JPEG').toMatch(/^(UklGR|\/9j\/)/)
  expect(await look(page, FileData)).toEqual({ width: 400, height: 300, top: 'white', bottom: 'white' })
})

it('claims what has been applied for', async () => {
  const page = await openExpenses('费用报销')
  await button(page, '新建').click()
  const application = await numberIn(cards(page).first())
  await cite(page, application)
  await choose(page, '付款账号', '建行一般户')
  await page.getByText('建设银行开发区支行').waitFor()
  await save(page)
  // count() does not wait, and a list still loading would also count 0.
  await cards(page).first().waitFor()
  expect(await cards(page, application).count()).toBe(0)

  await page.goBack()
  await cards(page).first().getByText(application).waitFor()
  const code = await openNewest(page)
  await tab(page, '电子发票').click()
  // This test attaches no picture; the claim has to show one all the same.
  await button(page, '图片1').waitFor()
  await decide(page, '提交', code, '单号')
})

it('pays several claims of one person at once, after two people have looked', async () => {
  const page = await openExpenses('报销支付')
  await button(page, '新建').click()
  const claims = await twoOfOne(page)
  await cite(page, ...claims)
  await save(page)
  await page.goBack()
  await review(page)

  await page.goBack()
  // Matched by its beginning only, so that a number behind the name does not matter.
  await button(page, /^费用报销/).click()
  await tab(page, '已支付').click()
  for (const claim of claims) await cards(page, claim).waitFor()
})

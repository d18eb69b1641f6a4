/*
 * Drives warehouse bills through the app's own pages: a purchase receipt by hand, a receipt drawn
 * from an order with part of it sent back, and a sale that is corrected before it is submitted.
 * The tests share one phone, and each opens its own page on it, fills forms through the helpers,
 * then checks what the page shows or what was sent. Bill numbers read on one page are looked for
 * on later ones, so the steps within a test must keep their order.
 */
import { expect, it } from 'vitest'
import {
  addGoods,
  button,
  cards,
  choose,
  cite,
  decide,
  goTo,
  headOfBill,
  inSight,
  lines,
  numberIn,
  openNewest,
  pick,
  refused,
  save,
  tab,
  usedUp,
} from './forms.ts'
import { phones, small } from './phone.ts'

const phone = phones()

it('receives goods that were counted in boxes, into a location of the chosen warehouse', async () => {
  const page = await phone.openAsKeeper('#/main', small)
  await page.getByText('仓库管理').click()
  await button(page, '新建采购入库').click()
  await refused(page, '请填写业务单元', '业务单元')
  await choose(page, '业务单元', '机械零部件事业部')
  await choose(page, '开票类型', '增值税专用发票')
  await choose(page, '采购类型', '生产采购')
  for (const partner of ['供应商', '垫付单位', '发货单位', '开票单位'])
    await pick(page, partner, '宁波甬江轴承制造有限公司')
  await choose(page, '仓库', '辅料刀具库')

  await addGoods(page, '深沟球轴承')
  await inSight(lines(page).locator('input').last())
  // Twelve boxes must become 120 pieces: 120 × 12.8 gives the 1536.00 awaited below, so a box
  // holds ten.
  await page.getByLabel('件数').fill('12')
  await page.getByLabel('单价').fill('12.8')
  await page.getByText('金额 1536.00').waitFor()
  await pick(page, '货位', 'A架1层')
  // A location belongs to one warehouse, so changing the warehouse has to empty the choice.
  // Waiting for 请选择 proves this before a new location is picked.
  await choose(page, '仓库', '原材料库')
  await page.getByRole('button', { name: '货位' }).filter({ hasText: '请选择' }).waitFor()
  await pick(page, '货位', 'C架8层')
  await page.getByLabel('数量').fill('')
  await refused(page, '第1条货品数量未填写', '数量')
  // At ten to a box, 125 pieces are 12.50 boxes and cost 125 × 12.8 = 1600.00. Both must follow
  // the new quantity, not the 12 boxes typed earlier.
  await page.getByLabel('数量').fill('125')
  await save(page)

  const [sent] = await phone.sent('/erp/KFStockIn/Insert')
  // SubTable is itself JSON text inside the request, so it is parsed first. Fields not named here
  // may have any value.
  expect(JSON.parse(String(sent!.SubTable))).toMatchObject({
    Maindata: [{ WareHouseCode: 'W01', BaccCode: 'G0004', TaxBaccCode: 'G0004' }],
    data: [
      {
        InQuantity: '125.0000',
        VisualUnitQuantity: '12.50',
        PurchaseMoney: '1600.00',
        LocationCode: 'W01-C8',
      },
    ],
  })
})

it('receives what has been ordered, and sends a part of it back', async () => {
  const page = await phone.openAsKeeper('#/WareHouse/KFStockInReferOrder')
  const order = await numberIn(cards(page).first())
  await cite(page, order)
  await page.getByText(order).last().waitFor()
  await choose(page, '仓库 请选择', '原材料库')
  for (const partner of ['垫付单位', '发货单位', '开票单位'])
    await pick(page, partner, '宁波甬江轴承制造有限公司')
  // A locator looks its element up anew at each use, so this one also serves the return form
  // further down.
  const quantity = lines(page).first().getByLabel('数量')
  const ordered = Number(await quantity.inputValue())
  await save(page)
  // All of it has come.
  await usedUp(page, order)

  await goTo(page, 'WareHouse/KFStockIn')
  const receipt = await openNewest(page)
  expect(await headOfBill(page)).toContain(order)
  await decide(page, '提交', receipt)

  await goTo(page, 'WareHouse/KFStockExitReferStockIn')
  await cite(page, receipt)
  await quantity.fill(String(ordered / 2))
  // Lines go from the last upwards, which leaves the first one with its halved quantity.
  while ((await lines(page).count()) > 1) {
    await lines(page).last().getByRole('button', { name: '删除' }).click()
    await button(page, '是').click()
  }
  await save(page)
  // The rest can still go back.
  await cards(page, receipt).waitFor()
  await goTo(page, 'WareHouse/KFStockExit')
  await openNewest(page)
  expect(await headOfBill(page)).toContain(receipt)
  await page.getByText(`数量 ${ordered / 2}`).waitFor()
})

it('sells by hand with tax, corrects the bill and submits it', async () => {
  const page = await phone.openAsKeeper('#/WareHouse/KFSellOut')
  await button(page, '新建').click()
  await choose(page, '业务单元', '机械零部件事业部')
  await choose(page, '仓库', '成品库')
  await choose(page, '开票类型', '增值税专用发票')
  await choose(page, '销售类型', '国内销售')
  await refused(page, '请填写客户', '客户')
  for (const partner of ['客户', '垫付单位', '收货单位', '开票单位'])
    await pick(page, partner, '西安渭河泵业有限公司')
  await refused(page, '请填写提货方式', '提货方式')
  await choose(page, '提货方式', '送货上门')
  await addGoods(page, '多级泵转子部件')
  await page.getByLabel('数量').fill('2')
  await page.getByLabel('含税单价').fill('9000.5')
  await button(page, '更多').click()
  await page.getByLabel('税率').fill('13')
  // The price already includes tax, so the rate of 13 adds nothing: 2 × 9000.5 = 18001.00.
  await page.getByText('金额 18001.00').waitFor()
  await save(page)

  await page.goBack()
  const code = await openNewest(page, '多级泵转子部件')
  await button(page, '修改').click()
  await page.getByLabel('含税单价').fill('9100')
  await save(page, '修改成功!')
  await page.getByText('金额 18200.00').waitFor()
  await decide(page, '提交', code)
  await tab(page, '已提交').click()
  await page.getByText(code).waitFor()
})

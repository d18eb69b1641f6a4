import { expect, it } from 'vitest'
import { addGoods, button, choose, inSight, pick, refused, save } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

it('receives goods that were counted in boxes, into a location of the chosen warehouse', async () => {
  const page = await phone.openAsKeeper('#/main', { width: 360, height: 640 })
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
  await inSight(page.locator('.form-line input').last())
  await page.getByLabel('件数').fill('12')
  await page.getByText('金额 1536.00').waitFor()
  await pick(page, '库位', 'A架1层')
  await choose(page, '仓库', '原材料库')
  await page.getByRole('button', { name: '库位' }).filter({ hasText: '请选择' }).waitFor()
  await pick(page, '库位', 'C架8层')
  await page.getByLabel('数量').fill('')
  await refused(page, '第1条货品数量未填写', '数量')
  await page.getByLabel('数量').fill('125')
  await save(page)

  const [sent] = await phone.sent('/erp/KFStockIn/Insert')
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

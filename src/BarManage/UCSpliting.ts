import { looked, stepped, typedOr, when, type Effect } from '../kit'
import { isBlank, numberOf } from '../lib/numbers'
import { ask, refusalOf, rowsOf, succeeded } from '../lib/server'
import { goodsTable, noteGoods, packageBill } from './packages'

const bill = packageBill({ name: '拆包分码', verb: '拆包', controller: '/UCSpliting', word: 'Spliting' })

export const UCSpliting = bill.list({
  details: 'UCSplitingDetails',
  creates: 'UCSplitingCreate',
  narrows: looked('WareHouse', '仓库', 'WareHouse'),
  barcode: '拆包条码',
})

export const UCSplitingDetails = bill.details()

const split = typedOr('MatPackageCode', '包号', {
  label: '扫码',
  text: window => window.answerOf<string>('saoma'),
})
const copies = stepped('DecomposeCopies', '分解分数')

async function askRows(action: string, keys: object, overtaken: () => boolean) {
  const answer = await ask('/UCSpliting' + action, keys)
  const rows = rowsOf(answer.data?.ReturnTable)
  if (overtaken()) return undefined
  if (!succeeded(answer) || !rows.length) throw refusalOf(answer)
  return rows
}

const forgetsTheLast: Effect['does'] = ({ values, tables }) => {
  for (const table of tables) table.renew([])
  noteGoods(values)
}

const asksForGoods: Effect['does'] = async ({ values, tables: [goods] }) => {
  const { MatPackageCode: BasicBarcode } = values
  if (isBlank(BasicBarcode)) return
  const rows = await askRows('/ScanningBar', { BasicBarcode }, () => values.MatPackageCode !== BasicBarcode)
  if (!rows) return
  goods!.renew(rows)
  noteGoods(values, rows[0])
}

/** The server makes new barcodes each time it is asked. */
const makesBarcodes: Effect['does'] = async ({ values, tables: [, barcodes] }) => {
  const { MatPackageCode: BasicBarcode, DecomposeCopies } = values
  if (isBlank(BasicBarcode) || !numberOf(DecomposeCopies).gt(0)) return
  const overtaken = () => values.MatPackageCode !== BasicBarcode || values.DecomposeCopies !== DecomposeCopies
  const rows = await askRows('/CreateBar', { BasicBarcode, DecomposeCopies }, overtaken)
  if (rows) barcodes!.renew(rows.map(row => ({ ...row, NetWeightQuantity: row.VisualUnitQuantity })))
}

/** Who taps from 2 to 5 asks once. */
const oncePaused: Effect['does'] = async (form, lines) => {
  const { DecomposeCopies } = form.values
  await new Promise(resolve => setTimeout(resolve, 400))
  if (form.values.DecomposeCopies === DecomposeCopies) await makesBarcodes(form, lines)
}

/** One package becomes several, each with a barcode of its own. */
export const UCSplitingCreate = bill.create({
  barcode: split,
  more: [copies],
  sources: { DecomposeCopies: '2' },
  lines: [goodsTable('拆包货品信息'), { ...bill.barcodes, fixed: true }],
  effects: [
    when(split, forgetsTheLast),
    when(split, asksForGoods),
    when(split, makesBarcodes),
    when(copies, oncePaused),
  ],
})

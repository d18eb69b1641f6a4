import { looked, stepped, typedOr, when, whenever, type Effect, type OpenForm } from '../kit'
import { isBlank, numberOf } from '../lib/numbers'
import { ask, change, codeOf, Refused, refusalOf, rowsOf, succeeded, textOf } from '../lib/server'
import { toast } from '../lib/tips'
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

/** The package that a form is about, and by their actions the questions about it that are answered or will be. */
const questions = new WeakMap<OpenForm, Map<string, string>>()
function askedBy(form: OpenForm) {
  const asked = questions.get(form) ?? new Map<string, string>()
  questions.set(form, asked)
  return asked
}

/** The server makes new barcodes each time it is asked: nothing is asked twice but what has failed. */
async function askRows(form: OpenForm, action: string, keys: object, does = change) {
  const asked = askedBy(form)
  const question = JSON.stringify(keys)
  if (asked.get(action) === question) return undefined
  asked.set(action, question)
  const overtaken = () => asked.get(action) !== question
  try {
    const answer = await does('/UCSpliting' + action, keys)
    if (overtaken()) return undefined
    const rows = rowsOf(answer.data?.ReturnTable)
    if (!succeeded(answer) || !rows.length) throw refusalOf(answer)
    return rows
  } catch (failure) {
    if (overtaken()) return undefined
    asked.delete(action)
    throw failure
  }
}

const forgetsTheLast: Effect['does'] = form => {
  const { values, tables } = form
  const asked = askedBy(form)
  const code = codeOf(values.MatPackageCode)
  if (asked.get('package') === code) return
  asked.clear()
  asked.set('package', code)
  for (const table of tables) table.renew([])
  noteGoods(values)
}

const asksForGoods: Effect['does'] = async form => {
  const { MatPackageCode: BasicBarcode } = form.values
  const rows = isBlank(BasicBarcode) ? undefined : await askRows(form, '/ScanningBar', { BasicBarcode }, ask)
  if (!rows) return
  form.tables[0]!.renew(rows)
  noteGoods(form.values, rows[0])
}

const makesBarcodes: Effect['does'] = async form => {
  const { values, tables } = form
  const { MatPackageCode: BasicBarcode, DecomposeCopies } = values
  const barcodes = tables[1]!
  const asked = askedBy(form)
  const questionFor = (copies: unknown) => ({ BasicBarcode, DecomposeCopies: copies })
  if (isBlank(BasicBarcode)) return
  if (!numberOf(DecomposeCopies).gt(0)) {
    asked.delete('/CreateBar')
    return barcodes.renew([])
  }
  try {
    const rows = await askRows(form, '/CreateBar', questionFor(DecomposeCopies))
    if (!rows) return
    if (barcodes.lines.some(({ filled }) => filled)) toast('请核对净重')
    barcodes.renew(rows.map(row => ({ ...row, NetWeightQuantity: row.VisualUnitQuantity, DecomposeCopies })))
    form.seenFirst('拆出的条码')
  } catch (failure) {
    // What is there stays, under the number of copies for which it was made, unless another has been chosen since.
    const copies = barcodes.rows()[0]?.DecomposeCopies
    if (copies && failure instanceof Refused && values.DecomposeCopies === DecomposeCopies) {
      values.DecomposeCopies = textOf(copies)
      asked.set('/CreateBar', JSON.stringify(questionFor(copies)))
    }
    throw failure
  }
}

/** Who taps from 2 to 5, or does so while another package comes in, asks once. */
const oncePaused: Effect['does'] = async (form, lines) => {
  const meant = () => `${codeOf(form.values.MatPackageCode)} ${form.values.DecomposeCopies}`
  const before = meant()
  await new Promise(resolve => setTimeout(resolve, 400))
  if (meant() === before) await makesBarcodes(form, lines)
}

/** One package becomes several, each with a barcode of its own. */
export const UCSplitingCreate = bill.create({
  barcode: split,
  more: [copies],
  sources: { DecomposeCopies: '2' },
  lines: [goodsTable('拆包货品信息'), { ...bill.barcodes, fixed: true }],
  effects: [
    whenever(split, forgetsTheLast),
    whenever(split, asksForGoods),
    whenever(split, oncePaused),
    when(copies, oncePaused),
  ],
})

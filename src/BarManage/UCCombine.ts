import { eachCode, fromMaster, show, typedOr, when, type Effect } from '../kit'
import { sum, type Amount } from '../lib/numbers'
import {
  ask,
  change,
  codeOf,
  Refused,
  refusalOf,
  rowsOf,
  succeeded,
  type Answer,
  type Row,
} from '../lib/server'
import type { PageWindow } from '../lib/windows'
import { goodsTable, noteGoods, packageBill } from './packages'

const bill = packageBill({ name: '合包组码', verb: '合包', controller: '/UCCombine', word: 'Combine' })

export const UCCombine = bill.list({
  details: 'UCCombineDetails',
  creates: 'UCCombineCreate',
  narrows: fromMaster('MaterialSort', '货品分类'),
  barcode: '合包条码',
})

export const UCCombineDetails = bill.details()

/** Reads the packages that are put together, one after the other. */
export const UCCombineSaoma = eachCode('扫码添加', '完成')

async function askPackage(BasicBarcode: string) {
  const answer = await ask('/UCCombine/ScanningBar', { BasicBarcode })
  const empty = succeeded(answer) && !rowsOf(answer.data?.ReturnTable).length
  return empty ? { code: 500, message: `没有查到包${BasicBarcode}中的货品` } : answer
}

/** The line of a package knows all that the package holds. */
function lineOf({ data }: Answer): Row {
  const goods = rowsOf(data?.ReturnTable)
  const [first = {}] = goods
  return { ...first, NetWeightQuantity: first.VisualUnitQuantity ?? first.NetWeightQuantity, goods }
}

/** The barcode in an answer, which may hold it by itself or in any of its tables. */
function barcodeIn(data: unknown) {
  if (!(data instanceof Object)) return codeOf(data)
  const rows: Row[] = [data, ...Object.values(data).flat()].map(row => Object(row) as Row)
  return rows.map(row => show('{MatPackageCode|BasicBarcode}', row)).find(code => code)
}

/** Each question makes a barcode: the page waits, and takes no second tap. */
async function newBarcode(window: PageWindow) {
  const answer = await change('/UCCombine/CreateBar', {}, { waiting: window })
  if (!succeeded(answer)) throw refusalOf(answer)
  const code = barcodeIn(answer.data)
  if (!code) throw new Refused(answer, true, '没有取到新条码')
  return code
}

const figures = ['Quantity', 'NetWeightQuantity', 'ComWeightQuantity']

/** The bill tells what its packages hold, and notes the goods of the last one, as much as there is of all. */
const tellsGoods: Effect['does'] = ({ values, tables: [packages, goods] }) => {
  const rows = packages!.rows()
  const held = rows.map(row => rowsOf(row.goods))
  goods!.renew(held.flat())
  const together = figures.map(key => [key, sum(rows.map(row => row[key] as Amount))])
  noteGoods(values, rows.length ? { ...held.at(-1)?.[0], ...Object.fromEntries(together) } : {})
}

/** Several packages become one, under a new barcode. */
export const UCCombineCreate = bill.create({
  barcode: typedOr('MatPackageCode', '合包条码', { label: '生成', text: newBarcode }),
  lines: [
    {
      ...bill.barcodes,
      closesUp: true,
      makesUp: { NetWeightQuantity: 'NetWeightQuantity' },
      adds: {
        label: '扫码添加',
        scans: { page: 'UCCombineSaoma', key: 'MatPackageCode', asks: askPackage, tells: lineOf },
      },
    },
    goodsTable('合包货品信息'),
  ],
  effects: (['lines added', 'lines back', 'line removed'] as const).map(moment => when(moment, tellsGoods)),
})

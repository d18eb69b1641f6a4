import { paged, Refusal, text, type Answer, type Row } from './answers.ts'
import { billKinds } from './data.ts'
import { goodsOf, goodsRow, listOf, lists, named, titles, type Item } from './masters.ts'
import { batchNumbers } from './packages.ts'

const codeField = (list: string) =>
  list === 'Company' || list === 'BusinessType' ? list + 'ID' : list + 'Code'

/** An entry under the names that pickers of any list read, and under those of its own. */
const rowOf =
  (list: string) =>
  ({ code, name, more }: Item) =>
    named({
      KeyFieldCode: code,
      KeyFieldName: name,
      [codeField(list)]: code,
      [list + 'Name']: name,
      ...more,
    })

const IDENTITY = ['userName', 'dbName', 'uuid', 'unitType', 'MobileID', 'PlugOrderID', 'page', 'condition']

/** Entries that carry each of the given values, as locations carry their warehouse. */
function relying(items: Item[], values: unknown[]) {
  const wanted = values.map(text)
  return items.filter(({ more }) => wanted.every(value => value && Object.values(more).includes(value)))
}

function searched(items: Item[], body: Row) {
  const words = text(body.condition).toLowerCase().split(/\s+/)
  const fields = Object.entries(body).filter(([field, value]) => !IDENTITY.includes(field) && text(value))
  return items.filter(({ code, name, more }) => {
    const shown = `${code} ${name} ${text(more.SpeciModel)}`.toLowerCase()
    return (
      words.every(word => shown.includes(word)) &&
      fields.every(([field, value]) => [value].flat().map(text).includes(text(more[field])))
    )
  })
}

/** The operation types of a bill that a look-up names, as getNKDeliveryInHelp does. */
function operationTypesOf(word: string) {
  const bill = Object.keys(billKinds).find(bill => word.endsWith(bill))
  return bill && relying(lists.OperationType!, [billKinds[bill]])
}

/** Answers every look-up and picker: /admin/getSettleHelp, /admin/getDeptConditionfilter ... */
export function lookUp(path: string, body: Row): Answer | undefined {
  const action = path.replace(/^\/(admin|help)\//, '')
  if (action === 'getHelpMaterial_Multiple')
    return paged(searched(lists.Material!, body), body.page, rowOf('Material'))
  if (action === 'getHelpMaterialSortMultiple')
    return paged(lists.MaterialSort!, body.page, rowOf('MaterialSort'))
  if (action === 'getMaterial_Cg_JudgeReturn') {
    const rows = [body.MatInCode].flat().map(code => {
      const item = goodsOf(code)
      if (!item) throw new Refusal(`货品${text(code)}不存在`)
      return goodsRow(item)
    })
    return { code: 200, rows, total: rows.length }
  }

  const [, word, way] = /^get(\w+?)_?(Help|Rely|Conditionfilter)$/.exec(action) ?? []
  if (!word) return undefined
  const ofBill = operationTypesOf(word)
  const list = ofBill ? 'OperationType' : word === 'ProductNumber' ? word : listOf(word)
  if (!list) return undefined
  const entries = list === 'ProductNumber' ? batchNumbers : lists[list]!
  if (way === 'Conditionfilter')
    return { ...paged(searched(entries, body), body.page, rowOf(list)), title: titles[list] }

  const { RelyInfo, RelyInfo1, RelyInfo2 } = body
  const relies = [RelyInfo, RelyInfo1, RelyInfo2].filter(value => value !== undefined)
  const found = ofBill || (way === 'Rely' ? relying(entries, relies) : entries)
  return { code: 200, rows: found.map(rowOf(list)), total: found.length, pageCount: 1 }
}

import { paged, Refusal, text, type Answer, type Row } from './answers.ts'
import { picked } from './bills/cites.ts'
import { goodsOf, goodsRow, listOf, lists, named, titles, type Item } from './masters.ts'
import { allBills } from './modules/index.ts'
import { batchNumbers } from './packages.ts'

/** Lists whose rows bear the name of another. */
const stems: Record<string, string> = { YZWareHouse: 'WareHouse', ReimburseCity: 'City', Citys: 'City' }

const offered = (list: string) =>
  ['Customer', 'Bacc'].includes(list) ? [...lists[list]!, ...lists.Prospect!] : lists[list]!

/** What else some lists tell of their entries. */
const BESIDES = `CompanyID IsExistLocation BankCode CapacityCode MatInCode SpeciModel MaterialSortCode BOMMainID BOMDescribe
  RoutingID RoutingCode RoutingDescribe`

/** An entry under the names that pickers of any list read, and under those of its own. */
function rowOf(list: string) {
  const stem = stems[list] ?? list
  const codeField = ['Company', 'BusinessType'].includes(stem) ? stem + 'ID' : stem + 'Code'
  return ({ code, name, more }: Item) =>
    named({
      KeyFieldCode: code,
      KeyFieldName: name,
      [codeField]: code,
      [stem + 'Name']: name,
      ...picked(BESIDES, more),
    })
}

const NO_FILTERS = ['userName', 'dbName', 'uuid', 'unitType', 'MobileID', 'PlugOrderID', 'page', 'condition']

/**
 * Finds by words of the name, the code or the model, and by further fields of an entry. RelyInfo may be the
 * value of any field: locations carry their warehouse, shifts their product line. A machine's process does not count:
 * its code may be that of a line.
 */
function searched(items: Item[], { condition, ...body }: Row) {
  const words = text(condition).toLowerCase().split(/\s+/)
  const fields = Object.entries(body).filter(([field, value]) => !NO_FILTERS.includes(field) && text(value))
  return items.filter(({ code, name, more }) => {
    const owners = Object.values({ ...more, ProcessCode: '' }).flat()
    const shown = `${code} ${name} ${text(more.SpeciModel)}`.toLowerCase()
    return (
      words.every(word => shown.includes(word)) &&
      fields.every(([field, value]) => {
        const wanted = [value].flat().map(text)
        return field.startsWith('RelyInfo')
          ? owners.some(value => wanted.includes(text(value)))
          : wanted.includes(text(more[field]))
      })
    )
  })
}

/** What a line begins with that somebody puts on a bill. What the goods cost, and how they are taxed, is agreed there. */
const OF_GOODS = `MatInCode MaterialCode MaterialName SpeciModel MaterialCharacter UnitCode UnitName UnitBaseRate
  IsExistVisualUnit VisualUnitCode VisualUnitBaseRate IsBatchManage IsGuaranteePeriod`

function pickedGoods(codes: unknown): Answer {
  const rows = [codes].flat().map(code => {
    const goods = goodsOf(code)
    if (!goods) throw new Refusal(`货品${text(code)}不存在`)
    return picked(OF_GOODS, goodsRow(goods))
  })
  return { code: 200, rows, total: rows.length }
}

/** Answers every look-up and picker: /admin/getSettleHelp, /admin/getDeptConditionfilter ... */
export function lookUp(path: string, body: Row): Answer | undefined {
  const action = path.replace(/^\/(admin|help)\//, '')
  if (action === 'getMaterial_Cg_JudgeReturn') return pickedGoods(body.MatInCode)
  if (action === 'getHelpMaterial_Multiple') return lookUp('getMaterialConditionfilter', body)
  if (action === 'getHelpMaterialSortMultiple') return lookUp('getMaterialSortConditionfilter', body)

  const [, word, way] = /^get(\w+?)_?(Help|Rely|Conditionfilter)$/.exec(action) ?? []
  if (!word) return undefined
  // getNKDeliveryInHelp names a bill and means its operation types.
  const bill = way === 'Help' ? allBills[word] : undefined
  if (bill?.operations) return lookUp('getOperationTypeRely', { RelyInfo: bill.operations })

  const list = word === 'ProductNumber' ? word : listOf(word.replace(/_.*|\d+$/, ''))
  if (!list && bill) throw new Refusal(`${bill.title}没有业务类型`)
  if (!list) return undefined
  const entries = list === 'ProductNumber' ? batchNumbers : offered(list)
  const dependsOnNothing = way === 'Rely' && !text(body.RelyInfo ?? body.RelyInfo1)
  const found = dependsOnNothing ? [] : searched(entries, body)
  if (way === 'Conditionfilter') return { ...paged(found, body.page, rowOf(list)), title: titles[list] }
  return { code: 200, rows: found.map(rowOf(list)), total: found.length, pageCount: 1 }
}

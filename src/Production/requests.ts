import {
  byToday,
  byUser,
  carried,
  dated,
  form,
  inserts,
  looked,
  onlyWith,
  picked,
  sameAs,
  shown,
  unsent,
  updates,
  type Field,
  type FormDefinition,
  type TableDefinition,
} from '../kit'
import { goodsLine } from '../bills/stock'

/** What the workshops ask of the warehouse, and what they hand over, for the tasks that they work on. */

export const product = '{MaterialDescribe}（{MatInCode}）'

/** What goods tell of their batch, as far as they are kept by batches. */
export const ofBatch = {
  批号: onlyWith('IsBatchManage', 'ProductNumber'),
  生产日期: onlyWith('IsGuaranteePeriod', 'ProductDate'),
  失效日期: onlyWith('IsGuaranteePeriod', 'InvalidityDate'),
}

export const day = (label: string) => dated('BillDate', label, 'never empty')
export const workshop = shown('DeptCode', '生产车间', 'DeptName')
export const person = (label: string) => picked('Person', label, 'PersonRef')
/** The shifts and the places of the bill's production line. */
export const shift = looked('PartyEntry', '生产班次', 'PartyEntry', ['ProductLineCode'])
export const store = looked('ShopStore', '存放位置', 'ShopStore', ['ProductLineCode'])

/** How much of the goods, and where a line says it. */
export interface Amount {
  unit: string
  quantity: string
  fields: Field[]
}
export const stored = (quantity: Field): Amount => ({
  unit: 'UnitName',
  quantity: quantity.key,
  fields: [...carried('UnitCode', 'UnitBaseRate'), quantity],
})
/** A proposal says it under names of its own. */
export function proposed(quantity: Field): Amount {
  const open = { ...quantity, key: 'ReferQuantity' }
  return {
    unit: 'PUUnitName',
    quantity: open.key,
    fields: [
      sameAs('UnitCode', { key: 'PUUnitCode' }),
      sameAs('UnitBaseRate', { key: 'PUUnitBaseRate' }),
      ...unsent(open),
      sameAs(quantity.key, open),
    ],
  }
}

interface Request<Key extends string> extends Pick<
  FormDefinition<Key>,
  'shows' | 'header' | 'checks' | 'effects'
> {
  name: string
  controller: string
}

export type RequestLines = Omit<TableDefinition, 'title'>

/** The server proposes such a bill for ticked tasks; each correction is dated anew. */
export function requestForms<Key extends string>({ name, controller, ...shared }: Request<Key>) {
  const told = (lines: RequestLines) => ({
    ...shared,
    lines: { ...goodsLine, ...lines, fixed: true as const },
  })
  return {
    create: (lines: RequestLines) =>
      form<Key>({
        title: `${name}『新建』`,
        cites: controller + '/TaskCreate',
        ...told(lines),
        sources: { ...byToday, ...byUser },
        saves: inserts(controller + '/Insert', 'close'),
      }),
    update: (lines: RequestLines) =>
      form<Key>({
        title: `${name}[修改]`,
        corrects: controller + '/getOne',
        ...told(lines),
        sources: byToday,
        saves: updates(controller + '/Update'),
      }),
  }
}

import {
  byToday,
  byUser,
  dated,
  form,
  given,
  inserts,
  looked,
  picked,
  required,
  shown,
  updates,
  type FormDefinition,
  type TableDefinition,
} from '../kit'
import { goodsLine } from '../bills/lines'
import * as by from './filters'

/** What the workshops ask of the warehouse, and what they hand over, for the tasks that they work on. */

/** By what the tasks are found for which such a bill is made. */
export const tasks = [
  by.dept,
  by.productLine,
  by.taskType,
  by.product,
  by.productSort,
  by.task,
  by.plan,
  by.lot,
]

/** What goods tell of their lot, as far as they are kept by lots. */
export const ofBatch = {
  批号: given('IsBatchManage', 'ProductNumber'),
  生产日期: given('IsGuaranteePeriod', 'ProductDate'),
  失效日期: given('IsGuaranteePeriod', 'InvalidityDate'),
}

export const day = (label: string) => dated('BillDate', label, 'never empty')
export const workshop = shown('DeptCode', '生产车间', 'DeptName')
export const person = (label: string) => picked('Person', label, 'PersonRef')
/** The shifts and the places of the bill's production line. */
export const shift = looked('PartyEntry', '生产班次', 'PartyEntry', ['ProductLineCode'])
export const store = looked('ShopStore', '存放位置', 'ShopStore', ['ProductLineCode'])

/** Who hands something over, on which shift, and where it is put. */
export const handedOver = {
  PersonCode: required,
  PartyEntryCode: required,
  ShopStoreCode: required,
}

interface Request<Key extends string> extends Pick<
  FormDefinition<Key>,
  'shows' | 'header' | 'checks' | 'effects'
> {
  name: string
  controller: string
  /** The field that holds its number. */
  number: Key
}

export type RequestLines = Omit<TableDefinition, 'title'>

/** The server proposes such a bill for ticked tasks; each correction is dated anew. */
export function requestForms<Key extends string>({ name, controller, number, ...shared }: Request<Key>) {
  const unnumbered = shared.header.map(field => (field.key === number ? { ...field, label: '' } : field))
  const told = (lines: RequestLines): Omit<FormDefinition<Key>, 'title' | 'saves'> => ({
    ...shared,
    lines: { ...goodsLine, ...lines, fixed: true },
  })
  return {
    create: (lines: RequestLines) =>
      form<Key>({
        title: `${name}『新建』`,
        cites: controller + '/TaskCreate',
        ...told(lines),
        header: unnumbered,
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

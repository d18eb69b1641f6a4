import { blankAtFirst, period, picked, typed, type Filter } from '../kit'
import { company, unit } from './bill'
import { wareHouse } from './header'
import { transfer } from './internal'

/** By what stock bills, and the documents that they cite, are found. */

export const date = period('单据日期')
export const number = typed('InOutCode', '单据号')
const deptCalled = (name: string) => picked('Dept', name, 'DeptRef')
export const dept = deptCalled('部门')
export const person = picked('Person', '库管员', 'PersonRef')

export const partner = picked('Bacc', '往来单位', 'BaccRef')
export const customer = picked('Bacc', '客户', 'BaccRef')
export const supplier = picked('Bacc', '供应商', 'SupplierRef')

export { wareHouse }
export { into, operationType, outOf } from './internal'

export const material = picked('Material', '货品', 'MaterialRef')
export const materialSort = picked('MaterialSort', '货品分类', 'MaterialSortRef')

export const task = typed('PRCTaskCode', '生产任务单号')

/** Who has written a document that can be cited, when, and for which goods. */
export const documentOf = ({ dept }: Pick<typeof transfer, 'dept'>) => [deptCalled(dept), ...date, material]
export const document = documentOf(transfer)

/** When a stock bill was written, its number, and who is in charge, as the bill calls them. */
export const billOf = ({ dept }: typeof transfer) => [...date, number, person, deptCalled(dept)]
export const bill = billOf(transfer)

/** The same for what is bought or sold: by the order, the other party, and what else the bill is made of. */
export const trade = (order: Filter, party: Filter, ...notes: Filter[]) => [
  ...date,
  order,
  number,
  person,
  dept,
  party,
  wareHouse,
  ...notes,
]

/** Which part of the firm has written a bill. */
export const units = [unit, ...blankAtFirst(company)]

import * as kit from '../kit'
import {
  byHand,
  byToday,
  byUser,
  carried,
  dated,
  dates,
  inserts,
  looked,
  picked,
  remark,
  shown,
  typed,
  updates,
  type Field,
  type Filter,
} from '../kit'
import { constant, kept, ofHeader, type LineField, type LinesDefinition } from '../kit/lines'
import {
  amountOf,
  closesLine,
  lineRemark,
  makers,
  saved,
  shelfLife,
  stockActions,
} from '../kit/shapes/stock'

/** What the bills of the workshops share. They tell how much, never what it is worth. */

const operationType = (code: string) => looked('OperationType', '业务类型', 'YZOperationType', code)

export const warehouse = looked('WareHouse', '仓库', 'YZWareHouse')

const [from, to] = dates('单据日期', { start: ' ' })

/** These lists send one blank in place of an empty start date, always. */
export const filters: Filter[] = [
  { ...from, unset: ' ' },
  to,
  typed('InOutCode', '单据号'),
  picked('Person', '库管员', 'PersonRef'),
  picked('Dept', '部门', 'DeptRef'),
  warehouse,
]

export const whereAndWho = {
  日期: 'BillDate',
  仓库: 'WareHouseName',
  业务类型: 'OperationTypeName',
  部门: 'DeptName',
  库管员: 'PersonName',
}

export const list = (
  title: string,
  controller: string,
  status: string,
  submitted: string,
  types: string,
  detailsPage: string,
) =>
  kit.list({
    title,
    path: controller + '/getList',
    status,
    ...(submitted && {
      counts: controller + '/getStatusDetail',
      tabs: { 待提交: '01', 已提交: submitted },
    }),
    filters: [...filters, operationType(types)],
    id: 'InOutMainID',
    row: { title: 'InOutCode', badge: 'StatusName', pairs: whereAndWho },
    opens: { page: detailsPage, extras: ['InOutMainID'] },
  })

export const details = (title: string, controller: string, quantity: string, updatePage: string) =>
  kit.details({
    title,
    id: 'InOutMainID',
    load: controller + '/getOne',
    header: { 单据号: 'InOutCode', ...whereAndWho, 创建方式: 'GenerationTypeName', 备注: 'Remark', ...makers },
    sections: [
      {
        title: '货品',
        table: 'SubTable',
        always: true,
        line: {
          title: 'MaterialName',
          pairs: {
            编码: 'MaterialCode',
            规格型号: 'SpeciModel',
            数量: `{${quantity}} {UnitName}`,
            生产日期: 'ProductDate',
            失效日期: 'InvalidityDate',
            备注: 'RemarkSub',
          },
        },
        close: closesLine(controller),
      },
    ],
    totals: { table: 'SubTable', of: { 数量: quantity } },
    actions: stockActions(controller),
    edit: { page: updatePage, when: saved },
  })

export const header = (type: Field<'OperationTypeCode'>) => [
  dated('BillDate', '单据日期'),
  ...carried('InOutMainID'),
  shown('InOutCode', '单据号'),
  shown('GenerationTypeNumber', '创建方式', 'GenerationTypeName'),
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  warehouse,
  type,
  remark('Remark', '备注'),
]

const noDept = { DeptCode: '请填写部门' }
const noPerson = { PersonCode: '请填写库管员' }
const noWarehouse = { WareHouseCode: '请填写仓库' }
const noType = { OperationTypeCode: '请填写业务类型' }
export const citeChecks = { ...noDept, ...noPerson, ...noWarehouse }

export const lines = (quantity: string, ...fields: LineField[]): LinesDefinition => ({
  number: 'InOutSubID',
  fields: [...amountOf(quantity), ...fields, ...shelfLife, ofHeader('InOutMainID')],
  amounts: { quantity },
  totals: { 数量: quantity },
})

export const create = (title: string, controller: string, quantity: string, types: string, draft: string) =>
  kit.form({
    title,
    header: header(operationType(types)),
    starts: { ...byToday, ...byUser, ...byHand },
    lines: {
      ...lines(quantity, lineRemark, constant('LocationCode', ''), constant('ProductNumber', '')),
      draft,
    },
    checks: { ...noDept, ...noWarehouse, ...noType },
    saves: inserts(controller + '/Insert'),
    then: 'again',
  })

export const update = (title: string, controller: string, quantity: string, types: string) =>
  kit.form({
    title,
    header: header(operationType(types)),
    loads: controller + '/getOne',
    lines: lines(quantity, ...kept('', 'LocationCode'), lineRemark, ...kept('', 'ProductNumber')),
    checks: { ...noDept, ...noPerson, ...noWarehouse, ...noType },
    saves: updates(controller + '/Update'),
    then: 'close',
  })

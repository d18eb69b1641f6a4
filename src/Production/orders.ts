import { codeOf } from '../lib/server'
import {
  about,
  amount,
  atRate,
  dated,
  onLeaving,
  sets,
  shown,
  unsent,
  type BillAction,
  type Field,
  type PairRows,
  type Pairs,
} from '../kit'
import { forGood } from '../bills/decisions'
import { goodsName } from '../bills/goods'

/** Plans and tasks: each is about one product, of which so much is made until some day. */

// --- what is made ------------------------------------------------------------------------------------

export const made: PairRows = [{ 生产产品: goodsName }, { 规格型号: 'SpeciModel', 单位: 'UnitName' }]

/** By its product a row is found, and by how much of it there is to do. */
export const wanted = (label: string, quantity: string): Pairs => ({
  生产产品: about(goodsName),
  [label]: amount(`{${quantity}} {UnitName}`),
})
/** What tells a product from others of its name. */
export const variant = { 规格型号: 'SpeciModel', 货品属性: 'MaterialCharacter' }

export const output = {
  产出总量: 'EDeliveryTaskQuantity',
  产出正品: 'EDeliveryDeliveryQuantity',
  产出废品: 'EDeliveryScrapQuantity',
  完工日期: 'EDeliveryDate',
}

// --- how it is planned -------------------------------------------------------------------------------

/** What is known of the product besides its number. */
export const described = unsent(
  shown('MaterialName', '产品名称'),
  shown('SpeciModel', '规格型号'),
  shown('MaterialCharacter', '产品属性'),
)
export const unit = shown('UnitCode', '单位', 'UnitName')
export const dates = [dated('ManufactureDate', '开工日期'), dated('DeliveryDate', '交货日期')]

/** The target is what has to be made for so much of the product: the same, unless some is scrapped. */
export const aimsAt = (target: Field, quantity: Field, scrapRate: Field) =>
  onLeaving(sets(target, atRate(quantity, scrapRate)))

/** The product's parts, and with them the way it is made. */
const parts: Field<'BOMMainID'> = {
  key: 'BOMMainID',
  name: 'BOMCode',
  label: 'BOM单号',
  editor: { by: 'lookup', lookup: 'BOM', given: ['MatInCode'] },
}
export const recipe = [
  parts,
  shown('RoutingID', '工艺编号', 'RoutingCode'),
  ...unsent(shown('BOMDescribe', 'BOM描述'), shown('RoutingDescribe', '工艺描述')),
]

/** What a form asks of the product, in this order: how much of it is made until when, and of which parts. */
export const ofProduct = <Key extends string>(...figures: Field<Key>[]) =>
  [...described, unit, ...figures, ...dates, ...recipe].map(({ key }) => key)

// --- from the plan to the finished goods -------------------------------------------------------------

interface Step extends Pick<BillAction, 'label' | 'kind' | 'done'> {
  /** The word of the status in which it can be done. */
  at: string
  action: string
  /** The user is asked first. */
  asks?: true
  /** So is who does what nobody can take back. */
  lasts?: true
}

const steps: Step[] = [
  { at: 'Established', label: '删除', kind: 'delete', action: 'Delete', asks: true, done: '删除成功!' },
  { at: 'Established', label: '审核', action: 'Check', done: '审核完成!' },
  { at: 'Confirmation', label: '弃审', kind: 'undo', action: 'Abandon', done: '弃审完成!' },
  { at: 'Confirmation', label: '下达', action: 'Release', asks: true, done: '下达成功!' },
  { at: 'Release', label: '收回', kind: 'undo', action: 'Retract', asks: true, done: '收回完成!' },
  { at: 'Executive', label: '完工', action: 'Technology', lasts: true, done: '完工成功!' },
]

interface Released {
  controller: string
  /** The field that holds the word of the status. */
  status: string
  /** The field that holds the number. */
  number: string
  /** The step after which the page stays open. */
  staysAfter: '审核' | '弃审'
}

/** What comes next for a plan or a task. */
export const release = ({ controller, status, number, staysAfter }: Released): BillAction[] =>
  steps.map(({ at, action, asks, lasts, ...step }) => {
    const question = `确认要${step.label}计划{${number}}吗？`
    return {
      ...step,
      path: `${controller}/${action}`,
      when: header => codeOf(header[status]) === at,
      confirm: lasts ? forGood(question) : asks && question,
      then: step.label === staysAfter ? 'stay' : 'close',
    }
  })

/** It is corrected before it has been checked. */
export const isNew = (status: string) => (header: Record<string, unknown>) =>
  codeOf(header[status]) === 'Established'

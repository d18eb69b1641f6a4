import {
  carried,
  fromMaster,
  number,
  picked,
  product,
  sets,
  shown,
  type Effect,
  type Field,
  type Values,
} from '../kit'
import { ask, codeOf, NoAnswer, refusalOf, rowsOf, textOf, type Row } from '../lib/server'
import { toast } from '../lib/tips'

/** So much for each day on a trip. How much that is depends on who travels, and for which company. */

export const item = fromMaster('ReimburseItem', '报销项目')
export const city = picked('City', '城市', 'CityRef')
export const project = fromMaster('DutyProject', '项目名称', 'Project')
export const days = number('SubsidyQuantity', '出差天数')
/** Some standards are the price itself, others only say how much it may be. */
export const price: Field = { ...number('SubsidyPrice', '补助标准'), fixedBy: ['ControlModeCode', 'Norm'] }
export const subsidyMoney: Field = { ...shown('SubsidyMoney', '补助金额'), decimals: 2, ifEmpty: '' }
export const daysAtPrice = sets(subsidyMoney, product(days, price))

/** What an allowance notes of its standard, and for whom that holds. */
export const noted = carried(
  ...['AreaLevelCode', 'PostLevelCode', 'ControlModeCode', 'LimitSubsidyPrice', 'PricedFor'],
)
export const notesOf = (standard: Row | undefined, PricedFor: string) =>
  ({ ...Object.fromEntries(noted.map(({ key }) => [key, standard?.[key]])), PricedFor }) as Values

/** What has been chosen, once all of it has. */
function chosen(values: Row, ...keys: string[]) {
  const codes = keys.map(key => codeOf(values[key]))
  return codes.every(code => code) ? codes.join(' ') : ''
}
/** For what a price holds, and for whom. */
export const tripOf = (values: Row) => chosen(values, item.key, city.key, project.key)
export const whom = (values: Row) => chosen(values, 'PersonCode', 'CompanyID')

/** Asks what the firm pays an applicant for a day on a trip. */
export const askStandard = (
  { PersonCode, CompanyID }: Row,
  { ReimburseItemCode, CityCode, DutyProjectCode }: Row,
) =>
  ask<Row[]>('/admin/BX_ReimburseApply_PriceOperation', {
    PersonCode,
    ReimburseItemCode,
    CityCode,
    DutyProjectCode,
    CompanyID,
  })

export const NO_STANDARD = '未找到适合的报销标准，请重新填写'

/**
 * Another applicant or company has standards of its own, and the allowances that are there follow them. A price that the
 * writer has said himself stays: the server judges it.
 */
export const pricesAnew: Effect['does'] = async ({ values, tables: [allowances], ...form }) => {
  const now = whom(values)
  let isNew = false
  for (const line of [...allowances!.lines]) {
    const { row } = line
    const { PricedFor = '', SubsidyMoney } = row
    const then = PricedFor || whom(form.documentHeader())
    if (!now || then === now || !tripOf(row)) continue
    const answer = await askStandard(values, row)
    // Somebody else may have been chosen meanwhile.
    if (whom(values) !== now) return
    const [standard] = rowsOf(answer.data)
    const mode = textOf(standard?.ControlModeCode)
    // As without any answer, a save asks again, and waits until there is one.
    if (!mode) throw new NoAnswer(answer, true, standard ? NO_STANDARD : refusalOf(answer).message)
    const price = mode.trim() === 'Norm' && { SubsidyPrice: textOf(standard!.SubsidyPrice) }
    allowances!.write(line, { ...notesOf(standard, now), ...price })
    isNew ||= Number(row.SubsidyMoney) !== Number(SubsidyMoney)
  }
  if (!isNew) return
  toast('报销补助已重新计算')
  form.seenFirst('请核对报销补助')
}

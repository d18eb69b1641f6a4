import {
  carried,
  empties,
  fromMaster,
  number,
  picked,
  product,
  sets,
  shown,
  type Effect,
  type Field,
  type Line,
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
const partOf = (row: Row | undefined, fields: readonly Field[]) =>
  Object.fromEntries(fields.map(({ key }) => [key, row?.[key]])) as Values

/** The codes that have been chosen, once all of them have. */
function chosen(values: Row, ...keys: string[]) {
  const codes = keys.map(key => codeOf(values[key]))
  return codes.every(code => code) ? codes.join(' ') : ''
}
/** For which trip a price holds, and for whom. */
const tripOf = (values: Row) => chosen(values, item.key, city.key, project.key)
const travellerOf = (values: Row) => chosen(values, 'PersonCode', 'CompanyID')

const NO_STANDARD = '未找到适合的报销标准，请重新填写'

/** Asks what the firm pays an applicant for a day on a trip. */
async function standardFor(applicant: Row, trip: Row) {
  const { PersonCode, CompanyID } = applicant
  const { ReimburseItemCode, CityCode, DutyProjectCode } = trip
  const asked = { PersonCode, ReimburseItemCode, CityCode, DutyProjectCode, CompanyID }
  const answer = await ask<Row[]>('/admin/BX_ReimburseApply_PriceOperation', asked)
  const [told] = rowsOf(answer.data)
  const mode = textOf(told?.ControlModeCode)
  const fixed = mode.trim() === 'Norm' && { SubsidyPrice: textOf(told?.SubsidyPrice) }
  return {
    answer,
    told,
    mode,
    given: { ...partOf(told, noted), PricedFor: travellerOf(applicant), ...fixed } as Values,
  }
}

/**
 * Prices the allowance that is being written, for another trip, too. Until there is an answer nothing changes, and
 * nothing is handed over: what holds for one trip does not hold for another.
 */
export function prices(line: Row | undefined, applicant: Row): Effect['does'] {
  /** The trip for which there has been an answer: whoever chooses the same again keeps its price. */
  let answered = line && tripOf(line)
  /** The price of the trip that another has taken the place of. */
  let former: string | undefined

  return async (open, lines) => {
    const { values, write } = open
    const trip = tripOf(values)
    if (!trip) return
    /** Something else may have been chosen meanwhile. */
    const isMeant = () => tripOf(values) === trip
    former ??= textOf(values.SubsidyPrice)
    const standard = await standardFor(applicant, values).catch(failure => {
      if (isMeant()) throw failure
    })
    if (!standard || !isMeant()) return
    const { answer, told, mode, given } = standard
    const isFormer = trip !== answered && textOf(values.SubsidyPrice) === former
    answered = trip
    former = undefined

    const isTyped = ['Limit', 'Fact'].includes(mode.trim()) || !told || (!mode && !line)
    write({ ...(isTyped && isFormer && { SubsidyPrice: '' }), ...given })
    if (!told) throw refusalOf(answer)
    if (mode) return
    toast(NO_STANDARD)
    empties(item, city, project)(open, lines)
  }
}

/** What allowances were for others who have been the applicant. */
const knownFor = new WeakMap<Line, Record<string, Values>>()

/**
 * Another applicant or company has standards of its own, and the allowances that are there follow them. A price that the
 * writer has said himself stays: the server judges it.
 */
export const pricesAnew: Effect['does'] = async ({ values, tables: [allowances], ...form }) => {
  const now = travellerOf(values)
  let isNew = false
  for (const line of [...allowances!.lines]) {
    const { row } = line
    const { PricedFor, SubsidyMoney } = row
    const then = PricedFor || travellerOf(form.documentHeader())
    if (!now || then === now || !tripOf(row)) continue
    const known = { ...knownFor.get(line), [then]: partOf(row, [price, subsidyMoney, ...noted]) }
    knownFor.set(line, known)
    let given = known[now]
    if (!given) {
      const standard = await standardFor(values, row)
      // Somebody else may have been chosen meanwhile.
      if (travellerOf(values) !== now) return
      const { answer, told, mode } = standard
      // As without any answer, a save asks again, and waits until there is one.
      if (!mode) throw new NoAnswer(answer, true, told ? NO_STANDARD : refusalOf(answer).message)
      given = standard.given
    }
    allowances!.write(line, given)
    isNew ||= Number(row.SubsidyMoney) !== Number(SubsidyMoney)
  }
  if (!isNew) return
  toast('报销补助已重新计算')
  form.seenFirst('报销补助')
}

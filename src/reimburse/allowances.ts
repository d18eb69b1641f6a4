import {
  carried,
  empties,
  fromMaster,
  number,
  picked,
  product,
  sets,
  shown,
  type Checks,
  type Effect,
  type Field,
  type Line,
  type Values,
} from '../kit'
import { ask, codeOf, refusalOf, rowsOf, succeeded, textOf, type Row } from '../lib/server'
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
/** The standard is the price itself. */
const isFixed = ({ ControlModeCode }: Row) => textOf(ControlModeCode).trim() === 'Norm'

/** What becomes of an allowance by the standard that has been `told`, if any. What was fixed before holds no more. */
const pricedBy = (applicant: Row, allowance: Row, told: Row = {}) =>
  ({
    ...partOf(told, noted),
    PricedFor: travellerOf(applicant),
    ...(isFixed(allowance) && { SubsidyPrice: '' }),
    ...(isFixed(told) && { SubsidyPrice: textOf(told.SubsidyPrice) }),
  }) as Values

/** Asks what the firm pays an applicant for a day on a trip. */
async function standardFor(applicant: Row, allowance: Row) {
  const { PersonCode, CompanyID } = applicant
  const { ReimburseItemCode, CityCode, DutyProjectCode } = allowance
  const asked = { PersonCode, ReimburseItemCode, CityCode, DutyProjectCode, CompanyID }
  const answer = await ask<Row[]>('/admin/BX_ReimburseApply_PriceOperation', asked)
  const [told] = rowsOf(answer.data)
  if (!told && !succeeded(answer)) throw refusalOf(answer)
  const mode = textOf(told?.ControlModeCode)
  return { isNone: !!told && !mode, mode: mode.trim(), given: pricedBy(applicant, allowance, told) }
}

/**
 * Prices the allowance that is being written, for another trip, too. Where nobody tells a standard the writer says what a
 * day costs, and the server judges it.
 */
export function prices(line: Row | undefined, applicant: Row): Effect['does'] {
  /** The trip to which the price belongs: whoever chooses the same again keeps it. */
  let priced = line && tripOf(line)
  /** What stood there when another trip was chosen. */
  let former: string | undefined
  /** What a day has cost on trips that were chosen before. */
  const known: Values = {}

  return async (open, lines) => {
    const { values, write } = open
    const trip = tripOf(values)
    if (!trip) return
    former ??= textOf(values.SubsidyPrice)
    let failure: unknown
    const standard = await standardFor(applicant, values).catch((reason: unknown) => void (failure = reason))
    // Something else may have been chosen meanwhile.
    if (tripOf(values) !== trip) return

    const { isNone, mode = '', given = pricedBy(applicant, values) } = standard ?? {}
    const isAnother = trip !== priced
    // What the writer has said of one trip goes where he is to say it of another.
    const isToSay = failure ? !!priced : ['Limit', 'Fact'].includes(mode) || (isNone && !line)
    const goes = isToSay && isAnother && textOf(values.SubsidyPrice) === former
    if (priced) known[priced] = former
    priced = trip
    former = undefined
    if (!failure || isAnother) write({ ...(goes && { SubsidyPrice: known[trip] ?? '' }), ...given })
    if (failure) throw failure
    if (!isNone) return
    toast(NO_STANDARD)
    empties(item, city, project)(open, lines)
  }
}

/** What has been priced anew may lack a price. Stored allowances are as the server took them. */
export const allPriced: Checks = {
  SubsidyPrice: {
    fails: (price, { PricedFor }) => !!PricedFor && !codeOf(price),
    message: '第{place}条报销补助的补助标准未填写',
  },
}

/** For whom an allowance is priced of which nobody has told yet what the applicant gets. */
const NOBODY = '?'

/** What allowances were for others who have been the applicant. */
const knownFor = new WeakMap<Line, Record<string, Values>>()

/**
 * Another applicant or company has standards of its own, and the allowances that are there follow them. A price that the
 * writer has said himself stays: the server judges it. One that was fixed, and is not for the next one, he has to say.
 */
export const pricesAnew: Effect['does'] = async ({ values, tables: [allowances], ...form }) => {
  const now = travellerOf(values)
  let isNew = false
  let failure: unknown
  for (const line of [...allowances!.lines]) {
    const { row } = line
    const { PricedFor, SubsidyMoney } = row
    const then = PricedFor || travellerOf(form.documentHeader())
    if (!now || then === now || !tripOf(row)) continue
    const known = { ...knownFor.get(line), [then]: partOf(row, [price, subsidyMoney, ...noted]) }
    knownFor.set(line, known)
    let given = known[now]
    if (!given && !failure) {
      const standard = await standardFor(values, row).catch((reason: unknown) => void (failure = reason))
      // Somebody else may have been chosen meanwhile.
      if (travellerOf(values) !== now) return
      if (standard?.isNone) toast(NO_STANDARD)
      given = standard?.given
    }
    allowances!.write(line, given ?? { ...pricedBy(values, row), PricedFor: NOBODY })
    isNew ||= !!given && Number(row.SubsidyMoney) !== Number(SubsidyMoney)
  }
  if (isNew) {
    toast('报销补助已重新计算')
    form.seenFirst('报销补助')
  }
  if (failure) throw failure
}

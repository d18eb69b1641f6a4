import { Refusal, text, type Row } from '../../answers.ts'
import { itemOf, lists, titleOf, type Item } from '../../masters.ts'

/** What a day of a trip may cost: just so much, up to so much, or what it has cost in fact. */
const standards: Record<string, [mode: string, money?: number]> = {
  伙食补助: ['Norm', 100],
  市内交通: ['Norm', 60],
  住宿费: ['Limit', 320],
  城际交通: ['Fact'],
  通讯费: ['Fact'],
}
const DEAR = ['上海', '广州']
/** Nobody has agreed on a standard there yet. */
const UNSETTLED = ['成都']

const isHead = ({ code, more }: Item) =>
  lists.Person!.find(person => person.more.DeptCode === more.DeptCode)?.code === code

/** What the firm pays a person for a day in a city; without a mode where it has no standard. */
export function standardFor(person: Item, item: string, city: string): Row {
  const [ControlModeCode, money = 0] = UNSETTLED.includes(city) ? [''] : standards[item]!
  const price = money * (DEAR.includes(city) ? 1.2 : 1) * (isHead(person) ? 1.5 : 1)
  return {
    ControlModeCode: ControlModeCode && ControlModeCode.padEnd(10),
    SubsidyPrice: ControlModeCode === 'Norm' ? price : '',
    LimitSubsidyPrice: ControlModeCode === 'Limit' ? price : '',
    AreaLevelCode: ControlModeCode && (DEAR.includes(city) ? 'A' : 'B'),
    PostLevelCode: ControlModeCode && (isHead(person) ? '1' : '2'),
  }
}

const asked = ['PersonCode', 'ReimburseItemCode', 'CityCode', 'DutyProjectCode']

export function askedStandard(body: Row): Row {
  const [person, item, city] = asked.map(field => {
    const known = itemOf(field, body[field])
    if (!known) throw new Refusal(`查询报销标准前，请先选择${titleOf(field)}`)
    return known
  }) as [Item, Item, Item]
  return standardFor(person, item.name, city.name)
}

/** Why a line can't be paid. */
export function beyondStandard({ ControlModeCode, SubsidyPrice, LimitSubsidyPrice }: Row) {
  const limited = text(ControlModeCode) === 'Limit' && Number(SubsidyPrice) > Number(LimitSubsidyPrice)
  return limited && `补助标准${text(SubsidyPrice)}超过上限${text(LimitSubsidyPrice)}`
}

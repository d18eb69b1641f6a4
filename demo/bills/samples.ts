import { text, type Row } from '../answers.ts'
import { texts } from '../data.ts'
import { goodsRow, itemOf, listOfField, lists, type Item } from '../masters.ts'
import { linesFrom, packageRow, packagesOf, type Package } from '../packages.ts'
import { daysAgo, random, type Random } from '../random.ts'
import {
  goodsTable,
  isChecked,
  words,
  type Bill,
  type BillKind,
  type Content,
  type Sample,
  type Table,
} from './kinds.ts'
import { createRoad } from './road.ts'

export const billNumber = (prefix: string, date: string, place: number) =>
  prefix + date.replaceAll('-', '').slice(2) + String(place).padStart(4, '0')

const yearAfter = (date: string) => `${Number(date.slice(0, 4)) + 1}${date.slice(4)}`

/** What stands in a field that no list, partner or product fills, by the end of its name. */
const byEnding: [RegExp, (chances: Random, date: string) => unknown][] = [
  [/(End|Deadline|Invalidity)Date$/, (_, date) => yearAfter(date)],
  [/Date$/, (_, date) => date],
  [/^Is[A-Z]|Flag$/, ({ likely }) => likely(0.2)],
  [/(Money|Price)$/, ({ whole }) => whole(1000, 9000000) / 100],
  [/Quantity$/, ({ whole }) => whole(10, 9000) / 10],
  [/(Rate|Ratio|Days|Duration)$/, ({ whole }) => whole(1, 99)],
  [/SequenceID$/, ({ whole }) => whole(1, 12) * 10],
  [/./, ({ digits }) => 'YD' + digits(8)],
]

/** From which entries a field takes its codes. */
function choicesFor(field: string, { choices, operations }: BillKind): Item[] | undefined {
  if (field === 'OperationTypeCode' && operations)
    return lists.OperationType!.filter(({ more }) => more.BillKind === operations)
  return lists[choices?.[field] ?? listOfField(field) ?? '']
}

/** A row of fields. What belongs together agrees: a person and the department, a firm and its address. */
function rowOf(fields: string | undefined, kind: BillKind, date: string, chances: Random): Row {
  if (!fields) return {}
  const { one } = chances
  const partner = one(lists[kind.partners ?? 'Supplier']!)
  const person = one(lists.Person!)
  const business = one(lists.BusinessType!)
  const goods = goodsRow(one(lists[kind.choices?.Material ?? 'Material']!))
  const together: Row[] = [
    { BaccCode: partner.code, SupplierCode: partner.code, PersonCode: person.code, ...person.more },
    { BusinessTypeID: business.code, ...business.more },
    {
      MeasureUnitCode: goods.UnitCode,
      MaterialDescribe: `${text(goods.MaterialName)} ${text(goods.SpeciModel)}`,
    },
    partner.more,
    goods,
  ]
  function valueOf(field: string) {
    const known = together.find(row => field in row)
    if (known) return known[field]
    if (texts[field]) return one(texts[field])
    const choices = choicesFor(field, kind)
    if (choices) return one(choices).code
    return byEnding.find(([end]) => end.test(field))![1](chances, date)
  }
  const row: Row = Object.fromEntries(words(fields).map(field => [field, valueOf(field)]))
  const account = 'BankCode' in row && itemOf('TradingAccountCode', row.TradingAccountCode)
  return account ? { ...row, ...account.more } : row
}

/** One to eight lines, some of them two batches of the same goods. */
function packagesFor({ one, whole }: Random): Package[] {
  const goods = new Set(
    Array.from({ length: whole(1, 6) }, () => String(one(lists.Material!).more.MatInCode)),
  )
  return [...goods].flatMap(code => packagesOf(code).slice(0, whole(1, goods.size > 4 ? 1 : 2)))
}

/** What a line of goods tells besides them. */
function besides(locations: Item[], { one, likely }: Random): Row {
  const applicant = likely(0.3) ? one(lists.Person!) : undefined
  return {
    LocationCode: locations.length ? one(locations).code : '',
    ProjectCode: likely(0.3) ? one(lists.Project!).code : '',
    ApplyPersonCode: applicant?.code ?? '',
    ApplyDeptCode: applicant?.more.DeptCode ?? '',
    RemarkSub: likely(0.2) ? one(texts.Remark!) : '',
  }
}

function tablesOf(
  kind: BillKind,
  id: string,
  closed: boolean,
  header: Row,
  chances: Random,
): Content['tables'] {
  const date = text(header.BillDate)
  const scanned = goodsTable(kind) ? packagesFor(chances) : []
  const locations = lists.Location!.filter(({ more }) => more.WareHouseCode === header.WareHouseCode)
  function linesOf({ quantity, each, fields, least = 0 }: Table): Row[] {
    const more = () => rowOf(fields, kind, date, chances)
    if (quantity)
      return linesFrom(scanned).map(line => {
        const ClosedownFlag = closed || chances.likely(0.05)
        return Object.assign(line, besides(locations, chances), { ClosedownFlag }, more())
      })
    if (each) return lists[each]!.map(entry => ({ ...more(), ...entry.more, [each + 'Code']: entry.code }))
    return Array.from({ length: chances.whole(least, 3) }, more)
  }
  const tables: Content['tables'] = { BarDetailTable: scanned.map(packageRow) }
  for (const [name, table] of Object.entries(kind.tables ?? {})) {
    tables[name] = linesOf(table)
    // Approvers count the lines; saves must tell those of all bills apart.
    for (const [place, line] of tables[name].entries())
      line[table.id] = kind.road ? place + 1 : String(Number(id) * 100 + place + 1)
  }
  return tables
}

type Draft = Pick<Bill, 'id' | 'state'> & { number: string; date: string }

function write(kind: BillKind, { id, state, number, date }: Draft, chances: Random): Content {
  const { one, likely, digits } = chances
  const checked = isChecked(kind, state)
  const cited = likely(0.4)
  const header = {
    BillDate: date,
    GenerationTypeNumber: cited ? 'ReferCreate' : 'ManuallyCreate',
    ReferBillCode: cited ? 'YD' + digits(8) : '',
    ...rowOf(kind.header, kind, date, chances),
    [kind.number]: number,
    Maker: one(lists.Person!).code,
    MakeDate: date,
    Checker: checked ? one(lists.Person!).code : '',
    CheckDate: checked ? date : '',
  }
  const ended = Object.keys(kind.states).indexOf(state) > 1
  const content = { header, tables: tablesOf(kind, id, ended, header, chances) }
  kind.agree?.(content, chances)
  return content
}

/** How far approvers have come with a bill that is part of a story; nobody has seen one that is not submitted. */
function roadOf({ road, states }: BillKind, id: string, chances: Random, sample?: Sample) {
  if (!road) return undefined
  if (!sample) return createRoad(id, chances)
  const [saved, submitted] = Object.keys(states)
  return sample.state === saved
    ? undefined
    : createRoad(id, chances, sample.state === submitted ? 'before' : 'end')
}

/** Sample bills over all states, the newest first. What they hold is written when somebody looks at them. */
export function sampleBills(name: string, kind: BillKind): Bill[] {
  const { samples = 60, states } = kind
  const story = typeof samples === 'function' ? samples() : Array<undefined>(samples).fill(undefined)
  const { length } = story
  return story.map((sample, place) => {
    const id = String(10000 + length - place)
    const date = text(sample?.header.BillDate) || daysAgo(Math.floor((place * 120) / length))
    const number = billNumber(kind.prefix, date, length - place)
    const chances = random(name + id)
    const road = roadOf(kind, id, chances, sample)
    const state = sample?.state ?? (kind.road === 'walked' ? road!.state() : chances.one(Object.keys(states)))
    let written: Content | undefined
    function content() {
      if (written) return written
      written = write(kind, { id, state, number, date }, chances)
      Object.assign(written.header, sample?.header)
      Object.assign(written.tables, sample?.tables)
      return written
    }
    return {
      id,
      state,
      road,
      cites: [],
      get header() {
        return content().header
      },
      get tables() {
        return content().tables
      },
    }
  })
}

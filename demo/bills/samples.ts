import type { Bill, BillKind, Book, Cite, Content, Firm, Sample, Table } from '../firm.ts'
import { text, type Row } from '../answers.ts'
import { texts } from '../data.ts'
import { itemOf, listOfField, lists, type Item } from '../masters.ts'
import { linesFrom, packageRow, packagesOf, type Package } from '../packages.ts'
import { daysAfter, daysAgo, random, type Random } from '../random.ts'
import { productRow } from '../recipes.ts'
import { citedLines, firstTable, picked, sourcesIn, takenFrom, without, type Source } from './cites.ts'
import { goodsTable, isChecked, openStates, words } from './kinds.ts'
import { createRoad } from './road.ts'

export const billNumber = (prefix: string, date: string, number: number) =>
  prefix + date.replaceAll('-', '').slice(2) + String(number).padStart(4, '0')

/** A few days after a date, but never tomorrow. */
function soonAfter(date: string, days: number) {
  const [day, today] = [daysAfter(date, days), daysAgo(0)]
  return day < today ? day : today
}

const yearAfter = (date: string) => `${Number(date.slice(0, 4)) + 1}${date.slice(4)}`

/** What stands in a field that no list, partner or product fills, by the end of its name. */
const byEnding: [RegExp, (chances: Random, date: string) => unknown][] = [
  [/(End|Deadline|Invalidity)Date$/, (_, date) => yearAfter(date)],
  [/Date$/, (_, date) => date],
  [/^Is[A-Z]|Flag$/, ({ likely }) => likely(0.2)],
  [/Time$/, ({ whole }, date) => `${date} ${whole(10, 19)}:${whole(10, 59)}`],
  [/(Money|Price)$/, ({ whole }) => whole(1000, 9000000) / 100],
  [/Quantity$/, ({ whole }) => whole(10, 9000) / 10],
  [/(Rate|Ratio|Days|Duration)$/, ({ whole }) => whole(1, 99)],
  [/SequenceID$/, ({ whole }) => whole(1, 12) * 10],
  [/BatchNumber$/, ({ whole }, date) => `${date.replaceAll('-', '').slice(2)}-0${whole(1, 9)}`],
  [/./, ({ digits }) => 'YD' + digits(8)],
]

/** From which entries a field takes its codes. */
function choicesFor(field: string, { choices, operations }: BillKind): Item[] | undefined {
  if (field === 'OperationTypeCode' && operations)
    return lists.OperationType!.filter(({ more }) => more.BillKind === operations)
  const list = listOfField(field) ?? ''
  return lists[choices?.[field] ?? choices?.[list] ?? list]
}

/** Those who work in a team, or everybody where the team is nobody's. */
function inTeam(people: Item[], team: unknown) {
  const members = people.filter(({ more }) => Array.isArray(more.teams) && more.teams.includes(text(team)))
  return members.length ? members : people
}

/** What follows from another field, whoever else could tell it: each account is held at a bank of its own. */
const OWNERS = { BankCode: 'TradingAccountCode', CompanyID: 'BusinessTypeID' }

/** On what an entry of a list may depend. */
const RELIES = ['ProductLineCode', 'BusyworkCenterCode', 'CapacityCode', 'WareHouseCode']

/**
 * A row of fields. What belongs together agrees: a person and the department, a firm and its address. What the
 * source tells is taken from there.
 */
function rowOf(
  fields: string | undefined,
  kind: BillKind,
  date: string,
  chances: Random,
  source: Row = {},
): Row {
  if (!fields) return {}
  const { one } = chances
  const partner = one(lists[kind.partners ?? 'Supplier']!)
  const product = source.MatInCode ? productRow(source.MatInCode) : undefined
  const team = source.ProductTeamCode ?? product?.ProductTeamCode
  const person = one(inTeam(lists[kind.choices?.Person ?? 'Person']!, team))
  const business = one(lists.BusinessType!)
  const goods = product ?? productRow(one(lists[kind.choices?.Material ?? 'Material']!).more.MatInCode)
  const together: Row[] = [
    { BaccCode: partner.code, SupplierCode: partner.code, PersonCode: person.code, ...person.more },
    { BusBaccCode: partner.code, TaxBaccCode: partner.code },
    { BusinessTypeID: business.code, ...business.more },
    partner.more,
    goods,
  ]
  const row: Row = {}
  function valueOf(field: string) {
    if (field in source) return source[field]
    const known = together.find(row => field in row)
    if (known) return known[field]
    if (texts[field]) return one(texts[field])
    const choices = choicesFor(field, kind)
    if (choices) {
      const fitting = choices.filter(({ more }) =>
        RELIES.every(field => !more[field] || !row[field] || more[field] === row[field]),
      )
      return fitting.length ? one(inTeam(fitting, row.ProductTeamCode)).code : ''
    }
    return byEnding.find(([end]) => end.test(field))![1](chances, date)
  }
  for (const field of words(fields)) row[field] = valueOf(field)
  for (const [field, owner] of Object.entries(OWNERS))
    if (field in row) Object.assign(row, itemOf(owner, row[owner])?.more)
  return row
}

/** One to eight lines, some of them two batches of the same goods. */
function packagesFor({ choices }: BillKind, { one, whole }: Random): Package[] {
  const offered = lists[choices?.Material ?? 'Material']!
  const goods = new Set(Array.from({ length: whole(1, 6) }, () => String(one(offered).more.MatInCode)))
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

/** What a sample bill is known by before anybody looks at it. */
interface Draft extends Pick<Bill, 'id' | 'state'> {
  number: number
  date: string
}

/** The tables of a bill; lines that are told are completed, others made up. */
function tablesOf(kind: BillKind, { id, state }: Draft, { header, tables }: Content, chances: Random) {
  const date = text(header.BillDate)
  const closed = Object.keys(kind.states).indexOf(state) > 1
  const [goods = ''] = goodsTable(kind) ?? []
  const scanned = goods && !tables[goods] ? packagesFor(kind, chances) : []
  const warehouse = header.WareHouseCode ?? header.SendWareHouseCode
  const locations = lists.Location!.filter(({ more }) => more.WareHouseCode === warehouse)
  function linesOf(name: string, { quantity, price, each, fields, least = 0 }: Table): Row[] {
    const more = (line?: Row) => rowOf(fields, kind, date, chances, line)
    if (tables[name]) return tables[name].map(line => ({ ...line, ...more(line) }))
    if (quantity)
      return linesFrom(scanned, { quantity, price }).map(line => {
        const ClosedownFlag = closed || chances.likely(0.05)
        return Object.assign(line, besides(locations, chances), { ClosedownFlag }, more())
      })
    if (kind.cites?.some(({ into }) => into === name)) return []
    if (each) return lists[each]!.map(entry => ({ ...more(), ...entry.more, [each + 'Code']: entry.code }))
    return Array.from({ length: chances.whole(least, 3) }, more)
  }
  const written: Content['tables'] = { BarDetailTable: scanned.map(packageRow) }
  for (const [name, table] of Object.entries(kind.tables ?? {})) {
    if (table.follows) continue
    written[name] = linesOf(name, table)
    // Approvers count the lines; saves must tell those of all bills apart.
    for (const [place, line] of written[name].entries())
      line[table.id] ||= String(kind.road || table.counted ? place + 1 : Number(id) * 100 + place + 1)
  }
  return written
}

function write(kind: BillKind, draft: Draft, told: Content, chances: Random): Content {
  const { one, likely, digits } = chances
  const date = text(told.header.BillDate) || draft.date
  const checked = isChecked(kind, draft.state)
  const refers = likely(0.4)
  const header = {
    ...rowOf(`${kind.header} ${kind.known ?? ''}`, kind, date, chances, told.header),
    GenerationTypeNumber: refers ? 'ReferCreate' : 'ManuallyCreate',
    ReferBillCode: refers ? 'YD' + digits(8) : '',
    ...picked('GenerationTypeNumber ReferBillCode', told.header),
    BillDate: date,
    [kind.number]: billNumber(kind.prefix, date, draft.number),
    Maker: one(lists.Person!).code,
    MakeDate: date,
    Checker: checked ? one(lists.Person!).code : '',
    CheckDate: checked ? date : '',
  }
  const content = { header, tables: tablesOf(kind, draft, { header, tables: told.tables }, chances) }
  // 不开票: without an invoice there is no tax.
  if ('BillingTypeCode' in header && header.BillingTypeCode === '03')
    for (const line of Object.values(content.tables).flat()) if ('TaxRate' in line) line.TaxRate = 0
  kind.agree?.(content, chances)
  return content
}

/** How many bills at most are made of others. */
const MOST = 90

/** Of the bills that are made of others the newest are in all states, the older ones in the last two. */
function stateOf(codes: string[], place: number, count: number) {
  const among = place < Math.max(count * 0.4, codes.length) ? codes : codes.slice(-2)
  return among[place % among.length]!
}

interface Found {
  cite: Cite
  upstream: Book
  /** How long ago, from 0 to 1. */
  age: number
  sources: () => Source[]
}

/** What has been cited before the demo starts. */
function foundBy(kind: BillKind, cite: Cite, firm: Firm): Found[] {
  const upstream = firm.book(cite.from)
  const codes = Object.keys(upstream.kind.states)
  const waiting = codes.indexOf(openStates(upstream.kind, cite)[0]!)
  const documents = upstream.bills.filter(({ began = '' }) => codes.indexOf(began) > waiting).slice(0, MOST)
  const sourcesOf = (document: Bill) => sourcesIn(cite, upstream, document)
  // Without lines of its own, a bill is about one line of another.
  const own = Object.values(kind.tables ?? {}).some(({ each }) => !each)
  return documents.flatMap(document => {
    const age = upstream.bills.indexOf(document) / upstream.bills.length
    const each: Found['sources'][] =
      cite.lines && !own ? sourcesOf(document).map(source => () => [source]) : [() => sourcesOf(document)]
    return each.map(sources => ({ cite, upstream, age, sources }))
  })
}

/** The bills for which documents have been cited by then. */
function citedAlready(kind: BillKind, firm: Firm): Sample[] {
  const found = kind
    .cites!.filter(({ debt }, place) => debt || !place)
    .flatMap(cite => foundBy(kind, cite, firm))
    .sort((one, other) => one.age - other.age)
    .slice(0, MOST)
  return found.map(({ cite, upstream, sources }, place, { length }) => ({
    state: stateOf(Object.keys(kind.states), place, length),
    cites: () => sources().map(({ key }) => key),
    tell({ whole }) {
      const [{ row, document }] = sources() as [Source]
      const header = {
        ...without(cite.asks, row),
        ...takenFrom([row], cite),
        BillDate: soonAfter(text(document.header.BillDate), whole(1, 4)),
        GenerationTypeNumber: 'ReferCreate',
        ReferBillCode: document.header[upstream.kind.number],
      }
      const table = cite.into ?? firstTable(kind)?.[0]
      return { header, tables: table ? { [table]: citedLines({ kind }, cite, sources(), upstream) } : {} }
    },
  }))
}

/** What is known of the sample bills of a kind beforehand. */
function samplesOf(kind: BillKind, firm: Firm): Partial<Sample>[] {
  const { samples = 60, each } = kind
  if (samples === 'cited') return citedAlready(kind, firm)
  if (typeof samples === 'function') return samples()
  if (!each) return Array.from({ length: samples }, () => ({}))
  return lists[each]!.map(({ more }) => ({
    tell: () => ({ header: productRow(more.MatInCode), tables: {} }),
  }))
}

/** How far approvers have come with a bill in this state; nobody has seen one that is not submitted. */
function roadTo(state: string, { states }: BillKind, id: string, chances: Random) {
  const [saved, submitted] = Object.keys(states)
  return state === saved ? undefined : createRoad(id, chances, state === submitted ? 'before' : 'end')
}

/** Sample bills over all states, the newest first. What they hold is written when somebody looks at them. */
export function sampleBills(name: string, kind: BillKind, firm: Firm): Bill[] {
  return samplesOf(kind, firm).map((sample, place, { length }) => {
    const number = sample.number ?? length - place
    const id = String(10000 + number)
    const chances = random(name + id)
    const walked = kind.road === 'walked' ? createRoad(id, chances) : undefined
    const state = sample.state ?? walked?.state() ?? chances.one(Object.keys(kind.states))
    const road = kind.road === 'shown' ? roadTo(state, kind, id, chances) : walked
    let written: Content | undefined
    function content() {
      if (written) return written
      const draft = { id, state, number, date: daysAgo(Math.floor((place * 120) / length)) }
      const told = sample.tell?.(chances) ?? { header: {}, tables: {} }
      return (written = write(kind, draft, told, chances))
    }
    let cites: string[] | undefined
    return {
      id,
      state,
      began: state,
      road,
      get cites() {
        return (cites ??= sample.cites?.() ?? [])
      },
      set cites(keys) {
        cites = keys
      },
      get header() {
        return content().header
      },
      get tables() {
        return content().tables
      },
    }
  })
}

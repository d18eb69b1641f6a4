import type { Row } from '../answers.ts'
import { isCode, itemOf, lists } from '../masters.ts'
import { linesFrom, packagesOf, type Package } from '../packages.ts'
import { daysAgo, random, type Random } from '../random.ts'
import type { Bill, BillKind, State } from './kinds.ts'

const REMARKS = [
  '',
  '',
  '',
  '加急',
  '请与仓库核对后入账',
  '分两次到货，余量下周三前送达；包装破损的两件已拍照，等质量部结论后再定是否让步接收',
  '<急> 客户 & 质检共同确认',
]

export const billNumber = (prefix: string, date: string, place: number) =>
  prefix + date.replaceAll('-', '').slice(2) + String(place).padStart(4, '0')

/** Header values by the names of their fields. */
function headerOf(kind: BillKind, { one, likely, digits }: Random): Row {
  const partner = one(lists[kind.partners ?? 'Supplier']!)
  const person = one(lists.Person!)
  const business = one(lists.BusinessType!)
  const known: Row = {
    ...partner.more,
    BaccCode: partner.code,
    PersonCode: person.code,
    DeptCode: person.more.DeptCode,
    BusinessTypeID: business.code,
    CompanyID: business.more.CompanyID,
    IsCashSettlement: likely(0.2),
    Remark: one(REMARKS),
  }
  return Object.fromEntries(
    kind.header.map(field => {
      if (field in known) return [field, known[field]]
      const list = kind.choices?.[field] ?? (isCode(field) && lists[field.replace(/(Code|ID)$/, '')])
      return [field, list ? one(list).code : 'YD' + digits(8)]
    }),
  )
}

/** One to eight lines, some of them two batches of the same goods. */
function packagesFor({ one, whole }: Random): Package[] {
  const goods = new Set(
    Array.from({ length: whole(1, 6) }, () => String(one(lists.Material!).more.MatInCode)),
  )
  return [...goods].flatMap(code => packagesOf(code).slice(0, whole(1, goods.size > 4 ? 1 : 2)))
}

/** The lines of a sample bill, and the barcodes from which they were made. */
function goodsFor(
  kind: BillKind,
  id: number,
  state: State,
  warehouse: unknown,
): Pick<Bill, 'lines' | 'codes'> {
  const chances = random(kind.prefix + id)
  const { one, whole, likely } = chances
  const scanned = packagesFor(chances)
  const locations = lists.Location!.filter(({ more }) => more.WareHouseCode === warehouse)
  const ended = state === 'finished' || state === 'closed'
  return {
    lines: !kind.quantity
      ? []
      : linesFrom(scanned).map((line, place) => ({
          ...line,
          [kind.lineId]: String(id * 100 + place + 1),
          LocationCode: locations.length ? one(locations).code : '',
          ProjectCode: likely(0.3) ? one(lists.Project!).code : '',
          ApplyDeptCode: likely(0.3) ? one(lists.Dept!).code : '',
          RemarkSub: likely(0.2) ? one(REMARKS) : '',
          ClosedownFlag: Number(ended || (state === 'submitted' && whole(1, 12) === 1)),
        })),
    codes: kind.uncoded ? [] : scanned.map(pack => pack.code),
  }
}

/** Sample bills over all states, the newest first. Their lines are written when somebody looks at them. */
export function sampleBills(name: string, kind: BillKind): Bill[] {
  const chances = random(name)
  const { one } = chances
  const states = Object.keys(kind.tabs) as State[]
  return Array.from({ length: kind.samples }, (_, place) => {
    const date = daysAgo(Math.floor((place * 120) / kind.samples))
    const number = kind.samples - place
    const state = one(states)
    const header = headerOf(kind, chances)
    const maker = one(lists.Person!)
    let written: Pick<Bill, 'lines' | 'codes'> | undefined
    const goods = () => (written ??= goodsFor(kind, 10000 + number, state, header.WareHouseCode))
    return {
      id: String(10000 + number),
      state,
      header: {
        BillDate: date,
        GenerationTypeNumber: 'ManuallyCreate',
        ReferBillCode: '',
        ...header,
        [kind.number]: billNumber(kind.prefix, date, number),
        Maker: maker.code,
        MakeDate: date,
        Checker: state === 'saved' ? '' : one(lists.Person!).code,
        CheckDate: state === 'saved' ? '' : date,
      },
      get lines() {
        return goods().lines
      },
      set lines(lines) {
        goods().lines = lines
      },
      get codes() {
        return goods().codes
      },
      set codes(codes) {
        goods().codes = codes
      },
      tables: {},
    }
  })
}

export const personName = (code: unknown) => itemOf('PersonCode', code)?.name ?? ''

/*
 * Turns the production and transfer bills of the trustee module into their scanned counterparts,
 * and adds requests that bills can be made from. Kinds pass through `byScanning`, then
 * `ofCustomers`, then any last overrides, with later keys winning at each step. Two bills also get
 * `accepts`, which looks up a stored request and runs it through creating, inserting and checking
 * in one call.
 */
import type { BillKind, Module } from '../../firm.ts'
import type { Row } from '../../answers.ts'
import { arriving, cite, threeStates } from '../../bills/shapes.ts'
import { named } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { trustee } from '../trustee.ts'
import { byScanning } from './receipts.ts'

/**
 * The page names have no Bar in front, though the bills below do. `trusteeBar` spreads this menu
 * together with three others, so a group label that is used in two of them would keep just the
 * later group.
 */
export const menu: Module['menu'] = {
  扫码生产: {
    生产入库单: 'NKDeliveryIn',
    选择申请单入库: 'NKDeliveryInReferIngoing---',
    扫码生产入库: 'NKDeliveryInBarCreate',
    生产领料单: 'NKPickingOut',
    选择申请单领料: 'NKPickingOutReferPickApprise',
    选择仓库领料单: 'NKPickingOutReferPickingApply',
    扫码生产领料: 'NKPickingOutBarCreate',
    生产退料单: 'NKPickingBack',
    选择申请单退料: 'NKPickingBackReferIngoing--',
    扫码生产退料: 'NKPickingBackBarCreate',
  },
  扫码调拨: {
    调拨出库单: 'NKMoveOut',
    扫码调拨出库: 'NKMoveOutBarCreate',
    调拨入库单: 'NKMoveIn',
    选择出库单入库: 'NKMoveInReferMoveOut',
  },
  扫码查询: { 受托库存查询: 'NKInventory' },
}

/**
 * These are the very objects that `trustee` holds, so they are spread into new ones below and
 * never changed in place.
 */
const { Ingoing, PickApprise } = trustee.bills

/** Entrusted goods are somebody's, wherever they go. */
const ofCustomers = (kind: BillKind, more?: Partial<BillKind>): BillKind => ({
  ...kind,
  partners: 'Customer',
  header: kind.header + ' BaccCode OperationTypeCode',
  known: 'CompanyID ProductLineCode',
  ...more,
})

/** Clients that can't tell whose goods they are leave the field out; none sends it empty. */
const scanned = (
  kind: keyof typeof trustee.bills,
  billCode: string,
  prefix: string,
  more?: Partial<BillKind>,
) =>
  ofCustomers(byScanning(kind, billCode, prefix), {
    // The test is strict: '' gives the message, while a header without BaccCode gives false and
    // passes. Loosening it to a plain falsy test would turn away the clients that leave the field
    // out.
    refuses: ({ header }) => header.BaccCode === '' && '请填写客户',
    ...more,
  })

/** What the goods of a line weigh, in kilograms. */
const weighed = ({ Quantity, UnitName, MatInCode }: Row): Row => ({
  NetWeightQuantity:
    UnitName === '千克' ? Quantity : rounded((Number(Quantity) * (1 + (Number(MatInCode) % 7))) / 4),
})
/**
 * Copies SubTable as well as the kind, so that `weighed` does not end up on the request of the
 * trustee module. Kilograms count as they are. Otherwise the factor runs from 1/4 to 7/4 for
 * whole, non-negative codes: Quantity 10 with MatInCode 9 leaves remainder 2, so 10 × 3 / 4 = 7.5.
 */
export const request = (title: string, prefix: string, operations: string): BillKind => ({
  ...Ingoing!,
  title,
  prefix,
  operations,
  header: Ingoing!.header + ' OperationTypeCode',
  tables: { SubTable: { ...Ingoing!.tables!.SubTable!, worksOut: weighed } },
})

/** A request can be taken as it stands: it becomes a bill without anybody scanning or typing anything. */
export const accepts = (from: string): Pick<BillKind, 'cites' | 'also'> => ({
  cites: [cite('Ingoing', from, 'Ingoing')],
  // `from` is the key of the book to search, such as 'BarIngoing', while the action names keep the
  // plain word Ingoing for both kinds of request.
  also: (common, _, firm) => ({
    getIngoingOne({ id }) {
      const { find, headerRow, goodsOf } = firm.book(from)
      const bill = find(id)
      // Here a request tells what production hands out.
      const SubTable = goodsOf(bill).map(({ Quantity, ...line }) => named({ ...line, OutQuantity: Quantity }))
      // The header goes out as a list of one row, and each line has its Quantity moved to
      // OutQuantity: 5 requested becomes OutQuantity 5, with no Quantity left.
      return { code: 200, data: { MainTable: [headerRow(bill)], SubTable } }
    },
    // The order matters: the lines come from the request, Insert stores them, and Check needs the
    // row that Insert gives back. Lines are numbered from '1', and Insert is handed them as JSON
    // text with the list under `data`.
    Accept({ IngoingMainID: id }, user) {
      const { MainTable, SubTable } = common.IngoingCreate!({ id }, user).data as Record<string, Row[]>
      const data = SubTable!.map((line, place) => ({ ...line, InOutSubID: String(place + 1) }))
      const made = common.Insert!({ map: MainTable![0], SubTable: JSON.stringify({ data }) }, user)
      return common.Check!(made.data as Row, user)
    },
  }),
})

/** What moves between the warehouses, and between them and production. */
export const bills: Module['bills'] = {
  BarIngoing: ofCustomers(request('入库申请单', 'RKM', 'NK53')),
  BarReturning: ofCustomers(request('退料申请单', 'TLM', 'NK52')),
  BarPickApprise: ofCustomers(PickApprise!, { prefix: 'LLM', operations: 'NK51' }),

  BarNKDeliveryIn: scanned('NKDeliveryIn', 'NK53', 'SMS', accepts('BarIngoing')),
  BarNKPickingBack: scanned('NKPickingBack', 'NK52', 'SMB', accepts('BarReturning')),
  BarNKPickingOut: scanned('NKPickingOut', 'NK51', 'SML', {
    states: threeStates,
    cites: [
      cite('PickApprise', 'BarPickApprise', 'PickApprise'),
      cite('PickingApply', 'KFPickingApply', 'PickingApply'),
    ],
  }),
  BarNKMoveOut: scanned('NKMoveOut', 'NK41', 'SMC'),
  BarNKMoveIn: scanned('NKMoveIn', 'NK42', 'SMD', arriving('BarNKMoveOut')),
}

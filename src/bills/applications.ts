import {
  belongingTo,
  carried,
  dated,
  number,
  ofHeader,
  ownOrOfHeader,
  picked,
  remark,
  required,
  shown,
  typed,
  type Field,
} from '../kit'
import { fourTabs, threeTabs } from './bill'
import { applicationCard } from './cards'
import * as by from './filters'
import { wareHouse } from './header'
import { goodsLines, lineRemark, location, lotNumber, shelfLife } from './lines'
import { locationsKnown, ownWareHouse, wantedFrom, wantedFromOne } from './locations'
import type { StockDetails, StockList } from './stockBill'

/** Goods that somebody applies for at a warehouse; the scanner or the hand tells which. */

/** What somebody applies for. What such a line does not have is sent as one blank, what is left empty as it is. */
const applicationLines = (place: string, quantity: Field, fields: Field[]) =>
  goodsLines({ place, quantity, fields: fields.map(field => ({ ...field, ifMissing: ' ' })) })

/** Told where an application has been written elsewhere; nobody fills it in here. */
const inPieces = shown('VisualUnitQuantity', '件数')
const lotDates = shelfLife.map(({ key, label }) => shown(key, label))

const scan = { withoutId: true, needsQuantity: true } as const

// --- transfers ---------------------------------------------------------------------------------------

const transferId = 'ApplyMoveMainID'
const transferLine = 'ApplyMoveSubID'
const dept = picked('Dept', '申请部门', 'DeptRef')
const applicant = picked('Person', '申请人', 'PersonRef')
const wanted = number('ApplyQuantity', '数量', 4)
const sent = shown('EMoveQuantity', '执行数量')
const received = shown('EMoveInQuantity', '完成数量')

/** Somebody asks for goods of one warehouse in another. */
export const transferApplication = {
  bill: {
    name: '调拨申请',
    status: 'ApplyMove',
    tabs: fourTabs,
    keys: { id: transferId, number: 'ApplyMoveCode', line: transferLine },
    shows: applicationCard,
    header: [
      ...carried(transferId),
      shown('ApplyMoveCode', '单据号'),
      dated('BillDate', '单据日期', 'never empty'),
      dept,
      applicant,
      by.outOf,
      by.into,
      remark('Remark', '备注'),
    ],
    lines: applicationLines(transferLine, wanted, [
      ...carried(transferLine),
      ofHeader(transferId),
      ...carried('MatInCode', 'UnitCode', 'UnitBaseRate'),
      wanted,
      lineRemark,
      lotNumber,
      location,
    ]),
    checks: {
      DeptCode: required,
      PersonCode: required,
      WareHouseCode: required,
      AimWareHouseCode: required,
    },
  },
  list: {
    details: 'KFApplyMoveDetails',
    filters: [...by.date, typed('ApplyMoveCode', '单据号'), applicant, dept, by.outOf],
  } satisfies StockList,
  details: {
    update: 'KFApplyMoveUpdate',
    codes: false,
    totals: { [received.label]: received.key, [wanted.label]: wanted.key, [sent.label]: sent.key },
    ofLines: [inPieces, ...lotDates, sent, received],
  } satisfies StockDetails,
  scan,
} as const

// --- picking -----------------------------------------------------------------------------------------

const pickingLine = 'PickingApplySubID'
const quantity = number('Quantity', '数量', 4)
const person = picked('Person', '经办人', 'PersonRef')

/** `from` is the warehouse from which a line is wanted. */
const pickedFrom = (from: Field) =>
  applicationLines(pickingLine, quantity, [
    ...carried(pickingLine, 'MatInCode', 'UnitCode', 'UnitBaseRate'),
    quantity,
    from,
    lineRemark,
    lotNumber,
    location,
    ...shelfLife,
  ])
/** Stored lines may be wanted from several warehouses, until one is chosen for all. */
const asked = wantedFrom(pickedFrom(belongingTo(wareHouse)(ownOrOfHeader(wareHouse.key))[0]))

/** Whoever needs material asks a warehouse to send it; the lines know which. */
export const pickingApplication = {
  person,
  newLines: pickedFrom(ofHeader(wareHouse.key)),
  bill: {
    name: '仓库领料申请',
    status: 'PickingApply',
    tabs: threeTabs,
    keys: { id: 'PickingApplyMainID', number: 'PickingApplyCode', line: pickingLine },
    lines: asked.lines,
    checks: {
      DeptCode: required,
      PersonCode: required,
      WareHouseCode: required,
    },
    effects: [locationsKnown, ...asked.effects, wantedFromOne],
  },
  list: {
    details: 'KFPickingApplyDetails',
    filters: [...by.date, typed('PickingApplyCode', '单据号'), person, by.dept],
  } satisfies StockList,
  details: {
    update: 'KFPickingApplyUpdate',
    codes: false,
    ofLines: [inPieces, ownWareHouse],
  } satisfies StockDetails,
  scan,
} as const

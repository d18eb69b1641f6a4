import {
  byOpener,
  byToday,
  calling,
  carried,
  constant,
  labelled,
  mostly,
  number,
  ofHeader,
  picked,
  required,
  unsent,
  when,
  type Field,
} from '../kit'
import { threeTabs } from '../bills/bill'
import { partyCard } from '../bills/cards'
import { partOf } from '../bills/documents'
import * as by from '../bills/filters'
import { goods, inQuantity, lineProject, pieces, references, stockLines, whoApplied } from '../bills/lines'
import { locationsKnown } from '../bills/locations'
import {
  asAgreed,
  handled,
  itsOperation,
  outsideProcessor,
  outsourcingFilters,
  outsourcingNotes,
  processing,
  workOf,
  type Note,
} from '../bills/outsourcing'
import {
  purchaseChecks,
  purchaseHeader,
  purchaseLines,
  purchaseMoney,
  purchasePrice,
} from '../bills/purchase'
import { alsoSummed, companyFollows } from '../bills/scannedBill'
import { stockBill, withItsDocument } from '../bills/stockBill'
import { isBlank } from '../lib/numbers'

interface Outsourcing {
  name: string
  controller: string
  status: string
  /** What is agreed on before it is made. */
  note: Note
  /** What a bill made by hand calls the quantity of a line. */
  quantity?: Field
}

/** Its company follows from the business unit. Who processes the goods mostly is their supplier. */
function headerWith(note: Note, supplier: typeof by.supplier) {
  const [partner] = mostly(outsideProcessor)(supplier)
  return [...processing({ partner }), ...workOf(note)]
}

const boxes: Field = { ...number('PartBoxNumber', '箱数', 4), ifAny: true }
const none = (...keys: string[]) => keys.map(key => constant(key, 0))

/** Who counts the goods has their quantity by that; the server is told no pieces. */
const counted: Field = { ...pieces, always: 0 }

/** Goods without prices: what the processing costs is settled elsewhere. */
const processed = (note: Note, quantity: Field = inQuantity) =>
  stockLines({
    quantity,
    pieces: counted,
    fields: [
      ...goods(quantity, counted),
      ...lineProject,
      constant('IsReferCreate', 0),
      ...references(note, 'TrustOrder', 'Contract'),
      ...none('FactPrice', 'OutMoney'),
      constant('TaxRate', ''),
      ofHeader('InOutMainID'),
      ...none('NetWeightQuantity', 'NetMoistureRate', 'ComMoistureRate', 'ComWeightQuantity'),
      boxes,
      constant('TrustOrderRawID', ' '),
      constant('TrustNatureCode', ' '),
      ...whoApplied,
    ],
  })

const checks = {
  DeptCode: required,
  WareHouseCode: required,
  TrustBaccCode: required,
  BusinessTypeID: '请填写业务单元位',
  TrustNatureCode: required,
}

/** The supplier is only named when he is somebody else. */
const shows = {
  ...partyCard(outsideProcessor.label, { name: '{TrustBaccName|BaccName}' }),
  供应商: labelled({ shown: 'BaccName', repeats: true }),
}

/** Only those that were made of documents may have prices. */
const priced: readonly Field[] = [purchasePrice, purchaseMoney]

/** A stored bill is found and changed by its supplier: that is who processes the goods, unless another is named. */
const suppliesToo = when(outsideProcessor, ({ values }) => {
  const { BaccCode, TrustBaccCode, TrustBaccName } = values
  if (isBlank(BaccCode)) Object.assign(values, { BaccCode: TrustBaccCode, BaccName: TrustBaccName })
})

/**
 * A bill of the firm's own warehouse with an outside processor. A new one tells who processes the goods; once it
 * is stored, it is shown and changed like a purchase.
 */
export function ownOutsourcing({ note, quantity, ...bill }: Outsourcing) {
  const bought = purchaseLines('PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract')
  const common = {
    ...bill,
    tabs: threeTabs,
    shows,
    lines: {
      ...bought,
      fields: bought.fields.map(field =>
        priced.includes(field) ? { ...field, ifAny: true as const } : field,
      ),
      totals: { 数量: inQuantity.key, ...alsoSummed },
      optional: true as const,
    },
  }
  const header = headerWith(note, picked('Bacc', by.supplier.label, 'BaccRef'))
  const made = stockBill({
    ...common,
    header,
    lines: processed(note, quantity),
    checks,
    effects: [locationsKnown, suppliesToo],
  })
  const scanned = stockBill({
    ...common,
    header: [...headerWith(note, by.supplier), ...unsent(...itsOperation), ...carried('id')],
    checks,
  })
  const stored = stockBill({
    ...common,
    header: calling(handled, purchaseHeader).map(withItsDocument),
    checks: purchaseChecks,
  })

  return {
    list: (details: string) => stored.list({ details, filters: outsourcingFilters() }),

    details: (update: string) =>
      stored.details({
        update,
        more: [...header, ...itsOperation, ...partOf('TrustSend')],
        ofLines: [boxes],
      }),

    refer: (page: string) => stored.refer(outsourcingNotes(note), page, '1'),

    cite: () =>
      scanned.cite(
        { 1: `/${note}Create` },
        {
          sources: { ...asAgreed, id: byOpener },
          effects: [companyFollows, when('loaded', suppliesToo.does), suppliesToo],
        },
      ),

    create: () => made.create({ needsGoods: true }),

    /** What only a purchase needs may be missing, and comes first. */
    update: () =>
      stored.update({ sources: byToday, first: ['BaccCode', 'BillingTypeCode', 'PurchaseTypeCode'] }),
  }
}

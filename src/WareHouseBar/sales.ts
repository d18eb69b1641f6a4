/*
 * Supplies the pages shared by scanned sales issues and returns. The caller's settings go into a
 * scanned bill, whose pages are wrapped with the filters, headers and demands of sales. Typed
 * correction takes another path and is built by the stock bill helper from the same card and
 * lines.
 */
import { leftEmpty, remark } from '../kit'
import { fourTabs, itsCompany, more, unit } from '../bills/bill'
import { traded, type SalesNote, type Traded } from '../bills/documents'
import * as by from '../bills/filters'
import { citedNumber } from '../bills/header'
import {
  carrier,
  officeSalesHeader,
  saleOf,
  salesCard,
  salesChecks,
  salesFilters,
  salesLines,
  seller,
} from '../bills/sales'
import { scannedBill } from '../bills/scannedBill'
import { correction } from '../bills/stockBill'

interface Sale {
  name: string
  controller: string
  status: string
  actionId?: string
  billCode: string
  /** What sellers write for it, besides orders. */
  note: SalesNote
}

/**
 * Scanned bills check these four fields; the typed update passes the whole of salesChecks instead.
 */
const checks = {
  DeptCode: salesChecks.DeptCode,
  BaccCode: salesChecks.BaccCode,
  SellTypeCode: salesChecks.SellTypeCode,
  WareHouseCode: salesChecks.WareHouseCode,
}

/** A scanned bill about what a customer gets or returns. */
export function ownScannedSale({ billCode, note, ...bill }: Sale) {
  // Holds what scanning and typing have in common. The billCode is taken out beforehand, so it
  // reaches the scanned bill but not the typed correction.
  const sale = { ...bill, shows: salesCard, lines: salesLines('SellOrder', note.word, 'Contract') }
  const pages = scannedBill({
    ...sale,
    tabs: fourTabs,
    billCode,
    counterparty: 'BaccCode',
    header: [
      ...seller,
      ...carrier,
      by.customer,
      ...more(citedNumber),
      remark('Remark', '备注'),
      ...more(unit, itsCompany),
      ...saleOf(note),
    ],
    checks,
  })
  return {
    list: (details: string) =>
      pages.list({
        details,
        filters: [...salesFilters(note), ...by.units],
      }),
    /** Some have been made at a desk, and tell more than is asked for here. */
    details: (correction: string, typed: string) =>
      pages.details({ correction, typed, more: officeSalesHeader }),
    scan: () => pages.scan({ needsQuantity: true }),
    // The filters come after the spread and so replace those from traded. Extra ones from the
    // documents are optional and stand between customer and material. The department is copied to
    // be relabelled, which leaves the shared filter unchanged.
    refer: (documents: Traded, page: string, code: string | number) =>
      pages.refer(
        {
          ...traded(by.customer, documents),
          filters: [
            ...by.date,
            { ...by.dept, label: '销售部门' },
            by.customer,
            ...(documents.also ?? []),
            by.material,
            by.materialSort,
          ],
        },
        page,
        code,
      ),
    // The action keys must match the codes passed to refer. The delivery mode starts empty.
    cite: (actions: Record<string, string>) =>
      pages.cite(actions, {
        sources: leftEmpty('DeliveryModeCode', 'DeliveryModeName'),
        needsQuantity: true,
      }),
    /** Corrects it by typing, as if nothing had been scanned. */
    update: () => correction({ ...sale, header: officeSalesHeader, checks: salesChecks }),
  }
}

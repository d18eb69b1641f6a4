import { leftEmpty, remark, shown, typed, type Filter } from '../kit'
import { traded } from '../bills/documents'
import * as by from '../bills/filters'
import { carrier, officeSalesHeader, salesCard, salesChecks, salesLines, seller } from '../bills/sales'
import { scannedBill } from '../bills/scannedBill'
import { cited, fourTabs, more, unit } from '../bills/stock'
import { correction } from '../bills/stockBill'

interface Sale {
  name: string
  controller: string
  status: string
  actionId?: string
  billCode: string
  /** The page that makes it of a document. */
  citing: string
  /** What sellers write for it, besides orders; the keys of such a note begin with `note`. */
  note: string
  called: string
}

const checks = {
  DeptCode: salesChecks.DeptCode,
  BaccCode: salesChecks.BaccCode,
  SellTypeCode: salesChecks.SellTypeCode,
  WareHouseCode: salesChecks.WareHouseCode,
}

/** A scanned bill about what a customer gets or returns. */
export function sales({ billCode, citing, note, called, ...told }: Sale) {
  const noteNumber = typed(note + 'Code', called + '号')
  const sale = { ...told, shows: salesCard, lines: salesLines('SellOrder', note, 'Contract') }
  const bill = scannedBill({
    ...sale,
    tabs: fourTabs,
    billCode,
    counterparty: 'BaccCode',
    header: [
      ...seller,
      ...carrier,
      by.customer,
      ...more(cited),
      remark('Remark', '备注'),
      ...more(unit, shown('CompanyID', '公司机构', 'CompanyName')),
    ],
    checks,
  })

  const refer = (code: string, word: string, called: string, ...also: Filter[]) =>
    bill.refer({
      ...traded(by.customer, { word, called, also }),
      filters: [...by.date, by.dept, by.customer, ...also, by.material, by.materialSort],
      cites: { page: citing, code },
    })

  return {
    list: (details: string) =>
      bill.list({
        details,
        filters: by.trade(typed('SellOrderCode', '销售订单号'), by.customer, noteNumber),
      }),
    /** Some have been made at a desk, and tell more than is asked for here. */
    details: () => bill.details({ correction: citing, more: officeSalesHeader }),
    scan: bill.scan,
    referOrder: () => refer('1', 'Order', '销售订单', by.order),
    referNote: () => refer('2', note, called, by.order, noteNumber),
    cite: () =>
      bill.cite(
        { 1: '/OrderCreate', 2: `/${note}Create` },
        { sources: leftEmpty('DeliveryModeCode', 'DeliveryModeName') },
      ),
    /** Corrects it by typing, as if nothing had been scanned. */
    update: () => correction({ ...sale, header: officeSalesHeader, checks: salesChecks }),
  }
}

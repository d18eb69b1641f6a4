import { typed } from '../kit'
import * as by from '../bills/filters'
import { salesCard, salesChecks, salesHeader, salesLines } from '../bills/sales'
import { fourTabs } from '../bills/stock'
import { stockBill } from '../bills/stockBill'

interface Sale {
  name: string
  controller: string
  status: string
  actionId?: string
  /** The word of the documents that the sales department prepares, and what their number is called. */
  note: string
  noteNumber: string
}

/** A bill about entrusted goods that a customer gets or returns. */
export function sales({ note, noteNumber, ...told }: Sale) {
  const number = typed(note + 'Code', noteNumber)
  const bill = stockBill({
    ...told,
    tabs: fourTabs,
    shows: salesCard,
    header: salesHeader,
    lines: salesLines('SellOrder', note, 'Contract'),
    checks: salesChecks,
  })

  return {
    ...bill,

    list: (details: string) =>
      bill.list({
        details,
        filters: [
          ...by.date,
          typed('SellOrderCode', '销售订单号'),
          by.number,
          by.person,
          by.dept,
          by.customer,
          by.wareHouse,
          number,
        ],
      }),

    refer: (title: string, actions: { action: string; goods?: string }, page: string) =>
      bill.refer({
        title,
        ...actions,
        filters: [...by.document, by.materialSort, by.customer, by.order, number],
        id: note + 'MainID',
        number: note + 'Code',
        shows: { 日期: 'BillDate', 客户: 'BaccName', 部门: 'DeptName', 订单号: 'OrderCode' },
        cites: { page, code: '2' },
      }),

    /** How the goods are fetched is agreed with the customer each time. */
    cite: () =>
      bill.cite(
        { 1: '/OrderCreate', 2: `/${note}Create` },
        { asCited: true, sources: { DeliveryModeCode: '', DeliveryModeName: '' } },
      ),
  }
}

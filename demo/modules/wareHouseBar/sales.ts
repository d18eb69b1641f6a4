/*
 * Derives the scanned sales bills from the kinds of the trustee module. Sales cite BarKFOrder and
 * BarKFDelivery, while returns cite BarKFDelivered and BarKFReject, so the two directions draw on
 * separate sets of orders.
 */
import type { BillKind, Module } from '../../firm.ts'
import { recordedAs } from '../../bills/records.ts'
import { cite, goods } from '../../bills/shapes.ts'
import { trustee } from '../trustee.ts'

export const menu: Module['menu'] = {
  扫码销售出库: {
    销售出库单: 'KFSellOut',
    选择订单出库: 'KFSellOutReferOrder',
    选择送货单出库: 'KFSellOutReferDelivery',
    扫码销售出库: 'KFSellOutBarCreate',
  },
  扫码销售退库: {
    销售退库单: 'KFSellExit',
    选择订单退货: 'KFSellExitReferOrder',
    选择退货单退货: 'KFSellExitReferReject',
    扫码销售退库: 'KFSellExitBarCreate',
  },
}

/**
 * These objects belong to the trustee module, so they are only spread into new ones; writing to
 * them would change its bills too.
 */
const { Delivery, Reject, NKSellOut, NKSellExit } = trustee.bills

/**
 * What is not replaced here stays as in Delivery, so a change there reaches both kinds of orders
 * as well.
 */
const order = (title: string, prefix: string): BillKind => ({
  ...Delivery!,
  title,
  prefix,
  id: 'OrderMainID',
  number: 'OrderCode',
  status: 'Order',
  tables: goods('OrderSubID', 'Quantity'),
})

/** Who scans does not say how the goods are invoiced. */
const required = 'DeptCode BaccCode SellTypeCode WareHouseCode'

/** What is sold out of the firm's own stock. */
export const bills: Module['bills'] = {
  BarKFOrder: order('销售订单', 'KSD'),
  BarKFDelivered: order('销售订单', 'KSW'),
  BarKFDelivery: { ...Delivery!, prefix: 'KFH' },
  BarKFReject: { ...Reject!, prefix: 'KTH' },
  BarKFSellOut: {
    ...NKSellOut!,
    also: recordedAs('XSSellOut'),
    prefix: 'KXC',
    billCode: 'KF31',
    required,
    cites: [cite('Order', 'BarKFOrder'), cite('Delivery', 'BarKFDelivery')],
  },
  BarKFSellExit: {
    ...NKSellExit!,
    also: recordedAs('XSSellExit'),
    prefix: 'KXT',
    billCode: 'KF32',
    required,
    cites: [cite('Order', 'BarKFDelivered'), cite('Reject', 'BarKFReject')],
  },
}

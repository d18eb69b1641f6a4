import { fourStates, goods, purchase, purchased, stockBill } from '../../bills/shapes.ts'
import type { Module } from '../index.ts'

export const menu: Module['menu'] = {
  采购入库: { 新建采购入库: 'KFStockInCreate' },
}

/** What the firm buys and sells. */
export const bills: Module['bills'] = {
  KFStockIn: {
    ...stockBill,
    ...purchase,
    title: '采购入库单',
    prefix: 'CGR',
    status: 'StockIn',
    states: fourStates,
    header: `${purchase.header} BusBaccCode MovBaccCode TaxBaccCode TrafficUnitCode TrafficNumber PayingDate
      DriverName DriverPhoneCode VehicleCode PurchaseOrderCode`,
    required: `BusinessTypeID BusBaccCode MovBaccCode TaxBaccCode ${purchase.required}`,
    tables: goods('InOutSubID', 'InQuantity', purchased),
  },
}

export const texts: Module['texts'] = { DriverName: ['老周', '小纪', ''] }

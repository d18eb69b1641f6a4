import { fourStates, goods, purchase, purchased, stockBill } from '../bills/shapes.ts'
import type { Module } from './index.ts'

/** The firm's own stock. */
export const wareHouse: Module = {
  id: '0602',
  name: '仓库管理',
  folder: 'WareHouse',
  menu: {
    采购入库: { 新建采购入库: 'KFStockInCreate' },
  },
  bills: {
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
  },
  texts: {
    DriverName: ['老周', '小纪', ''],
  },
}

import * as by from '../bills/filters'
import {
  internalHeader,
  newInternalLines,
  operationType,
  storedInternalLines,
  workshop,
  workshopCard,
} from '../bills/internal'
import { inQuantity, more, noted, project, references, threeTabs, wareHouse } from '../bills/stock'
import { stockBill } from '../bills/stockBill'
import { productionRequests } from './requests'

const type = operationType('NKDeliveryIn')

/** Entrusted goods that production hands into a warehouse, by hand or from its requests. */
const bill = stockBill({
  name: '生产入库',
  controller: '/NKDeliveryIn',
  status: 'DeliveryIn',
  tabs: threeTabs,
  shows: workshopCard,
  header: internalHeader(workshop, wareHouse, type, ...more(project, noted)),
  lines: storedInternalLines(inQuantity, references('Ingoing')),
  checks: {
    DeptCode: '请填写生产车间',
    CountermanCode: '请填写经办人',
    WareHouseCode: '请填写仓库',
    OperationTypeCode: '请填写业务类型',
  },
})

export const NKDeliveryIn = bill.list({
  details: 'NKDeliveryInDetails',
  filters: [...by.date, by.number, by.person, by.dept, type, by.wareHouse],
})

export const NKDeliveryInDetails = bill.details({ update: 'NKDeliveryInUpdate' })

export const NKDeliveryInReferIngoing = bill.refer(productionRequests('NKDeliveryInCiteCreate'))

export const NKDeliveryInCiteCreate = bill.cite({ 1: '/IngoingCreate' })

export const NKDeliveryInCreate = bill.create('DeliveryInlsshuju', {
  lines: newInternalLines(inQuantity, references('Ingoing')),
  needsGoods: true,
})

export const NKDeliveryInUpdate = bill.update({ needsGoods: true })

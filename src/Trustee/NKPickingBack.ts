/*
 * Derives all pages for goods given back from one stockBill definition, which fixes their
 * controller and tabs. Goods enter through the create page, or through the reference page, which
 * hands chosen requests to the citing page.
 */
import { required } from '../kit'
import { more, twoTabs } from '../bills/bill'
import { productionRequests } from '../bills/documents'
import * as by from '../bills/filters'
import { citedNumber, project, wareHouse } from '../bills/header'
import { internalHeader, operationType, workshop } from '../bills/internal'
import { asEntrusted, pickingBack } from '../bills/moving'
import { stockBill } from '../bills/stockBill'

/**
 * One field serves both as a filter of the list and in the header of the citing page, so the two
 * can't drift apart.
 */
const type = operationType('NKPickingBack')

/** Entrusted goods that production gives back, by hand or from its requests. */
const bill = stockBill({ ...asEntrusted(pickingBack), controller: '/NKPickingBack', tabs: twoTabs })

export const NKPickingBack = bill.list({
  details: 'NKPickingBackDetails',
  filters: [...by.billOf(workshop), type, by.wareHouse],
})

export const NKPickingBackDetails = bill.details({ update: 'NKPickingBackUpdate' })

/**
 * Code '1' selects /IngoingCreate in the map of the citing page below.
 */
export const NKPickingBackReferIngoing = bill.refer(productionRequests, 'NKPickingBackCiteCreate', '1')

export const NKPickingBackCiteCreate = bill.cite(
  { 1: '/IngoingCreate' },
  {
    header: internalHeader({ ...workshop, dept: '部门' }, wareHouse, type, ...more(project, citedNumber)),
    checks: { DeptCode: required, WareHouseCode: required },
  },
)

export const NKPickingBackCreate = bill.create()

export const NKPickingBackUpdate = bill.update()

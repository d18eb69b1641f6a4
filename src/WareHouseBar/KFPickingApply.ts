/*
 * Adapts the common picking application to scanning. The shared header carries the stored id and
 * number, scanning replaces it with one for a new application, and typed correction takes its
 * warehouse from the lines.
 */
import { about, byFirstLine, byToday, carried, dated, mapAndLines, ofHeader, remark, shown } from '../kit'
import { pickingApplication as application } from '../bills/applications'
import { more } from '../bills/bill'
import * as by from '../bills/filters'
import { generation } from '../bills/header'
import { scannedBill } from '../bills/scannedBill'

const date = dated('BillDate', '单据日期', 'never empty')
const wanted = [...more(generation), by.dept, application.person, by.wareHouse, remark('Remark', '备注')]
const { id, number } = application.bill.keys
const { lines } = application.bill

/** Whoever needs material scans what a warehouse is to send, and corrects it by typing. */
const bill = scannedBill({
  ...application.bill,
  controller: '/BarKFPickingApply',
  shows: { 单据日期: date.key, 部门: about('DeptName'), 经办人: 'PersonName' },
  header: [date, ...carried(id), shown(number, '单据号'), ...wanted],
  lines: { ...lines, fields: [...lines.fields, ofHeader(id)] },
  body: mapAndLines,
})

export const KFPickingApply = bill.list(application.list)
export const KFPickingApplyDetails = bill.details({
  ...application.details,
  fromLines: ['WareHouseCode', 'WareHouseName'],
})
/**
 * A new application has neither id nor number yet, so both are left out of this header.
 */
export const KFPickingApplyBarCreate = bill.scan({ ...application.scan, header: [date, ...wanted] })
/**
 * The first line overrules the stored header: with W0 in the header and W1 in the first line, the
 * form opens with W1. Without lines, W0 stays.
 */
export const KFPickingApplyUpdate = bill.update({
  sources: { ...byToday, WareHouseCode: byFirstLine, WareHouseName: byFirstLine },
})

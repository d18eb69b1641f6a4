/*
 * Builds the folder of workshop pages by turning each entry of `kinds` into list, details, create
 * and update pages, then adding the exports of `transfer` and `summary`. The key of an entry gives
 * both the controller path and the page names. Where names collide, the later source wins.
 */
import { locationsFollow } from '../bills/stock'
import { stockBill } from '../bills/stockBill'
import type { Folder } from '../lib/pages'
import { checks, filters, header, lines, ownOperationType, shows } from './bills'
import { kinds, type Kind } from './kinds'
import * as summary from './summary'
import * as transfer from './transfer'

/**
 * Omitted type codes fall back to `types`: YZMoveIn uses YZ31 throughout, while YZWorkShopIn lists
 * YZ13, creates with YZ12 and updates with YZ01.
 */
function pagesOf(
  page: string,
  [name, quantity, status, submitted, draft, types, newTypes = types, storedTypes = types]: Kind,
): Folder {
  const bill = stockBill({
    name,
    controller: '/' + page,
    status,
    tabs: submitted ? { 待提交: '01', 已提交: submitted } : undefined,
    shows,
    header: header(ownOperationType(storedTypes)),
    lines: lines.update(quantity),
    checks: checks.update,
    // Their warehouses keep no storage locations.
    effects: locationsFollow,
  })
  // Of all kinds only YZMoveIn finds this name among the exports of `transfer`, so only its list
  // offers 选择出库单.
  const documents = page + 'ReferMoveOut'
  return {
    [page]: bill.list({
      details: page + 'Details',
      filters: [...filters, ownOperationType(types)],
      creates: { ...(documents in transfer && { 选择出库单: documents }), 新建: page + 'Create' },
    }),
    [page + 'Details']: bill.details({ update: page + 'Update' }),
    [page + 'Create']: bill.create(draft, {
      header: header(ownOperationType(newTypes)),
      lines: lines.create(quantity),
      checks: checks.create,
    }),
    [page + 'Update']: bill.update(),
  }
}

/** The stock that the workshops keep themselves. */
export const pages: Folder = Object.assign(
  {},
  ...Object.entries(kinds).map(([page, kind]) => pagesOf(page, kind)),
  transfer,
  summary,
)

import { formatnumber, isBlank, isNumber, numberOf, type Amount } from '../../lib/numbers'
import { codeOf, isOn, textOf, type Row } from '../../lib/server'
import type { Field } from '../definitions/field'
import { isFigure, valueOf } from '../kinds'
import { newsOf } from './belongings'
import { workOut } from './rules'

/**
 * What is filled in field by field: a bill's header is one such record, each of its lines another. Where a
 * field depends on the bill, `header` is asked.
 */

/**
 * Whether a record offers a field; one that says nothing of a flag does. What is told there of another field has to
 * change with it, so it is offered, too.
 */
export function offers({ key, flag, flagOfHeader, belongsTo }: Field, record: Row, header: Row) {
  if (!flag) return true
  if (flagOfHeader) return isOn(header[flag])
  const isTold = !!belongsTo && !!(codeOf(record[key]) || record[newsOf(key)])
  return isTold || record[flag] === undefined || isOn(record[flag])
}

/** Whether a line knows a field itself, not from the bill's header. */
export const isOwn = ({ key, ofHeader, ownFirst }: Field, record: Row) =>
  !ofHeader || (!!ownFirst && !!codeOf(record[key]))

/** Whether fields no longer hold what stood there before somebody filled them. */
export const differs = (record: Row, before: Row = {}) =>
  Object.keys(before).some(key => codeOf(record[key]) !== codeOf(before[key]))

/** A figure with its decimals; a stored text that is none goes back as it came. */
const figure = (value: Amount, decimals: number) =>
  isBlank(value) || isNumber(value) ? formatnumber(value, decimals) : textOf(value)

/** Where a line keeps what a field was when it came, for others that follow it. */
export const asLoaded = (key: string) => key + ' as loaded'

/** The figures on whose change depends how a figure is sent: those that it follows, or itself. */
export const sourcesOf = (field: Field) => {
  const { key, follows, result, decimals } = field
  return follows ? [follows.key] : (result?.of ?? (decimals === undefined && !isFigure(field) ? [] : [key]))
}

const isChanged = (key: string, record: Row) =>
  !numberOf(record[key] as Amount).eq(numberOf(record[asLoaded(key)] as Amount))

/** Whether a figure says what it follows now. What was never stored gets nothing new by that. */
function keepsUp(field: Field, record: Row) {
  const { key, follows, ifMissing } = field
  if (follows && ifMissing !== undefined && isBlank(record[key])) return false
  return record[key] === undefined || sourcesOf(field).some(source => isChanged(source, record))
}

/** What is sent for a field; undefined where its key is left out. */
function sentValue(field: Field, record: Row, header: Row, byHand: boolean, isNew: boolean) {
  const { key, from = key, follows, result, decimals, ifMissing = '', ifEmpty, editor } = field
  const always = field.always ?? (byHand ? field.ifByHand : undefined) ?? (isNew ? field.ifNew : undefined)
  if (field.unsent) return undefined
  if (always !== undefined) return always
  if (field.ofHeader && !isOwn(field, record)) return (field.worded ? textOf : codeOf)(header[field.ofHeader])

  const isNow = isNew || keepsUp(field, record)
  const value = record[follows && isNow ? follows.key : from] as Amount
  if (field.asItCame) return value
  if (field.flagText) return isOn(value) ? '1' : '0'
  const offered = offers(field, record, header)
  if (result) return offered ? Number(numberOf(isNow ? workOut(result, record) : value)) : ifMissing

  // Goods that are not counted in pieces have none, not 0 of them. What is stored outlives that.
  if (!offered && (byHand || isBlank(value))) return ifMissing ?? undefined
  if (isBlank(value) && ifEmpty !== undefined) return ifEmpty
  // What a line was never told is no figure.
  if (value === undefined && !editor && ifMissing) return ifMissing
  if (decimals !== undefined)
    return isNew || editor || !isNone(key, value, record) ? figure(value, decimals) : ''
  if (value === undefined || value === null) return editor && offered ? '' : (ifMissing ?? undefined)
  return sentText(field, value, record === header)
}

/** What nobody can fill in here, and was never stored, is no 0: others may tell the figure then. */
const isNone = (key: string, value: Amount, record: Row) => isBlank(value) && isBlank(record[asLoaded(key)])

/** Servers pad codes with blanks. Most of the header's go back as they came. */
function sentText(field: Field, value: Amount, isHeaders: boolean) {
  const { worded, editor, name, trimmed } = field
  const isCode = !worded && (!editor || !!name)
  return trimmed || (isCode && !isHeaders) ? codeOf(value) : valueOf(field, value)
}

/** A record as the server takes it; one that somebody has made `byHand` tells nothing that it does not offer. */
export function sent(
  fields: readonly Field[],
  record: Row,
  header: Row = record,
  byHand = false,
  isNew = byHand,
): Row {
  const row: Row = {}
  for (const field of fields) {
    const value = sentValue(field, record, header, byHand, isNew)
    if (value !== undefined) row[field.key] = value
  }
  return row
}

import { codeOf, rowsOf, type Tables } from '../../lib/server'
import type { Values } from '../definitions/field'
import type { FormDefinition } from '../definitions/form'
import { readable } from '../show'
import { fillHeader } from './loading'
import type { OpenBill } from './openBill'
import { sent } from './record'

/** A difference, to be read; what has no name is only mentioned. */
function differing(label: string | undefined, was: unknown, is: unknown, key = '') {
  const [before, now] = [was, is].map(value => readable(codeOf(value), key) || '空')
  return label && before !== now ? `${label}：${before} → ${now}` : (label ?? '其他内容')
}

/** What others have changed in a stored bill since it was loaded, and a save would take back. */
export function changedMeanwhile(definition: FormDefinition, bill: OpenBill, present: Tables): string[] {
  const { window, values, tables, batch, state } = bill
  const both = <T>(of: (document: Tables) => T) => [of(state.document), of(present)] as const

  const [was, is] = both(document => {
    const header: Values = {}
    fillHeader(header, definition, window.info, document)
    return header
  })
  const inHeader = definition.header.flatMap(field => {
    const { key, name = key, label } = field
    const [before, now, own] = [was, is, values].map(header => codeOf(sent([field], header)[key]))
    // Nothing is lost where both want the same. So it is with what an earlier save without an answer has stored.
    return before === now || now === own ? [] : differing(label, was[name], is[name], key)
  })

  const inLines = tables.flatMap(({ name, definition: { fields, unsent }, asSent, sent }) => {
    if (batch || unsent) return []
    const [was, is] = both(document => asSent(rowsOf(document[name])))
    if (JSON.stringify(is) === JSON.stringify(sent({}, false))) return []
    if (was.length !== is.length) return differing('明细行数', was.length, is.length)
    return is.flatMap((row, place) =>
      fields.flatMap(({ key, label }) => {
        const [before, now] = [was[place]![key], row[key]]
        return codeOf(before) === codeOf(now) ? [] : `第${place + 1}行${differing(label, before, now, key)}`
      }),
    )
  })

  const codes = both(({ InOutBarTable }) =>
    rowsOf(InOutBarTable).map(({ BasicBarcode, Quantity }) => `${codeOf(BasicBarcode)} ${codeOf(Quantity)}`),
  )
  const inCodes =
    batch && codes[0].join() !== codes[1].join() ? differing('条码数', codes[0].length, codes[1].length) : []
  return [...new Set([inHeader, inLines, inCodes].flat())]
}

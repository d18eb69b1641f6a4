import { carried, dated, looked, picked, shown, typed, type Field, type Sources } from '../kit'
import { codeOf } from '../lib/server'
import { more } from './bill'

/** The fields of which the headers of stock bills are made. */

/** How it has been made: by hand, or of other documents. */
export const generation = shown('GenerationTypeNumber', '创建方式', 'GenerationTypeName')

/** The fields with which every bill's header begins. */
export const heading = [
  dated('BillDate', '单据日期', 'never empty'),
  ...carried('InOutMainID'),
  shown('InOutCode', '单据号'),
  ...more(generation),
]

export const wareHouse = looked('WareHouse', '仓库', 'WareHouse')
export const project = picked('Project', '项目', 'ProjectRef')

/** A bill that cites nothing. */
export const madeByHand: Sources = { GenerationTypeNumber: 'ManuallyCreate', GenerationTypeName: '手工创建' }

/** A stored bill says how it was made, if only by a code; one that does not was made by hand. */
export const asMade: Sources = Object.fromEntries(
  Object.entries(madeByHand).map(([key, byHand]) => [
    key,
    ({ document }) => {
      const main = document?.MainTable?.[0]
      const how = codeOf(main?.GenerationTypeNumber)
      return how && how !== madeByHand.GenerationTypeNumber ? main?.[key] : byHand
    },
  ]),
)

/** The documents that a bill cites: their numbers come with them, or are noted on a bill made by hand. */
export const citedNumber: Field<'ReferBillCode'> = { ...shown('ReferBillCode', '引用单号'), repeats: true }
export const notedNumber = typed('ReferBillCode', '引用单号')

export const paymentTerm = looked('PaymentTerm', '付款条件', 'PaymentTerm')
export const transferWay = looked('TransferWay', '运输方式', 'TransferWay')
export const settle = looked('Settle', '结算方式', 'Settle')
/** How a trade bill is paid and sent. */
export const terms = [paymentTerm, transferWay, settle] as const

import { looked, number, when, whenever, type Effect, type TableDefinition } from '../kit'
import { isZero } from '../lib/numbers'
import { codeOf } from '../lib/server'

/** What a line of goods is taxed with, and what that has to do with the invoice. */

export const taxRate = number('TaxRate', '税率(%)', 2)
export const billingType = looked('BillingType', '开票类型', 'BillingType')

const NOT_INVOICED = '03'
/** Where a line keeps its own rate meanwhile. */
const invoiced = taxRate.key + ' if invoiced'

const follow: Effect['does'] = ({ values, tables: [goods] }, added) => {
  const isTaxed = codeOf(values.BillingTypeCode) !== NOT_INVOICED
  for (const line of added.length ? added : goods!.lines) {
    const { TaxRate = '', [invoiced]: own = '' } = line.row
    if (!isTaxed && !isZero(TaxRate)) goods!.write(line, { TaxRate: 0, [invoiced]: TaxRate })
    if (isTaxed && !isZero(own))
      goods!.write(line, { TaxRate: isZero(TaxRate) ? own : TaxRate, [invoiced]: '' })
  }
}
/** Without an invoice there is no tax. With one, each line has its own rate again. */
export const taxedAsInvoiced = ({ fields }: TableDefinition) =>
  fields.some(({ key, editor }) => key === taxRate.key && editor)
    ? [whenever(billingType, follow), when('lines added', follow)]
    : []

import { looked, when } from '../kit'
import { codeOf, textOf } from '../lib/server'

/** Through which account money comes in or goes out. It brings its bank along. */
export const tradingAccount = (label: string) => looked('TradingAccount', label, 'TradingAccountBank')

/** An account that names no bank leaves the bill with its own, whatever has been chosen before. */
export const keepsBank = when(tradingAccount(''), ({ values, write, documentHeader }) => {
  const { BankCode, BankName } = documentHeader()
  if (codeOf(values.TradingAccountCode) && codeOf(BankCode) && !codeOf(values.BankCode))
    write({ BankCode: textOf(BankCode), BankName: textOf(BankName) })
})

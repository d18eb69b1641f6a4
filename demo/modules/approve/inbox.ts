import type { Firm } from '../../firm.ts'
import type { Answer, Row } from '../../answers.ts'

/** The kinds of documents that come together in one inbox, by their controllers. */
export const together =
  `PHRequisite PHBuyOrder PHBuyContract PHPayingApply PHPayContract PHParity PHCompare PHSellOrder
  PHSellContract PHRecContract PHProjectContract PHLoanApply PHReimburseApply PHRepayApply PHClaimingExpense
  PHMarketProject PHEngineProject PHDevelopProject`.split(/\s+/)

/** What waits for the user, a table for each kind. */
export const inbox = {
  '/PHSynthesis/getAll'(_: Row, { book }: Firm): Answer {
    const tables = together.map(controller => {
      const { bills, listRow } = book(controller)
      return [
        controller.slice(2) + 'DetailTable',
        bills.filter(({ state }) => state === '01').map(bill => listRow(bill)),
      ]
    })
    return { code: 200, data: Object.fromEntries(tables) as Record<string, Row[]> }
  },
}

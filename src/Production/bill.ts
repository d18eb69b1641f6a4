import { pagesOf, type Bill, type Detailed } from '../bills/bill'
import { decisions, unsubmitted } from '../bills/decisions'
import { when, type BillAction } from '../kit'
import { codeOf } from '../lib/server'
import { alert } from '../lib/tips'

export { madeBy, makers } from '../bills/bill'

/** Who has made it and who has let it go, as rows tell it. Some bills are confirmed rather than submitted. */
export const signed = { 制单人: 'MakerName', 提交人: 'CheckerName' }
export const confirmed = { 制单人: 'MakerName', 确认人: 'CheckerName' }

/** What a plan, a task or a report is about. */
export const productName = '{MaterialDescribe}（{MatInCode}）'

/** It is made of one document, whatever else was ticked: the numbers of the others are told. */
export const ofOne = (number: string, says: (others: string) => string) =>
  when('loaded', ({ leftOut }) => {
    const others = leftOut().map(document => codeOf(document[number]))
    if (others.length) void alert(says(others.join('、')))
  })

interface WorkshopBill extends Bill {
  /** What the user is asked about before something happens to it, such as 报工{TaskOutputCode}. */
  called: string
  /** The page that corrects it until it is submitted. */
  update: string
  /** It is not deleted here. */
  lasts?: true
  /** Its page stays open when it has been submitted. */
  staysOpen?: true
}

/** How a bill of the workshops is found, read, submitted, recalled, deleted and corrected. */
export function workshopBill({ called, update, lasts, staysOpen, ...bill }: WorkshopBill) {
  const { list, details } = pagesOf(bill)
  const actions = decisions(bill.controller, called)
    .filter(({ kind }) => !(lasts && kind === 'delete'))
    .map((action): BillAction => (staysOpen && !action.kind ? { ...action, then: 'stay' } : action))
  return {
    actions,
    list,
    details: (told: Omit<Detailed, 'actions'> & Partial<Detailed>) =>
      details({ actions, edit: { page: update, when: unsubmitted }, ...told }),
  }
}

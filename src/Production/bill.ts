import { decisions, unsubmitted } from '../bills/stock'
import type { DetailsDefinition } from '../kit'

export { madeBy, makers } from '../bills/stock'

interface WorkshopBill extends Pick<DetailsDefinition, 'id'> {
  controller: string
  /** What the user is asked about before something happens to it, such as 报工{TaskOutputCode}. */
  called: string
  /** The page that corrects it until it is submitted. */
  update: string
  /** It is not deleted here. */
  lasts?: true
  /** Its page stays open when it has been submitted. */
  staysOpen?: true
}

/** How a bill of the workshops is read, submitted, recalled, deleted and corrected. */
export const workshopBill = ({ id, controller, called, update, lasts, staysOpen }: WorkshopBill) =>
  ({
    id,
    load: controller + '/getOne',
    actions: decisions(controller, called)
      .filter(({ kind }) => !(lasts && kind === 'delete'))
      .map(action => (staysOpen && !action.kind ? { ...action, then: 'stay' } : action)),
    edit: { page: update, when: unsubmitted },
  }) satisfies Partial<DetailsDefinition>

import { type BillAction, type LineAction } from '../kit'
import { codeOf } from '../lib/server'
import { closed } from './lines'

/** What happens to a bill: it is submitted, recalled, deleted, and its lines are closed. */

/** Only an empty text tells that nobody has submitted the bill, neither null nor a missing one. */
export const unsubmitted = ({ Checker }: Record<string, unknown>) =>
  typeof Checker === 'string' && !codeOf(Checker)

interface Differences {
  /** How its users say that they let it go; `verb` is said of that in questions and answers. */
  submit?: string
  verb?: string
  /** The actions that delete, submit and recall it. */
  paths?: readonly [string, string, string]
  /** Whether it can still be changed. */
  open?: BillAction['when']
  /** Whether it can be had back, where that is not whenever it can't be changed. */
  recalled?: BillAction['when']
}

/** A bill is submitted, recalled and deleted the same way everywhere; `called` is what it is asked about as. */
export const decisions = (
  controller: string,
  called: string,
  {
    submit = '提交',
    verb = '提交',
    paths = ['/Delete', '/Check', '/Abandon'],
    open = unsubmitted,
    recalled = header => !open(header),
  }: Differences = {},
): BillAction[] => [
  {
    label: '删除',
    kind: 'delete',
    path: controller + paths[0],
    when: open,
    confirm: `确认要删除${called}吗？`,
    done: '删除成功!',
    then: 'close',
  },
  {
    label: submit,
    path: controller + paths[1],
    when: open,
    confirm: `确认要${verb}${called}吗？`,
    done: `${verb}成功!`,
    then: 'close',
  },
  {
    label: '撤回',
    kind: 'undo',
    path: controller + paths[2],
    when: recalled,
    confirm: `确认要撤回${called}吗？`,
    done: '撤回成功!',
    then: 'stay',
  },
]
export const stockActions = (controller: string, number = 'InOutCode') =>
  decisions(controller, `申请{${number}}`)

/** Asked before what nobody can take back. */
export const forGood = (question: string) => question + '此操作不能撤销。'

/** Ends a line that will not be fulfilled. */
export const closesLine = (
  controller: string,
  names: LineAction['names'] = ['RequisiteSubID', 'InOutSubID'],
): LineAction => ({
  label: '关闭',
  path: controller + '/Close',
  // The same goods may stand there in another size or lot.
  confirm: forGood('确认要关闭货品{MaterialName} {SpeciModel} {ProductNumber}吗？'),
  done: '关闭成功!',
  names,
  over: closed,
})

import { change, codeOf, outcomeOf, type Answer } from '../../lib/server'
import { alert, confirm, refuse, tips, toast } from '../../lib/tips'
import { aside } from '../../lib/windows'
import { linesAndMap } from './bodies'
import { faultIn } from './checks'
import type { FormDefinition, Save } from '../definitions/form'
import { clearingUp } from './doubt'
import type { Fault, OpenBill } from './openBill'
import { sent } from './record'

export const DOUBT =
  '没有收到答复，单据可能已经保存。请先到列表中核对（填写的内容会保留），再决定是否重新保存。'

/** The id of the record that has been made. */
const idIn = ({ data }: Answer) => codeOf(data?.CommonReturnInfoTable?.[0]?.ReturnBillCode)

/** How a form is checked and saved. */
export function saving(definition: FormDefinition, bill: OpenBill) {
  const { header, checks = {}, corrects, known, needsLines, saves, body = linesAndMap } = definition
  const device = definition.device === false ? false : undefined
  const { window, values, tables, batch, enclosed, draft, doubt, state } = bill

  const clearUp = clearingUp(saves)
  const headerSent = () => sent(header, values, values, false, !corrects)

  /** The ERP system's own word: the first thing that is missing or wrong. */
  function CheckDate(): Fault | undefined {
    const fault = faultIn(header, checks, [values])
    if (fault) return fault
    const own = tables.filter(({ definition }) => !definition.cited)
    if (needsLines && !own.some(table => table.rows().length)) return { message: needsLines }
    for (const table of tables) {
      const fault = table.fault()
      if (fault) return fault
    }
  }

  /** What is saved; undefined when the scanned codes can't be. */
  async function content() {
    const map = headerSent()
    const sentTables = tables.filter(({ definition }) => !definition.unsent)
    const lines = sentTables.map(table => [table.name, table.sent(map, !corrects)])
    if (!batch) return body(map, { ...Object.fromEntries(lines), ...enclosed?.tables() })
    const Guid = await batch.toSave()
    return Guid === undefined ? undefined : { Guid, map }
  }

  /** A bill that has been saved all the same names what goes with it. */
  async function doubted() {
    const read = alert(DOUBT)
    const left = await enclosed?.store(true)
    if (left) void read.then(() => alert(left + '\n如果单据已经保存，请修改该单据，重新添加图片。'))
  }

  /** Stores the bill; undefined where it is not known to be, and the user knows why. */
  async function store(path: string, saved: object) {
    // The app may be closed before there is an answer: whoever comes back finds the lines as they were sent.
    draft?.flush()
    doubt?.note(true)
    const save = change(path, ({ dbName, userName }) => ({ dbName, userName, ...saved }), { device })
    const { is, reason, answer } = await clearUp(await outcomeOf(save), headerSent())
    // What got no answer may have happened: whoever saves again is asked first. A refusal says nothing of such a save.
    if (is === 'done' || is === 'unsure') state.unsure = is === 'unsure'
    if (is !== 'done') doubt?.note(state.unsure)
    // A new bill keeps its batch: whoever saves it twice is refused the second time.
    if (is === 'unsure' && corrects) batch?.spent()
    // The list shows whether there is a bill now.
    if (is === 'done' || is === 'unsure') window.tell(!!corrects || !!known)
    if (is === 'unsure') await doubted()
    else if (is !== 'done') refuse(reason)
    return answer
  }

  function goOn(then: Save['then'], answer: Answer) {
    if (then === 'hand over') return idIn(answer)
    if (then === 'close') return window.back()
    if (typeof then === 'object' && 'list' in then) return window.giveWayTo(then.list)
    window.reload()
    if (typeof then === 'object') window.openNew(then.shows, { [then.by]: idIn(answer) })
  }

  /** What has been stored already, while something that goes with it is left. */
  let stored: { text: string; answer: Answer } | undefined

  async function save({ path, done, then }: Save) {
    if (!(await bill.done())) return
    await enclosed?.ready()
    if (batch && !(await batch.caughtUp())) return
    // A code or a photo that turned out to be missing is read about first.
    if (tips.dialogs.length) return
    state.fault = CheckDate()
    if (state.fault) return toast(state.fault.message)
    if (!path) return headerSent()
    if (state.unsure && !(await confirm(DOUBT, ['仍要保存', '取消']))) return
    const saved = await content()
    if (!saved) return

    const text = JSON.stringify(saved)
    const isChanged = text !== stored?.text
    if (!stored || isChanged) {
      stored = undefined
      const answer = await store(path, saved)
      if (!answer) return
      stored = { text, answer }
    }
    const lacking = await enclosed?.store(isChanged)
    doubt?.note(false)
    draft?.remove()
    if (lacking) {
      const left = '单据保存成功！' + lacking
      // Another save of a new bill would make another one.
      state.made = corrects ? '' : left
      return refuse(left)
    }
    toast(done)
    return goOn(then, stored.answer)
  }

  /** The page below gets what it has been promised also when its user is there first. */
  async function handOver(saved: ReturnType<typeof save>) {
    const promised = saved.then(made => {
      if (made === undefined && aside.has(window))
        void alert(`“${definition.title}”还没有完成，请重新打开，填写的内容还在。`)
      return made
    })
    window.answer = promised.catch(() => {})
    if ((await promised) !== undefined) window.back()
  }

  return async function insert(way = saves) {
    await (way.then === 'hand over' ? handOver(save(way)) : save(way))
  }
}

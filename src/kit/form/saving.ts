import { change, codeOf, outcomeOf, type Answer, type Outcome } from '../../lib/server'
import { alert, confirm, refuse, tips, toast } from '../../lib/tips'
import { aside, windows } from '../../lib/windows'
import { linesAndMap } from './bodies'
import { faultIn } from './checks'
import type { FormDefinition, Save } from '../definitions/form'
import { USED_UP } from '../scan/held'
import type { Meanwhile } from './meanwhile'
import type { Fault, OpenBill } from './openBill'
import { sent } from './record'
import { NO_GOODS } from './scannedGoods'

export const DOUBT = '没有收到答复，单据可能已经保存，请先到列表中核对。'
/** Said of a form that is filled in. One that comes back after the app was closed may be empty. */
const IN_DOUBT = DOUBT + '填写的内容会保留。'

const isToSave = (text: string, yes = '仍要保存') => confirm(text, [yes, '取消'])

/** The id of the record that has been made. */
const idIn = ({ data }: Answer) => codeOf(data?.CommonReturnInfoTable?.[0]?.ReturnBillCode)

/** Asks the server what has become of a save; whoever tries again is refused what has been done already. */
async function clearedUp(outcome: Outcome, isSaved: Promise<boolean>): Promise<Outcome> {
  const found = await isSaved.catch(() => undefined)
  if (found) return { is: 'done', reason: '', answer: { code: 200 } }
  if (outcome.is !== 'unsure') return outcome
  const reason = found === false ? outcome.reason : '没有收到答复，可能已经保存，请稍后再试'
  return { is: 'undone', reason }
}

/** How a form is checked and saved. `others` may have changed the stored bill meanwhile. */
export function saving(definition: FormDefinition, bill: OpenBill, others: Meanwhile) {
  const { header, checks = {}, corrects, cites, known, needsLines, saves, body = linesAndMap } = definition
  const device = definition.device === false ? false : undefined
  const { window, values, tables, scanned, enclosed, unsaved, state } = bill
  /** Whoever has left the page reads elsewhere what became of its bill. */
  const named = (text: string) => (windows.includes(window) ? text : `${definition.title}：${text}`)
  /** What has been stored, and the answer to it: while something that goes with it is left, it is not stored again. */
  let stored: { text: string; answer: Answer } | undefined

  function headerSent() {
    bill.followDay()
    return sent(header, values, values, false, !corrects)
  }

  const inHeader = (): Fault | undefined => faultIn(header, checks, [values])

  /** Leads the user to what is missing or wrong. */
  function isFaulty(fault?: Fault) {
    state.fault = fault
    toast(fault?.message)
    return !!fault
  }

  /** The ERP system's own word: the first thing that is missing or wrong. */
  function CheckDate(): Fault | undefined {
    const fault = inHeader()
    if (fault) return fault
    const own = tables.filter(({ definition }) => !definition.cited)
    if (needsLines && !own.some(table => table.rows().length)) return { message: needsLines }
    if (cites && scanned?.state.ready === false && !scanned.asCited) return { message: NO_GOODS }
    for (const table of tables) {
      const fault = table.fault()
      if (fault) return fault
    }
  }

  /** Others may have changed the bill. What looks wrong in its header and lines may be meant: the user says so, once. */
  async function agree(): Promise<boolean> {
    if (!(await others.isFree(named))) return false
    const told = tables.map(({ doubtful }) => doubtful()).join('')
    if (!told) return true
    if (!(await isToSave(told + '是否仍要保存？'))) return false
    for (const { agree } of tables) agree()
    return agree()
  }

  /** What must have ended before a save has ended, and nothing of it is missing. */
  async function isReady() {
    for (const { codes } of tables) if (codes && !(await codes.areTold())) return false
    if (!(await bill.done(!!CheckDate()))) return false
    // Nobody waits for codes and photos to hear what is missing above them.
    if (isFaulty(inHeader())) return false
    await enclosed?.ready()
    // The server may have used up the codes of a correction; a bill that is made twice of the same ones is refused.
    if (scanned && !(await scanned.caughtUp(!!corrects && unsaved.state.save !== 'none'))) return false
    // A code or a photo that turned out to be missing is read about first.
    return !tips.dialogs.length
  }

  async function content() {
    const map = headerSent()
    const sentTables = tables.filter(({ definition }) => !definition.unsent)
    const lines = sentTables.map(table => [table.name, table.sent(map, !corrects)])
    if (!scanned) return body(map, { ...Object.fromEntries(lines), ...enclosed?.tables() })
    return { Guid: await scanned.codes.toSave(), map }
  }

  /** A bill that has been saved all the same names what goes with it. */
  async function doubted() {
    others.sent()
    const read = alert(named(IN_DOUBT))
    const left = await enclosed?.store(true)
    if (left) void read.then(() => alert(left + '\n如果单据已经保存，请修改该单据，重新添加图片。'))
  }

  /**
   * Whether an earlier save without an answer has made no bill: the server still has its scanned codes, or whoever has typed
   * its lines has looked into the list.
   */
  const isUnmade = async () => !!corrects || !scanned || scanned.codes.isUnused().catch(() => false)

  /** Sends the bill, and finds out what has become of it; undefined where it is no longer this page's to save. */
  async function send(path: string, saved: object): Promise<Outcome | undefined> {
    const wasInDoubt = unsaved.state.save !== 'none'
    // The app may be closed before there is an answer: whoever comes back finds the bill as it was sent, and is asked.
    if (!bill.isOpen() || !(await unsaved.goesOut())) return
    const save = change(path, ({ dbName, userName }) => ({ dbName, userName, ...saved }), { device })
    const outcome = await outcomeOf(save)
    // A refusal says nothing of an earlier save without an answer.
    const inDoubt = outcome.is === 'unsure' || (outcome.is !== 'done' && wasInDoubt)
    const found =
      inDoubt && saves.isSaved ? await clearedUp(outcome, saves.isSaved(headerSent(), values)) : outcome
    if (found.is === 'done')
      await unsaved.becomes('stored', enclosed?.unsaved() ? '单据保存成功！图片还没有全部上传。' : '')
    else if (!inDoubt) await unsaved.becomes('none')
    else {
      const isKnown = found.is !== 'unsure' && (await isUnmade())
      await unsaved.becomes(isKnown ? 'refused' : 'unsure')
      if (!isKnown && !corrects) scanned?.codes.check()
    }
    return found
  }

  /** Stores the bill; undefined where it is not known to be, and the user knows why. */
  async function store(path: string, saved: object, isFirst = true): Promise<Answer | undefined> {
    const outcome = await send(path, saved)
    if (!outcome) return
    const { is, reason, answer } = outcome
    // The list shows whether there is a bill now, or what somebody else has made of the document meanwhile.
    const isRefused = is === 'refused'
    if (isRefused ? corrects || cites : is !== 'undone') window.tell(isRefused || !!corrects || !!known)
    if (is === 'unsure') await doubted()
    // The server had given up the codes, and gets them anew.
    else if (
      isRefused &&
      isFirst &&
      (corrects || unsaved.state.save === 'none') &&
      (await scanned?.codes.isLost())
    ) {
      return (await scanned!.caughtUp(true)) ? store(path, await content(), false) : undefined
    } else if (is !== 'done') refuse(named(reason))
    return answer
  }

  function goOn(then: Save['then'], answer: Answer) {
    if (then === 'hand over') return idIn(answer)
    if (then === 'close') return window.back()
    if (typeof then === 'object' && 'list' in then) return window.giveWayTo(then.list)
    window.reload()
    if (typeof then === 'object') window.openNew(then.shows, { [then.by]: idIn(answer) })
  }

  /** A bill that may have been saved is looked for before it is saved again. */
  async function isMissing() {
    if (corrects || !unsaved.inDoubt) return true
    // Whoever comes back after the app was closed finds an empty header, and fills it before there is anything to ask.
    if (!(await bill.done(!!inHeader())) || isFaulty(inHeader())) return false
    const isUsedUp = scanned?.isUsedUp
    const asked = isUsedUp ? USED_UP + '请先到列表中核对。' : IN_DOUBT
    // Who taps it says so: a mere “save anyway” is soon tapped, and makes a second bill.
    if (!(await isToSave(asked, '列表中没有，保存'))) return false
    if (isUsedUp) {
      // What may still arrive of the first save finds no codes: another batch makes no second bill.
      await unsaved.becomes('none')
      scanned!.codes.renew()
    }
    return true
  }

  async function save({ path, through = save => save(), done, then }: Save) {
    if (!(await isMissing())) return
    if (!(await isReady())) return
    if (isFaulty(CheckDate())) return
    if (!path) return headerSent()
    const isChanged = !stored || stored.text !== JSON.stringify(await content())
    if (isChanged && !(await agree())) return
    const saved = await content()

    if (isChanged) {
      const answer = await through(() => store(path, saved))
      stored = answer && { text: JSON.stringify(saved), answer }
    }
    if (!stored) return
    const lacking = await enclosed?.store(isChanged, () => unsaved.becomes('stored'))
    const left = lacking && '单据保存成功！' + lacking
    if (enclosed) await unsaved.becomes('stored', left)
    if (left) {
      others.sent()
      return refuse(named(left))
    }
    toast(done && named(done))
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
    const saved = save(way)
    unsaved.whileSaved(saved)
    await (way.then === 'hand over' ? handOver(saved) : saved)
  }
}

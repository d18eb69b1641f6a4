/*
 * Checks what stands behind a bill's details page without drawing it. Each case fakes the server,
 * lets a list open the details, runs actions as taps would, and compares what was sent, what was
 * said and what the list heard. A tap passes through a dialog, a request and a toast, so a case
 * has to answer the dialog and let pending work settle before it looks. The dialogs, toasts and
 * windows live in modules that the cases share.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { later, loggedInPhone, openPage, serve, settle } from '../testing'
import { runtimeStorage } from '../lib/stores'
import { tips } from '../lib/tips'
import { windows } from '../lib/windows'
import { billDetails } from './details'
import { closesLine, saved, stockActions } from './shapes/stock'

/**
 * The quantities, one a number and one a text, must add up to 0.3, where plain binary addition
 * gives 0.30000000000000004. 1.005 must become 1.01, although its nearest binary number lies just
 * below, and the null adds nothing.
 */
const bill = (Checker: string) => ({
  code: 200,
  data: {
    MainTable: [{ InOutCode: 'WS-7', Checker }],
    SubTable: [
      { InOutSubID: 4, MaterialName: '<b>轴承</b>', InQuantity: 0.1, PurchaseMoney: 1.005 },
      { InOutSubID: 9, MaterialName: '螺栓', InQuantity: '0.2', PurchaseMoney: null },
    ],
  },
})

/**
 * The handlers of a test are spread last, so they can replace the bill itself. An empty Checker
 * makes it a bill not yet submitted, a name there a submitted one.
 */
async function start(handlers = {}, Checker = '') {
  const server = serve({ '/X/getOne': bill(Checker), ...handlers })
  const list = openPage('a/X')
  const reports: unknown[] = []
  list.on('chehui', payload => void reports.push(payload))
  const window = list.openNew('XDetails', { InOutMainID: '7' })!
  const details = billDetails(
    {
      title: '',
      id: 'InOutMainID',
      load: '/X/getOne',
      header: {},
      sections: [
        { title: '货品', table: 'SubTable', line: { title: '', pairs: {} } },
        { title: '附件', table: 'Files', line: { title: '', pairs: {} } },
      ],
      totals: { table: 'SubTable', of: { 数量: 'InQuantity', 金额: ['PurchaseMoney', 2] } },
      actions: stockActions('/X'),
      edit: { page: 'XUpdate', when: saved },
    },
    window,
  )
  details.start()
  await settle()
  // Looks among all stock actions, not among those on offer, so 撤回 can be run on an unsubmitted
  // bill. What it returns settles only after the dialog is answered: a test that awaited it first
  // would hang.
  const run = (label: string) => details.run(stockActions('/X').find(action => action.label === label)!)
  return { server, window, details, reports, run }
}
const answerDialog = async (button: number) => {
  const { text } = tips.dialogs.at(-1)!
  tips.dialogs.at(-1)!.close(button)
  await settle()
  return text
}
/**
 * Takes the toasts out as it reads them, so a call tells only what has come since the last one.
 */
const toasts = () => tips.toasts.splice(0).map(({ text }) => text)

describe('the details of a bill', () => {
  beforeEach(() => {
    loggedInPhone()
    toasts()
  })

  it('show what the bill has, its sums and what can be done with it', async () => {
    const { details, server } = await start()
    expect(Object.keys(server.bodies('/X/getOne')[0]!)).toEqual([
      'dbName',
      'userName',
      'id',
      'uuid',
      'unitType',
    ])
    expect(details.sections.value.map(({ title }) => title)).toEqual(['货品'])
    expect(details.totals.value).toEqual([
      { label: '数量', value: '0.3' },
      { label: '金额', value: '1.01' },
    ])
    expect([details.actions.value.map(({ label }) => label), details.editable.value]).toEqual([
      ['删除', '提交'],
      true,
    ])
    const sent = await start({}, '李')
    expect([sent.details.actions.value.map(({ label }) => label), sent.details.editable.value]).toEqual([
      ['撤回'],
      false,
    ])
  })

  it('submit once, however often the user taps, and close', async () => {
    const slow = later()
    const { server, run, reports } = await start({ '/X/Check': () => slow.promise })
    void run('提交')
    void run('提交')
    // This tap is dropped because the first one's dialog still stands, and 删除 below because the
    // request is still out.
    expect(tips.dialogs).toHaveLength(1)
    expect(await answerDialog(0)).toBe('确认要提交申请WS-7吗？')
    void run('删除')
    slow.answer({ code: '200' })
    await settle()
    expect(server.calls.slice(1)).toEqual([
      {
        path: '/X/Check',
        body: { userName: 'U01', dbName: 'db', InOutMainID: '7', uuid: 'D1', unitType: 'HX' },
      },
    ])
    expect([toasts(), reports, windows.length]).toEqual([['提交成功!'], [{ gaibian: 1 }], 2])
  })

  it('stay open after a refusal, a missing answer or a second thought', async () => {
    let answer: unknown = { code: 500, message: '已被审核' }
    const { run, window, reports, server } = await start({
      '/X/Delete': () => answer ?? Promise.reject(new Error('offline')),
    })
    // The first tap is refused, the second gets no answer since `answer` is emptied by then, and 1
    // and -1 are no consent: four taps, two requests.
    for (const button of [0, 0, 1, -1]) {
      void run('删除')
      await answerDialog(button)
      answer = undefined
    }
    expect(server.bodies('/X/Delete')).toHaveLength(2)
    expect(toasts()).toEqual(['已被审核', '网络不给力，请稍后再试'])
    window.back()
    expect(reports).toEqual([{ gaibian: 0 }])
  })

  it('read the bill again after a recall, a closed line or a saved change, and tell the list of the recall only', async () => {
    const { run, window, details, server } = await start()
    void details.guanbi(closesLine('/X'), { InOutSubID: 4, MaterialName: '轴承' })
    expect(await answerDialog(0)).toBe('确认要关闭货品轴承吗？')
    expect(server.bodies('/X/Close')[0]).toMatchObject({ InOutMainID: '7', RequisiteSubID: '4' })
    // Closing a line only reloads the page. An action that stays also sets `change`, as the recall
    // below does.
    expect([window.round, runtimeStorage.getItem('change')]).toEqual([1, undefined])
    void run('撤回')
    await answerDialog(0)
    expect([window.round, runtimeStorage.getItem('change')]).toEqual([2, '1'])
  })

  it('show what the opener hands over when there is nothing to load', () => {
    const server = serve()
    const window = openPage('a/XDetails', { id: '7', Remark: '急' })
    const details = billDetails({ title: '', id: 'id', header: {}, sections: [], actions: [] }, window)
    // Without `load` the bill is set before anything is awaited, so nothing has to settle here.
    details.start()
    expect([details.header.value, server.calls]).toEqual([{ id: '7', Remark: '急' }, []])
  })

  it('offer nothing for a bill that did not come', async () => {
    const { details } = await start({ '/X/getOne': { code: 500, message: '单据不存在' } })
    expect([details.state.failed, details.actions.value, details.editable.value]).toEqual([
      '单据不存在',
      [],
      false,
    ])
  })
})

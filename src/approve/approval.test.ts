import { beforeEach, describe, expect, it, vi } from 'vitest'
import { documentOf, isTouched, touch } from '../lib/busy'
import { signOfWaiting, tips } from '../lib/tips'
import { windows } from '../lib/windows'
import type { Held } from '../kit/definitions/details'
import { billDetails, heldBy } from '../kit/details/details'
import { stepOf } from '../kit/details/road'
import { billList } from '../kit/list/list'
import { later, loggedInPhone, openPage, serve, settle } from '../testing'
import { approvalDetails, approvalList } from './approval'

const kind = {
  name: '合同',
  controller: '/PHX',
  details: 'PHXDetails',
  id: 'ContractMainID',
  code: 'ContractCode',
}
const toasts = () => tips.toasts.splice(0).map(({ text }) => text)
const answerDialog = async (button: number) => {
  const { text } = tips.dialogs.at(-1)!
  tips.dialogs.at(-1)!.close(button)
  await settle()
  return text
}

beforeEach(() => {
  loggedInPhone()
  toasts()
  tips.dialogs = []
})

describe('a list of documents to approve', () => {
  const rows = [1, 2, 3, 4, 5, 6].map(id => ({
    ContractMainID: id,
    NodeID: `N${id} `,
    StepID: `S${id}`,
    ContractCode: `HT${id}`,
  }))

  async function start(handlers = {}) {
    const server = serve({ '/PHX/getList': { code: 200, pageCount: 1, rows }, ...handlers })
    const window = openPage('approve/PHX')
    const definition = approvalList(kind, {})
    const list = billList(definition, window)
    list.start()
    await settle()
    const ticks = list.ticks!
    return { server, window, list, ticks, run: (tab: string) => ticks.run(definition.rowsActions![tab]![0]!) }
  }

  it('sends five ticked ones one after another, and then shows all that still waits, with its ticks', async () => {
    const slow = later()
    let left = rows
    const { server, window, list, ticks, run } = await start({
      '/PHX/getList': ({ page }: { page: number }) => ({
        code: 200,
        pageCount: Math.ceil(left.length / 3),
        rows: left.slice(page * 3 - 3, page * 3),
      }),
      '/PHX/getStatusDetail': () => ({
        code: 200,
        data: [{ ApprovalStatusCode: '01', ApprovalStatusCount: left.length }],
      }),
      '/PHX/approval': ({ id }: Record<string, unknown>) => {
        if (id === '3') return { code: 500, message: '价格已变，请重新核对' }
        left = left.filter(row => String(row.ContractMainID) !== id)
        return id === '1' ? slow.promise : { code: '200' }
      },
    })
    await list.next()
    expect(list.state.counts).toEqual({ '01': '6' })
    const shown = list.list.pages.flat()
    for (const place of [4, 2, 0, 3, 1]) ticks.marks.mark(shown[place]!)
    await run('01')
    ticks.asked.choose(0)
    expect(ticks.asked.opinion.ApproveText).toBe('不同意')
    ticks.asked.opinion.ApproveText = '价格偏高'
    ticks.asked.choose(1)
    ticks.asked.choose(0)
    void ticks.asked.confirm()
    void ticks.asked.confirm()
    await settle()
    expect(server.bodies('/PHX/approval')).toHaveLength(1)
    expect(['1', '5', '6'].map(id => isTouched(documentOf('/PHX/getOne', id)))).toEqual([true, true, false])
    expect(signOfWaiting()?.text).toBe('正在处理 1/5')
    slow.answer({ code: 200 })
    await settle()
    await settle()
    const sent = server.bodies('/PHX/approval')
    expect(sent.map(({ id }) => id)).toEqual(['1', '2', '3', '4', '5'])
    expect(sent[0]).toEqual({
      userName: 'U01',
      dbName: 'db',
      id: '1',
      NodeID: 'N1',
      StepID: 'S1',
      IsPass: 0,
      ApproveText: '价格偏高',
      uuid: 'D1',
      unitType: 'HX',
    })
    const done = (code: string) => `${code}审批完成!`
    expect(await answerDialog(0)).toBe(
      [done('HT1'), done('HT2'), done('HT4'), done('HT5'), 'HT3：价格已变，请重新核对'].join('\n'),
    )
    expect(list.list.pages.flat().map(row => row.ContractCode)).toEqual(['HT3', 'HT6'])
    expect(ticks.marks.chosen.value.map(row => row.ContractCode)).toEqual(['HT3'])
    expect([window.round, list.state.counts, ticks.asked.opinion.ApproveText]).toEqual([
      0,
      { '01': '2' },
      '价格偏高',
    ])
  })

  it('decides on nothing more once its list has been left, and says so', async () => {
    const slow = later()
    const { server, window, ticks, run } = await start({ '/PHX/approval': () => slow.promise })
    const told = vi.spyOn(window, 'tell')
    ticks.marks.markAll(true)
    await run('01')
    const deciding = ticks.asked.confirm()
    await settle()
    window.back()
    slow.answer({ code: 200 })
    await deciding
    const left = [2, 3, 4, 5, 6].map(id => `HT${id}：没有处理，因为已离开列表`)
    expect(await answerDialog(0)).toBe(['HT1审批完成!', ...left].join('\n'))
    expect([server.bodies('/PHX/approval').length, told.mock.calls.length]).toEqual([1, 1])
    expect(isTouched(documentOf('/PHX/getOne', '2'))).toBe(false)
  })

  it('goes on after documents without an answer, names them, and ticks those that still wait', async () => {
    let waiting = rows
    const { list, ticks, run, window } = await start({
      '/PHX/getList': () => ({ code: 200, pageCount: 1, rows: structuredClone(waiting) }),
      '/PHX/recall': ({ id }: Record<string, unknown>) => {
        if (id !== '1') waiting = waiting.filter(row => String(row.ContractMainID) !== id)
        return id === '1' || id === '2' ? Promise.reject(new Error('cut')) : { code: 200 }
      },
    })
    ticks.marks.markAll(true)
    void run('02')
    expect(await answerDialog(0)).toBe('确认要撤回审批吗？')
    await settle()
    const lost = (code: string) => `${code}：没有收到答复，可能已经生效`
    expect(await answerDialog(0)).toMatch(new RegExp(`^HT3撤回完成!\n.*${lost('HT1')}\n${lost('HT2')}$`, 's'))
    const codes = [list.list.pages.flat(), ticks.marks.chosen.value].map(rows =>
      rows.map(row => row.ContractCode),
    )
    expect([window.round, ...codes]).toEqual([0, ['HT1'], ['HT1']])
  })

  it('lets the user read more results than pass by as toasts', async () => {
    const { ticks, run, window } = await start()
    ticks.marks.markAll(true)
    await run('01')
    await ticks.asked.confirm()
    expect(await answerDialog(0)).toMatch(/^(HT\d审批完成!\n?){6}$/)
    expect([window.round, toasts()]).toEqual([1, []])
  })

  it('leaves a document alone on which another decision is on its way', async () => {
    const { server, list, ticks, run } = await start()
    const slow = later()
    const deciding = touch(documentOf('/PHX/getOne', '1'), () => slow.promise)
    ticks.marks.mark(list.list.pages[0]![0]!)
    await run('01')
    await ticks.asked.confirm()
    expect([await answerDialog(0), server.bodies('/PHX/approval')]).toEqual(['HT1：正在处理', []])
    slow.answer(undefined)
    await deciding
    await ticks.asked.confirm()
    expect(toasts()).toEqual(['HT1审批完成!'])
  })

  it('keeps ticks and opinion when the server is out of reach', async () => {
    const { ticks, run, window } = await start({
      '/PHX/approval': () => Promise.reject(new Error('offline')),
    })
    ticks.marks.markAll(true)
    await run('01')
    ticks.asked.opinion.ApproveText = '价格偏高'
    await ticks.asked.confirm()
    expect([
      ticks.marks.chosen.value.length,
      ticks.asked.state.open,
      ticks.asked.opinion.ApproveText,
    ]).toEqual([6, true, '价格偏高'])
    expect(window.round).toBe(0)
  })

  it('asks for no opinion on nothing, and forgets the ticks of rows that have left', async () => {
    const { list, ticks, run } = await start()
    ticks.marks.markAll(true)
    expect([ticks.marks.chosen.value.length, ticks.marks.all.value]).toEqual([6, true])
    list.turnTo('02')
    await settle()
    list.turnTo('01')
    await settle()
    await run('01')
    expect([ticks.marks.chosen.value.length, toasts(), ticks.asked.state.open]).toEqual([
      0,
      ['请选择单据!'],
      false,
    ])
  })
})

describe('a document to approve', () => {
  async function start(header = {}, tables = {}, handlers = {}) {
    const server = serve({
      '/PHX/getOne': {
        code: 200,
        data: { MainTable: [{ NodeID: 'N1', StepID: 'S1', ...header }], ...tables },
      },
      ...handlers,
    })
    const told = vi.fn()
    const window = openPage('approve/PHXDetails', { ContractMainID: '7' }, told)
    const definition = approvalDetails(kind, { header: {}, sections: [] })
    const details = billDetails(definition, window)
    details.start()
    await settle()
    const run = (label: string) => details.run(definition.actions.find(action => action.label === label)!)
    return { server, window, details, run, told, labels: details.actions.value.map(({ label }) => label) }
  }

  it.each([
    [true, 'true', ['撤回', '审批']],
    ['1', 0, ['审批']],
    [true, false, ['审批']],
    [false, true, ['撤回']],
    [false, false, []],
    [undefined, undefined, []],
  ])('offers what the server allows: %s, %s', async (IsCanApprove, IsCanUndoneApproval, expected) => {
    expect((await start({ IsCanApprove, IsCanUndoneApproval })).labels).toEqual(expected)
  })

  it('keeps a refused opinion on the screen, and marks the list after an accepted one', async () => {
    let answer: object = { code: 500, message: '已由他人处理' }
    const { server, details, run, window, told } = await start({}, {}, { '/PHX/approval': () => answer })
    await run('审批')
    details.asked.opinion.ApproveText = ''
    await details.asked.confirm()
    expect([toasts(), details.asked.state.open, told.mock.calls]).toEqual([['已由他人处理'], true, []])
    answer = { code: '200' }
    await details.asked.confirm()
    expect(server.bodies('/PHX/approval')[1]).toMatchObject({
      id: '7',
      NodeID: 'N1',
      StepID: 'S1',
      IsPass: 1,
      ApproveText: '',
    })
    expect([toasts(), window.round, told.mock.calls.length]).toEqual([['审批完成!'], 1, 1])
  })

  it('keeps the words of an opinion without an answer, while the document shows what has come of it', async () => {
    const { server, details, run, told, window } = await start(
      { IsCanApprove: 1 },
      {},
      {
        '/PHX/approval': () => Promise.reject(new Error('cut')),
      },
    )
    await run('审批')
    await run('审批')
    details.asked.opinion.ApproveText = '价格偏高'
    await details.asked.confirm()
    expect(await answerDialog(0)).toContain('可能已经生效')
    expect([server.bodies('/PHX/getOne').length, told.mock.calls.length]).toEqual([2, 1])
    expect([details.asked.state.open, details.asked.opinion.ApproveText]).toEqual([false, '价格偏高'])
    window.backKey()
    expect(windows, 'two taps asked one question').toHaveLength(1)
  })

  it('gathers the rows that belong to a line, by one key or by two', async () => {
    const { details } = await start(
      {},
      {
        Below: [
          { a: 1, b: '1', n: 1 },
          { a: '1', b: 2, n: 2 },
          { a: 2, b: '1', n: 3 },
          { a: 1, b: 1, n: 4 },
        ],
      },
    )
    const held = (...by: string[]) =>
      heldBy({ table: 'Below', by } as unknown as Held, { a: '1', b: 1 }, details.rowsIn).map(({ n }) => n)
    expect([held('a'), held('a', 'b')]).toEqual([
      [1, 2, 4],
      [1, 4],
    ])
  })

  it.each([
    [{ IsPass: true, StepStatusName: '待审批' }, 'passed'],
    [{ IsPass: false, StepStatusName: '待审批' }, 'waiting'],
    [{ IsPass: false, StepStatusName: '不同意 ' }, 'refused'],
    [{ StepStatusName: '待流转' }, 'coming'],
    [{ IsPass: false, StepStatusName: '同意' }, undefined],
  ])('tells how far it has come: %j', (row, state) => expect(stepOf(row)?.state).toBe(state))
})

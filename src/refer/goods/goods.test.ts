/*
 * Drives the goods picker without its page component, against a server that has two pages of two
 * goods. `open` starts the picker in the window that `pickGoods` has put on top and returns the
 * promise of its answer, so a test ticks, gathers and then confirms or leaves to see what the
 * opener gets. Login, server and opener are made anew before each test.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { pickGoods } from '../../lib/pickers'
import { tips } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import { answerDialog, comeBack, loggedInPhone, openPage, serve, settle, toasts } from '../../testing'
import { goodsPicker } from './goods'

const goods = (...codes: string[]) => codes.map(code => ({ MatInCode: code, MaterialName: `货${code}` }))

describe('the goods picker', () => {
  let opener: PageWindow
  const path = '/admin/getHelpMaterial_Multiple'
  let bodies: () => Record<string, unknown>[]
  let handlers: Record<string, unknown>
  beforeEach(() => {
    loggedInPhone()
    opener = openPage('Trustee/NKDelegateDeliverCreate')
    const server = serve({
      // The blank in 'A ' is deliberate: the answers below must hand the code back with it.
      [path]: ({ page }: Record<string, unknown>) => ({
        code: 200,
        rows: page === 1 ? goods('A ', 'B') : goods('C', 'D'),
        pageCount: 2,
      }),
    })
    bodies = () => server.bodies(path)
    handlers = server.handlers
  })

  async function open(many = true) {
    const answer = pickGoods(opener, many ? 'material' : 'materialDX')
    const picker = goodsPicker(windows.at(-1)!, { many })
    await settle()
    // Places count through all pages loaded so far, so 3 is the second row of page 2. Where many
    // can be ticked, a second tick takes the first one back.
    const tick = (...places: number[]) => {
      const rows = picker.list.pages.flat()
      for (const place of places) picker.marks.mark(rows[place]!)
    }
    return { answer, picker, tick }
  }

  it('gathers goods from several pages and hands them over', async () => {
    const { answer, picker, tick } = await open()
    picker.gather()
    picker.confirm()
    // One toast from `gather` and one from `confirm`; neither closes the picker while nothing is
    // taken.
    expect(toasts()).toEqual(['请选择货品!', '请选择货品!'])

    await picker.marks.markAll(true)
    expect(picker.marks.all.value).toBe(true)
    await picker.next()
    expect(picker.marks.all.value).toBe(false)
    // `markAll` has ticked A and B. Place 1 unticks B and place 3 ticks D, which leaves A and D,
    // hence the '(2)'.
    tick(1, 3)
    picker.gather()
    expect([picker.count.value, picker.marks.chosen.value.length, toasts()]).toEqual([
      '(2)',
      0,
      ['选择完成!'],
    ])

    // A is already gathered, so this makes it count twice.
    tick(0)
    picker.state.tab = 'chosen'
    picker.state.tab = 'candidates'
    expect(picker.marks.chosen.value, 'a look at the chosen ones costs no tick').toHaveLength(1)
    picker.gather()
    // The first call cleared the ticks, so the second adds nothing: the goods stay A, D, A.
    picker.gather()
    expect(picker.chosen.value.map(row => row.MatInCode)).toEqual(['A ', 'D'])
    picker.state.tab = 'chosen'
    picker.confirm()
    // The list of chosen goods shows each code once, but the answer keeps A twice.
    expect(await answer).toEqual(['A ', 'D', 'A '])
  })

  it('takes a chosen goods out, however often it was gathered', async () => {
    const { answer, picker, tick } = await open()
    tick(0, 1)
    picker.gather()
    tick(0)
    picker.gather()
    // Gathered are A, B and A again; removing by code takes out both A, so B alone is left.
    const removed = picker.remove(picker.chosen.value[0]!)
    const dialog = tips.dialogs[0]!
    expect([dialog.text, dialog.buttons]).toEqual(['是否要删除货品货A 吗？', ['否', '是']])
    dialog.close(1)
    await removed
    expect(picker.count.value).toBe('(1)')
    picker.confirm()
    expect(await answer).toEqual(['B'])
  })

  it('takes what is ticked at that moment, and what was ticked before a search', async () => {
    const { answer, picker, tick } = await open()
    tick(0, 1)
    tick(0)
    await picker.refresh()
    // `refresh` brings new row objects, and B still counts as ticked because marks go by code.
    expect([picker.marks.has(picker.list.pages[0]![1]!), picker.count.value]).toEqual([true, '(1)'])
    await picker.next()
    tick(2, 3)
    // Chosen are B, C and D, none of them gathered, so removing D has to take back its tick.
    void picker.remove(picker.chosen.value[2]!)
    await answerDialog(1)
    expect(picker.count.value).toBe('(2)')
    picker.confirm()
    expect(await answer).toEqual(['B', 'C'])
  })

  it('ticks all that is being searched for, and leaves what was ticked before', async () => {
    const { answer, picker, tick } = await open()
    tick(0)
    handlers[path] = ({ condition }: Record<string, unknown>) => ({
      code: 200,
      rows: goods(`${condition}1`, `${condition}2`),
    })
    picker.typed.text = 'M8'
    // Nothing waits for the typed text here: `markAll` itself waits for the search, else it would
    // tick the rows of the old list.
    await picker.marks.markAll(true)
    picker.confirm()
    expect(await answer).toEqual(['A ', 'M81', 'M82'])
  })

  it('hands over nothing when it is left, and asks first where several goods would be lost', async () => {
    const { answer, picker, tick } = await open()
    const leave = () => windows.at(-1)!.backKey()
    tick(0, 1)
    leave()
    // Two goods are chosen, so leaving asks first, and button 0 stays on the page.
    await answerDialog(0)
    expect(picker.count.value).toBe('(2)')
    // Unticks B. With A alone left, gathered or not, the back key leaves without a question.
    tick(1)
    picker.gather()
    leave()
    expect(await answer).toEqual([])
  })

  it('hands over exactly one goods where one is asked for', async () => {
    const { answer, picker, tick } = await open(false)
    picker.confirm()
    expect(toasts()).toEqual(['请选择货品!'])
    // Where one is asked for, the second tick replaces the first.
    tick(0, 1)
    picker.confirm()
    expect(await answer).toEqual(['B'])
  })

  it('narrows the list by the sorts that its chips show', async () => {
    const { picker } = await open()
    const sorts = ['1', '2'].map(code => ({ code, name: '钢材' }))
    // Not awaited, as it ends only when `comeBack` answers for the sorts page.
    void picker.chooseSorts()
    await comeBack(sorts)
    // Both sorts bear the same name, so only a comparison by code drops the right one.
    picker.dropSort(sorts[0]!)
    await settle()
    expect(picker.state.sorts).toEqual([sorts[1]])
    // One request each for opening, choosing and dropping.
    expect(bodies().map(body => body.MaterialSortCode)).toEqual([[], ['1', '2'], ['2']])
    // The picker itself passes neither `uuid` nor `unitType`; `ask` adds them. `MobileID` repeats
    // the `uuid`.
    expect(bodies()[0]).toEqual({
      userName: 'U01',
      dbName: 'db',
      uuid: 'D1',
      unitType: 'HX',
      page: 1,
      MobileID: 'D1',
      condition: '',
      MaterialSortCode: [],
    })
  })
})

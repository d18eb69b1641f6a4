import { computed, reactive, ref, shallowReactive, toRaw, watch } from 'vue'
import { oneAtATime } from '../lib/busy'
import { today } from '../lib/dates'
import { isZero, type Amount } from '../lib/numbers'
import { pickGoods } from '../lib/pickers'
import { ask, codeOf, NoAnswer, succeeded, tell, textOf, type Row } from '../lib/server'
import { confirmYes, toast } from '../lib/tips'
import { storageUser } from '../lib/user'
import type { PageWindow } from '../lib/windows'
import { scanBatch, type BatchDefinition } from './batch'
import { mapAndLines, type Body } from './bodies'
import { chooser } from './chooser'
import { lineDraft } from './draft'
import type { Field, Values } from './fields'
import { totalsOf } from './totals'
import { change, isOn, newLine, sentLine, type Line, type LineField, type LinesDefinition } from './lines'

/** What a form fills in by itself. A loaded document does not change it. */
export type Starts = Record<string, string | (() => string)>

export const byToday: Starts = { BillDate: today }
export const byUser: Starts = {
  DeptCode: () => storageUser().DeptCode,
  DeptName: () => storageUser().DeptName,
  PersonCode: () => storageUser().PersonCode,
  PersonName: () => storageUser().PersonName,
}
export const byHand: Starts = { GenerationTypeNumber: 'ManuallyCreate', GenerationTypeName: '手工创建' }

export interface Save {
  path: string
  done: string
}
export const inserts = (path: string): Save => ({ path, done: '创建成功!' })
export const updates = (path: string): Save => ({ path, done: '修改成功!' })

export interface FormDefinition<Key extends string = string> {
  title: string
  /** The header's fields in the order in which they are sent. */
  header: readonly Field<Key>[]
  starts?: Starts
  /** Where the stored bill comes from, or the cited documents by their cite code. */
  loads?: string | Record<string, string>
  lines?: LinesDefinition & {
    /** Goods are added from the goods picker, and unsaved lines are kept under this word. */
    draft?: string
  }
  /** The lines are made by the server from scanned codes. */
  batch?: BatchDefinition
  /** What must be filled, in the order in which it is asked for. */
  checks?: Partial<Record<NoInfer<Key>, string>>
  /** A bill without goods is not saved. */
  needsGoods?: boolean
  body?: Body
  saves: Save
  /** How a saved bill is changed on this same page. */
  edits?: { loads: string; saves: Save }
  /** After a save the page starts anew for the next bill, or closes. */
  then: 'again' | 'close'
}

export function billForm(definition: FormDefinition, window: PageWindow) {
  const { header, starts = {}, lines: shape, checks = {} } = definition
  const editing = window.info.code === 'update' ? definition.edits : undefined
  const saves = editing?.saves ?? definition.saves
  const loads = editing?.loads ?? definition.loads
  const source = typeof loads === 'object' ? loads[codeOf(window.info.code)] : loads

  const values = reactive<Values>({})
  const lines = shallowReactive<Line[]>([])
  const state = reactive({ stage: loads ? 'loading' : 'ready', message: '' })
  const { busy, alone } = oneAtATime()
  const choosing = chooser(window)
  const batch = definition.batch && scanBatch(definition.batch, window, values)
  const draft = shape?.draft
    ? lineDraft(shape.draft, window.path, () => lines.map(line => line.row))
    : undefined
  let gai = 0

  // --- the header ---

  function putStarts() {
    for (const { key, name, editor } of header) {
      values[key] = editor?.by === 'switch' ? 0 : ''
      if (name) values[name] = ''
    }
    for (const [key, start] of Object.entries(starts))
      values[key] = typeof start === 'string' ? start : start()
  }

  function putvalue(main: Row) {
    for (const { key, name, editor } of header)
      for (const field of name ? [key, name] : [key])
        if (!(field in starts))
          values[field] = editor?.by === 'switch' ? Number(isOn(main[field])) : textOf(main[field])
  }

  const sentHeader = () => Object.fromEntries(header.map(({ key }) => [key, values[key] ?? '']))

  /** Whether the bill's warehouse keeps storage locations; a loaded bill knows only the warehouse's code. */
  async function findLocations() {
    const field = header.find(({ key }) => key === 'WareHouseCode')
    if (field?.editor?.by !== 'lookup' || !values.WareHouseCode) return
    const warehouses = await choosing.choices(field.editor.lookup)
    const found = warehouses.find(({ code }) => codeOf(code) === codeOf(values.WareHouseCode))
    if (found) values.IsExistLocation = Number(isOn(found.also?.IsExistLocation))
  }

  // --- the lines ---

  const put = (rows: Row[]) => {
    const IsExistLocation = isOn(values.IsExistLocation)
    lines.push(...rows.map(row => newLine({ ...row, IsExistLocation })))
  }

  /** What a choice for a line depends on: the line's own fields first, then the bill's. */
  const around = ({ row }: Line): Values => ({
    ...row,
    ...values,
    ...Object.fromEntries((shape?.fields ?? []).map(({ key }) => [key, row[key] ?? ''])),
  })

  const renumber = (number: string) => lines.forEach((line, place) => (line.row[number] = place + 1))

  /** Counts the changes of the lines. Sums follow it, for watching each figure of a long bill takes long. */
  const changes = ref(0)
  function changed() {
    changes.value++
    draft?.changed()
  }

  const rowsNow = (): Row[] => (batch ? batch.state.lines : lines.map(({ row }) => toRaw(row)))
  const totals = computed(() => {
    void changes.value
    return totalsOf(shape?.totals ?? {}, rowsNow())
  })

  /** Adds goods as new lines; what stands on the bill already is not added again. */
  async function getHp(picked: string[]) {
    if (!shape || !picked.length) return
    const present = new Set(lines.map(({ row }) => codeOf(row.MatInCode)))
    const MatInCode = [...new Set(picked.map(codeOf))].filter(code => !present.has(code))
    if (!MatInCode.length) return toast('选择的货品已存在！')
    const answer = await ask(
      '/admin/getMaterial_Cg_JudgeReturn',
      ({ dbName, userName }) => ({ dbName, userName, MatInCode }),
      { waiting: true },
    )
    if (!succeeded(answer)) toast(answer.message)
    put(answer.rows ?? [])
    renumber(shape.number)
    changed()
  }

  // --- loading and saving ---

  async function getOne() {
    if (!source) return Object.assign(state, { stage: 'failed', message: '没有可打开的单据' })
    Object.assign(state, { stage: 'loading', message: '' })
    try {
      const { id } = window.info
      const answer = await ask(source, { id })
      const main = answer.data?.MainTable?.[0]
      if (!succeeded(answer) || !main) {
        Object.assign(state, { stage: 'failed', message: answer.message || '没有这张单据' })
        return toast(state.message)
      }
      putvalue(main)
      values.IsExistLocation = Number(isOn(main.IsExistLocation))
      const rows = answer.data.SubTable ?? []
      if (!batch) {
        put(rows)
        // A stored bill's lines keep the numbers by which the server knows them.
        if (shape && typeof loads === 'object') renumber(shape.number)
      } else if (editing) batch.edit(answer.data)
      else batch.cite(rows)
      state.stage = 'ready'
      await findLocations()
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      if (state.stage === 'loading') Object.assign(state, { stage: 'failed', message: failure.message })
    }
  }

  /** Names the first thing that is missing. */
  function CheckDate(): string | undefined {
    for (const [key, message] of Object.entries(checks)) if (textOf(values[key]) === '') return message
    const rows = rowsNow()
    if (definition.needsGoods && !rows.length) return '请选择货品'
    if (!shape) return undefined
    const empty = rows.findIndex(row => isZero(row[shape.amounts.quantity] as Amount))
    return empty < 0 ? undefined : `第${empty + 1}条货品数量未填写`
  }

  async function insert() {
    const missing = CheckDate()
    if (missing) return toast(missing)
    const map = sentHeader()
    const content = batch
      ? { Guid: await batch.toSave(), map }
      : (definition.body ?? mapAndLines)(
          map,
          lines.map(({ row }) => sentLine(shape?.fields ?? [], row, map)),
        )
    const answer = await ask(saves.path, ({ dbName, userName }) => ({ dbName, userName, ...content }))
    toast(succeeded(answer) ? saves.done : answer.message)
    if (!succeeded(answer)) return
    draft?.remove()
    if (definition.then === 'again') return window.reload()
    gai = 1
    window.back()
  }

  watch(
    () => values.IsExistLocation,
    flag => lines.forEach(({ row }) => ((row as Row).IsExistLocation = isOn(flag))),
  )

  return {
    values,
    lines,
    state,
    busy,
    batch,
    totals,
    getOne,
    start() {
      window.beforeBack(() => {
        draft?.flush()
        if (definition.then === 'again') window.fireOpener('chehui')
        else window.fireOpener('xiugai', { gai })
      })
      putStarts()
      put(draft?.read() ?? [])
      if (loads) void getOne()
      choosing.prepare(header)
    },
    fill: (field: Field) => choosing.fill(field, values),
    fillLine: async (line: Line, field: LineField) => {
      if (await choosing.fill(field, line.row, around(line))) changed()
    },
    /** The user typed into a line. */
    type(line: Line, key: string, value: string) {
      if (shape) change(line.row, key, value, shape.amounts)
      changed()
    },
    addGoods: () => pickGoods(window).then(getHp).catch(tell),
    async delect(line: Line) {
      if (!(await confirmYes(`是否要删除第${lines.indexOf(line) + 1}行货品？`))) return
      const place = lines.indexOf(line)
      if (place >= 0) lines.splice(place, 1)
      changed()
    },
    insert: () => alone(async () => (state.stage === 'ready' ? insert() : undefined)),
  }
}

import { beforeEach, expect, it } from 'vitest'
import type { Row } from './answers.ts'
import { ask, definitionOf, drawnBy, formOf, identity, rowsOf, type Definition } from './testing.ts'
import type { Field } from '../src/kit'
import FormPage from '../src/kit/form/FormPage.vue'
import ListPage from '../src/kit/list/ListPage.vue'
import { openForm } from '../src/kit/testing'
import { sheet } from '../src/lib/choose'
import { pickers, type Picker } from '../src/lib/pickers'
import { codeOf } from '../src/lib/server'
import { windows } from '../src/lib/windows'
import { referenceSource } from '../src/refer/sources'
import { loggedInPhone, logIn, serve } from '../src/testing'

/** Whoever chooses wrongly, and then rightly again, has changed nothing. */

beforeEach(() => {
  loggedInPhone()
  logIn({ UserName: identity.userName, dbName: identity.dbName })
})

const controllerOf = (path = '') => path.replace(/[/_][A-Za-z]+$/, '')
/** The ids of stored bills by their controllers. */
const storedBills = new Map<string, unknown[]>()
for (const [, page] of drawnBy(ListPage)) {
  const { path, id = '', ...list } = definitionOf(page) as Definition
  const ids = rowsOf({ path, ...list }).flatMap(row => row[id] ?? [])
  if (ids.length) storedBills.set(controllerOf(path), ids)
}

/** Thousands of choices: none waits longer than it must. */
const soon = () => new Promise(resolve => setImmediate(resolve))

/** What a choice fills in, by the names of the fields, and how it is made. */
type Offer = readonly [brings: Row, take: () => void]

/** What a tap has opened; `stored` is what stands there, which may be far down in a long list. */
async function offers({ key, editor }: Field, stored: string): Promise<Offer[]> {
  const shown = sheet.value
  if (shown?.kind === 'list')
    return shown.choices.map(choice => [{ [key]: choice.code, ...choice.also }, () => shown.close(choice)])
  const page = windows.at(-1)!
  const closing = (answer: unknown) => () => {
    page.answer = answer
    page.back()
  }
  const picker = (pickers as Record<string, Picker>)[page.path.split('/').at(-1)!]
  if (!picker)
    return ['', stored]
      .flatMap(condition => ask('/admin/getHelpMaterial_Multiple', { condition }).rows ?? [])
      .map(({ MatInCode }) => [{ [key]: MatInCode }, closing([MatInCode])])
  const source = referenceSource(picker, page.info)
  const lists = await Promise.all(['', stored].map(words => source.ask(1, words)))
  const choices = lists.flatMap(({ rows }) => rows as Row[]).map(source.choiceOf)
  const takesName = editor && 'takes' in editor
  return choices.map(choice => [{ [key]: takesName ? choice.name : choice.code }, closing(choice)])
}

/** Chooses in a field what stands there, then something else, then what stood there. */
async function changeAndBack(field: Field, record: Row, fill: () => Promise<unknown>) {
  const before = { ...record }
  const isAs = (brings: Row, key: string) => codeOf(brings[key]) === codeOf(before[key])
  const isSame = (brings: Row) =>
    Object.keys(brings).every(key => isAs(brings, key) || key === 'IsExistLocation')
  for (const isWanted of [isSame, (brings: Row) => !isAs(brings, field.key), isSame]) {
    const page = windows.at(-1)
    const filling = fill()
    await soon()
    if (!sheet.value && windows.at(-1) === page) return
    const offered = await offers(field, codeOf(before[field.name ?? field.key]))
    const [, take] = offered.find(([brings]) => isWanted(brings)) ?? []
    if (take) take()
    else windows.at(-1)!.backKey()
    await filling
    await soon()
    // What is not offered any more can't be chosen again.
    if (!take) return
  }
}

const isChoice = ({ editor }: Field) => !!editor && ['lookup', 'picker', 'master', 'own'].includes(editor.by)

/** Changes each choice of the header and of the first line, and changes it back. */
async function hesitate({ form }: Awaited<ReturnType<typeof openForm>>, header: readonly Field[]) {
  const { values, tables } = form
  for (const field of header.filter(isChoice))
    if (codeOf(values[field.key])) await changeAndBack(field, values, () => form.fill(form.asGiven(field)))
  const table = tables.find(({ lines }) => lines.length)
  if (!table) return
  const line = table.lines[0]!
  for (const field of table.definition.fields.filter(isChoice))
    if (codeOf(line.row[field.key]) && table.offers(field, line))
      await changeAndBack(field, line.row, () => table.fill(line, field))
}

/** Each save has its own. */
const ANEW = ['Guid', 'UpdateTime']

/** The fields that differ, each with both values. Servers pad codes. */
function differences(before: unknown, after: unknown, at: string): string[] {
  const [one, other] = [before, after].map(each =>
    typeof each === 'string' && each.startsWith('{') ? (JSON.parse(each) as Row) : each,
  )
  if (one && other && typeof one === 'object' && typeof other === 'object')
    return Object.keys({ ...one, ...other }).flatMap(key =>
      ANEW.includes(key) ? [] : differences((one as Row)[key], (other as Row)[key], `${at} ${key}`),
    )
  const isSame = at.endsWith('Money') ? Number(one) === Number(other) : codeOf(one) === codeOf(other)
  return isSame ? [] : [`${at}: ${codeOf(one)}, then ${codeOf(other)}`]
}

/** What a correction of this bill changes though its user has changed his mind; nothing where it can't be saved. */
async function changedIn(path: string, id: unknown) {
  const definition = formOf(path, { id })
  const { saves, header } = definition
  const answer = (call: string) => (body: Row) => (call === saves.path ? { code: 200 } : ask(call, body))
  const server = serve(new Proxy({}, { get: (_, call: string) => answer(call) }))
  const untouched = await openForm({ definition }, { id })
  await untouched.save()
  const [before] = server.bodies(saves.path!)
  if (!before) return undefined
  const opened = await openForm({ definition }, { id })
  await hesitate(opened, header)
  const news = opened.form.told(header)
  await opened.save()
  return [...(news ? [`${path} ${news}`] : []), ...differences(before, server.bodies(saves.path!)[1], path)]
}

/** What stands there, whether or not a flag is a figure. */
const plain = (value: unknown) => codeOf(value).replace('false', '0').replace('true', '1')

it('begins with the stored header, but for the day of the correction', async () => {
  serve(new Proxy({}, { get: (_, call: string) => (body: Row) => ask(call, body) }))
  const replaced: string[] = []
  for (const [path] of drawnBy(FormPage)) {
    const [id] = storedBills.get(controllerOf(formOf(path, {}).corrects)) ?? []
    if (!id) continue
    const { form, definition } = await openForm({ definition: formOf(path, { id }) }, { id })
    const stored = form.state.document.MainTable![0]!
    const others = definition.header.filter(
      ({ key }) => key !== 'BillDate' && key in stored && plain(stored[key]) !== plain(form.values[key]),
    )
    replaced.push(...others.map(({ key }) => `${path} ${key}`))
  }
  // Whoever corrects a check has looked at the pieces himself.
  expect(replaced).toEqual(['VerifyerCode', 'VerifyDate'].map(key => `Production/SCTaskVerifyUpdate ${key}`))
})

it('sends what was stored when each choice has been changed and changed back', async () => {
  const changed: string[] = []
  for (const [path] of drawnBy(FormPage)) {
    const { corrects } = formOf(path, {})
    for (const id of storedBills.get(controllerOf(corrects)) ?? []) {
      const found = await changedIn(path, id)
      changed.push(...(found ?? []))
      if (found) break
    }
  }
  expect(changed).toEqual([])
}, 60_000)

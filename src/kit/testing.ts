/** What tests of pages stand on: a page is opened as the app does it, and filled in as its users do. */
import { expect } from 'vitest'
import { sheet } from '../lib/choose'
import type { Page } from '../lib/pages'
import type { Row } from '../lib/server'
import { windows, type Extras, type PageWindow } from '../lib/windows'
import { comeBack, openPage, settle, toasts } from '../testing'
import type { DetailsDefinition } from './definitions/details'
import type { Field } from './definitions/field'
import type { FormDefinition } from './definitions/form'
import type { ListDefinition, ReferDefinition } from './definitions/list'
import { billDetails } from './details/details'
import { billForm, type BillForm } from './form/form'
import { billList } from './list/list'
import { referPage } from './list/refer'
import type { EnclosedPhotos } from './photos/enclosed'
import { codeQueue } from './scan/queue'

/** A page of the registry, or just a definition. */
type Told = Pick<Page, 'definition'>

/** What a page is told to be when it is opened with these extras. */
export function definitionOf<Definition>({ definition }: Told, extras: Extras = {}) {
  const told: unknown =
    typeof definition === 'function' ? (definition as (e: Extras) => unknown)(extras) : definition
  return told as Definition
}

/**
 * Chooses from what a tap on a field opens: in a list by name, a day as it is written, and on a page of its own what
 * that page hands back. Gives what that page was told.
 */
async function chooseFrom(tap: () => Promise<unknown>, choice: unknown) {
  const page = windows.at(-1)
  const filling = tap()
  await settle()
  const [shown, above] = [sheet.value, windows.at(-1)!]
  if (above !== page) await comeBack(choice)
  else if (shown?.window !== page) expect(choice, 'nothing opens').toBeUndefined()
  else if (shown.kind === 'date') shown.close(choice as string)
  else {
    expect(shown.choices.map(({ name }) => name)).toContain(choice)
    shown.close(shown.choices.find(({ name }) => name === choice))
  }
  await filling
  await settle()
  return above.info
}

/** Fills fields that are named by their keys. */
function filling(fields: readonly Field[], on: Pick<BillForm, 'type' | 'leave' | 'fill'>) {
  const field = (key: string) => fields.find(field => field.key === key)!
  return {
    field,
    type: (key: string, value: string | number) => on.type(field(key), value),
    leave: (key: string) => on.leave(field(key)),
    /** Types into a field and leaves it. */
    enter(key: string, value: string) {
      on.type(field(key), value)
      on.leave(field(key))
    },
    choose: (key: string, choice?: unknown) => chooseFrom(() => on.fill(field(key)), choice),
  }
}

export async function openForm(page: Told, extras: Extras = {}, window = openPage('a/Form', extras)) {
  const definition = definitionOf<FormDefinition>(page, extras)
  const form = billForm(definition, window)
  form.start()
  await settle()
  const table = form.tables[0]!
  return {
    form,
    window,
    definition,
    /** The first table, and the fields of one of its lines. */
    table,
    line(place: number) {
      const line = table.lines[place]!
      return filling(table.definition.fields, {
        type: (field, value) => table.type(line, field, value),
        leave: field => table.leave(line, field),
        fill: field => table.fill(line, field),
      })
    },
    ...filling(definition.header, form),
    /** Adds lines that another page hands back. */
    async add(made: unknown) {
      const adding = form.add(table)
      await comeBack(made)
      await adding
      await settle()
    },
    /** Scans something into the batch of this name; gives what the scanner was told. */
    async scan(Guid = 'G1') {
      form.batch!.add()
      const { info } = windows.at(-1)!
      await comeBack(visitOf(Guid))
      return info
    },
    /** Chooses photos to go with the bill, by their names. */
    enclose(...names: string[]) {
      const files = names.map(name => new File(['photo of ' + name], name))
      ;(form.enclosed as unknown as EnclosedPhotos).add(Promise.resolve(files))
      return settle()
    },
    /** Gives what the user is told then. */
    async save() {
      await form.insert()
      return toasts()
    },
  }
}

/** The lines that a bill was sent with. */
export const linesOf = (sent?: Row) => (JSON.parse(String(sent?.SubTable)) as { data: Row[] }).data

export async function openList(page: Told, at: string | PageWindow = 'a/List') {
  const window = typeof at === 'string' ? openPage(at) : at
  const definition = definitionOf<ListDefinition>(page)
  const list = billList(definition, window)
  list.start()
  await settle()
  return { list, window, definition }
}

export async function openRefer(page: Told, path = 'a/Refer') {
  const window = openPage(path)
  const refer = referPage(definitionOf<ReferDefinition>(page), window)
  refer.start()
  await settle()
  return { refer, window }
}

export async function openDetails(page: Told, extras: Extras = {}, window = openPage('a/Details', extras)) {
  const definition = definitionOf<DetailsDefinition>(page, extras)
  const details = billDetails(definition, window)
  details.start()
  await settle()
  return { details, window, definition }
}

/** A visit to the scanner that has ended. */
export const visitOf = (Guid: string, changed: boolean | Promise<boolean> = true) => ({
  Guid,
  changed: () => Promise.resolve(changed),
  queue: codeQueue('', { deals: () => Promise.resolve(), goesOn: () => true }),
})

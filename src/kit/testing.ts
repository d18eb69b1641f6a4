/** What tests of pages stand on: a page is opened as the app does it, and filled in as its users do. */
import { expect } from 'vitest'
import { NONE, sheet } from '../lib/choose'
import type { Page } from '../lib/pages'
import type { Row, Tables } from '../lib/server'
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
import type { CameraDefinition } from './definitions/camera'
import * as scanners from './scan/pages'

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
 * that page hands back; NONE takes out what has been chosen before. Gives what that page was told.
 */
async function chooseFrom(tap: () => Promise<unknown>, choice: unknown) {
  const page = windows.at(-1)
  const filling = tap()
  await settle()
  const [shown, above] = [sheet.value, windows.at(-1)!]
  if (choice === NONE)
    expect(above === page ? shown : above.info, 'can be taken out').toMatchObject({ clears: true })
  if (above !== page) await comeBack(choice)
  else if (shown?.window !== page) expect(choice, 'nothing opens').toBeUndefined()
  else if (shown.kind === 'date') shown.close(choice as string)
  else if (choice === NONE) shown.close(NONE)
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
    /** Scans codes into the bill, and leaves the scanner. */
    async scan(...codes: string[]) {
      form.scanned!.add()
      await read(...codes)
      await comeBack()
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

/** Reads codes with the scanner on top. */
export async function read(...codes: string[]) {
  await settle()
  const scanner = windows.at(-1)!
  const { definition } = scanners[scanner.path.replace('kit/', '') as keyof typeof scanners]
  const { take } = (definition as CameraDefinition).reads(scanner)
  for (const code of codes) void take(code)
  await settle()
}

/** A row that tells of a code. */
export const codeRow = (BasicBarcode: string) => ({
  BasicBarcode,
  BarcodeDetails: '货品 ' + BasicBarcode,
  Quantity: 1,
})

/**
 * Keeps batches as a server does, and makes a line of each code. A label may have a star beside its code. One that is
 * `vague` knows of any batch: those that it has lost are empty.
 */
export function batches(
  lineOf: (code: string) => Row = MatInCode => ({ MatInCode, Quantity: 1 }),
  isVague = false,
) {
  const kept = new Map<unknown, Set<string>>()
  const refused = new Set<string>()
  const codeOn = (label: unknown) => String(label).replace('*', '')
  const done = (data?: object) => ({ code: 200, data })
  const refusal = (message: string) => ({ code: 500, message })
  const gone = refusal('扫描批次不存在')

  function batchOf(Guid: unknown) {
    if (isVague && !kept.has(Guid)) kept.set(Guid, new Set())
    return kept.get(Guid)
  }
  function put(Guid: unknown, rows: Row[]) {
    const batch = batchOf(Guid)
    const codes = rows.map(({ BasicBarcode }) => String(BasicBarcode).trim())
    if (!batch) return gone
    if (codes.some(code => refused.has(code) && !batch.has(code))) return refusal('条码不能使用')
    codes.forEach(code => batch.add(code))
    return done()
  }
  const rowsIn = (datas: unknown) => (JSON.parse(String(datas)) as Tables).InOutBarTable!

  const answers: Record<string, (body: Row) => object> = {
    '/CreateData': ({ Guid, datas }) => put((kept.set(Guid, new Set()), Guid), rowsIn(datas)),
    '/ScanningBar'({ Guid, BasicBarcode }) {
      const code = codeOn(BasicBarcode)
      if (!batchOf(Guid)) return gone
      if (refused.has(code)) return refusal('条码不能使用')
      return kept.get(Guid)!.has(code) ? refusal('条码已扫描') : done({ MainTable: [codeRow(code)] })
    },
    '/InsertBar': ({ datas }) => put(rowsIn(datas)[0]!.BarServiceID, rowsIn(datas)),
    '/RemoveBar': ({ Guid, BasicBarcode }) =>
      batchOf(Guid)?.delete(codeOn(BasicBarcode)) ? done() : refusal('条码不在本单中'),
    '/ServerData'({ Guid }) {
      const codes = [...(batchOf(Guid) ?? [])]
      const data = { BarDetailTable: codes.map(codeRow), BarSummaryTable: codes.map(lineOf) }
      return kept.has(Guid) ? done(data) : gone
    },
  }
  return {
    answers,
    /** The codes of each batch. */
    kept,
    /** Codes that go into none. */
    refused,
  }
}

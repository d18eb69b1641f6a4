import { expect, it } from 'vitest'
import { text, type Row } from './answers.ts'
import { ask, doorsOf, drawnBy, fieldsIn, read, rowsOf, tablesOf, type Definition } from './testing.ts'
import type { DetailsDefinition, FormDefinition, TableDefinition } from '../src/kit'
import DetailsPage from '../src/kit/details/DetailsPage.vue'
import { headerOf, newsOfDocument } from '../src/kit/details/reading'
import FormPage from '../src/kit/form/FormPage.vue'
import { extrasOf } from '../src/kit/list/list'
import ListPage from '../src/kit/list/ListPage.vue'
import ReferPage from '../src/kit/list/ReferPage.vue'
import { show, told } from '../src/kit/show'
import { loadPage, resolvePage } from '../src/lib/pages'

/** What a page shows comes with the demo's answers. */

/** Notes what pages show and what answers bring, as "table.field", until nothing is missing; "table." is all of one. */
function comparison(path: string) {
  const shown = new Set<string>()
  const came = new Set<string>()
  return {
    shows: (tables: ReturnType<typeof read>['shown']) =>
      tables.forEach(([table, fields]) => fieldsIn(fields).forEach(field => shown.add(`${table}.${field}`))),
    comes(table: string, rows: Row[] | null = []) {
      came.add(table + '.')
      for (const row of rows ?? [])
        for (const [field, value] of Object.entries(row)) if (text(value)) came.add(`${table}.${field}`)
    },
    missing() {
      /** Of "table.One|Other" one is enough. */
      const isThere = (named: string) => {
        const [table, fields = ''] = named.split('.')
        return fields.split('|').some(field => came.has(`${table}.${field}`))
      }
      return [...shown].filter(named => !isThere(named)).map(field => `${path} ${field}`)
    },
  }
}

/** What details pages and forms are opened with by the pages before them. */
const openedWith = new Map<string, Row[]>()
const opens = (page: string, from: string, ...extras: Row[]) => {
  const path = resolvePage(page, from)
  openedWith.set(path, [...(openedWith.get(path) ?? []), ...extras])
}

function missingInList(path: string, definition: Definition) {
  const { path: call = '', id = '', apart = id, row } = definition
  const { shown, lists } = read(definition)
  const { shows, comes, missing } = comparison(path)
  const first = ask(call, { page: 1 })
  // Most often the bill has no entry in its module's file yet.
  if (first.message) return [`${path}: ${first.message}`]
  shows(shown)
  comes('', [first])
  for (const { body, openingOf } of lists) {
    const rows = rowsOf(definition, body)
    comes('rows', rows)
    for (const row of rows) {
      const opening = openingOf(row)
      if (opening) opens(opening.page, path, extrasOf(opening, row))
    }
  }
  const { makes, gives = apart, many, inArray } = definition
  if (makes)
    for (const cited of first.rows ?? []) {
      const given = show(gives, cited)
      opens(makes.page, path, { id: many || inArray ? [given] : given, code: makes.code })
    }
  if (row?.unfolds && 'table' in row.unfolds) {
    const [unfolded = {}] = first.rows ?? []
    const { key = 'id', by } = row.unfolds
    const named = by ? Object.fromEntries(by.map(key => [key, unfolded[key]])) : { [key]: show(id, unfolded) }
    const tables = tablesOf(row.unfolds.path, named)
    comes(row.unfolds.table, tables[row.unfolds.table])
  }
  const { gathers } = definition
  const unread = Object.entries(gathers ? tablesOf(call, {}) : {}).filter(
    ([table, rows]) => !gathers!({ [table]: rows })?.length,
  )
  return [...missing(), ...unread.map(([table]) => `${path} shows nothing of ${table}`)]
}

/** The same tables as another answer may bring them: padded, in another order, and with null for what is empty. */
function disguised(tables: Record<string, Row[]>) {
  const other = (value: unknown) =>
    value === '' ? null : value === null ? '' : typeof value === 'string' ? value + ' ' : value
  const turned = (row: Row) =>
    Object.fromEntries(
      Object.entries(row)
        // With null there a bill is no longer its user's to submit.
        .map(([key, value]) => [key, key === 'Checker' ? value : other(value)] as const)
        .reverse(),
    )
  return Object.fromEntries(
    Object.entries(tables).map(([table, rows]) => [table, rows?.map(turned).reverse()]),
  )
}

/** What can change in the head of a bill without anybody being told who is deciding on it. */
function unseenIn(definition: DetailsDefinition, path: string, tables: Record<string, Row[]>) {
  const [bill = {}] = tables.MainTable ?? []
  const head = (bill: Row) => JSON.stringify(told(definition.header, bill))
  return Object.keys(bill).filter(key => {
    const changed = { ...bill, [key]: '另外的' }
    const news = () => newsOfDocument(definition, path, tables, { ...tables, MainTable: [changed] })
    return head(changed) !== head(bill) && !news().length
  })
}

/** Lines may have titles that depend on their bill: so many show all kinds of them. */
const ENOUGH = 10

/** Opens bill after bill until each field has been filled by one of them. */
function missingInDetails(path: string, definition: Definition | ((extras: Row) => Definition)) {
  const { shows, comes, missing } = comparison(path)
  const bills = openedWith.get(path) ?? []
  for (const [place, extras] of bills.entries()) {
    const told = typeof definition === 'function' ? definition(extras) : definition
    const answer = told.load
      ? ask(told.load, { [told.loadId ?? 'id']: extras[told.id!] }).data
      : { MainTable: [extras.info as Row] }
    const tables = (answer ?? {}) as Record<string, Row[]>
    for (const [table, rows] of Object.entries(tables)) comes(table, rows)
    // Nobody could decide on a document that changes with each look.
    if (newsOfDocument(told as DetailsDefinition, path, tables, disguised(tables)).length)
      return [path + ' looks changed']
    const unseen = place ? [] : unseenIn(told as DetailsDefinition, path, tables)
    if (unseen.length) return [`${path} changes unseen: ${unseen}`]
    comes('MainTable', [headerOf(told as DetailsDefinition, tables)])
    shows(read(told, tables.MainTable).shown)
    const { page, typed, extras: besides } = told.edit ?? {}
    const [header = {}] = tables.MainTable ?? []
    const more = typeof besides === 'function' ? besides(header) : besides
    for (const form of [page, typed]) if (form) opens(form, path, { id: extras[told.id!], ...more })
    for (const { table, door } of doorsOf(told))
      for (const row of tables[table] ?? []) opens(door.page, path, extrasOf(door, row))
    if (place >= ENOUGH && !missing().length) break
  }
  return bills.length ? missing() : [path + ' is never opened']
}

/** What a form tells of the documents from which it is filled, of whatever kind, and of their lines. */
function missingInForm(path: string, definition: FormDefinition | ((extras: Row) => FormDefinition)) {
  const { shows, comes, missing } = comparison(path)
  for (const [place, extras] of (openedWith.get(path) ?? []).entries()) {
    if (place >= ENOUGH && !missing().length) break
    const told = typeof definition === 'function' ? definition(extras) : definition
    const { cites = '', corrects, by = { id: extras.id }, scans, lines = [], known, defaults } = told
    if (known) {
      const proposed = defaults ? tablesOf(defaults.path, defaults.by) : {}
      comes('MainTable', [known, ...(proposed.MainTable ?? [])])
      const asKnown = told.header.filter(({ label, editor }) => label && !editor)
      shows([['MainTable', asKnown.map(({ key, name }) => name ?? key)]])
      continue
    }
    const document = corrects ?? (typeof cites === 'string' ? cites : cites[text(extras.code)]!)
    if (!document) continue
    const { data, message } = ask(document, by as Row)
    if (message) return [`${path}: ${message}`]
    for (const [table, rows] of Object.entries(data as Record<string, Row[]>)) comes(table, rows)
    shows([['MainTable', told.shows]])
    /** Lines that are written on pages of their own come with a stored bill only. */
    const come = ({ beginsEmpty, whole, cited }: TableDefinition) =>
      !beginsEmpty && (!whole || !!cited || !!corrects)
    const drawn = scans ? [] : [lines].flat().filter(come)
    for (const { table = 'SubTable', title, about, amount, pairs, takes = {} } of drawn)
      shows([[table, fieldsIn([title, about, amount ?? '{}', pairs]).map(field => takes[field] ?? field)]])
    for (const { table, line } of told.tells ?? []) shows([[table, [line.title, line.pairs]]])
  }
  return missing()
}

it('answers every field that a page shows', async () => {
  // Bills are compared by what their lists tell, too.
  for (const [path] of drawnBy(DetailsPage)) await loadPage(path)
  const lists = [...drawnBy(ListPage), ...drawnBy(ReferPage)]
  const missing = [
    ...lists.flatMap(([path, page]) => missingInList(path, page.definition as Definition)),
    ...drawnBy(DetailsPage).flatMap(([path, page]) => missingInDetails(path, page.definition!)),
    ...drawnBy(FormPage).flatMap(([path, page]) => missingInForm(path, page.definition as never)),
  ]
  expect(missing).toEqual([])
}, 120_000)

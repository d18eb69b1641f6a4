import type { Row } from './answers.ts'
import { createDemo } from './demo.ts'
import type {
  BillLine,
  DetailsDefinition,
  Door,
  Field,
  FormDefinition,
  ListDefinition,
  ReferDefinition,
} from '../src/kit'
import { registry, type Page } from '../src/lib/pages'
import { aliases, folders, parts, sources } from '../src/registry'

/** All pages with their definitions, and the demo firm to hold them against. */

export type Definition = Partial<
  ListDefinition & ReferDefinition & DetailsDefinition & Pick<FormDefinition, 'saves'>
>

/** The fields named in a title, in pairs, or in whatever else is made of them. */
export const fieldsIn = (shown: unknown): string[] =>
  typeof shown !== 'string'
    ? Object.values(shown ?? {}).flatMap(fieldsIn)
    : shown.includes('{')
      ? [...shown.matchAll(/\{([\w|]+)\??\}/g)].map(([, field]) => field!)
      : [shown]

/** The fields of a question, which may have none. */
const asksAbout = (confirm?: string) => confirm?.match(/\{.*\}/)?.[0]

/** The pages with which the user goes on from a bill, or from the lines of a table. */
export function doorsOf({ opens, sections = [] }: Definition): { table: string; door: Door }[] {
  const own = Array.isArray(opens) ? (opens as Door[]) : []
  return [
    ...own.map(door => ({ table: 'MainTable', door })),
    ...sections.flatMap(section =>
      'opens' in section ? (section.opens ?? []).map(door => ({ table: section.table, door })) : [],
    ),
  ]
}

/**
 * What a definition says: which fields are shown of which table of the answers, with what the list is asked
 * and what its rows open under each tab, and where the page leads. `headers` are those of the bills shown, on
 * which the titles of lines may depend.
 */
export function read(definition: Definition, headers: Row[] = []) {
  const { row, id, apart, gives, opens, status, tabs = { '': '' }, header, sections = [] } = definition
  const shown: [table: string, fields: unknown][] = []

  function showLine(table: string, { title, pairs, number = '{}', ofHeader = [], looksUp, holds }: BillLine) {
    const told = [typeof title === 'function' ? headers.map(title) : title, pairs, number, looksUp?.by]
    shown.push([table, fieldsIn(told).filter(field => !ofHeader.includes(field))], ['MainTable', ofHeader])
    if (holds) showLine(holds.table, holds.line)
  }
  const samples = definition.gathers ? rowsOf(definition) : [{}]
  const lists = Object.values(tabs).map(tab => {
    const openingOf = (row: Row) => (typeof opens === 'function' ? opens(tab, row) : opens)
    return {
      body: { page: 1, ...(status && { [status + 'StatusCode']: tab }) },
      openingOf,
      openings: samples.map(openingOf),
    }
  })
  if (row) {
    const { title, badge = '{}', pairs, more, unfolds } = row
    const done = Object.values(definition.rowsActions ?? {}).flatMap(actions =>
      actions.map(({ done }) => done),
    )
    const asked = definition.rowActions?.map(({ confirm }) => fieldsIn(confirm))
    const summed = Object.values(definition.sums ?? {}).map(sum => [sum].flat()[0])
    const extras = lists.flatMap(({ openings }) => openings.map(opening => [opening?.extras, opening?.made]))
    shown.push(['rows', [title, badge, pairs, more, id, apart, gives, done, extras]])
    shown.push(['rows', [asked, summed]])
    shown.push(['', definition.totals])
    if (unfolds && 'table' in unfolds) shown.push([unfolds.table, unfolds.text])
  } else {
    const asked = definition.actions?.map(({ confirm, opinion }) => [confirm, opinion].map(asksAbout))
    shown.push(['MainTable', [header, asked]])
    const { table = '', of = {} } = (definition.totals ?? {}) as Partial<DetailsDefinition['totals'] & object>
    shown.push([table, Object.values(of).map(total => [total].flat()[0])])
  }
  for (const section of [...sections, ...(definition.beside ? [definition.beside.section] : [])]) {
    if ('pairs' in section) shown.push(['MainTable', [section.pairs, section.figures]])
    if ('line' in section) showLine(section.table, section.line)
    if ('shows' in section) for (const table of [section.table].flat()) shown.push([table, ''])
    if ('action' in section && section.action) {
      const { confirm, names } = section.action
      shown.push([section.table, [names[1], asksAbout(confirm)]])
    }
  }
  const { creates, makes, edit, saves } = definition
  const { list, shows } = (saves?.then ?? {}) as Record<string, string | undefined>
  const behind = doorsOf(definition).map(({ door }) => door.page)
  const opened = lists.flatMap(({ openings }) => openings.map(opening => opening?.page))
  const made = typeof creates === 'object' ? Object.values(creates) : [creates]
  const leadsTo = [...new Set(opened), ...made, makes?.page, edit?.page, edit?.typed, ...behind, list, shows]
  return { shown, lists, leadsTo: leadsTo.filter(page => page !== undefined) }
}

const { post } = createDemo()
export const identity = { userName: 'U0012', dbName: 'HX_ERP', uuid: 'D1', unitType: 'HX' }
export const ask = (path: string, body: Row) => post('/erp' + path, { ...body, ...identity })
/** None of a refusal: the fields that they lack are told by their names. */
export const tablesOf = (path: string, body: Row) => (ask(path, body).data ?? {}) as Record<string, Row[]>
/** What a list shows. Gathered rows come all at once, and each tells what it opens. */
export const rowsOf = ({ path = '', gathers }: Definition, body: Row = {}): Row[] =>
  (gathers ? gathers(tablesOf(path, {})) : ask(path, body).rows) ?? []

export const pages = new Map<string, Page<Definition | ((extras: Row) => Definition)>>()
/** The pages of a design. Whoever finds none would find no fault in them either. */
export function drawnBy(component: unknown) {
  const drawn = [...pages].filter(([, page]) => page.component === component)
  if (!drawn.length) throw new Error('No page has this design')
  return drawn
}

Object.assign(registry, { folders, parts, aliases })
for (const { folder, load } of sources)
  for (const [name, page] of Object.entries(await load()))
    pages.set(`${folder}/${name}`, page as Page<Definition>)

export const definitionOf = ({ definition = {} }: Page<unknown>) =>
  (typeof definition === 'function' ? (definition as (extras: Row) => unknown)({}) : definition) as object

/** A form is drawn for what it is opened with. */
export const formOf = (path: string, extras: Row) => {
  const { definition = {} } = pages.get(path)!
  return (typeof definition === 'function' ? definition(extras) : definition) as unknown as FormDefinition
}

export const keysOf = (fields: readonly Field[]) => fields.flatMap(({ key, name = key }) => [key, name])
export const tablesIn = ({ lines = [] }: Pick<FormDefinition, 'lines'>) => [lines].flat()

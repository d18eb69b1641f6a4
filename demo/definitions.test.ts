import { beforeAll, expect, it } from 'vitest'
import { text, type Row } from './answers.ts'
import { createDemo } from './demo.ts'
import { lists } from './masters.ts'
import { entrances } from './menu.ts'
import { allBills } from './modules/index.ts'
import type {
  BillLine,
  DetailsDefinition,
  Door,
  Field,
  FormDefinition,
  TableDefinition,
  ListDefinition,
  ReferDefinition,
  Rule,
} from '../src/kit'
import DetailsPage from '../src/kit/details/DetailsPage.vue'
import { rowLeadingTo } from '../src/kit/details/head'
import FormPage from '../src/kit/form/FormPage.vue'
import { extrasOf } from '../src/kit/list/list'
import ListPage from '../src/kit/list/ListPage.vue'
import ReferPage from '../src/kit/list/ReferPage.vue'
import { show } from '../src/kit/show'
import { documentOf } from '../src/lib/busy'
import { askLookup } from '../src/lib/lookups'
import { loadPage, registry, resolvePage, type Page } from '../src/lib/pages'
import { pickers } from '../src/lib/pickers'
import { referenceSource } from '../src/refer/sources'
import { aliases, folders, modules, parts, sources } from '../src/registry'
import { loggedInPhone, serve } from '../src/testing'

/** What a page shows must come with the demo's answers, and what it opens must exist. */

type Definition = Partial<
  ListDefinition & ReferDefinition & DetailsDefinition & Pick<FormDefinition, 'saves'>
>

/** The fields named in a title, in pairs, or in whatever else is made of them. */
const fieldsIn = (shown: unknown): string[] =>
  typeof shown !== 'string'
    ? Object.values(shown ?? {}).flatMap(fieldsIn)
    : shown.includes('{')
      ? [...shown.matchAll(/\{([\w|]+)\??\}/g)].map(([, field]) => field!)
      : [shown]

/** The fields of a question, which may have none. */
const asksAbout = (confirm?: string) => confirm?.match(/\{.*\}/)?.[0]

/** The pages with which the user goes on from a bill, or from the lines of a table. */
function doorsOf({ opens, sections = [] }: Definition): { table: string; door: Door }[] {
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
 * and what its rows open under each tab, and where the page leads. Nothing else here knows how definitions
 * are built. `headers` are those of the bills shown, on which the titles of lines may depend.
 */
function read(definition: Definition, headers: Row[] = []) {
  const { row, id, gives, opens, status, tabs = { '': '' }, header, sections = [] } = definition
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
    shown.push(['rows', [title, badge, pairs, more, id, gives ?? '{}', done, extras]])
    shown.push(['rows', [asked, summed]])
    shown.push(['', definition.totals])
    if (unfolds && 'table' in unfolds) shown.push([unfolds.table, unfolds.text])
  } else {
    const asked = definition.actions?.map(({ confirm }) => asksAbout(confirm))
    shown.push(['MainTable', [header, asked]])
    const { table = '', of = {} } = (definition.totals ?? {}) as Partial<DetailsDefinition['totals'] & object>
    shown.push([table, Object.values(of).map(total => [total].flat()[0])])
  }
  for (const section of [...sections, ...(definition.beside ? [definition.beside.section] : [])]) {
    if ('pairs' in section) shown.push(['MainTable', [section.pairs, section.figures]])
    if ('line' in section) showLine(section.table, section.line)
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
  const leadsTo = [...new Set(opened), ...made, makes?.page, edit?.page, ...behind, list, shows]
  return { shown, lists, leadsTo: leadsTo.filter(page => page !== undefined) }
}

const { post } = createDemo()
const identity = { userName: 'U0012', dbName: 'HX_ERP', uuid: 'D1', unitType: 'HX' }
const ask = (path: string, body: Row) => post('/erp' + path, { ...body, ...identity })
/** None of a refusal: the fields that they lack are told by their names. */
const tablesOf = (path: string, body: Row) => (ask(path, body).data ?? {}) as Record<string, Row[]>
/** What a list shows. Gathered rows come all at once, and each tells what it opens. */
const rowsOf = ({ path = '', gathers }: Definition, body: Row = {}): Row[] =>
  (gathers ? gathers(tablesOf(path, {})) : ask(path, body).rows) ?? []

const pages = new Map<string, Page<Definition | ((extras: Row) => Definition)>>()
const drawnBy = (component: unknown) => [...pages].filter(([, page]) => page.component === component)

beforeAll(async () => {
  Object.assign(registry, { folders, parts, aliases })
  for (const { folder, load } of sources)
    for (const [name, page] of Object.entries(await load()))
      pages.set(`${folder}/${name}`, page as Page<Definition>)
}, 120_000)

const definitionOf = ({ definition = {} }: Page<unknown>) =>
  (typeof definition === 'function' ? (definition as (extras: Row) => unknown)({}) : definition) as object

/** Notes what pages show and what answers bring, as "table.field", until nothing is missing. */
function comparison(path: string) {
  const shown = new Set<string>()
  const came = new Set<string>()
  return {
    shows: (tables: ReturnType<typeof read>['shown']) =>
      tables.forEach(([table, fields]) => fieldsIn(fields).forEach(field => shown.add(`${table}.${field}`))),
    comes(table: string, rows: Row[] = []) {
      for (const row of rows)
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
  const { path: call = '', id = '', row } = definition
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
  const { makes, gives = id, many, inArray } = definition
  if (makes)
    for (const cited of first.rows ?? []) {
      const given = show(gives, cited)
      opens(makes.page, path, { id: many || inArray ? [given] : given, code: makes.code })
    }
  if (row?.unfolds && 'table' in row.unfolds) {
    const [unfolded] = first.rows ?? []
    const { key = 'id', by } = row.unfolds
    const named = by ? Object.fromEntries(by.map(key => [key, unfolded?.[key]])) : { [key]: unfolded?.[id] }
    const tables = tablesOf(row.unfolds.path, named)
    comes(row.unfolds.table, tables[row.unfolds.table])
  }
  const { gathers } = definition
  const unread = Object.entries(gathers ? tablesOf(call, {}) : {}).filter(
    ([table, rows]) => !gathers!({ [table]: rows })?.length,
  )
  return [...missing(), ...unread.map(([table]) => `${path} shows nothing of ${table}`)]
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
    const { fromLines = [] } = told
    const both = (tables.SubTable ?? []).map(line => fromLines.map(key => [key, line[key]]))
    comes('MainTable', both.map(Object.fromEntries))
    shows(read(told, tables.MainTable).shown)
    const { page, extras: besides } = told.edit ?? {}
    const [header = {}] = tables.MainTable ?? []
    const more = typeof besides === 'function' ? besides(header) : besides
    if (page) opens(page, path, { id: extras[told.id!], ...more })
    for (const { table, door } of doorsOf(told))
      for (const row of tables[table] ?? []) opens(door.page, path, extrasOf(door, row))
    if (place >= ENOUGH && !missing().length) break
  }
  return bills.length ? missing() : [path + ' is never opened']
}

/** What a form tells of the document from which it is filled, and of its lines. */
function missingInForm(path: string, definition: FormDefinition | ((extras: Row) => FormDefinition)) {
  const { shows, comes, missing } = comparison(path)
  for (const extras of (openedWith.get(path) ?? []).slice(0, ENOUGH)) {
    const told = typeof definition === 'function' ? definition(extras) : definition
    const { cites = '', corrects, by = { id: extras.id }, batch, lines = [], known, defaults } = told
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
    const drawn = batch ? [] : [lines].flat().filter(come)
    for (const { table = 'SubTable', title, about, amount, pairs, takes = {} } of drawn)
      shows([[table, fieldsIn([title, about, amount ?? '{}', pairs]).map(field => takes[field] ?? field)]])
    for (const { table, line } of told.tells ?? []) shows([[table, [line.title, line.pairs]]])
  }
  return missing()
}

it('answers every field that a page shows', () => {
  const lists = [...drawnBy(ListPage), ...drawnBy(ReferPage)]
  const missing = [
    ...lists.flatMap(([path, page]) => missingInList(path, page.definition as Definition)),
    ...drawnBy(DetailsPage).flatMap(([path, page]) => missingInDetails(path, page.definition!)),
    ...drawnBy(FormPage).flatMap(([path, page]) => missingInForm(path, page.definition as never)),
  ]
  expect(missing).toEqual([])
}, 120_000)

it('answers the choices of every filter and every field', async () => {
  loggedInPhone()
  serve(new Proxy({}, { get: (_, path: string) => (body: Row) => ask(path, body) }))
  const fields = new Map<string, Pick<Field, 'editor'> & { named: string }>()
  const offer = (path: string, offered: readonly Field[]) => {
    for (const { editor, label } of offered)
      fields.set(JSON.stringify(editor), { editor, named: `${path} ${label}` })
  }
  for (const [path, { definition }] of [...drawnBy(ListPage), ...drawnBy(ReferPage)])
    offer(path, (definition as Definition).filters ?? [])
  for (const [path, page] of drawnBy(FormPage)) {
    const { header, lines = [] } = definitionOf(page) as FormDefinition
    offer(path, [...header, ...[lines].flat().flatMap(({ fields }) => fields)])
  }

  const empty: string[] = []
  for (const { named, editor } of fields.values()) {
    if (editor?.by === 'lookup' && typeof editor.given !== 'object') {
      const choices = await askLookup(editor.lookup, editor.given).catch(() => [])
      if (!choices.length || choices.some(({ code, name }) => !code || !name)) empty.push(named)
    }
    if ((editor?.by === 'picker' && !editor.extras) || (editor?.by === 'master' && !editor.on)) {
      const picker = pickers[editor.by === 'picker' ? editor.picker : 'ReferFilter']
      const source = referenceSource(picker, editor.by === 'master' ? { urlName: editor.entity } : {})
      const { rows = [] } = await source.ask(1, '')
      if (!rows.length || rows.map(source.choiceOf).some(({ code, name }) => !code || !name))
        empty.push(named)
    }
  }
  expect(empty).toEqual([])
})

it('finds the rows of a list by what they tell, and no others', () => {
  const missed = [...drawnBy(ListPage), ...drawnBy(ReferPage)].flatMap(([path, { definition }]) => {
    const { path: call = '', filters = [] } = definition as Definition
    const { rows = [] } = ask(call, { page: 1 })
    return filters.flatMap(({ key, editor }) => {
      const told = editor && rows.map(row => text(row[key])).find(Boolean)
      if (!told) return []
      const { rows: found = [] } = ask(call, { page: 1, [key]: told })
      const fits = ({ [key]: value = told }: Row) =>
        editor.by === 'text' ? text(value).includes(told) : text(value) === told
      return found.length && found.every(fits) ? [] : [`${path} ${key} ${told}`]
    })
  })
  expect(missed).toEqual([])
}, 60_000)

it('has bills of every unit, and of somebody whom the filter offers', () => {
  const units = [
    { BusinessTypeID: 'B01', CompanyID: '01' },
    { BusinessTypeID: 'B03', CompanyID: '02' },
  ]
  const nobody = drawnBy(ListPage).flatMap(([path, { definition }]) => {
    const { path: call = '', filters = [] } = definition as Definition
    const isFound = (wanted: Row) => !!ask(call, { page: 1, ...wanted }).total
    const lists = filters.flatMap(({ key, editor }): [string, boolean][] => {
      if (key === 'BusinessTypeID') return [[key, units.every(isFound)]]
      if (key !== 'BaccCode' || (editor?.by !== 'master' && editor?.by !== 'picker')) return []
      const list = editor.by === 'master' ? editor.entity : editor.picker.replace('Ref', '')
      const { rows = [] } = ask(`/admin/get${list}Conditionfilter`, { page: 1 })
      return [[key, rows.some(({ KeyFieldCode }) => isFound({ [key]: KeyFieldCode }))]]
    })
    return lists.filter(([, found]) => !found).map(([key]) => `${path} ${key}`)
  })
  expect(nobody).toEqual([])
}, 60_000)

it('sends every filter of a list, and nothing else', () => {
  const sorted = (keys: readonly string[]) =>
    keys
      .filter(key => !(key in identity))
      .sort()
      .join()
  const wrong = [...drawnBy(ListPage), ...drawnBy(ReferPage)].filter(([, { definition }]) => {
    const { filters = [], sends } = definition as Definition
    return sends && sorted(sends) !== sorted(filters.map(({ key }) => key))
  })
  expect(wrong.map(([path]) => path)).toEqual([])
})

it('leads to pages that exist', async () => {
  const named = [...pages].flatMap(([path, { definition = {} }]) => {
    const { leadsTo } = read(typeof definition === 'function' ? definition({}) : definition)
    return leadsTo.map(page => resolvePage(page, path))
  })
  const dead: string[] = []
  for (const path of [
    ...pages.keys(),
    ...named,
    ...entrances.map(({ MenuPage }) => resolvePage(MenuPage, 'index/home')),
  ])
    if (!(await loadPage(path))) dead.push(path)
  expect(dead).toEqual([])
})

/** A form is drawn for what it is opened with. */
const formOf = (path: string, extras: Row) => {
  const { definition = {} } = pages.get(path)!
  return (typeof definition === 'function' ? definition(extras) : definition) as unknown as FormDefinition
}

/**
 * What has been scanned is corrected by scanning: for typing there are only the server's own links. Terminals open what
 * their queues and people ask for.
 */
const unled = /Bar\/\w+Update$|SCPersonBindingEdit$|SCScan\w+Update$/

it('leads to every page', () => {
  const led = new Set(entrances.map(({ MenuPage }) => resolvePage(MenuPage, 'index/home')))
  for (const [path, page] of pages)
    for (const next of read(definitionOf(page)).leadsTo) led.add(resolvePage(next, path))
  const lonely = [ListPage, ReferPage, DetailsPage, FormPage].flatMap(drawnBy).filter(([path, page]) => {
    const { saves } = definitionOf(page) as Partial<FormDefinition>
    // A record that is saved with another belongs to the page of that.
    return !led.has(path) && !(saves && !saves.path) && !unled.test(path)
  })
  expect(lonely.map(([path]) => path)).toEqual([])
})

it('hands documents only to forms that know them, and proposes only fields that there are', () => {
  const unknown = drawnBy(ReferPage).filter(([path, { definition }]) => {
    const { page, code } = (definition as ReferDefinition).makes
    const { cites } = formOf(resolvePage(page, path), { code })
    return typeof cites !== 'string' && !cites?.[text(code)]
  })
  const unfilled = drawnBy(FormPage).filter(([path]) => {
    const { header, defaults } = formOf(path, {})
    return defaults?.fills.some(fill => !header.some(({ key, name }) => [key, name].includes(fill)))
  })
  expect([...unknown, ...unfilled].map(([path]) => path)).toEqual([])
})

const keysOf = (fields: readonly Field[]) => fields.flatMap(({ key, name = key }) => [key, name])
const tablesIn = ({ lines = [] }: Pick<FormDefinition, 'lines'>) => [lines].flat()
const calculatedWith = (rules: readonly Rule[] = []) =>
  rules.flatMap(({ fills, by, also }) => [fills.key, ...by.of, ...also])

/** On what it depends whether a field is offered, and what. */
const neededBy = ({ after, fixedBy, onlyBy, needs = {}, editor }: Field) =>
  [
    ...[after, fixedBy?.[0], onlyBy?.[0], ...Object.keys(needs)],
    ...(editor?.by === 'master' ? [editor.on] : []),
    ...(editor?.by === 'picker' ? Object.values(editor.extras ?? {}) : []),
    ...(editor?.by === 'lookup' && typeof editor.given === 'object' ? editor.given : []),
  ].filter(name => name !== undefined)

/** The fields of its lines that a table names. */
const namedBy = ({ checks, begins, place, numberedBy, rules, totals, makesUp }: TableDefinition) => [
  ...Object.keys({ ...checks, ...begins }),
  ...[place ?? [], numberedBy ?? []].flat(),
  ...calculatedWith(rules),
  ...Object.values({ ...totals, ...makesUp }).map(field => text([field].flat()[0])),
]
const MOMENTS = ['loaded', 'lines added', 'lines back', 'line removed']

it('names only fields that there are', () => {
  const forms = drawnBy(FormPage).map(([path]) => ({ path, ...formOf(path, {}) }))
  const anywhere = forms.flatMap(form =>
    [form.header, ...tablesIn(form).map(({ fields }) => fields)].flatMap(keysOf),
  )

  const unknown = forms.flatMap(form => {
    const { path, header, first = [], checks, rules, sources, effects = [] } = form
    const lacking = (named: readonly string[], ...known: string[]) =>
      named.filter(name => !known.includes(name)).map(name => `${path} ${name}`)
    const own = keysOf(header)
    const shared = [
      ...[...Object.keys(sources ?? {}), ...effects.map(({ moment }) => moment)],
      ...header.flatMap(({ belongsTo = [], mostly = [] }) => [belongsTo, mostly].flat()),
    ]
    const named = [
      ...first,
      ...Object.keys(checks ?? {}),
      ...header.flatMap(neededBy),
      ...calculatedWith(rules),
    ]
    return [
      ...lacking(named, ...own),
      // Not every form that shares them has all the fields.
      ...lacking(shared, ...anywhere, ...MOMENTS),
      // Lines that are written on pages of their own have their fields there.
      ...tablesIn(form)
        .filter(({ whole }) => !whole)
        .flatMap(table => {
          const { fields, title, about, amount, pairs, takes = {}, makesUp = {} } = table
          const ofLine = keysOf(fields)
          return [
            ...lacking(namedBy(table), ...ofLine),
            ...lacking(fields.flatMap(neededBy), ...ofLine, ...own),
            ...lacking(Object.keys(takes), ...ofLine, ...fieldsIn([title, about, amount, pairs])),
            ...lacking(Object.keys(makesUp), ...own),
          ]
        }),
    ]
  })
  expect(unknown).toEqual([])
})

it('leaves no partner the addresses and accounts of the one before', () => {
  const known = Object.keys(lists.Supplier![0]!.more)
  const isPartners = ({ key }: Field) =>
    key === 'DeliveryAddress' || known.includes(key.replace(/^Delivery/, ''))
  const kept = drawnBy(FormPage).flatMap(([path]) => {
    const { header } = formOf(path, {})
    const [partner] = header.filter(({ key, editor }) => editor && /^(Bacc|DutyPerson)Code$/.test(key))
    const isOwned = ({ belongsTo }: Field) => header.some(({ key }) => key === belongsTo)
    return partner
      ? header.filter(field => isPartners(field) && !isOwned(field)).map(({ key }) => `${path} ${key}`)
      : []
  })
  expect(kept).toEqual([])
})

it('lets stored lines keep what they say', () => {
  const overwritten = drawnBy(FormPage).flatMap(([path]) => {
    const { corrects, ...form } = formOf(path, {})
    const fields = corrects ? tablesIn(form).flatMap(({ fields }) => fields) : []
    return fields.filter(({ always }) => always !== undefined).map(({ key }) => `${path} ${key}`)
  })
  expect(overwritten).toEqual([])
})

it('sends with a bill of which documents its lines are made', () => {
  const silent = drawnBy(FormPage).flatMap(([path]) => {
    const { cites = {}, batch, header, ...form } = formOf(path, {})
    const tables = tablesIn(form)
    if (batch || tables.some(({ whole }) => whole)) return []
    const sent = keysOf([...header, ...tables.flatMap(({ fields }) => fields)])
    return Object.values(typeof cites === 'string' ? [cites] : cites).flatMap(action => {
      const [, controller = '', create] = action.split('/')
      const { origin } = allBills[controller]?.cites?.find(cite => cite.create === create) ?? {}
      return [origin?.id, origin?.line].filter(key => key && !sent.includes(key)).map(key => `${path} ${key}`)
    })
  })
  expect(silent).toEqual([])
})

it('knows every page that a module tells of', async () => {
  const known = new Set<unknown>(pages.values())
  const forgotten: string[] = []
  const files = import.meta.glob<Row>(['../src/*/**/*.ts', '!**/*.test.ts'])
  for (const [file, load] of Object.entries(files))
    if (file.split('/')[2]! in modules)
      for (const [name, told] of Object.entries(await load()))
        if (told instanceof Object && 'component' in told && !known.has(told))
          forgotten.push(`${file} ${name}`)
  expect(forgotten).toEqual([])
})

it('saves a bill where it has been read', () => {
  const controllerOf = (path: string) => documentOf(path, '').trim()
  const moved = drawnBy(FormPage).flatMap(([path]) => {
    const { corrects, saves } = formOf(path, {})
    if (!corrects || !saves.path || controllerOf(corrects) === controllerOf(saves.path)) return []
    return `${path} ${corrects} ${saves.path}`
  })
  expect(moved).toEqual([])
})

it('knows for the head of every single bill how its list tells it', async () => {
  const unknown = []
  for (const [path] of drawnBy(DetailsPage)) {
    await loadPage(path)
    if (!rowLeadingTo(path)) unknown.push(path)
  }
  expect(unknown).toEqual([])
})

it('shows on bills or in rows the numbers by which their list is searched', () => {
  const hidden = [...drawnBy(ListPage), ...drawnBy(ReferPage)].flatMap(([path, page]) => {
    const definition = page.definition as Definition
    const { shown, leadsTo } = read(definition)
    const behind = leadsTo.flatMap(next => {
      const details = pages.get(resolvePage(next, path))
      return details?.component === DetailsPage ? read(definitionOf(details)).shown : []
    })
    const told = fieldsIn([shown, behind]).flatMap(field => field.split('|'))
    const isTold = ({ key }: Field) => told.includes(key) || told.includes(key.replace(/Code$/, 'Name'))
    return (definition.filters ?? [])
      .filter(filter => filter.editor?.by === 'text' && /Code$/.test(filter.key) && !isTold(filter))
      .map(({ key }) => `${path} ${key}`)
  })
  // What other centres have sent is asked for by one key, whatever its number is called.
  const sent = ['ClientOut', 'FactoryOut'].map(kind => `SFLC/SNTransferInRefer${kind} IngoingCode`)
  // Its goods belong to tasks, each to its own.
  expect(hidden).toEqual([...sent, 'SFLC/SNTransferOutReferPrivate PRCTaskCode'])
})

it('calls a storage location the same everywhere, and lets no line keep that of another warehouse', () => {
  const named = [...pages].filter(([, page]) => JSON.stringify(definitionOf(page)).includes('库位'))
  const kept = drawnBy(FormPage).filter(([, page]) => {
    const { lines = [], header, effects = [], batch } = definitionOf(page) as FormDefinition
    const location = [lines]
      .flat()
      .flatMap(({ fields }) => fields.find(({ key }) => key === 'LocationCode'))[0]
    const { extras } = { extras: undefined, ...location?.editor }
    const { WareHouseCode: warehouse = 'WareHouseCode' } = extras ?? {}
    const chosen = header.some(({ key, editor }) => key === warehouse && editor)
    // Nobody can choose a location for what has been scanned.
    return !batch && location && chosen && !effects.some(({ moment }) => moment === warehouse)
  })
  expect([...named, ...kept].map(([path]) => path)).toEqual([])
})

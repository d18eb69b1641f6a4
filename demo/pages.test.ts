/*
 * Checks the page definitions against each other and against the demo server, without drawing a
 * page. The tests walk the registered pages, the menu entrances and the modules' exports, and
 * gather what does not fit into a list. Comparing that list with the expected one names every
 * offender in a single run.
 */
import { expect, it } from 'vitest'
import { text, type Row } from './answers.ts'
import { entrances } from './menu.ts'
import { ask, definitionOf, drawnBy, formOf, pages, read, type Definition } from './testing.ts'
import type { FormDefinition, ReferDefinition } from '../src/kit'
import DetailsPage from '../src/kit/details/DetailsPage.vue'
import { rowLeadingTo } from '../src/kit/details/head'
import FormPage from '../src/kit/form/FormPage.vue'
import ListPage from '../src/kit/list/ListPage.vue'
import ReferPage from '../src/kit/list/ReferPage.vue'
import { documentOf } from '../src/lib/busy'
import { loadPage, resolvePage } from '../src/lib/pages'
import { modules } from '../src/registry'

/** Pages lead to pages that there are, and ask the server what it knows. */

it('leads to pages that exist', async () => {
  const named = [...pages].flatMap(([path, { definition = {} }]) => {
    // A definition may depend on its query; it is then called with an empty one, so only links
    // that show without parameters are followed. Pages without a definition lead nowhere.
    const { leadsTo } = read(typeof definition === 'function' ? definition({}) : definition)
    return leadsTo.map(page => resolvePage(page, path))
  })
  const dead: string[] = []
  // Registered pages are loaded too, not only the targets of links. Menu entries are resolved as
  // if they were opened from the home page.
  for (const path of [
    ...pages.keys(),
    ...named,
    ...entrances.map(({ MenuPage }) => resolvePage(MenuPage, 'index/home')),
  ])
    if (!(await loadPage(path))) dead.push(path)
  expect(dead).toEqual([])
})

/**
 * What has been scanned is corrected by scanning: for typing there are only the server's own links. Terminals open what
 * their queues and people ask for.
 */
const unled = /Bar\/\w+Update$|SCPersonBindingEdit$|SCScan\w+Update$/

it('leads to every page', () => {
  const led = new Set(entrances.map(({ MenuPage }) => resolvePage(MenuPage, 'index/home')))
  // Links are relative to the page that holds them, so each is resolved against its own path
  // before it is compared.
  for (const [path, page] of pages)
    for (const next of read(definitionOf(page)).leadsTo) led.add(resolvePage(next, path))
  // Only pages drawn by these four components must be reachable; a page with a component of its
  // own is not looked at.
  const lonely = [ListPage, ReferPage, DetailsPage, FormPage].flatMap(drawnBy).filter(([path, page]) => {
    // Lists and details pages tell no saves, so the exemption below can only concern forms.
    const { saves } = definitionOf(page) as Partial<FormDefinition>
    // A record that is saved with another belongs to the page of that.
    return !led.has(path) && !(saves && !saves.path) && !unled.test(path)
  })
  expect(lonely.map(([path]) => path)).toEqual([])
})

it('hands documents only to forms that know them, and proposes only fields that there are', () => {
  // A form that cites by a plain string passes as it is; otherwise it needs an entry under the
  // very code that the list hands over.
  const unknown = drawnBy(ReferPage).filter(([path, { definition }]) => {
    const { page, code } = (definition as ReferDefinition).makes
    const { cites } = formOf(resolvePage(page, path), { code })
    return typeof cites !== 'string' && !cites?.[text(code)]
  })
  // A fill may name a header field by its key or by its name. Forms without defaults give
  // undefined and drop out.
  const unfilled = drawnBy(FormPage).filter(([path]) => {
    const { header, defaults } = formOf(path, {})
    return defaults?.fills.some(fill => !header.some(({ key, name }) => [key, name].includes(fill)))
  })
  expect([...unknown, ...unfilled].map(([path]) => path)).toEqual([])
})

/** The files of the modules, each with what it tells of. */
function files() {
  const all = Object.entries(import.meta.glob<Row>(['../src/*/**/*.ts', '!**/*.test.ts']))
  // For ../src/sell/orders.ts the third part is sell, so a file counts only if its folder is a
  // registered module.
  const own = all.filter(([file]) => file.split('/')[2]! in modules)
  return Promise.all(own.map(async ([file, load]) => [file, await load()] as const))
}

it('knows every page that a module tells of', async () => {
  // Pages are compared as objects, not by name: an exported copy of a registered page would count
  // as forgotten.
  const known = new Set<unknown>(pages.values())
  const told: string[] = []
  const forgotten: string[] = []
  for (const [file, things] of await files())
    for (const [name, page] of Object.entries(things))
      if (page instanceof Object && 'component' in page)
        (known.has(page) ? told : forgotten).push(`${file} ${name}`)
  // The count guards against an empty search: if no file were found, nothing would be forgotten
  // and the test would pass without having checked a page.
  expect([forgotten, told.length > 0]).toEqual([[], true])
})

const controllerOf = (path: string) => documentOf(path, '').trim()

it('saves a new bill where the list and the details page beside it read', async () => {
  const elsewhere: string[] = []
  for (const [file, things] of await files()) {
    if (file.endsWith('/index.ts')) continue
    // The pages beside each other are those that one file exports; index files are passed over
    // because they gather pages from several.
    const beside = [...pages].filter(([, page]) => Object.values(things).includes(page))
    // Lists read from their path and details pages from load; whatever has neither adds nothing.
    const read = beside.flatMap(([, page]) => {
      const { path, load } = definitionOf(page) as Definition
      return page.component === ListPage ? path! : (load ?? [])
    })
    const known = read.map(controllerOf)
    // Without a list or details page to compare with, the forms of the file are skipped.
    for (const [path, { component }] of known.length ? beside : []) {
      const saves = component === FormPage && formOf(path, {}).saves.path
      if (saves && !known.includes(controllerOf(saves))) elsewhere.push(`${path} ${saves}`)
    }
  }
  // The match is exact, so an exception that no longer occurs fails the test as well and has to be
  // taken out.
  expect(elsewhere).toEqual([
    // A customer's people are records of their own.
    'Sell/CRCustomerPersonCreate /CRCustomerPerson/Insert',
    // What has been scanned tells which bill it is to make.
    ...['PickingOut', 'SellExit', 'SellOut'].map(
      bill => `TrusteeBar/NK${bill}BarCreate /BarNKStockIn/Insert`,
    ),
  ])
})

it('saves a bill where it has been read', () => {
  const moved = drawnBy(FormPage).flatMap(([path]) => {
    const { corrects, saves } = formOf(path, {})
    // Forms that correct nothing, or are saved with another record, have no two places to compare;
    // the empty array makes flatMap drop them.
    if (!corrects || !saves.path || controllerOf(corrects) === controllerOf(saves.path)) return []
    return `${path} ${corrects} ${saves.path}`
  })
  expect(moved).toEqual([])
})

it('knows for the head of every single bill how its list tells it', async () => {
  const unknown = []
  for (const [path] of drawnBy(DetailsPage)) {
    // The wait comes first, so the page has finished loading when its row is looked up.
    await loadPage(path)
    if (!rowLeadingTo(path)) unknown.push(path)
  }
  expect(unknown).toEqual([])
})

/** Whatever begins with a slash, wherever it stands; which documents a form cites is for their lists to say. */
const callsIn = (told: unknown): string[] =>
  typeof told === 'string'
    ? told.startsWith('/')
      ? [told]
      : []
    : Object.entries(told ?? {}).flatMap(([word, part]) =>
        ['cites', '__file'].includes(word) ? [] : callsIn(part),
      )

it('asks only what the server knows', () => {
  // Only this message means that the server lacks the call. Any other refusal, or an error caused
  // by the empty body, shows that something did answer.
  const isUnknown = (call: string) => {
    try {
      return !!ask(call, {}).message?.startsWith('服务器没有此功能')
    } catch {
      // Of nothing it can make nothing.
      return false
    }
  }
  // Keyed by call, so each is asked once; when several pages share a call, the last one is
  // reported.
  const asked = new Map<string, string>()
  for (const [path, page] of pages) for (const call of callsIn(definitionOf(page))) asked.set(call, path)
  const unknown = [...asked].filter(([call]) => isUnknown(call)).map(([call, path]) => `${path} ${call}`)
  expect(unknown).toEqual([])
})

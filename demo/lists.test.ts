/*
 * Checks the definitions of list, reference and form pages against what the demo server answers:
 * choices must exist, filters must find rows, tabs must match counts, and rows must be told apart.
 * Pages come from drawnBy and requests go through ask. The tests gather offenders into an array
 * that is compared whole, so a new offender fails and so does an accepted exception that no longer
 * occurs. The first three tests share their choices through offered, which relies on the handlers
 * installed by beforeAll.
 */
import { beforeAll, expect, it } from 'vitest'
import { text, type Row } from './answers.ts'
import { lists, titles } from './masters.ts'
import {
  ask,
  definitionOf,
  drawnBy,
  fieldsIn,
  formOf,
  identity,
  pages,
  read,
  rowsOf,
  tablesIn,
  type Definition,
} from './testing.ts'
import type { Field, ListDefinition } from '../src/kit'
import DetailsPage from '../src/kit/details/DetailsPage.vue'
import FormPage from '../src/kit/form/FormPage.vue'
import ListPage from '../src/kit/list/ListPage.vue'
import ReferPage from '../src/kit/list/ReferPage.vue'
import { rowsBy } from '../src/kit/list/list'
import { askLookup } from '../src/lib/lookups'
import { resolvePage } from '../src/lib/pages'
import { pickers } from '../src/lib/pickers'
import { referenceSource } from '../src/refer/sources'
import { loggedInPhone, serve } from '../src/testing'

/** Lists are found by their tabs and filters, and all that can be chosen can be had. */

/** What can be chosen, where nothing else has to be filled first. */
async function choicesOf(editor: Field['editor']) {
  // A look-up that fails counts as one without choices, so the test below names its page and label
  // instead of stopping at the first rejection. One whose given value is an object falls through
  // and yields undefined.
  if (editor?.by === 'lookup' && typeof editor.given !== 'object')
    return askLookup(editor.lookup, editor.given).catch(() => [])
  // Extras on a picker, or on for a master, mean that the choice depends on something else, so
  // such editors are left out.
  const isFree = (editor?.by === 'picker' && !editor.extras) || (editor?.by === 'master' && !editor.on)
  if (!isFree) return undefined
  const picker = pickers[editor.by === 'picker' ? editor.picker : 'ReferFilter']
  const source = referenceSource(picker, editor.by === 'master' ? { urlName: editor.entity } : {})
  // Three pages are read at most, so a choice further back is unknown to the tests; a page without
  // rows adds nothing.
  const found = await Promise.all([1, 2, 3].map(page => source.ask(page, '')))
  return found.flatMap(({ rows = [] }) => rows).map(source.choiceOf)
}

/** The same for every way to choose, asked once. */
const choices = new Map<string, ReturnType<typeof choicesOf>>()
function offered(editor: Field['editor']) {
  // Editors that are described alike give the same JSON and share one entry. The promise itself is
  // stored, so a second caller waits for the first request rather than sending another.
  const way = JSON.stringify(editor)
  if (!choices.has(way)) choices.set(way, choicesOf(editor))
  return choices.get(way)!
}

beforeAll(() => {
  loggedInPhone()
  // The proxy has a handler for whatever path is asked, so no route has to be listed here.
  serve(new Proxy({}, { get: (_, path: string) => (body: Row) => ask(path, body) }))
})

const searched = () => [...drawnBy(ListPage), ...drawnBy(ReferPage)]

/** Every filter and every field of a form, with what can be chosen for it. */
async function choosable() {
  const filters = searched().map(
    ([path, { definition }]) => [path, (definition as Definition).filters ?? []] as const,
  )
  const fields = drawnBy(FormPage).map(([path]) => {
    // The header is taken out first because it is a list of fields already; the remaining form is
    // searched for tables, and flat then joins their fields to it.
    const { header, ...form } = formOf(path, {})
    return [path, [header, ...tablesIn(form).map(({ fields }) => fields)].flat()] as const
  })
  const found = []
  for (const [path, named] of [...filters, ...fields])
    for (const { label = '', editor } of named as readonly Field[]) {
      const choices = await offered(editor)
      // An empty array is truthy and stays in, which is how the next test gets to see it; only
      // undefined, for editors that cannot be asked alone, drops out.
      if (choices) found.push({ path, label, choices })
    }
  return found
}

it('answers the choices of every filter and every field', async () => {
  const empty = (await choosable()).filter(
    ({ choices }) => !choices.length || choices.some(({ code, name }) => !code || !name),
  )
  expect(empty.map(({ path, label }) => `${path} ${label}`)).toEqual([])
})

it('offers customers where it asks for a customer, and so with all that bears the name of a list', async () => {
  const strange = (await choosable()).filter(({ label, choices }) => {
    // Several lists may bear one title, as WareHouse and YZWareHouse do, and matching one of them
    // is enough. Titles without a list, such as that of MatInCode, are passed over.
    const called = Object.keys(titles).filter(list => titles[list] === label && lists[list])
    const offered = choices.map(({ code }) => code.trim())
    // Some offer all partners, and some only what fits the bill.
    const isOffered = (list: string) => {
      const codes = lists[list]!.map(({ code }) => code)
      // Either side may contain the other. No choices at all would pass here too, but they fail in
      // the test before.
      return codes.every(code => offered.includes(code)) || offered.every(code => codes.includes(code))
    }
    return called.length && !called.some(isOffered)
  })
  // Create, update and reference pages of one bill shrink to the same name, so a Set can report it
  // once: an ending like CiteCreate goes as a whole, and so does Refer with all that follows.
  const billOf = (path: string) => path.replace(/(Bar)?(Cite)?(Create|Update)$|Refer\w+$/, '')
  const named = strange.map(({ path, label }) => `${billOf(path)} ${label}`)
  expect([...new Set(named)].sort()).toEqual([
    // Finance finds everybody among the customers.
    ...['HPIncept', 'HPPayingApply', 'HPPayment'].map(bill => `Accounts/${bill} 供应商`),
    // Entrusted goods go back to whoever has delivered them, and any partner may carry what is bought.
    'TrusteeBar/NKStockExit 客户',
    ...['KFStockExit', 'KFStockIn'].map(bill => `WareHouse/${bill} 承运单位`),
  ])
})

it('finds something by every filter', async () => {
  const useless: string[] = []
  for (const [path, { definition }] of searched()) {
    const { path: call = '', filters = [] } = definition as Definition
    const { rows = [] } = ask(call, { page: 1 })
    const finds = (key: string, code: string) => !!ask(call, { page: 1, [key]: code }).total
    for (const { key, editor } of filters) {
      // One day lies far back and one far ahead, so a filter that means "from" can succeed with
      // the first and one that means "until" with the second.
      const days = editor?.by === 'date' ? ['2000-01-01', '2099-12-31'] : undefined
      const codes = days ?? (await offered(editor))?.map(({ code }) => code)
      // What a row tells itself is looked for below.
      if (!codes || rows.some(row => text(row[key]))) continue
      // One code that finds something is enough. A filter with an empty list of choices is
      // reported as well, since some is false for it.
      if (!codes.some(code => finds(key, code))) useless.push(`${path} ${key}`)
    }
  }
  // In the demo firm goods arrive without an operation type, and assembling is no process of its own.
  expect(useless).toEqual([
    'SFLC/SNTransferIn OperationTypeCode',
    'Production/SCSimpleYieldingAssign ProcessCode',
  ])
}, 60_000)

it('has a tab for each state of its documents, and counts them there', () => {
  const unlike = searched().flatMap(([path, { definition }]) => {
    // The status is a prefix: together with StatusCode it names the field that carries the code in
    // the counts. The comparison runs both ways, from tabs to counts and back.
    const { counts = '', status, tabs = {} } = definition as Definition
    const counted = ((ask(counts, {}).data ?? []) as Row[]).map(row => text(row[status + 'StatusCode']))
    const codes = Object.values(tabs)
    return [
      ...codes.filter(code => !counted.includes(code)).map(code => `${path} has no count of ${code}`),
      ...counted.filter(code => !codes.includes(code)).map(code => `${path} has no tab for ${code}`),
    ]
  })
  expect(unlike).toEqual([])
})

it('tells the rows of a list apart', () => {
  const alike = searched().filter(([, page]) => {
    const definition = page.definition as Definition
    // Names are compared within the answer to one request, as the same row may well turn up under
    // several.
    return read(definition).lists.some(({ body }) => {
      const names = rowsOf(definition, body).map(rowsBy(definition as ListDefinition))
      return new Set(names).size < names.length
    })
  })
  expect(alike.map(([path]) => path)).toEqual([])
})

it('finds the rows of a list by what they tell, and no others', () => {
  const missed = searched().flatMap(([path, { definition }]) => {
    const { path: call = '', filters = [], row } = definition as Definition
    const { rows = [] } = ask(call, { page: 1 })
    // Pairs may be one object or an array of them; flat takes both, and the merged object leads
    // from a label to its field.
    const pairs = Object.assign({}, ...[row?.pairs ?? [], row?.more ?? []].flat()) as Record<string, unknown>
    return filters.flatMap(({ key, label, editor }) => {
      // Buyers and sellers are looked for as persons; rows tell them from the keeper.
      const field = pairs[label] === 'CountermanName' ? 'CountermanCode' : key
      // The first value that is not empty serves as the probe. Filters whose field is empty in all
      // these rows are skipped.
      const told = editor && rows.map(row => text(row[field])).find(Boolean)
      if (!told) return []
      const { rows: found = [] } = ask(call, { page: 1, [key]: told })
      // A row that lacks the field altogether takes the probe as its default and passes, while one
      // with another value fails.
      const fits = ({ [field]: value = told }: Row) =>
        editor.by === 'text' ? text(value).includes(told) : text(value) === told
      // The check on length matters, because every would be true of an empty answer.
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
      // Both units have to find something. The pairs follow the master data, where B01 belongs to
      // company 01 and B03 to 02.
      if (key === 'BusinessTypeID') return [[key, units.every(isFound)]]
      if (key !== 'BaccCode' || (editor?.by !== 'master' && editor?.by !== 'picker')) return []
      // The name of the list becomes part of the path that is asked, so Ref has to be cut from a
      // picker's name. One partner with a bill suffices.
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
  const wrong = searched().filter(([, { definition }]) => {
    const { filters = [], sends } = definition as Definition
    // Definitions that do not state what they send pass. Sorting makes the order of keys
    // irrelevant, and the identity fields are ignored on both sides.
    return sends && sorted(sends) !== sorted(filters.map(({ key }) => key))
  })
  expect(wrong.map(([path]) => path)).toEqual([])
})

it('shows on bills or in rows the numbers by which their list is searched', () => {
  const hidden = searched().flatMap(([path, page]) => {
    const definition = page.definition as Definition
    const { shown, leadsTo } = read(definition)
    // Pages to which the list leads count only if they are details pages; what they show is added
    // to what the list shows.
    const behind = leadsTo.flatMap(next => {
      const details = pages.get(resolvePage(next, path))
      return details?.component === DetailsPage ? read(definitionOf(details)).shown : []
    })
    const told = fieldsIn([shown, behind]).flatMap(field => field.split('|'))
    // A name stands for its code: a filter by PersonCode is satisfied where PersonName is shown.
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

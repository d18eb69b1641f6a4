/*
 * Holds the definitions of the app's pages against each other and against the demo's lists and
 * bill types. Nearly all tests go over the pages drawn by FormPage, take each definition apart
 * into header and line tables, and gather a text of path and field for whatever breaks the rule.
 * The gathered list is compared with the expected one, mostly empty, so a failure names the page
 * and field to mend. The helpers at the top work out which other fields a field or table refers
 * to.
 */
import { expect, it } from 'vitest'
import { text } from './answers.ts'
import { goodsRow, lists } from './masters.ts'
import { allBills } from './modules/index.ts'
import { definitionOf, drawnBy, fieldsIn, formOf, keysOf, pages, tablesIn } from './testing.ts'
import type { Checks, Field, Rule, TableDefinition } from '../src/kit'
import FormPage from '../src/kit/form/FormPage.vue'

/** Forms name fields that there are, and send what belongs on their bills. */

const calculatedWith = (rules: readonly Rule[] = []) =>
  rules.flatMap(({ fills, by, also }) => [fills.key, ...by.of, ...also])

/** On what it depends what is offered for a field. */
const narrowedBy = ({ editor }: Field) =>
  [
    ...(editor?.by === 'master' ? [editor.on] : []),
    ...(editor?.by === 'picker' ? Object.values(editor.extras ?? {}) : []),
    ...(editor?.by === 'lookup' && typeof editor.given === 'object' ? editor.given : []),
  ].filter(name => name !== undefined)

/** On what it depends whether a field is offered, and what. */
const neededBy = (field: Field) => {
  // fixedBy and onlyBy name the other field in their first entry, while needs has the names as its
  // keys.
  const { after, fixedBy, onlyBy, needs = {} } = field
  const keys = [after, fixedBy?.[0], onlyBy?.[0], ...Object.keys(needs)].filter(name => name !== undefined)
  return [...keys, ...narrowedBy(field)]
}

/** The fields of its lines that a table names. */
const namedBy = ({ checks, begins, place, numberedBy, rules, totals, makesUp }: TableDefinition) => [
  ...Object.keys({ ...checks, ...begins }),
  ...[place ?? [], numberedBy ?? []].flat(),
  ...calculatedWith(rules),
  ...Object.values({ ...totals, ...makesUp }).flatMap(total => {
    // A total is a bare field name or a list that starts with one: 'Num' and ['Num'] both give the
    // field 'Num'. Only a third entry of 'if any' exempts it from the check.
    const [field, , told] = [total].flat()
    // Scanned goods may come with more than a bill holds of them.
    return told === 'if any' ? [] : text(field)
  }),
]
/**
 * Effects may wait for one of these instead of a field, so they count as known names where effects
 * are checked.
 */
const MOMENTS = ['loaded', 'lines added', 'lines back', 'line removed']

it('names only fields that there are', () => {
  const forms = drawnBy(FormPage).map(([path]) => ({ path, ...formOf(path, {}) }))
  const anywhere = forms.flatMap(form =>
    [form.header, ...tablesIn(form).map(({ fields }) => fields)].flatMap(keysOf),
  )

  const unknown = forms.flatMap(form => {
    const { path, header, first = [], checks, rules, sources, effects = [] } = form
    // On a form 'p', lacking(['A', 'B'], 'A') gives ['p B'].
    const lacking = (named: readonly string[], ...known: string[]) =>
      named.filter(name => !known.includes(name)).map(name => `${path} ${name}`)
    const own = keysOf(header)
    // Forms can share sources, effects and belongsTo, so these names need to exist on some form
    // only. What is in `named` below must be in this form's own header.
    const shared = [
      ...[...Object.keys(sources ?? {}), ...effects.map(({ moment }) => moment)],
      ...header.flatMap(({ belongsTo = [] }) => belongsTo),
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
          // Rules and totals may name fields of the line only, but the conditions of a field may
          // also look at the header. makesUp is checked on both sides: in { Total: 'Money' },
          // Total must be a header field and Money a field of the line.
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
  // A key counts with or without Delivery in front, so for any known X both X and DeliveryX belong
  // to the partner. DeliveryAddress counts in any case.
  const isPartners = ({ key }: Field) =>
    key === 'DeliveryAddress' || known.includes(key.replace(/^Delivery/, ''))
  const kept = drawnBy(FormPage).flatMap(([path]) => {
    const { header } = formOf(path, {})
    const [partner] = header.filter(({ key, editor }) => editor && /^(Bacc|DutyPerson)Code$/.test(key))
    // It is enough that belongsTo names some field of this header; it need not be the partner
    // found above.
    const isOwned = ({ belongsTo }: Field) => header.some(({ key }) => belongsTo?.includes(key))
    return partner
      ? header.filter(field => isPartners(field) && !isOwned(field)).map(({ key }) => `${path} ${key}`)
      : []
  })
  expect(kept).toEqual([])
})

it('lets stored lines keep what they say', () => {
  const overwritten = drawnBy(FormPage).flatMap(([path]) => {
    const { corrects, ...form } = formOf(path, {})
    // Only forms with `corrects` are looked at, as they open lines that are already stored. There,
    // a field with `always` would replace the stored value, and even an empty text, 0 or false
    // counts as one.
    const fields = corrects ? tablesIn(form).flatMap(({ fields }) => fields) : []
    return fields.filter(({ always }) => always !== undefined).map(({ key }) => `${path} ${key}`)
  })
  expect(overwritten).toEqual([])
})

it('sends with a bill of which documents its lines are made', () => {
  const silent = drawnBy(FormPage).flatMap(([path]) => {
    const { cites = {}, scans, header, ...form } = formOf(path, {})
    const tables = tablesIn(form)
    // Forms that scan, or whose lines are written on pages of their own, are left out, since their
    // fields do not show all that is sent.
    if (scans || tables.some(({ whole }) => whole)) return []
    const sent = keysOf([...header, ...tables.flatMap(({ fields }) => fields)])
    return Object.values(typeof cites === 'string' ? [cites] : cites).flatMap(action => {
      // '/Ctl/Make' gives the controller 'Ctl' and the action 'Make', by which the cite is found
      // among the demo's bill types. Only the id and line of its origin are demanded, not the
      // number; without an origin there is nothing to demand.
      const [, controller = '', create] = action.split('/')
      const { origin } = allBills[controller]?.cites?.find(cite => cite.create === create) ?? {}
      return [origin?.id, origin?.line].filter(key => key && !sent.includes(key)).map(key => `${path} ${key}`)
    })
  })
  expect(silent).toEqual([])
})

it('calls a storage location the same everywhere', () => {
  // The whole definition is searched as JSON, on all pages and not just forms. JSON leaves
  // functions out, so words that only a function returns are not found.
  const named = [...pages].filter(([, page]) => JSON.stringify(definitionOf(page)).includes('库位'))
  expect(named.map(([path]) => path)).toEqual([])
})

it('lets nothing that was chosen for somebody else stay without a word', () => {
  const kept = drawnBy(FormPage).flatMap(([path]) => {
    const { header, scans, ...form } = formOf(path, {})
    // Nobody can choose a location for what has been scanned.
    const tables = scans ? [] : tablesIn(form).map(({ fields }) => fields)
    return [header, ...tables].flatMap(fields => {
      // Only fields with an editor can be changed by the user. If a location is offered by
      // warehouse and the warehouse can be chosen, the location must name it in belongsTo, or the
      // old location would stay when the warehouse changes. A warehouse without an editor asks for
      // nothing.
      const chosen = keysOf([...header, ...fields].filter(({ editor }) => editor))
      return fields.flatMap(field => {
        const lacking = narrowedBy(field).filter(
          owner => chosen.includes(owner) && !field.belongsTo?.includes(owner),
        )
        return lacking.map(owner => `${path} ${field.key} of ${owner}`)
      })
    })
  })
  expect(kept).toEqual([])
})

it('sends no key twice', () => {
  const twice = drawnBy(FormPage).flatMap(([path]) => {
    const { header, ...form } = formOf(path, {})
    // Header and tables are looked at one by one, so the same key may stand in the header and in a
    // line.
    return [header, ...tablesIn(form).map(({ fields }) => fields)].flatMap(fields => {
      const keys = fields.map(({ key }) => key)
      // Of the keys A, B, A the last has place 2 but is first found at 0, so it is reported; the
      // first A is not.
      return keys.filter((key, place) => keys.indexOf(key) < place).map(key => `${path} ${key}`)
    })
  })
  expect(twice).toEqual([])
})

it('sends of its lines what the bill or the goods have, by flags that the goods bear', () => {
  const ofGoods = Object.keys(goodsRow(lists.Material![0]!))
  // A field that does not use the property passes, as does a known name; any other name comes back
  // to be reported.
  const unlessKnown = (name: string | undefined, known: string[]) =>
    name === undefined || known.includes(name) ? [] : [name]
  const unknown = drawnBy(FormPage).flatMap(([path]) => {
    const { header, ...form } = formOf(path, {})
    return tablesIn(form).flatMap(({ fields }) =>
      fields
        .flatMap(({ ofHeader, from, flag, flagOfHeader }) => [
          ...unlessKnown(ofHeader, keysOf(header)),
          ...unlessKnown(from, [...keysOf(fields), ...ofGoods]),
          // Whether the bill's warehouse keeps locations is found out when it is known.
          ...unlessKnown(flagOfHeader ? undefined : flag, ofGoods),
        ])
        .map(name => `${path} ${name}`),
    )
  })
  // The server gives a new application its id.
  expect(unknown).toEqual(['WareHouseBar/KFPickingApplyBarCreate PickingApplyMainID'])
})

it('has a value for all that stands in braces in a refusal', () => {
  const wordsIn = (checks: Checks = {}) =>
    Object.values(checks)
      .flat()
      .flatMap(check => fieldsIn('{}' + (typeof check === 'object' ? check.message : check)))
  const unknown = drawnBy(FormPage).flatMap(([path]) => {
    const { header, checks, shows, ...form } = formOf(path, {})
    // Lines are held against their own fields and not the header's, so a message about a line can
    // use a header field only if `shows` names it.
    const lacking = (checks: Checks | undefined, fields: readonly Field[]) => {
      // Lines name the document, too, of which the page tells above them.
      const known = ['label', 'place', ...keysOf(fields), ...fieldsIn(shows)]
      return wordsIn(checks).filter(word => !known.includes(word))
    }
    const ofLines = tablesIn(form).flatMap(({ checks, fields }) => lacking(checks, fields))
    // The set reports a word once per form, however many checks or tables use it.
    return [...new Set([...lacking(checks, header), ...ofLines])].map(word => `${path} {${word}}`)
  })
  expect(unknown).toEqual([])
})

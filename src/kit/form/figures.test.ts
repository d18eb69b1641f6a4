/*
 * Feeds rows of typed figures through the rule functions and checks what follows from them. A
 * typed value goes into `fillIn`, which changes the row in place; `whenLeft` then puts a figure in
 * order once its field is left, `faultIn` names what is missing or no number, and `sent` turns the
 * row into what the server gets. The first tests work on bare rows without a page. Later ones open
 * a form against a served answer, so that typing, leaving a field and saving run through the same
 * rules. The rule lists at the top are shared by the tests and are not changed by them.
 */
import { expect, it } from 'vitest'
import { loggedInPhone, serve } from '../../testing'
import type { Field, Values } from '../definitions/field'
import { updates } from '../definitions/form'
import {
  carried,
  carriedWords,
  flagTexts,
  fromNought,
  inCents,
  number,
  result,
  shown,
  typed,
  unsent,
} from '../fields'
import { linesOf, openForm } from '../testing'
import { faultIn, notZero, whenLeft } from './checks'
import { sent } from './record'
import {
  asTyped,
  atRate,
  byRate,
  difference,
  fillIn,
  lessPercent,
  onLeaving,
  perRate,
  product,
  productAnd,
  sets,
} from './rules'
import type { Checks, Rule } from '../definitions/rules'

/**
 * The last argument is the number of decimals. It shows when a figure is sent: a quantity of 5
 * leaves as 5.0000, a money of 6 as 6.00.
 */
const figures = {
  quantity: number('quantity', '数量', 4),
  pieces: number('pieces', '件数', 2),
  rate: number('rate', '换算率', 4),
  list: number('list', '售价', 4),
  discount: number('discount', '优惠率', 2),
  price: number('price', '单价', 4),
  money: number('money', '金额', 2),
} satisfies Record<string, Field>
const { quantity, rate, list, discount, price, money } = figures
/**
 * Pieces and quantity follow from one another, so a typed figure must not be worked back onto
 * itself. With a rate of 10, a quantity of 20 gives 2.00 pieces, and 2 pieces give a quantity of
 * 20. Money is worked out after pieces are typed even where the quantity could not follow, as the
 * case with a rate of 0 shows.
 */
const inPieces = [
  sets(figures.pieces, perRate(quantity, rate)),
  sets(quantity, byRate(figures.pieces, rate)),
  sets(money, product(quantity, price), figures.pieces),
]
/**
 * A rate that is empty or 0 counts as no rate here, so the money is then the quantity itself: 20
 * at a rate of 0.00 gives 20.00.
 */
const scaled = [sets(money, atRate(quantity, rate))]
/**
 * The order matters, as the money needs the new price: 100 less 10 percent is 90, and 90 times 3
 * is 270.00.
 */
const discounted = [sets(price, lessPercent(list, discount)), sets(money, product(quantity, price))]

it.each<[string, Rule[], object, string, string, object]>([
  ['quantity', inPieces, { price: '3' }, 'quantity', '20', { pieces: '2.00', money: '60.00' }],
  ['pieces', inPieces, { price: '3' }, 'pieces', '2', { quantity: '20', money: '60.00' }],
  ['price', inPieces, { quantity: '0.1' }, 'price', '3', { money: '0.30' }],
  [
    'a price as the server writes it',
    inPieces,
    { price: '1,234.50' },
    'quantity',
    '２',
    { money: '2469.00' },
  ],
  ['quantity without a price', inPieces, { money: '9' }, 'quantity', '20', { money: '9' }],
  ['quantity without a rate', inPieces, { rate: '', pieces: '7' }, 'quantity', '20', { pieces: '7' }],
  [
    'pieces with a rate of 0',
    inPieces,
    { rate: 0, quantity: '5', price: '2' },
    'pieces',
    '3',
    { quantity: '5', money: '10.00' },
  ],
  [
    'quantity taken out',
    inPieces,
    { quantity: '20', pieces: '2', price: '3' },
    'quantity',
    '',
    { pieces: '', money: '' },
  ],
  ['a share', scaled, { rate: '0.3' }, 'quantity', '0.1', { money: '0.03' }],
  ['a share of nothing', scaled, { money: '9' }, 'quantity', '', { money: '0.00' }],
  ['a share at a rate of 0', scaled, { rate: '0.00' }, 'quantity', '20', { money: '20.00' }],
  ['a share whose rate is taken out', scaled, { quantity: '20', money: '9' }, 'rate', '', { money: '20.00' }],
  ['a rate before the figure', scaled, { money: '9' }, 'rate', '2', { money: '9' }],
  ['price taken out', inPieces, { quantity: '20', price: '3', money: '60' }, 'price', '', { money: '' }],
  ['no number', inPieces, { price: '3', money: '60' }, 'quantity', '12元', { money: '60' }],
  [
    'discount',
    discounted,
    { list: '100', quantity: '3' },
    'discount',
    '10',
    { price: '90', money: '270.00' },
  ],
  [
    'list price',
    discounted,
    { discount: '10', quantity: 3 },
    'list',
    '100',
    { price: '90', money: '270.00' },
  ],
  ['list price without a discount', discounted, { price: '8' }, 'list', '100', { price: '8' }],
  [
    'discount beside a price that was typed without a list price',
    discounted,
    { price: '50', quantity: '2', money: '100' },
    'discount',
    '10',
    { price: '50', money: '100' },
  ],
  ['discount taken out', discounted, { list: '100', price: '90' }, 'discount', '', { price: '100' }],
  [
    'a price of its own',
    discounted,
    { list: '9', discount: '5', quantity: 2 },
    'price',
    '7',
    { money: '14.00' },
  ],
])('keeps the figures of a line in step: %s', (_, rules, row, key, value, expected) => {
  // The row is spread last, so a case can replace the usual rate of 10, also by an empty one.
  // Spreading makes a new object, which keeps `fillIn` from changing the table of cases.
  const line = { rate: 10, ...row }
  fillIn(line, { [key]: value }, rules)
  // The typed key is compared as well: it has to stay exactly as it was entered, full-width digits
  // and words included, while the other figures follow.
  expect(line).toMatchObject({ [key]: value, ...expected })
})

/** What stands in a line, the figure that is emptied, what is left then, and what else once it is typed anew. */
it.each<[string, Values, string, object, object]>([
  ['no price', { money: '500' }, 'quantity', { money: '500', pieces: '' }, { money: '500', pieces: '0.20' }],
  [
    'a price of 0, as a save stores none',
    { price: '0.0000', money: '500' },
    'quantity',
    { money: '500' },
    {},
  ],
  ['nothing to pay', { price: '0', money: '0.00' }, 'quantity', { money: '' }, { money: '0.00' }],
  ['a price', { price: '3', money: '3' }, 'quantity', { money: '' }, { money: '6.00' }],
  ['a hidden price', { price: '***', money: '***' }, 'quantity', { money: '***' }, {}],
  ['no rate', { rate: '', pieces: '7' }, 'quantity', { pieces: '7' }, {}],
  ['a rate of 0', { rate: '0.0000', pieces: '7' }, 'quantity', { pieces: '7' }, {}],
  [
    'pieces without a rate',
    { rate: '', pieces: '7', money: '5' },
    'pieces',
    { quantity: '1', money: '5' },
    {},
  ],
  [
    'pieces without a price',
    { pieces: '0.1', money: '5' },
    'pieces',
    { quantity: '', money: '5' },
    { quantity: '20' },
  ],
  ['the price', { price: '3', money: '3' }, 'price', { money: '' }, { money: '2.00' }],
  [
    'pieces beside a quantity that is missing',
    { rate: '0', quantity: '', pieces: '7', price: '3', money: '5' },
    'pieces',
    { quantity: '', money: '5' },
    {},
  ],
  ['the price before the quantity', { quantity: '', price: '3', money: '5' }, 'price', { money: '5' }, {}],
])('takes along what follows from an emptied figure only: %s', (_, row, key, emptied, anew) => {
  // A quantity of 1 makes the money of a line equal to its price. In the case with a price of 3
  // and a money of 3 the money therefore goes with the quantity, whereas 500 beside a price of 0
  // stays.
  const line = { rate: 10, quantity: '1', ...row }
  fillIn(line, { [key]: '' }, inPieces)
  expect(line, 'left empty').toMatchObject(emptied)
  fillIn(line, { [key]: '2' }, inPieces)
  // What `anew` does not name must still be as it was left empty. For the case with a price,
  // typing 2 gives 2 times 3, so the money comes back as 6.00.
  expect(line, 'typed anew').toMatchObject({ ...emptied, ...anew })

  // A fresh line is needed, since the first one has been changed twice by now. Selecting a figure
  // and typing over it skips the empty state, yet must end in the same line, which is why the
  // whole objects are compared.
  const typedOver = { rate: 10, quantity: '1', ...row }
  fillIn(typedOver, { [key]: '2' }, inPieces)
  expect(typedOver, 'typed over in one go').toEqual(line)
})

it('brings stored pieces in step that a line does not show, and gives none to goods without', () => {
  const pieces = ['1.00', '0.00', ''].map(pieces => {
    const line: Values = { rate: 10, quantity: '10', pieces }
    // The last argument tells which fields the line shows; pieces are left out. A stored 1.00
    // still becomes 4 / 10 = 0.40, but 0.00 and an empty text stay, as those goods have no pieces
    // to keep in step.
    fillIn(line, { quantity: '4' }, inPieces, field => field !== figures.pieces)
    return line.pieces
  })
  expect(pieces).toEqual(['0.40', '0.00', ''])
})

it('names a figure of the header that is no number', () => {
  // The message quotes the label and the text as typed, so the user can find the entry.
  expect(faultIn([money], {}, [{ money: '12元' }])).toMatchObject({ message: '金额“12元”不是数字' })
})

it('names the first record that lacks something, or the first thing that any of them lacks', () => {
  const checks = { quantity: '{place}数量', price: '{place}单价' }
  const records = [{ quantity: 1 }, { price: 1 }] as Values[]
  // Without `oneByOne` the first check is tried on all records before the second, and the quantity
  // is missing in record 2. With it, record 1 is checked completely first, and lacks its price.
  // `{place}` counts from 1.
  const found = [undefined, true].map(oneByOne => faultIn([], checks, records, { oneByOne })?.message)
  expect(found).toEqual(['2数量', '1单价'])
})

it.each([
  ['empty', '', '0'],
  ['below nought', '-3', '0'],
  ['more than there is', '10.5', '0'],
  ['whole', '007.', '7'],
  ['broken', '2.5', '2.50'],
])('puts a figure in order that is %s when its field is left', (_, pieces, expected) => {
  // The field may hold from nought up to the quantity, here 10. A figure outside that range falls
  // back to 0, not to the nearest bound: 10.5 gives 0. A whole figure loses its leading noughts
  // and bare point, and a broken one is filled up to two decimals.
  const field = inCents(fromNought(figures.pieces, quantity))
  const rules = [scaled[0]!]
  expect(whenLeft(rules, {}, field, { pieces, quantity: '10' })).toMatchObject({
    value: expected,
    following: rules,
  })
})

it.each([
  ['a decimal one', '0,125', '0,125', '0.125'],
  ['thousands', '12，000', '12,000', '12000'],
  ['thousands before a point', '2，375。5', '2,375.5', '2375.5'],
  ['one in a text', '1,5', '1,5', '1,5', typed('note', '备注')],
])(
  'reads a comma once its field is left, whether typed key by key or pasted: %s',
  (_, text, shows, is, field: Field = figures.price) => {
    // Both ways of entering run through the same checks: one character at a time, and the whole
    // text at once.
    for (const keys of [[...text], [text]]) {
      // Each key is added to what the field already shows, so `asTyped` has to cope with half a
      // figure. It may turn full-width marks into plain ones, but must leave the comma: at "0," or
      // "12," nobody can tell yet whether decimals or thousands follow.
      const typing = keys.reduce<string | number>((before, key) => asTyped(before + key, field, {}), '')
      expect([typing, whenLeft([], {}, field, { [field.key]: typing }).value]).toEqual([shows, is])
    }
  },
)

it('lets others follow from a figure as it has been typed, though fewer of its decimals are sent', () => {
  const line: Values = { rate: 1000 }
  fillIn(line, { pieces: '1.125' }, inPieces)
  // The quantity has been worked out from 1.125 already: 1.125 times 1000 is 1125. Were the rules
  // run again on the rounded 1.13, it would jump to 1130, so no rule may be left in `following`.
  const { value, following } = whenLeft(inPieces, {}, figures.pieces, line)
  fillIn(line, { pieces: value }, following)
  expect(sent([figures.pieces, quantity], line)).toEqual({ pieces: '1.13', quantity: '1125.0000' })
  expect(following, 'nothing is worked out twice').toEqual([])
})

it('tells a figure that is none, and works out only once a field is left where half a figure would mislead', async () => {
  const field = fromNought(figures.pieces)
  // A text that cannot be read as a figure is left alone when its field is left. Clearing it or
  // setting it to 0 would hide the entry from `faultIn`, which has to quote it.
  expect(whenLeft([], {}, field, { pieces: '3,5,1' }).value).toBe('3,5,1')
  expect(faultIn([field], {}, [{ pieces: '3,5,1' }])).toMatchObject({ message: '件数“3,5,1”不是数字' })

  loggedInPhone()
  const definition = { title: '', header: [quantity, rate, money], rules: [onLeaving(scaled[0]!)] }
  const { form, type, leave } = await openForm({ definition: { ...definition, saves: updates('/X/Update') } })
  // The values are assigned directly, which is why a money of 7 can stand beside a quantity of 100
  // until a rule runs.
  Object.assign(form.values, { quantity: '100', money: '7' })
  // On the way to 0.9 the rate reads 0, which this rule takes for no rate, so the money would show
  // 100.00 for a moment. Wrapped in `onLeaving`, the rule waits and then gives 100 times 0.9 =
  // 90.00.
  type('rate', '0.9')
  expect(form.values.money).toBe('7')
  leave('rate')
  expect(form.values.money).toBe('90.00')
})

it('sends nothing that a new line does not offer, and everything that a stored one holds', () => {
  // The flag is off in the row, so a new line sends the blank of `ifMissing` instead of the 5,
  // while a stored line sends the 5 it holds. The note keeps its outer blanks both times.
  const lot = { ...number('lot', ''), flag: 'IsBatchManage', ifMissing: ' ' as const }
  const row = { lot: '5', note: ' 两端 ', IsBatchManage: false }
  const told = (isNew: boolean) => sent([lot, carriedWords('note')], row, {}, isNew)
  expect([told(true), told(false)]).toEqual([
    { lot: ' ', note: ' 两端 ' },
    { lot: '5', note: ' 两端 ' },
  ])
})

it('sends what is worked out as a number, flags as a text, and what it only shows not at all', () => {
  const fields = [
    result('hours', productAnd(quantity, rate, price)),
    ...flagTexts(...carried('on', 'off')),
    ...unsent(list),
  ]
  // 5 times 2 plus 3 makes 13, sent as a number and not as a text. A ticked flag given as true
  // leaves as "1", one given as "0" stays "0", and the list price is absent from the result.
  const row = { quantity: '5', rate: 2, price: '3', on: true, off: '0', list: 9 }
  expect(sent(fields, row)).toEqual({ hours: 13, on: '1', off: '0' })
  expect(sent(fields, { quantity: '', rate: '' })).toMatchObject({ hours: 0 })
})

it('takes an empty figure for 0 where something is left over', () => {
  const values = { made: '10' }
  const field = (key: string) => ({ key, label: '' })
  const rules = [sets(field('good'), difference(field('made'), field('scrap')))]
  // 10 less 12 gives -2: a difference may fall below nought. Once the scrap is emptied it counts
  // as 0, so the result is 10 again and not empty, unlike the products above.
  fillIn(values, { scrap: '12' }, rules)
  expect(values).toMatchObject({ good: '-2' })
  fillIn(values, { scrap: '' }, rules)
  expect(values).toMatchObject({ good: '10' })
})

it.each([
  ['as people type it', number('figure', ''), '１，２００。5', '1200.5'],
  ['that the server knows as words', { ...shown('figure', ''), decimals: 2 }, '面议', '面议'],
])('sends a figure %s', (_, field, figure, expected) => {
  // Words such as 面议 go out untouched although the field has decimals; forcing them into a number
  // would lose what the server knows.
  expect(sent([field], { figure })).toEqual({ figure: expected })
})

/** Corrects a stored line; gives it as it is saved. */
async function corrected(line: object, checks: Checks, typed: Values) {
  loggedInPhone()
  // The header carries words in a number field. They must not hold up the save, since the user has
  // not touched them.
  const server = serve({
    '/X/getOne': { code: 200, data: { MainTable: [{ staff: '50人以上' }], SubTable: [line] } },
    '/X/Update': { code: 200 },
  })
  const lines = { title: '', fields: [quantity, price, money], rules: inPieces, checks }
  const about = { title: '', header: [number('staff', '员工人数')] }
  const opened = await openForm({
    definition: { ...about, corrects: '/X/getOne', lines, saves: updates('/X/Update') },
  })
  // Entries go in one after another through the fields of the first line, so the rules run as they
  // do for a user.
  for (const [key, value] of Object.entries(typed)) opened.line(0).enter(key, String(value))
  await opened.form.insert()
  return linesOf(server.bodies('/X/Update').at(-1))
}

it.each<[string, object, Checks, Values, object]>([
  [
    'hidden prices as they came, whatever else is corrected',
    { quantity: 2, price: '***', money: '***' },
    { price: notZero() },
    { quantity: '5' },
    { quantity: '5.0000', price: '***', money: '***' },
  ],
  [
    'what follows from a hidden price hidden, too',
    { quantity: 2, price: '***', money: '' },
    {},
    { quantity: '5' },
    { quantity: '5.0000', price: '***', money: '***' },
  ],
  [
    'a price that has been taken out as none, and its money',
    { quantity: 2, price: '3.0000', money: '6.00' },
    {},
    { price: '' },
    { quantity: '2.0000', price: '0.0000', money: '0.00' },
  ],
  [
    'words in the place of a figure as they came',
    { quantity: 2, price: '面议', money: '5.00' },
    {},
    { quantity: '5' },
    { quantity: '5.0000', price: '面议', money: '5.00' },
  ],
  [
    'figures that were never stored as a new line does',
    { quantity: 2, price: null },
    {},
    { quantity: '5' },
    { quantity: '5.0000', price: '0.0000', money: '0.00' },
  ],
])('sends of a stored line %s', async (_, line, checks, typed, expected) => {
  // The line is compared whole and must be the only one sent, so a figure that the correction
  // changed by accident would show. Hidden prices pass even a check against nought, and a price
  // that is emptied or was never stored goes out as 0.0000 with a money of 0.00.
  expect(await corrected(line, checks, typed)).toEqual([expected])
})

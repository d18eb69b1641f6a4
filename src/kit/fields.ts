import type { LookupName } from '../lib/lookups'
import type { PickerName } from '../lib/pickers'
import type { Bringer, Editor, Field, Formula } from './definitions/field'
import { total } from './form/rules'

/** Companies and business units go by id, everything else by code. */
const ID_STEMS = ['Company', 'BusinessType'] as const
type Code<Stem extends string> = Stem extends (typeof ID_STEMS)[number] ? `${Stem}ID` : `${Stem}Code`
const codeKey = <Stem extends string>(stem: Stem) =>
  (stem + ((ID_STEMS as readonly string[]).includes(stem) ? 'ID' : 'Code')) as Code<Stem>

// --- what the user fills -----------------------------------------------------------------------------

export const typed = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'text' },
})

/** A code that a hand types, or a scanner. */
export const barcode = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'text', scanned: true },
})

/** A code that is typed, or brought by the button beside it. */
export const typedOr = <Key extends string>(key: Key, label: string, brought: Bringer): Field<Key> => ({
  key,
  label,
  editor: { by: 'text', scanned: true, brought },
})

export const number = <Key extends string>(key: Key, label: string, decimals?: number): Field<Key> => ({
  key,
  label,
  editor: { by: 'number' },
  decimals,
})

/** A small whole number, with a button for one less and one for one more. */
export const stepped = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'number', steps: true },
})

export const dated = <Key extends string>(key: Key, label: string, empty?: 'never empty'): Field<Key> => ({
  key,
  label,
  editor: { by: 'date', neverEmpty: !!empty },
})

/** `title` stands above what is being written. */
export const remark = <Key extends string>(key: Key, label: string, title?: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'remark', title },
})

/** A switch, sent as the number 1 or 0. */
export const toggled = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'switch' },
  ifEmpty: 0,
})

const chosen = <Stem extends string>(stem: Stem, label: string, editor: Editor): Field<Code<Stem>> => ({
  key: codeKey(stem),
  name: stem + 'Name',
  label,
  editor,
})

/** `<stem>Code` and `<stem>Name`, from the picker page. */
export const picked = <Stem extends string>(
  stem: Stem,
  label: string,
  picker: PickerName,
  extras?: Record<string, string>,
) => chosen(stem, label, { by: 'picker', picker, extras })

/** `<stem>Code` and `<stem>Name`, from the generic picker page of `entity`. */
export const fromMaster = <Stem extends string>(stem: Stem, label: string, entity: string = stem) =>
  chosen(stem, label, { by: 'master', entity })

/** `<stem>Code` and `<stem>Name`, from a short list; `given` is a bill kind, or the fields it depends on. */
export const looked = <Stem extends string>(
  stem: Stem,
  label: string,
  lookup: LookupName,
  given?: string | readonly string[],
) => chosen(stem, label, { by: 'lookup', lookup, given })

/** `<stem>Code` and `<stem>Name`, from the generic picker page of what belongs to the field `on`. */
export const dependent = <Stem extends string>(
  stem: Stem,
  label: string,
  on: string,
  entity: string = stem,
) => chosen(stem, label, { by: 'master', entity, on })

// --- what the bill knows -----------------------------------------------------------------------------

/** Shown, never changed by the user. */
export const shown = <Key extends string>(key: Key, label: string, name?: string): Field<Key> => ({
  key,
  label,
  name,
})

/** Sent back as it came, without being shown. */
export const carried = <const Keys extends readonly string[]>(...keys: Keys) =>
  keys.map(key => ({ key, label: '' })) as { -readonly [Place in keyof Keys]: Field<Keys[Place]> }

/** Words that are sent back letter by letter. */
export const carriedWords = <Key extends string>(key: Key): Field<Key> => ({ key, label: '', worded: true })

export const constant = <Key extends string>(key: Key, always: string | number): Field<Key> => ({
  key,
  label: '',
  always,
})

export const ofHeader = (key: string): Field => ({ key, label: '', ofHeader: key })

/** The header's value, unless the line has one of its own. */
export const ownOrOfHeader = (key: string): Field => ({ ...ofHeader(key), ownFirst: true })

/** The value of another field, under a second name. */
export const sameAs = (key: string, { key: from, decimals }: Pick<Field, 'key' | 'decimals'>): Field => ({
  key,
  label: '',
  from,
  decimals,
})

/** A figure that is the same as another field's at first, and again once that has changed. */
export const follower = (key: string, follows: Field): Field => ({
  key,
  label: '',
  follows,
  decimals: follows.decimals,
})

/** A figure that is worked out when it is sent, as a number. */
export const result = (key: string, formula: Formula): Field => ({ key, label: '', result: formula })

// --- how fields stand together -----------------------------------------------------------------------

const grouped =
  (group: string, folded?: boolean) =>
  <const Of extends readonly Field[]>(...fields: Of): Of[number][] =>
    fields.map(field => ({ ...field, group, folded }))

/** Fields under a heading of their own: under('付款')(settlement, account). */
export const under = (heading: string) => grouped(heading)

/** Fields that a tap on their heading brings out. */
export const folded = (heading: string) => grouped(heading, true)

/** Fields that are offered once another is filled. */
export const after =
  ({ key }: Field) =>
  <const Of extends readonly Field[]>(...fields: Of): Of[number][] =>
    fields.map(field => ({ ...field, after: key }))

const tied =
  (ifAnother?: Field['ifAnother']) =>
  (...owners: readonly Pick<Field, 'key'>[]) =>
  <const Of extends readonly Field[]>(...fields: Of) =>
    fields.map(field => ({ ...field, belongsTo: owners.map(({ key }) => key), ifAnother })) as {
      -readonly [Place in keyof Of]: Of[Place]
    }

/** Fields that tell of whoever stands in another one: belongingTo(customer)(address, telephone). */
export const belongingTo = tied()

/** Fields that stay when another is chosen, to be looked at: outlasting(team)(worker). */
export const outlasting = tied('stays')

/** Fields that mostly name the same as another one: mostly(customer)(payer). */
export const mostly = tied('same')

/** `others` are sent among some fields, right before the one with this key. */
export const sentBefore = <const Of extends readonly Field[], const Others extends readonly Field[]>(
  key: Of[number]['key'],
  others: Others,
  fields: Of,
): (Of[number] | Others[number])[] =>
  fields.flatMap(field => (field.key === key ? [...others, field] : [field]))

/** Fields that a bill calls otherwise than most of its kind, by their keys. */
export const calling = <const Of extends readonly Field[]>(names: Record<string, string>, fields: Of) =>
  fields.map(field => ({ ...field, label: names[field.key] ?? field.label })) as Of[number][]

/** Fields that the form knows and shows, but does not send. */
export const unsent = <Key extends string>(...fields: Field<Key>[]): Field<Key>[] =>
  fields.map(field => ({ ...field, unsent: true }))

/** Flags that are sent as the text "1" or "0". */
export const flagTexts = <Key extends string>(...fields: Field<Key>[]): Field<Key>[] =>
  fields.map(field => ({ ...field, flagText: true }))

/** Choices of a header that are sent with their names. */
export const withNames = <const Of extends readonly Field[]>(...fields: Of) =>
  fields.flatMap(field => (field.name ? [field, { key: field.name, label: '' }] : [field])) as Of[number][]

/** A code of the header that stands and goes without the blanks with which servers pad it. */
export const trimmed = <Key extends string>(field: Field<Key>): Field<Key> => ({ ...field, trimmed: true })

/** Fields that are marked as to be filled, though a save does without them. */
export const starred = <const Of extends readonly Field[]>(...fields: Of): Of[number][] =>
  fields.map(field => ({ ...field, starred: true }))

/** What a stored record has of it stays; only one that lacks it is given some. */
export const onceGiven = <Key extends string>(field: Field<Key>): Field<Key> => ({ ...field, stays: true })

/** A figure between 0 and another one, or above 0 at least: what lies outside becomes 0. */
export const fromNought = <Key extends string>(field: Field<Key>, upTo?: Field): Field<Key> => ({
  ...field,
  range: { upTo: upTo?.key },
})

/** A figure that has two decimals, or none when it is whole. */
export const inCents = <Key extends string>(field: Field<Key>): Field<Key> => ({ ...field, cents: true })

/** Figures that are sent with so many decimals. */
export const withDecimals = (decimals: number, ...fields: Field[]): Field[] =>
  fields.map(field => ({ ...field, decimals }))

/** Of these every new record says the same, be it a word or a figure; stored ones keep what they have. */
export const ifNew = (same: string | number, ...keys: string[]): Field[] =>
  keys.map(key => ({
    // A figure goes as a number, as it does from a new record.
    ...(same === 0 ? result(key, total({ key, label: '' })) : { key, label: '', ifEmpty: same }),
    ifNew: same,
  }))

/** Fields for which a record that lacks them sends one blank. */
export const orBlank = (...fields: Field[]): Field[] => fields.map(field => ({ ...field, ifMissing: ' ' }))

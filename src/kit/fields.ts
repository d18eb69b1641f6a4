import type { LookupName } from '../lib/lookups'
import type { PickerName } from '../lib/pickers'

/** What a form or a filter holds: sent values and shown names alike, by their keys. */
export type Values = Record<string, string | number>

/** How the user fills a field. A field has one way only. */
export type Editor =
  | { by: 'text' | 'number' | 'remark' | 'switch' }
  /** A day that is `fixed` can be replaced, not emptied. */
  | { by: 'date'; fixed?: boolean }
  /** A short list that drops up. `given` narrows it: a bill kind, or the field whose value it depends on. */
  | { by: 'lookup'; lookup: LookupName; given?: string | { field: string } }
  /**
   * A picker page of its own; `extras` names the fields that it needs to know. What takes the name of the
   * choice may also be typed.
   */
  | { by: 'picker'; picker: PickerName; extras?: Record<string, string>; takes?: 'name' }
  /** The generic picker page of a kind of master data. */
  | { by: 'master'; entity: string }

/** What must stand in other fields first, with what is said where it doesn't. */
export type Needs = Record<string, string>

/** A field of a bill's header or of its lines, in the order in which they are sent. */
export interface Field<Key extends string = string> {
  /** The key under which the value is sent. */
  key: Key
  label: string
  /** The field that shows the name of what was chosen. */
  name?: string
  /** None: shown only. */
  editor?: Editor
  needs?: Needs
  /** The heading under which it stands, and whether that has to be opened first. */
  group?: string
  folded?: boolean
  /** Without this flag the field is not offered; its value is kept all the same. */
  flag?: string
  /** The flag is the bill's, not the line's. */
  flagOfHeader?: true

  // What is sent for it, where that is not its value as it stands.

  always?: string | number
  /** The bill's header holds the value. */
  ofHeader?: string
  /** The value stands under another name. */
  from?: string
  /** Figures have this many decimals. */
  decimals?: number
  ifEmpty?: string | number
  /** The record has no such field; null leaves the key out. */
  ifMissing?: ' ' | null
}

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

export const number = <Key extends string>(key: Key, label: string, decimals?: number): Field<Key> => ({
  key,
  label,
  editor: { by: 'number' },
  decimals,
})

export const dated = <Key extends string>(key: Key, label: string, empty?: 'never empty'): Field<Key> => ({
  key,
  label,
  editor: { by: 'date', fixed: !!empty },
})

export const remark = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'remark' },
})

/** A switch, sent as the number 1 or 0. */
export const toggled = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'switch' },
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

/** `<stem>Code` and `<stem>Name`, from a short list. */
export const looked = <Stem extends string>(
  stem: Stem,
  label: string,
  lookup: LookupName,
  given?: string | { field: string },
) => chosen(stem, label, { by: 'lookup', lookup, given })

// --- what the bill knows -----------------------------------------------------------------------------

/** Shown, never changed by the user. */
export const shown = <Key extends string>(key: Key, label: string, name?: string): Field<Key> => ({
  key,
  label,
  name,
})

/** Sent back as it came, without being shown. */
export const carried = <Key extends string>(...keys: Key[]): Field<Key>[] =>
  keys.map(key => ({ key, label: '' }))

export const constant = <Key extends string>(key: Key, always: string | number): Field<Key> => ({
  key,
  label: '',
  always,
})

export const ofHeader = (key: string): Field => ({ key, label: '', ofHeader: key })

/** The value of another field, under a second name. */
export const sameAs = (key: string, { key: from, decimals }: Pick<Field, 'key' | 'decimals'>): Field => ({
  key,
  label: '',
  from,
  decimals,
})

// --- how fields stand together -----------------------------------------------------------------------

const under =
  (group: string, folded?: boolean) =>
  <const Of extends readonly Field[]>(...fields: Of): Of[number][] =>
    fields.map(field => ({ ...field, group, folded }))

/** Fields under a heading of their own: section('付款')(settlement, account). */
export const section = (heading: string) => under(heading)

/** Fields that a tap on their heading brings out. */
export const folded = (heading: string) => under(heading, true)

/** Figures that are sent with so many decimals. */
export const withDecimals = (decimals: number, ...fields: Field[]): Field[] =>
  fields.map(field => ({ ...field, decimals }))

/** Fields for which a record that lacks them sends one blank. */
export const orBlank = (...fields: Field[]): Field[] => fields.map(field => ({ ...field, ifMissing: ' ' }))

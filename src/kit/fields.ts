import type { LookupName } from '../lib/lookups'
import type { PickerName } from '../lib/pickers'

/** What a form or a filter holds: sent values and shown names alike, by their keys. */
export type Values = Record<string, string | number>

/** How the user fills a field. A field has one way only. */
export type Editor =
  | { by: 'text' | 'number' | 'date' | 'remark' | 'switch' }
  /** A short list that drops up. `given` narrows it: a bill kind, or the field whose value it depends on. */
  | { by: 'lookup'; lookup: LookupName; given?: string | { field: string } }
  /**
   * A picker page of its own; `extras` names the fields that it needs to know. What takes the name of the
   * choice may also be typed.
   */
  | { by: 'picker'; picker: PickerName; extras?: Record<string, string>; takes?: 'name' }
  /** The generic picker page of a kind of master data. */
  | { by: 'filter'; entity: string }

export interface Field<Key extends string = string> {
  /** The key under which the value is sent. */
  key: Key
  label: string
  /** The field that shows the name of what was chosen. */
  name?: string
  /** None: shown only. */
  editor?: Editor
  /** Stands in a group that opens on a tap. */
  group?: string
}

/** Companies and business units go by id, everything else by code. */
const ID_STEMS = ['Company', 'BusinessType'] as const
type Code<Stem extends string> = Stem extends (typeof ID_STEMS)[number] ? `${Stem}ID` : `${Stem}Code`
const codeKey = <Stem extends string>(stem: Stem) =>
  (stem + ((ID_STEMS as readonly string[]).includes(stem) ? 'ID' : 'Code')) as Code<Stem>

export const typed = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'text' },
})

export const number = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'number' },
})

export const dated = <Key extends string>(key: Key, label: string): Field<Key> => ({
  key,
  label,
  editor: { by: 'date' },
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
export const filtered = <Stem extends string>(stem: Stem, label: string, entity: string = stem) =>
  chosen(stem, label, { by: 'filter', entity })

/** `<stem>Code` and `<stem>Name`, from a short list. */
export const looked = <Stem extends string>(
  stem: Stem,
  label: string,
  lookup: LookupName,
  given?: string | { field: string },
) => chosen(stem, label, { by: 'lookup', lookup, given })

/** Shown, never changed by the user. */
export const shown = <Key extends string>(key: Key, label: string, name?: string): Field<Key> => ({
  key,
  label,
  name,
})

/** Sent back as it came, without being shown. */
export const carried = <Key extends string>(...keys: Key[]): Field<Key>[] =>
  keys.map(key => ({ key, label: '' }))

export const grouped = <const Of extends readonly Field[]>(group: string, ...fields: Of): Of[number][] =>
  fields.map(field => ({ ...field, group }))

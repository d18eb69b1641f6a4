import type { Choice, LookupName } from '../../lib/lookups'
import type { Amount } from '../../lib/numbers'
import type { PickerName } from '../../lib/pickers'
import type { PageWindow } from '../../lib/windows'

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
  /** Not offered before this field is filled. */
  after?: string
  /** Filled in where a stored record has none of it, and not changed afterwards. */
  stays?: true
  /** Marked as one to be filled, though a save does without it. */
  starred?: true
  /** Left out where another field says the same. */
  repeats?: true
  /** Where it is only read, it is left out while it is 0: nobody was asked for it, or it is not kept. */
  ifAny?: true
  /** Not to be changed while another field has this code. */
  fixedBy?: readonly [key: string, code: string]
  /** Of no matter unless another field has this code. */
  onlyBy?: readonly [key: string, code: string]
  /** It tells of whoever stands in these fields of its record or of the header. */
  belongsTo?: readonly string[]
  /** Another one leaves it as it is, or is named in it, too, if the former one was; else it is emptied. */
  ifAnother?: 'stays' | 'same'

  // How a figure stands, where that is not as it has been typed.

  /** Never below 0, nor above the field `upTo`: what is becomes 0. */
  range?: { upTo?: string }
  /** A whole figure has no decimals, any other two. */
  cents?: true

  // What is sent for it, where that is not its value as it stands. Where a field has several of these, the first counts.

  /** Nothing: it is shown, or others depend on it. */
  unsent?: true
  always?: string | number
  /** What a line that somebody puts on the bill by hand always says of it. */
  ifByHand?: string | number
  /** The same of any new record, while a stored one keeps what it has. */
  ifNew?: string | number
  /** The bill's header holds the value. */
  ofHeader?: string
  /** A line may have another of its own. */
  ownFirst?: true
  /** A new record says the same as this field; a stored one keeps what it has while that has not changed. */
  follows?: Field
  /** The value stands under another name. */
  from?: string

  // And how that value goes.

  /** Whatever came for it, be it a text or a number; nothing where nothing came. */
  asItCame?: true
  /** A flag goes as a text, "1" or "0". */
  flagText?: true
  /** Worked out of other fields, as a number. */
  result?: Formula
  ifEmpty?: string | number
  /** The record has no such field, and gets none by following another; null leaves the key out. */
  ifMissing?: '' | ' ' | null
  /** Figures have this many decimals. */
  decimals?: number
  /** Without blanks around it, as the codes of lines always go. */
  trimmed?: true
  /** Words, which keep their blanks; what the user can't change is taken for a code otherwise. */
  worded?: true
}

/** How the user fills a field. A field has one way only. */
export type Editor =
  /** A switch that is `fixed` shows what is stored. */
  | { by: 'switch'; fixed?: true }
  /** A long text, written in a dialog with this title. */
  | { by: 'remark'; title?: string }
  /** What is `scanned` may be typed by a scanner, too. */
  | { by: 'text'; scanned?: true; brought?: Bringer }
  /** With `steps` it can be tapped up and down. */
  | { by: 'number'; steps?: true }
  | { by: 'date'; neverEmpty?: boolean }
  /** A short list that drops up. `given` narrows it: a bill kind, or the fields on whose values it depends. */
  | { by: 'lookup'; lookup: LookupName; given?: string | readonly string[] }
  /**
   * A picker page of its own; `extras` names the fields that it needs to know. What takes the name of the
   * choice, not its code, may also be `typed`.
   */
  | { by: 'picker'; picker: PickerName; extras?: Record<string, string>; takes?: 'name'; typed?: true }
  /** The generic picker page of a kind of master data, or of those that belong to the value of the field `on`. */
  | { by: 'master'; entity: string; on?: string }
  /** A choice that the business offers in a way of its own. */
  | { by: 'own'; chooses(window: PageWindow): Promise<Choice | undefined> }

/** A button beside a field that brings its text, where that need not be typed. */
export interface Bringer {
  label: string
  /** Undefined: the field stays as it is. */
  text(window: PageWindow): Promise<string | undefined>
}

/** What must stand in other fields first, with what is said where it doesn't. */
export type Needs = Record<string, string>

/** What a form or a filter holds: sent values and shown names alike, by their keys. */
export type Values = Record<string, string | number>

/** A figure that others make up. */
export interface Formula {
  of: readonly string[]
  /** The result; empty where it has lost its ground, undefined where the one that stands there `now` stays. */
  result(operands: readonly Operand[], now?: Amount): string | undefined
}

export interface Operand {
  value: Amount
  /** It has just changed. */
  changed: boolean
  /** What stood there before it was typed. */
  was?: Amount
}

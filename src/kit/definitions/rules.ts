import type { Amount } from '../../lib/numbers'
import type { Row } from '../../lib/server'
import type { Field, Formula } from './field'

/** Fills a field whenever one of the fields has changed that make it up. */
export interface Rule {
  fills: Field
  by: Formula
  /** Further fields that set it off. */
  also: readonly string[]
  /** Only once the field has been left: what follows from half a figure would stay. */
  onLeaving?: true
}

/** What a value must not be. */
export interface Check {
  fails: (value: Amount, record: Row) => boolean
  /** `{place}` stands for the line's number, `{label}` for the field's label, other names for the record's fields. */
  message: string
  /** Asked when the field is left, too, or then only; nothing follows from its value before. */
  onLeaving?: true | 'only'
  /** What is refused is taken out again. */
  empties?: true
}

/** What is asked before a save, in this order: a text is said of an empty field. */
export type Checks<Key extends string = string> = {
  readonly [key in Key]?: string | Check | readonly (string | Check)[]
}

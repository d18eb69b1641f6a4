import { plainNumber } from '../lib/numbers'
import { isOn, textOf } from '../lib/server'
import type { Editor, Field } from './definitions/field'

/** What one way of filling a field means for the screen and for what is sent. */
interface Way {
  control: 'input' | 'switch' | 'button'
  /** A line shows figures first, then what is chosen, then what is written. */
  rank: 0 | 1 | 2
  /** The value as it is kept and sent, where that is not its text. */
  value?: (value: unknown) => string | number
}

const chosen: Way = { control: 'button', rank: 1 }

const ways: Record<Editor['by'], Way> = {
  number: { control: 'input', rank: 0, value: value => plainNumber(textOf(value)) ?? textOf(value) },
  text: { control: 'input', rank: 2 },
  remark: { control: 'button', rank: 2 },
  date: chosen,
  lookup: chosen,
  picker: chosen,
  master: chosen,
  dependent: chosen,
  goods: chosen,
  switch: { control: 'switch', rank: 1, value: value => Number(isOn(value)) },
}

/** None where the user fills nothing in. */
export function controlOf({ editor }: Field): Way['control'] | undefined {
  if (!editor) return undefined
  return editor.by === 'picker' && editor.typed ? 'input' : ways[editor.by].control
}

const rank = ({ editor }: Field) => (editor ? ways[editor.by].rank : 0)

/** Whether the user may fill the field with words, or with a code of any length. */
export const isWritten = (field: Field) =>
  rank(field) === 2 || (rank(field) === 1 && controlOf(field) === 'input')

/** What the user fills in of a line, in the order in which it is worked through. */
export const fillable = (fields: readonly Field[]) =>
  fields.filter(field => field.editor).sort((one, other) => rank(one) - rank(other))

/** A value as the field keeps and sends it. */
export const valueOf = ({ editor, asItCame }: Field, value: unknown): string | number =>
  asItCame ? (value as string | number) : ((editor && ways[editor.by].value?.(value)) ?? textOf(value))

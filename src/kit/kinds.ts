import { chooseDate, NONE } from '../lib/choose'
import { lookups, type Choice } from '../lib/lookups'
import { plainNumber } from '../lib/numbers'
import { pick, pickers, type Picker } from '../lib/pickers'
import { codeOf, isOn, textOf, type Row } from '../lib/server'
import { prompt } from '../lib/tips'
import type { PageWindow } from '../lib/windows'
import type { Editor, Field, Values } from './definitions/field'

/** What a tap on a field finds there. */
interface Tapped {
  window: PageWindow
  field: Field
  text: string
  /** What stands in the fields on which it may depend. */
  values: Values
  /** The first and the last year in which a day can be chosen. */
  years?: [number, number]
  /** Something has been chosen before, and can be taken out. */
  clears?: boolean
  /** Drops up the field's short list. */
  fromList(): Promise<Choice | undefined>
}

/** A kind of field: all that differs from one way of filling to the other. */
interface Kind<Way> {
  control: 'input' | 'switch' | 'button'
  /** Figures have a keyboard of their own. A line shows them first, then what is chosen, then what is written. */
  holds: 'figure' | 'choice' | 'words'
  /** The value as it is kept and sent, where that is not its text. */
  value?(value: unknown): string | number
  /** What a tap opens; gives what the user has written or chosen there. */
  opens?(way: Way, tapped: Tapped): Promise<string | Choice | undefined> | undefined
}

const chosen = { control: 'button', holds: 'choice' } as const

const kinds: { [By in Editor['by']]: Kind<Extract<Editor, { by: By }>> } = {
  number: {
    control: 'input',
    holds: 'figure',
    value: value => plainNumber(textOf(value)) ?? textOf(value),
  },
  text: {
    control: 'input',
    holds: 'words',
    opens: ({ brought }, { window }) => brought?.text(window),
  },
  remark: {
    control: 'button',
    holds: 'words',
    opens: ({ title = '备注' }, { text }) => prompt(title, text),
  },
  switch: {
    control: 'switch',
    holds: 'choice',
    value: value => Number(isOn(value)),
  },
  date: {
    ...chosen,
    opens: ({ neverEmpty }, { window, field, text, years }) =>
      chooseDate(window, field.label, text, { years, neverEmpty }),
  },
  lookup: {
    ...chosen,
    opens: (_, { fromList }) => fromList(),
  },
  picker: {
    ...chosen,
    async opens({ picker, extras = {}, takes }, { window, field, values, clears }) {
      const known = Object.entries(extras).map(([extra, from]) => [extra, values[from] ?? ''])
      const choice = await pick(window, picker, { title: field.label, clears, ...Object.fromEntries(known) })
      return choice && takes && choice !== NONE ? { ...choice, code: choice.name } : choice
    },
  },
  master: {
    ...chosen,
    opens: ({ entity, on }, { window, field: { key, label }, values, clears }) =>
      pick(window, on ? 'ReferRely' : 'ReferFilter', {
        id: key.replace(/Code$/, ''),
        title: label,
        clears,
        urlName: entity,
        ...(on && { RelyInfo: codeOf(values[on]) }),
      }),
  },
  own: {
    ...chosen,
    opens: ({ chooses }, { window }) => chooses(window),
  },
}

/** How a field stands on the screen. */
interface Look {
  /** None where the user fills nothing in. */
  control?: Kind<Editor>['control']
  inputmode?: 'decimal' | 'text'
  /** Stands in place of what has not been filled in. */
  hint?: string
  /** Words need room. */
  written?: boolean
  /** A figure can be tapped up and down. */
  steps?: boolean
  /** What is typed can be chosen, too. */
  choosable?: boolean
}

export function lookOf({ editor }: Field): Look {
  if (!editor) return {}
  const { control, holds } = kinds[editor.by]
  const choosable = 'typed' in editor && editor.typed
  return {
    control: choosable ? 'input' : control,
    inputmode: holds === 'figure' ? 'decimal' : 'text',
    hint: holds === 'choice' ? '请选择' : '请输入',
    written: holds === 'words',
    steps: 'steps' in editor && editor.steps,
    choosable,
  }
}

const holds = ({ editor }: Field) => editor && kinds[editor.by].holds

export const isFigure = (field: Field) => holds(field) === 'figure'

/** What the user fills in of a line, in the order in which it is worked through. */
export const fillable = (fields: readonly Field[]) =>
  (['figure', 'choice', 'words'] as const).flatMap(kind => fields.filter(field => holds(field) === kind))

/** A value as the field keeps and sends it. */
export const valueOf = ({ editor, asItCame }: Field, value: unknown): string | number =>
  asItCame ? (value as string | number) : ((editor && kinds[editor.by].value?.(value)) ?? textOf(value))

/** What tells of a field: the name of what was chosen, or its code where that came alone. Blanks are nothing. */
export const textIn = ({ key, name = key }: Field, values: Row) =>
  [name, key].map(each => textOf(values[each])).find(text => text.trim()) ?? ''

/** The fields that a choice brings along. */
export function broughtBy({ editor }: Pick<Field, 'editor'>): readonly string[] {
  if (editor?.by === 'lookup') return lookups[editor.lookup].also ?? []
  return (editor?.by === 'picker' && (pickers[editor.picker] as Picker).also) || []
}

const nothingFor = ({ key, name = key, editor }: Field): Values =>
  Object.fromEntries([key, name, ...broughtBy({ editor })].map(each => [each, '']))

/** Opens what a tap on a field does; gives what has been chosen for it, and for what comes with it. */
export async function opened(tapped: Tapped): Promise<Values | undefined> {
  const { editor, key, name } = tapped.field
  const chosen = editor && (await (kinds[editor.by] as Kind<Editor>).opens?.(editor, tapped))
  if (chosen === undefined) return undefined
  if (chosen === NONE) return nothingFor(tapped.field)
  if (typeof chosen === 'string') return { [key]: chosen }
  return { [key]: chosen.code, ...(name && { [name]: chosen.name }), ...(chosen.also as Values) }
}

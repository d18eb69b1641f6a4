import { askedOnSaving } from './checks'
import type { Field } from '../definitions/field'
import type { Checks } from '../definitions/rules'
import type { TableDefinition } from '../definitions/table'
import { broughtBy, fillable, lookOf } from '../kinds'

/** Fields that stand together under a heading. */
export interface Group {
  heading: string
  folded: boolean
  fields: Field[]
}

/** What must be filled, as the user is told by a star: a save without it is refused, or it should not be missing. */
export const isRequired = ({ key, editor, starred }: Field, checks: Checks) =>
  !!starred ||
  askedOnSaving(checks, key).some(({ fails }) => fails('', {})) ||
  (editor?.by === 'date' && !!editor.neverEmpty)

const isRemark = ({ editor }: Field) => editor?.by === 'remark'

const keyOf = ({ key }: Field) => key
const inOrder = (fields: readonly Field[], first: readonly string[] = []) => {
  const inFront = first.flatMap(key => fields.filter(field => field.key === key))
  return [...new Set([...inFront, ...fields])]
}

/** What a choice brings along, such as the company of a business unit, appears below it: nothing gives way to it. */
function belowChoices(fields: readonly Field[]) {
  const below = (choice: Field) =>
    fields.filter(({ key, editor }) => !editor && broughtBy(choice).includes(key))
  const brought = new Set(fields.flatMap(below))
  return new Set(fields.flatMap(field => (brought.has(field) ? [] : [field, ...below(field)])))
}

/**
 * The header as it stands on the screen, from the fields `first` on. What must be filled is never folded away; a
 * remark comes last.
 */
export function groupsOf(
  header: readonly Field[],
  checks: Checks,
  first?: readonly string[],
  last?: string,
): Group[] {
  const groups = new Map<string, Group>([['', { heading: '', folded: false, fields: [] }]])
  const shown = [...belowChoices(inOrder(header, first).filter(({ label }) => label))]
  for (const field of [...shown.filter(field => !isRemark(field)), ...shown.filter(isRemark)]) {
    const heading = (field.folded && isRequired(field, checks) ? '' : field.group) ?? ''
    const group = groups.get(heading) ?? { heading, folded: !!field.folded || heading === last, fields: [] }
    groups.set(heading, group)
    group.fields.push(field)
  }
  return [...groups.values()].filter(({ fields }) => fields.length)
}

/** The fields that the user fills in a line, with what is the same on every line. */
export function cellsOf(table: TableDefinition) {
  const first = (table.first ?? []).map(keyOf)
  /** What a save asks for comes next, and last what is folded away. */
  const rankOf = ({ field, required }: { field: Field; required: boolean }) =>
    first.includes(field.key) ? 0 : required ? 1 : field.folded ? 3 : 2
  return fillable(inOrder(table.fields, first))
    .map(field => {
      const look = lookOf(field)
      // Words and codes need room, and so do buttons beside them.
      const wide = !!(look.written || look.choosable || look.steps)
      return { field, ...look, wide, required: isRequired(field, table.checks ?? {}) }
    })
    .sort((one, other) => rankOf(one) - rankOf(other))
}

export type LineCell = ReturnType<typeof cellsOf>[number]

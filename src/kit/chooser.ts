import { afterDrawing } from '../lib/drawing'
import { choose, chooseDate } from '../lib/choose'
import { askLookup, type Choice, type LookupName } from '../lib/lookups'
import { pick } from '../lib/pickers'
import { NoAnswer, tell } from '../lib/server'
import { prompt, toast } from '../lib/tips'
import type { PageWindow } from '../lib/windows'
import type { Field, Values } from './fields'

/**
 * Fills fields the way each is filled. The short lists are asked once, when the page starts. `years` are the
 * first and the last one in which a day can be chosen.
 */
export function chooser(window: PageWindow, years?: [number, number]) {
  const lists = new Map<string, Promise<Choice[]>>()

  /** A list that never came, or came empty, is asked again at the next tap. */
  function choices(lookup: LookupName, given = '') {
    const key = `${lookup} ${given}`
    const list = lists.get(key) ?? askLookup(lookup, given || undefined)
    lists.set(key, list)
    list.then(
      rows => rows.length || lists.delete(key),
      () => lists.delete(key),
    )
    return list
  }

  const givenTo = (given: string | { field: string } | undefined, values: Values) =>
    typeof given === 'object' ? String(values[given.field] ?? '') : given

  async function chosen(field: Field, values: Values): Promise<Choice | undefined> {
    const { editor } = field
    if (editor?.by === 'picker') {
      const extras = Object.entries(editor.extras ?? {}).map(([extra, from]) => [extra, values[from] ?? ''])
      return pick(window, editor.picker, Object.fromEntries(extras))
    }
    if (editor?.by === 'filter') {
      const extras = { id: field.key.replace(/Code$/, ''), title: field.label, urlName: editor.entity }
      return pick(window, 'ReferFilter', extras)
    }
    if (editor?.by !== 'lookup') return undefined
    const list = await choices(editor.lookup, givenTo(editor.given, values))
    if (list.length) return choose(window, field.label, list)
    toast('暂无数据!')
  }

  return {
    choices,

    /** Asks for the lists that do not depend on another field, `atOnce` or when the page has been drawn. */
    prepare(fields: readonly Field[], atOnce = false) {
      const ask = () => {
        for (const { editor } of fields)
          if (editor?.by === 'lookup' && typeof editor.given !== 'object')
            choices(editor.lookup, editor.given).catch((failure: unknown) => {
              if (!(failure instanceof NoAnswer)) throw failure
            })
      }
      if (atOnce) ask()
      else afterDrawing(ask)
    },

    /** Lets the user fill a field; true when its value has changed. What it depends on may stand `around` it. */
    async fill(field: Field, values: Values, around: Values = values): Promise<boolean> {
      const before = values[field.key]
      try {
        if (field.editor?.by === 'remark')
          values[field.key] = (await prompt('备注', String(before ?? ''))) ?? before ?? ''
        else if (field.editor?.by === 'date')
          values[field.key] =
            (await chooseDate(window, field.label, String(before ?? ''), years)) ?? before ?? ''
        else {
          const choice = await chosen(field, around)
          if (!choice) return false
          const named = field.editor?.by === 'picker' && field.editor.takes === 'name'
          values[field.key] = named ? choice.name : choice.code
          if (field.name) values[field.name] = choice.name
          Object.assign(values, choice.also)
        }
      } catch (failure) {
        tell(failure)
      }
      return values[field.key] !== before
    },
  }
}

import { watchEffect, type Ref } from 'vue'
import { choose, ifStillWanted } from '../lib/choose'
import { drawn } from '../lib/drawing'
import { askLookup, type Choice } from '../lib/lookups'
import { isBlank } from '../lib/numbers'
import { codeOf, NoAnswer, report } from '../lib/server'
import { toast } from '../lib/tips'
import type { PageWindow } from '../lib/windows'
import type { Field, Needs, Values } from './definitions/field'
import { opened, textIn } from './kinds'

/** What is said where a field that must be filled first is empty. */
export const missing = (needs: Needs = {}, values: Values) =>
  Object.entries(needs).find(([key]) => isBlank(values[key]))?.[1]

interface Limits {
  /** The first and the last year in which a day can be chosen. */
  years?: [number, number]
  /** While the page saves, nothing is chosen: the save would lose it. */
  busy?: Ref<boolean>
}

function nameFrom(list: readonly Choice[], { key, name = key }: Field, values: Values) {
  const code = codeOf(values[key])
  const found = code && isBlank(values[name]) && list.find(choice => codeOf(choice.code) === code)
  if (found) values[name] = found.name
}

/** Fills fields the way each is filled. The short lists are asked once, when the page starts. */
export function chooser(window: PageWindow, { years, busy }: Limits = {}) {
  const lists = new Map<string, Promise<Choice[]>>()
  const { round } = window

  /** What a short list offers for a field; nothing where the field is filled in another way. */
  async function choicesOf({ editor }: Field, values: Values) {
    if (editor?.by !== 'lookup') return []
    const { lookup, given = [] } = editor
    const known = typeof given === 'string' ? [given] : given.map(key => codeOf(values[key]))
    const key = [lookup, ...known].join(' ')
    const list = lists.get(key) ?? askLookup(lookup, ...known)
    lists.set(key, list)
    // A list that never came, or came empty, is asked again at the next tap.
    list.then(
      rows => rows.length || lists.delete(key),
      () => lists.delete(key),
    )
    return list
  }

  /** Lets the user choose from a short list. */
  async function fromList(field: Field, values: Values, clears: boolean) {
    const came = await ifStillWanted(window, choicesOf(field, values))
    // The page may have started anew for the next bill.
    if (!came || window.round !== round || busy?.value) return undefined
    if (!came.length) toast('暂无数据!')
    return choose(window, field.label, came, clears)
  }

  return {
    choicesOf,

    /**
     * Asks for the lists that do not depend on another field, `atOnce` or when the page has been drawn. What the server
     * tells without its name gets that from its list.
     */
    prepare(fields: readonly Field[], values: Values, atOnce = false) {
      const ask = () => {
        for (const field of fields)
          if (field.editor?.by === 'lookup' && typeof field.editor.given !== 'object')
            choicesOf(field, {}).then(
              list => watchEffect(() => nameFrom(list, field, values)),
              (failure: unknown) => {
                if (!(failure instanceof NoAnswer)) throw failure
              },
            )
      }
      if (atOnce) ask()
      else void drawn().then(ask)
    },

    /**
     * Lets the user fill a field; gives what has been chosen. What it depends on stands in the values. What `mayBeEmpty`
     * is taken out again where it was chosen: no tap beside the field does that by mistake.
     */
    async fill(field: Field, values: Values, mayBeEmpty = false): Promise<Values | undefined> {
      const lacking = missing(field.needs, values)
      if (lacking) {
        toast(lacking)
        return undefined
      }
      const text = String(values[field.key] ?? '')
      const clears = mayBeEmpty && !!textIn(field, values)
      const fromShort = () => fromList(field, values, clears)
      try {
        return await opened({ window, field, text, values, years, clears, fromList: fromShort })
      } catch (failure) {
        report(failure)
      }
    },
  }
}

export type Chooser = ReturnType<typeof chooser>

import type { Ref } from 'vue'
import { choose, chooseDate } from '../lib/choose'
import { drawn } from '../lib/drawing'
import { askLookup, type Choice, type LookupName } from '../lib/lookups'
import { isBlank } from '../lib/numbers'
import { pick } from '../lib/pickers'
import { codeOf, NoAnswer, report } from '../lib/server'
import { prompt, toast } from '../lib/tips'
import type { PageWindow } from '../lib/windows'
import type { Field, Needs, Values } from './definitions/field'
import { oneOfGoods } from './goods/adding'

/** What is said where a field that must be filled first is empty. */
export const missing = (needs: Needs = {}, values: Values) =>
  Object.entries(needs).find(([key]) => isBlank(values[key]))?.[1]

interface Limits {
  /** The first and the last year in which a day can be chosen. */
  years?: [number, number]
  /** While the page saves, nothing is chosen: the save would lose it. */
  busy?: Ref<boolean>
}

/** Fills fields the way each is filled. The short lists are asked once, when the page starts. */
export function chooser(window: PageWindow, { years, busy }: Limits = {}) {
  const lists = new Map<string, Promise<Choice[]>>()
  const { round } = window

  /** A list that never came, or came empty, is asked again at the next tap. */
  function choices(lookup: LookupName, ...given: string[]) {
    const key = [lookup, ...given].join(' ')
    const list = lists.get(key) ?? askLookup(lookup, ...given)
    lists.set(key, list)
    list.then(
      rows => rows.length || lists.delete(key),
      () => lists.delete(key),
    )
    return list
  }

  /** What a short list offers for a field; nothing where the field is filled in another way. */
  const choicesOf = async ({ editor }: Field, values: Values) => {
    if (editor?.by !== 'lookup') return []
    const { lookup, given = [] } = editor
    return choices(lookup, ...(typeof given === 'string' ? [given] : given.map(key => codeOf(values[key]))))
  }

  async function chosen(field: Field, values: Values): Promise<Choice | undefined> {
    const { editor } = field
    if (editor?.by === 'picker') {
      const extras = Object.entries(editor.extras ?? {}).map(([extra, from]) => [extra, values[from] ?? ''])
      return pick(window, editor.picker, { title: field.label, ...Object.fromEntries(extras) })
    }
    if (editor?.by === 'master' || editor?.by === 'dependent') {
      const extras = { id: field.key.replace(/Code$/, ''), title: field.label, urlName: editor.entity }
      if (editor.by === 'master') return pick(window, 'ReferFilter', extras)
      return pick(window, 'ReferRely', { ...extras, RelyInfo: codeOf(values[editor.on]) })
    }
    if (editor?.by === 'goods') return oneOfGoods(window, editor.brings)
    if (editor?.by !== 'lookup') return undefined
    const list = await choicesOf(field, values)
    // The page may have started anew for the next bill.
    if (window.round !== round || busy?.value) return undefined
    if (list.length) return choose(window, field.label, list)
    toast('暂无数据!')
  }

  return {
    choicesOf,

    /** Asks for the lists that do not depend on another field, `atOnce` or when the page has been drawn. */
    prepare(fields: readonly Field[], atOnce = false) {
      const ask = () => {
        for (const { editor } of fields)
          if (editor?.by === 'lookup' && typeof editor.given !== 'object')
            choices(editor.lookup, ...[editor.given ?? []].flat()).catch((failure: unknown) => {
              if (!(failure instanceof NoAnswer)) throw failure
            })
      }
      if (atOnce) ask()
      else void drawn().then(ask)
    },

    /** Lets the user fill a field; gives what has been chosen. What it depends on stands in the values. */
    async fill(field: Field, values: Values): Promise<Values | undefined> {
      const { key, label, needs, editor, name } = field
      const lacking = missing(needs, values)
      if (lacking) {
        toast(lacking)
        return undefined
      }
      const before = String(values[key] ?? '')
      try {
        if (editor?.by === 'remark') return one(key, await prompt(editor.title ?? '备注', before))
        if (editor?.by === 'text') return one(key, await editor.brought?.text(window))
        if (editor?.by === 'date')
          return one(key, await chooseDate(window, label, before, { years, fixed: editor.fixed }))
        const choice = await chosen(field, values)
        if (!choice) return undefined
        const named = editor?.by === 'picker' && editor.takes === 'name'
        return {
          [key]: named ? choice.name : choice.code,
          ...(name && { [name]: choice.name }),
          ...(choice.also as Values),
        }
      } catch (failure) {
        report(failure)
      }
    },
  }
}

const one = (key: string, value?: string) => (value === undefined ? undefined : { [key]: value })

export type Chooser = ReturnType<typeof chooser>

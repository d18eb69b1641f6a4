import { reactive, ref, shallowRef } from 'vue'
import type { PageWindow } from '../../lib/windows'
import { chooser } from '../chooser'
import type { Values } from '../definitions/field'
import type { Filter, FilterValue } from '../definitions/list'
import { dated } from '../fields'

/** The start date is sent empty and the end date as one blank, until the filters are applied. */
export const period = (label: string, { start = '', end = ' ', key = 'billDate' } = {}): [Filter, Filter] => [
  { ...dated(key + 'Start', label), start },
  { ...dated(key + 'End', label), start: end },
]

/** Filters that are sent as one blank until they are first applied. */
export const blankAtFirst = (...filters: Filter[]): Filter[] =>
  filters.map(filter => ({ ...filter, start: ' ' }))

/** Bills are found by days of these years. */
const YEARS: [number, number] = [2000, 2040]

/** The filter layer of a list: what the user enters, and what is in force since the last apply. */
export function filtering(filters: readonly Filter[], window: PageWindow, apply: () => void) {
  const layer = reactive<Values>({})
  const open = ref(false)
  /** What narrows the list now, as its user calls it. */
  const narrowing = shallowRef<string[]>([])
  const inForce: Record<string, FilterValue> = {}
  for (const { key, start = '' } of filters) inForce[key] = start
  const choosing = chooser(window, { years: YEARS })

  const empty = (leaving: readonly (string | undefined)[] = []) => {
    for (const key in layer) if (!leaving.includes(key)) layer[key] = ''
  }

  let uncover = () => {}
  function show(shown: boolean) {
    if (shown === open.value) return
    open.value = shown
    if (shown) uncover = window.cover(() => show(false))
    else uncover()
  }

  function tellInForce() {
    /** The two days of a period stand under one name. */
    const texts: Record<string, string[]> = {}
    for (const { key, name, label } of filters)
      (texts[label] ??= []).push(String(layer[name ?? key] ?? '').trim())
    narrowing.value = Object.entries(texts).flatMap(([label, some]) =>
      some.some(Boolean) ? `${label} ${some.join('至')}` : [],
    )
  }

  function put() {
    for (const { key, unset = '' } of filters) inForce[key] = String(layer[key] ?? '').trim() || unset
    tellInForce()
    show(false)
    apply()
  }

  return {
    layer,
    open,
    narrowing,
    inForce,
    show,
    /** The list has been asked for. */
    begun: () => filters.forEach(({ key, once }) => once && (inForce[key] = '')),
    reset: () => empty(filters.flatMap(({ key, name, keeps }) => (keeps ? [key, name] : []))),
    prepare: (atOnce?: boolean) => choosing.prepare(filters, layer, atOnce),
    async choose(filter: Filter) {
      Object.assign(layer, await choosing.fill(filter, layer, true))
    },
    apply: put,
    /** Shows the whole list again. */
    clear() {
      empty()
      put()
    },
  }
}

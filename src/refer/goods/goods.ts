import { computed, reactive, shallowRef } from 'vue'
import { marks } from '../../lib/marks'
import type { Choice } from '../../lib/lookups'
import { pickSorts } from '../../lib/pickers'
import { searchedList } from '../../lib/searchedList'
import { ask, codeOf, textOf, type Row } from '../../lib/server'
import { confirmYes, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'

export interface GoodsDefinition {
  /** Many goods are gathered first; else one is ticked and handed over. */
  many: boolean
}

/** The goods picker: candidates to tick, the goods gathered from them, and the sorts that narrow the list. */
export function goodsPicker(window: PageWindow, { many }: GoodsDefinition) {
  const state = reactive({ tab: 'candidates' as 'candidates' | 'chosen', sorts: [] as Choice[] })
  /** Goods that were gathered twice are in it twice. */
  const gathered = shallowRef<Row[]>([])

  const goods = searchedList(window, (page, condition, waiting) =>
    ask<unknown>(
      '/admin/getHelpMaterial_Multiple',
      ({ dbName, userName, uuid }) => ({
        dbName,
        userName,
        page,
        MobileID: uuid,
        condition,
        MaterialSortCode: state.sorts.map(sort => sort.code),
      }),
      { waiting },
    ),
  )
  const ticked = marks<Row>(
    many,
    () => goods.list.pages.flat(),
    ({ MatInCode }) => codeOf(MatInCode),
  )
  /** What is ticked is chosen, too. */
  const taken = computed(() => [...gathered.value, ...ticked.chosen.value])
  const chosen = computed(() => [...new Map(taken.value.map(row => [codeOf(row.MatInCode), row])).values()])

  void goods.reload()
  // What has been gathered from many pages is not lost by a gesture.
  window.entries = { unsaved: () => chosen.value.length > 1, kept: () => false }

  return {
    ...goods,
    state,
    marks: {
      ...ticked,
      /** All means all that is searched for, though it may still be on its way. */
      async markAll(on: boolean) {
        if (await goods.found()) ticked.markAll(on)
      },
    },
    chosen,
    count: computed(() => (many && chosen.value.length ? `(${chosen.value.length})` : '')),

    gather() {
      if (!taken.value.length) return toast('请选择货品!')
      gathered.value = taken.value
      ticked.clear()
      toast('选择完成!')
    },

    async remove(row: Row) {
      if (!(await confirmYes(`是否要删除货品${textOf(row.MaterialName)}吗？`))) return
      const isIt = ({ MatInCode }: Row) => codeOf(MatInCode) === codeOf(row.MatInCode)
      gathered.value = gathered.value.filter(other => !isIt(other))
      ticked.chosen.value.filter(isIt).forEach(ticked.mark)
    },

    async chooseSorts() {
      const sorts = await pickSorts(window)
      if (!sorts) return
      state.sorts = sorts
      void goods.reload()
    },

    dropSort(dropped: Choice) {
      state.sorts = state.sorts.filter(sort => sort.code !== dropped.code)
      void goods.reload()
    },

    confirm() {
      if (!taken.value.length) return toast('请选择货品!')
      window.answer = taken.value.map(row => textOf(row.MatInCode))
      window.back()
    },
  }
}

import { computed, reactive, shallowReactive } from 'vue'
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
  const state = reactive({
    tab: 'candidates' as 'candidates' | 'chosen',
    sorts: [] as Choice[],
    /** The codes to hand over; one that was gathered twice is in it twice. */
    MatInCode: [] as string[],
    gathered: false,
  })
  const chosen = shallowReactive<Row[]>([])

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
  const ticked = marks<Row>(many, () => goods.list.pages.flat())
  /** Adds the ticked goods to those to hand over, and gives their rows. */
  function takeTicked() {
    const taken = ticked.chosen.value
    state.MatInCode.push(...taken.map(row => textOf(row.MatInCode)))
    return taken
  }

  void goods.reload()

  return {
    ...goods,
    state,
    marks: ticked,
    chosen,
    count: computed(() => (state.gathered ? `(${chosen.length})` : '')),

    gather() {
      const taken = takeTicked()
      if (!state.MatInCode.length) return toast('请选择货品!')
      const known = new Set(chosen.map(row => codeOf(row.MatInCode)))
      for (const row of taken) {
        const code = codeOf(row.MatInCode)
        if (!known.has(code)) chosen.push(row)
        known.add(code)
      }
      state.gathered = true
      ticked.clear()
      toast('选择完成!')
    },

    async remove(row: Row) {
      if (!(await confirmYes(`是否要删除货品${textOf(row.MaterialName)}吗？`))) return
      const code = codeOf(row.MatInCode)
      state.MatInCode = state.MatInCode.filter(other => codeOf(other) !== code)
      chosen.splice(0, chosen.length, ...chosen.filter(other => other !== row))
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
      if (!many) takeTicked()
      if (!state.MatInCode.length) return toast('请选择货品!')
      window.answer = [...state.MatInCode]
      window.back()
    },
  }
}

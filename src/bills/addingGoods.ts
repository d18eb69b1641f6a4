import type { Field, LineSource, Needs } from '../kit'
import { pickGoods } from '../lib/pickers'
import { ask, codeOf, NoAnswer, refusalOf, rowsOf, textOf, type Row } from '../lib/server'
import { toast, triesAgain } from '../lib/tips'
import type { PageWindow } from '../lib/windows'

/** Goods that the user puts on a bill. */

/** All that a bill's line shows of the goods. */
async function goodsRows(window: PageWindow, MatInCode: string[]) {
  const answer = await ask(
    '/admin/getMaterial_Cg_JudgeReturn',
    ({ dbName, userName }) => ({ dbName, userName, MatInCode }),
    { waiting: window },
  )
  const rows = rowsOf(answer.rows)
  if (!rows.length) throw refusalOf(answer)
  return rows
}

/** What has been chosen is not lost with a call, nor with a look at the pages below. */
const chosen = (window: PageWindow, codes: string[]) => window.expects(untilTheyCome(window, codes))

async function untilTheyCome(window: PageWindow, codes: string[]): Promise<Row[]> {
  if (!codes.length) return []
  try {
    return await goodsRows(window, codes)
  } catch (failure) {
    if (!(failure instanceof NoAnswer)) throw failure
    return (await triesAgain(`没有取到所选货品：${failure.message}`)) ? untilTheyCome(window, codes) : []
  }
}

/** One of the firm's goods, shown by its number; `brings` names the fields that come with it. */
export const oneOfGoods = (label: string, ...brings: string[]): Field<'MatInCode'> => ({
  key: 'MatInCode',
  name: 'MaterialCode',
  label,
  editor: {
    by: 'own',
    async chooses(window) {
      const [row] = await chosen(window, await pickGoods(window, 'materialDX'))
      if (!row) return undefined
      const also = Object.fromEntries(brings.map(field => [field, textOf(row[field])]))
      return { code: codeOf(row.MatInCode), name: codeOf(row.MaterialCode), also }
    },
  },
})

interface Adding {
  needs?: Needs
  /** Goods that stand on the bill already may stand there once more. */
  again?: true
}

/** Lines for goods that the user picks. */
export const fromGoods = ({ needs, again }: Adding = {}): LineSource => ({
  label: '选择货品',
  needs,
  async rows(window, present) {
    const picked = [...new Set((await pickGoods(window)).map(codeOf))]
    const there = new Set(again ? [] : present.map(({ MatInCode }) => codeOf(MatInCode)))
    const fresh = picked.filter(code => !there.has(code))
    if (picked.length && !fresh.length) toast('选择的货品已存在！')
    return chosen(window, fresh)
  },
})

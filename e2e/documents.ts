import { text, type Row } from '../demo/answers.ts'
import { createDemo } from '../demo/demo.ts'
import { packages, packagesOf } from '../demo/packages.ts'

const keeper = { userName: 'U0012', dbName: 'HX_ERP' }

/** The first document with several goods that a bill can be made of, their packages, and a package of others. */
export function firstToCite(controller: string, word: string, id = word + 'MainID') {
  const { post } = createDemo()
  for (const document of post(`/erp/${controller}/Refer${word}`, { ...keeper, page: 1 }).rows ?? []) {
    const cited = post(`/erp/${controller}/${word}Create`, { ...keeper, id: document[id] }).data
    const { SubTable } = cited as { SubTable: Row[] }
    const wanted = new Set(SubTable.map(({ MatInCode }) => text(MatInCode)))
    if (wanted.size > 1)
      return {
        document,
        packs: [...wanted].map(packagesOf),
        foreign: packages.find(({ goods }) => !wanted.has(goods))!,
      }
  }
  throw new Error(`No ${word} with several goods`)
}

import { text, type Row } from '../demo/answers.ts'
import { createDemo } from '../demo/demo.ts'
import { packageRow, packages, packagesOf, type Package } from '../demo/packages.ts'

const { post } = createDemo()
const ask = (path: string, asked: Row) =>
  post('/erp' + path, { userName: 'U0012', dbName: 'HX_ERP', ...asked })

/** The first page of what a list shows the keeper, before anybody has done anything. */
export const listed = (path: string, asked: Row = {}) => ask(path, { page: 1, ...asked }).rows ?? []

/** What the goods in a package are called. */
export const nameOf = (pack: Package) => String(packageRow(pack).MaterialName)

/** The first document with several goods that a bill can be made of, their packages, and a package of others. */
export function firstToCite(controller: string, word: string) {
  for (const document of listed(`/${controller}/Refer${word}`)) {
    const { SubTable } = ask(`/${controller}/${word}Create`, { id: document[word + 'MainID'] }).data as {
      SubTable: Row[]
    }
    const wanted = new Set(SubTable.map(({ MatInCode }) => text(MatInCode)))
    if (wanted.size > 1)
      return {
        document,
        lines: SubTable,
        packs: [...wanted].map(packagesOf),
        foreign: packages.find(({ goods }) => !wanted.has(goods))!,
      }
  }
  throw new Error(`No ${word} with several goods`)
}

import type { Row } from '../lib/server'

/** How a save puts the bill's header and lines into its request. */
export type Body = (header: Row, lines: Row[]) => object

export const mapAndLines: Body = (map, data) => ({ SubTable: JSON.stringify({ title: '', data }), map })

/** Lines that stand under the name of the documents they cite. */
export const mapAndNamedLines =
  (table: string): Body =>
  (map, data) => ({ SubTable: JSON.stringify({ title: '', [table]: data }), map })

/** The warehouse's trade bills send the header inside the lines' text. */
export const headerInLines: Body = (header, data) => ({
  SubTable: JSON.stringify({ ttt: '', data, maindata: [], Maindata: [header] }),
})

export const mapOnly: Body = map => ({ map })

import type { Row } from '../../lib/server'
import type { Body } from '../definitions/form'

const text = (tables: object) => JSON.stringify({ title: '', ...tables })

/** Each table is a text of its own. */
const texts = (tables: Record<string, Row[]>) =>
  Object.fromEntries(Object.entries(tables).map(([name, data]) => [name, text({ data })]))

export const linesAndMap: Body = (map, tables) => ({ ...texts(tables), map })
export const mapAndLines: Body = (map, tables) => ({ map, ...texts(tables) })

/** Lines that stand under the name of the documents they cite. */
export const linesUnder =
  (documents: string): Body =>
  (map, { SubTable = [] }) => ({ SubTable: text({ [documents]: SubTable }), map })

/** The lines of the one table that has any, under its name; without lines there is an empty table `none`. */
export const linesOfOneKind =
  (none: string): Body =>
  (map, tables) => {
    const [name, lines] = Object.entries(tables).find(([, lines]) => lines.length) ?? [none, []]
    return { SubTable: text({ [name]: lines }), map }
  }

/** A bill that never has lines is sent with an empty one. */
export const oneEmptyLine: Body = map => ({ SubTable: text({ data: [{}] }), map })

/** The warehouse's trade bills send the header inside the lines' text. */
export const headerInLines: Body = (header, { SubTable: data = [] }) => ({
  SubTable: JSON.stringify({ ttt: '', data, maindata: [], Maindata: [header] }),
})

/** The header stands beside the lines, as a table of one row. */
export const headerBesideLines: Body = (header, { SubTable: data = [] }) => ({
  SubTable: text({ data, Maindata: [header] }),
})

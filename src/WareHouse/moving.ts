import {
  carried,
  constant,
  looked,
  ofHeader,
  orStored,
  sameAs,
  type Field,
  type TableDefinition,
} from '../kit'
import { internalHeader, noApplicant, transfer } from '../bills/internal'
import { cited, goods, more as folded, pieces, stockLines } from '../bills/stock'
import { stockBill, type StockBill } from '../bills/stockBill'

/** What moves between the firm's own warehouses, and between them and production. */

/** A warehouse brings its company along. */
export const wareHouse = looked('WareHouse', '仓库', 'WareHouseCom')
const outOf = looked('WareHouse', '调出仓库', 'WareHouseCom')

/** `where` tells to which warehouse goods are moved, and for what. */
export const transferHeader = <Where extends Field[]>(...where: Where) => [
  ...internalHeader(transfer, outOf, ...where, ...folded(cited)),
  ...carried('CompanyID'),
]

interface Movement<Key extends string> extends Omit<StockBill<Key>, 'lines'> {
  quantity: Field
  /** How its lines name the documents that they cite. */
  references: Field[]
  /** What stands in a line besides. */
  more?: Field[]
}

/** A bill that moves goods. Whatever a save says of a new line for good, it leaves as it is in a stored one. */
export function movement<Key extends string>({ quantity, references, more = [], ...bill }: Movement<Key>) {
  const linesThat = (cite: Field) =>
    stockLines({
      quantity,
      pieces,
      fields: [
        ...goods(quantity),
        ...noApplicant,
        cite,
        ...references,
        ofHeader('InOutMainID'),
        ...more,
        sameAs('NetWeightQuantity', quantity),
        constant('NetMoistureRate', 0),
        constant('ComMoistureRate', 0),
        sameAs('ComWeightQuantity', quantity),
        constant('PartBoxNumber', 0),
      ],
    })
  const cited = linesThat(carried('IsReferCreate')[0])
  const pages = stockBill({ ...bill, lines: { ...cited, fields: cited.fields.map(orStored) } })
  type Documents = Parameters<typeof pages.refer>[0]

  return {
    ...pages,

    /** Several documents make one bill, which knows their kind by the code. */
    refer: (documents: Documents, code = 1) =>
      pages.refer({ ...documents, many: true, cites: { ...documents.cites, code } }),

    takeOver: (...[cites, differs]: Parameters<typeof pages.takeOver>) =>
      pages.takeOver(cites, { lines: cited, ...differs }),

    create: (...[draft, differs]: Parameters<typeof pages.create>) =>
      pages.create(draft, { lines: linesThat(constant('IsReferCreate', 0)), ...differs }),
  }
}

/** What is applied for: a line says one blank for whatever it doesn't tell. */
export const applicationLines = (place: string, quantity: Field, fields: Field[]): TableDefinition => ({
  ...stockLines({ quantity, fields: fields.map(field => ({ ...field, ifMissing: ' ', ifEmpty: ' ' })) }),
  place,
})

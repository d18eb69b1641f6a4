import { carried, constant, looked, ofHeader, orStored, sameAs, type Field } from '../kit'
import { internalHeader, noApplicant, transfer } from '../bills/internal'
import { cited, goods, more, pieces, stockLines } from '../bills/stock'
import { stockBill, type StockBill } from '../bills/stockBill'

/** What moves between the firm's own warehouses, and between them and production. */

/** A warehouse brings its company along. */
export const wareHouse = looked('WareHouse', '仓库', 'WareHouseCom')
const outOf = looked('WareHouse', '调出仓库', 'WareHouseCom')

/** `where` tells to which warehouse goods are moved, and for what. */
export const transferHeader = <Where extends Field[]>(...where: Where) => [
  ...internalHeader(transfer, outOf, ...where, ...more(cited)),
  ...carried('CompanyID'),
]

interface Movement<Key extends string> extends Omit<StockBill<Key>, 'lines'> {
  quantity: Field
  /** How a line names the documents that it cites, and what it tells besides. */
  references: Field[]
  besides?: Field[]
}

/** A bill that moves goods. Its lines tell their weight, too, which is their quantity. */
export function movement<Key extends string>({ quantity, references, besides = [], ...bill }: Movement<Key>) {
  const linesWith = (isCited: Field) =>
    stockLines({
      quantity,
      pieces,
      fields: [
        ...goods(quantity),
        ...noApplicant,
        isCited,
        ...references,
        ofHeader('InOutMainID'),
        ...besides,
        sameAs('NetWeightQuantity', quantity),
        constant('NetMoistureRate', 0),
        constant('ComMoistureRate', 0),
        sameAs('ComWeightQuantity', quantity),
        constant('PartBoxNumber', 0),
      ],
    })
  const byHand = linesWith(constant('IsReferCreate', 0))
  const takenOver = linesWith(carried('IsReferCreate')[0])
  const stored = { ...takenOver, fields: takenOver.fields.map(orStored) }
  const pages = stockBill({ ...bill, lines: stored })
  type Documents = Parameters<typeof pages.refer>[0]

  return {
    ...pages,

    /** Several documents make one bill, which knows their kind by the code. */
    refer: (documents: Documents, code = 1) =>
      pages.refer({ ...documents, many: true, cites: { ...documents.cites, code } }),

    takeOver: (...[cites, differs]: Parameters<typeof pages.takeOver>) =>
      pages.takeOver(cites, { lines: takenOver, ...differs }),

    create: (...[draft, differs]: Parameters<typeof pages.create>) =>
      pages.create(draft, { lines: byHand, ...differs }),
  }
}

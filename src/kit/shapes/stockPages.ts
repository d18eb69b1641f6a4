import * as kit from '..'
import type { DetailsDefinition } from '../details'
import type { Field } from '../fields'
import type { FormDefinition } from '../form'
import { inUse, type LinesDefinition } from '../lines'
import type { ListDefinition } from '../list'
import type { ReferDefinition } from '../refer'
import type { Pairs } from '../show'
import { cited, closesLine, contactPairs, makers, saved, stockActions } from './stock'

/** How the pages of stock bills work. What a page asks, shows and holds is told by its bill. */

interface Page {
  title: string
  controller: string
}

interface ListPage extends Page, Pick<ListDefinition, 'tabs' | 'filters'> {
  /** The word of the status. */
  status: string
  shows: Pairs
  details: string
}

export const list = ({ controller, status, shows, details, ...told }: ListPage) =>
  kit.list({
    path: controller + '/getList',
    counts: controller + '/getStatusDetail',
    status,
    id: 'InOutMainID',
    row: { title: 'InOutCode', badge: status + 'StatusName', pairs: shows },
    opens: { page: details, extras: ['InOutMainID'] },
    ...told,
  })

interface DetailsPage extends Page, Pick<DetailsDefinition, 'actionId'> {
  /** What comes first; the rest of the header follows. */
  shows: Pairs
  header: readonly Field[]
  lines: LinesDefinition
  /** The page that changes the bill, with what it is handed besides the bill's id. */
  update: string
  extras?: Record<string, string>
}

const pairsOf = (fields: readonly Field[]): Pairs =>
  Object.fromEntries(fields.map(({ label, name, key }) => [label, name ?? key]))

const CONTACT = new Set(Object.values(contactPairs))

export function details({ title, controller, shows, header, lines, update, extras, actionId }: DetailsPage) {
  const first = { 单据号: 'InOutCode', ...shows }
  const told = new Set<unknown>(Object.values(first))
  const rest = header.filter(
    ({ label, name, key, editor }) =>
      label && editor?.by !== 'switch' && !told.has(name ?? key) && !CONTACT.has(key),
  )
  const { quantity } = lines.amounts
  const goods = { 编码: 'MaterialCode', 规格型号: 'SpeciModel', ...pairsOf(inUse(lines.fields)) }
  return kit.details({
    title,
    id: 'InOutMainID',
    actionId,
    load: controller + '/getOne',
    header: { ...first, ...pairsOf(rest), ...makers },
    sections: [
      {
        title: '货品',
        table: 'SubTable',
        always: true,
        line: { title: 'MaterialName', pairs: { ...goods, 数量: `{${quantity}} {UnitName}` } },
        close: closesLine(controller),
      },
      {
        title: '条码',
        table: 'BarDetailTable',
        line: { title: 'BarcodeDetails', pairs: { 条码: 'BasicBarcode' } },
      },
      ...(header.some(({ key }) => CONTACT.has(key)) ? [{ title: '联系信息', pairs: contactPairs }] : []),
    ],
    totals: { table: 'SubTable', of: lines.totals },
    actions: stockActions(controller),
    edit: { page: update, when: saved, extras },
  })
}

interface ReferPage extends Omit<ReferDefinition, 'row'> {
  /** The field that holds a document's number. */
  number: string
  shows: Pairs
  /** The action that tells a document's goods, where it is not named after the list. */
  goods?: string
}

export const refer = ({ number, shows, goods, ...told }: ReferPage) =>
  kit.refer({
    row: { title: number, pairs: shows, unfolds: kit.goodsOf(goods ?? told.path + 'QuerySub') },
    ...told,
  })

type Form<Key extends string> = Page & Pick<FormDefinition<Key>, 'header' | 'checks' | 'needsGoods'>

/** A bill made by hand, with goods from the goods picker; its unsaved lines are kept under the word `draft`. */
export const create = <Key extends string>({
  controller,
  lines,
  draft,
  ...told
}: Form<Key> & { lines: LinesDefinition; draft: string }) =>
  kit.form<Key>({
    ...told,
    starts: { ...kit.byToday, ...kit.byUser, ...kit.byHand },
    lines: { ...lines, draft },
    saves: kit.inserts(controller + '/Insert'),
    then: 'again',
  })

interface Cites {
  /** The actions that make a bill of a document, by cite code. */
  cites: Record<string, string>
  /** What the document does not fill, besides the date and the user. */
  starts?: Record<string, string>
  /** None: the document's goods are taken over without scanning. */
  lines?: LinesDefinition
}

/** A bill made of a cited document. Its lines are the server's. */
export const cite = <Key extends string>({
  controller,
  header,
  cites,
  starts,
  lines,
  ...told
}: Form<Key> & Cites) =>
  kit.form<Key>({
    ...told,
    header: header.map(field => (field.key === cited.key ? { ...field, editor: undefined } : field)),
    starts: { ...kit.byToday, ...kit.byUser, ...starts },
    loads: Object.fromEntries(Object.entries(cites).map(([code, action]) => [code, controller + action])),
    lines,
    batch: { limited: true, asCited: !lines },
    saves: kit.inserts(controller + '/Insert'),
    then: 'close',
  })

/** A stored bill; it keeps its date unless the page proposes another. */
export const update = <Key extends string>({
  controller,
  ...told
}: Form<Key> & { lines: LinesDefinition; starts?: FormDefinition['starts'] }) =>
  kit.form<Key>({
    ...told,
    loads: controller + '/getOne',
    saves: kit.updates(controller + '/Update'),
    then: 'close',
  })

import * as kit from '../kit'
import {
  fillable,
  pairsFrom,
  valuesOf,
  type DetailsDefinition,
  type Field,
  type FormDefinition,
  type ListDefinition,
  type Only,
  type Pairs,
  type ReferDefinition,
  type TableDefinition,
} from '../kit'
import { fromGoods } from './addingGoods'
import { makers, ownHeading } from './bill'
import { closesLine, stockActions, unsubmitted } from './decisions'
import { goodsOf } from './goods'
import { citedNumber, madeByHand, wareHouse } from './header'
import { applicant, type GoodsTable } from './lines'
import { locationsFit, locationsKnown, wantedFrom, wareHouseAsked } from './locations'
import { taxedAsInvoiced } from './tax'

/** What the pages of a stock bill have in common. How such pages work is told below, once for all bills. */
export interface StockBill<Key extends string> extends Pick<ListDefinition, 'tabs'> {
  /** What its users call it; the titles of its pages follow. */
  name: string
  controller: string
  /** The word of the status. */
  status: string
  /** The fields that hold its id, its number and a line's id, where it is not a movement of stock itself. */
  keys?: { id: string; number: string; line: string }
  /** The key by which its actions name the bill, where that is another. */
  actionId?: string
  /** What tells it from others: in lists, and first on its details page. */
  shows: Pairs
  /** The header's fields, in the order in which they are sent. */
  header: readonly Field<Key>[]
  lines: GoodsTable
  /** The warehouse in whose locations its goods lie, where that is not its first. */
  place?: Field
  /** What must be filled, in the order in which it is asked for. */
  checks: FormDefinition<Key>['checks']
  effects?: FormDefinition['effects']
  body?: FormDefinition['body']
}

interface Documents extends Pick<
  ReferDefinition,
  'title' | 'filters' | 'sends' | 'id' | 'kind' | 'opens' | 'rowActions'
> {
  /** The action that lists them, and the one that tells a document's goods where it is named otherwise. */
  action: string
  goods?: string
  /** Several documents make one bill; their goods are not told here. */
  many?: true
  /** The field that holds a document's number. */
  number: string
  shows: Pairs
}

export interface StockList extends Pick<ListDefinition, 'filters' | 'sends' | 'creates'> {
  /** The page of a single one. */
  details: string
}

export interface StockDetails extends Pick<DetailsDefinition, 'fromLines'> {
  /** The page that changes the bill, and what it is told besides the bill's id. */
  update: string
  extras?: NonNullable<DetailsDefinition['edit']>['extras']
  /** The page that changes it where its goods have no codes, if that is another. */
  typed?: string
  /** Its goods are only asked for: they have no barcodes yet. */
  codes?: false
  /** What is summed up of its lines, where that is not what a form sums up. */
  totals?: TableDefinition['totals']
  /** Fields that only some of the bills, or of their lines, have. */
  more?: readonly Field[]
  ofLines?: readonly Field[]
}

/** What one form of a bill has of its own. */
type Differs<Key extends string> = Partial<
  Pick<FormDefinition<Key>, 'header' | 'first' | 'checks' | 'sources' | 'body'> & {
    lines: GoodsTable
    /** A bill without goods is not saved. */
    needsGoods: boolean
  }
>

export function stockBill<Key extends string, Said extends string = never>(bill: Only<StockBill<Key>, Said>) {
  const { name, controller, status, tabs, shows, header, lines, checks, body } = bill
  const { keys = { id: 'InOutMainID', number: 'InOutCode', line: 'InOutSubID' } } = bill
  const { place = wareHouse, effects = [locationsKnown] } = bill

  return {
    list: ({ details, ...list }: StockList) =>
      kit.list({
        title: name,
        path: controller + '/getList',
        counts: tabs && controller + '/getStatusDetail',
        status,
        tabs,
        id: keys.id,
        row: { title: keys.number, badge: status + 'StatusName', pairs: shows },
        opens: { page: details, extras: [keys.id] },
        ...list,
      }),

    details: ({
      update,
      extras,
      typed,
      codes,
      totals = lines.totals ?? {},
      more = [],
      ofLines,
      fromLines,
    }: StockDetails) => {
      const fields = [...header, ...more].map(withItsDocument)
      const under = (heading?: string) => fields.filter(field => ownHeading(field) === heading)
      const headings = [...new Set(fields.map(ownHeading))].filter(heading => heading !== undefined)
      return kit.details({
        title: name + '详情',
        id: keys.id,
        actionId: bill.actionId,
        load: controller + '/getOne',
        fromLines,
        madeOf: lines.madeOf,
        header: { ...pairsWith({ 单据号: keys.number, ...shows }, under()), ...makers },
        sections: [
          {
            title: '货品',
            table: 'SubTable',
            always: true,
            optional: lines.optional,
            line: { title: 'MaterialName', pairs: linePairs(forWhom(lines), ofLines) },
            action: closesLine(controller, ['RequisiteSubID', keys.line]),
          },
          ...(codes === false ? [] : [{ title: '条码', table: 'InOutBarTable', line: barcode }]),
          ...headings.map(title => ({ title, pairs: pairsWith({}, under(title)) })),
        ],
        totals: { table: 'SubTable', of: totals },
        actions: stockActions(controller, keys.number),
        edit: { page: update, typed, extras, when: unsubmitted },
      })
    },

    /** Documents of which a bill can be made, on a `page` that knows their kind by the `code`. */
    refer: <Said extends string = never>(
      { action, goods = action + 'QuerySub', number, shows, ...documents }: Only<Documents, Said>,
      page: string,
      code: string | number,
    ) =>
      // Its words have been checked as those of `Documents`.
      kit.refer<never>({
        path: controller + action,
        row: {
          title: number,
          pairs: shows,
          unfolds: documents.many ? undefined : goodsOf(controller + goods),
        },
        ...documents,
        makes: { page, code },
      }),

    /**
     * A bill made of a cited document, by the action of its cite code. The lines are the server's: it takes
     * them from scanned codes, or from the document as they are.
     */
    cite: (
      actions: Record<string, string>,
      {
        asCited,
        sources,
        lines: ofBatch = lines,
        ...differs
      }: Omit<Differs<Key>, 'needsGoods'> &
        Pick<FormDefinition, 'effects'> & {
          asCited?: boolean
        } = {},
    ) =>
      kit.form<Key>({
        title: name + '（引用单据）',
        header: header.map(withItsDocument),
        checks,
        ...differs,
        sources: { ...kit.byToday, ...kit.byUser, ...sources },
        cites: actionsOf(controller, actions),
        lines: asCited ? undefined : asScanned(ofBatch),
        scans: { asCited, figures: scannedFigures },
        saves: kit.inserts(controller + '/Insert', 'close'),
      }),

    /**
     * A bill made of cited documents, whose goods become lines that can still be changed. They are `placed` where the
     * documents name their warehouses.
     */
    takeOver(
      actions: Record<string, string>,
      { needsGoods, sources, placed, ...differs }: Omit<Differs<Key>, 'lines'> & { placed?: true } = {},
    ) {
      const wanted = placed && wantedFrom(lines)
      return kit.form<Key>({
        title: name + '（引用单据）',
        header: header.map(withItsDocument),
        checks,
        body,
        ...differs,
        lines: wanted?.lines ?? lines,
        sources: { ...kit.byToday, ...kit.byUser, ...sources },
        cites: actionsOf(controller, actions),
        effects: [
          ...(wanted ? [wareHouseAsked, ...wanted.effects] : []),
          locationsFit(place),
          ...effects,
          ...taxedAsInvoiced(lines),
        ],
        needsLines: goodsNeeded(needsGoods),
        saves: kit.inserts(controller + '/Insert', 'close'),
      })
    },

    /** A bill made by hand. The status mostly tells under which name its unsaved lines are kept. */
    create: ({ draft = status + 'lsshuju', needsGoods, ...made }: Differs<Key> & { draft?: string } = {}) =>
      kit.form<Key>({
        title: '新建' + name,
        header,
        checks,
        body,
        sources: { ...kit.byToday, ...kit.byUser, ...madeByHand },
        ...made,
        lines: { ...(made.lines ?? lines), adds: fromGoods() },
        draft,
        effects: [...effects, ...taxedAsInvoiced(made.lines ?? lines)],
        needsLines: goodsNeeded(needsGoods),
        saves: kit.inserts(controller + '/Insert', 'again'),
      }),

    update: (differs?: Differs<Key>) => correction(bill, differs),
  }
}

/**
 * Whatever the bill, the server may count what has been scanned as it counts receipts, issues or applications, and
 * value it as a purchase or a sale.
 */
export const scannedFigures = [
  ['InQuantity', 'OutQuantity', 'Quantity', 'ApplyQuantity'],
  ['PurchasePrice', 'InTaxPrice'],
  ['PurchaseMoney', 'InTaxMoney'],
]

export const goodsNeeded = (needed?: boolean) => (needed ? '请选择货品' : undefined)

/** A controller's actions by the codes of the documents that they make a bill of. */
export const actionsOf = (controller: string, actions: Record<string, string>) =>
  Object.fromEntries(Object.entries(actions).map(([code, action]) => [code, controller + action]))

type Corrected<Key extends string> = Pick<
  StockBill<Key>,
  'name' | 'controller' | 'header' | 'lines' | 'checks' | 'effects' | 'body'
>

/** A stored bill keeps its date, unless the page proposes another. */
export const correction = <Key extends string>(
  { name, controller, header, checks, body, effects = [locationsKnown], ...bill }: Corrected<Key>,
  { needsGoods, lines = bill.lines, ...differs }: Differs<Key> = {},
) =>
  kit.form<Key>({
    title: '修改' + name,
    header,
    checks,
    body,
    ...differs,
    lines: forWhom(lines),
    corrects: controller + '/getOne',
    effects: [...effects, ...taxedAsInvoiced(lines)],
    needsLines: goodsNeeded(needsGoods),
    saves: kit.updates(controller + '/Update'),
  })

const barcode = { title: '{BarcodeDetails|BasicBarcode}', pairs: { 条码: 'BasicBarcode', 数量: 'Quantity' } }

/** The numbers of the cited documents are not the user's to change; a single one stands under the document's name. */
export const withItsDocument = <Of extends Field>(field: Of): Of =>
  field.key === citedNumber.key ? { ...field, editor: undefined, repeats: true } : field

/** A switch that is off says nothing: mostly nobody was asked. */
const pairsOf = (fields: readonly Field[]) =>
  pairsFrom(
    fields.map(({ label, key, name = key, editor, repeats, ifAny }) => {
      if (editor?.by === 'switch') return [label, kit.ifAny(kit.yesNo(key))]
      return [label, ifAny ? kit.ifAny(name) : repeats ? { shown: name, repeats } : name]
    }),
  )

/** What matters first, and whatever else the fields tell; nothing stands there twice. */
function pairsWith(first: Pairs, fields: readonly Field[]): Pairs {
  const standing = new Set(valuesOf(first, {}).map(({ shown }) => shown))
  const rest = fields.filter(({ label, key, name = key }) => {
    const isFresh = label && !(label in first) && !standing.has(name)
    if (label) standing.add(name)
    return isFresh
  })
  return { ...first, ...pairsOf(rest) }
}

/** Stored lines tell who applied for them, and for which project, where nobody can change that. */
function forWhom(lines: GoodsTable): GoodsTable {
  const fixed = applicant.filter(({ key }) => lines.fields.some(field => field.key === key && !field.editor))
  return fixed.length ? { ...lines, pairs: { ...lines.pairs, ...pairsOf(fixed) } } : lines
}

/** What a line tells, whoever has filled it in: after the goods how much of them, on every bill. */
function linePairs(lines: GoodsTable, more: readonly Field[] = []): Pairs {
  const howMuch = { 数量: lines.amount ?? '' }
  return {
    编码: 'MaterialCode',
    规格型号: 'SpeciModel',
    货品特征: 'MaterialCharacter',
    ...howMuch,
    ...lines.pairs,
    ...pairsOf([...fillable(lines.fields), ...more]),
    批号: 'ProductNumber',
    // The field tells it without its unit; the place stays the first one.
    ...howMuch,
  }
}

/** Scanned goods are told apart by their lot, too. Nobody types into their lines, and they tell what the bill will. */
export function asScanned(lines: GoodsTable): GoodsTable {
  const about = ['MaterialCode', 'SpeciModel', 'MaterialCharacter', 'ProductNumber']
  const atItsHead = [...about, lines.amount]
  const rest = Object.entries(linePairs(lines)).filter(([, shown]) => !atItsHead.includes(shown as string))
  return {
    ...lines,
    about,
    takes: undefined,
    pairs: Object.fromEntries(rest),
    fields: lines.fields.map(field => ({ ...field, editor: undefined, flag: undefined })),
  }
}

/*
 * Serves two bills about barcoded packages: one splits a package into equal parts, the other puts
 * goods together under a new barcode. Both are built from one description and wrap the common
 * Insert, so that a saved header also holds what is known of the package or its goods. Scanning
 * looks a package up among the known ones and refuses an unknown code. New barcodes come from a
 * counter that each bill keeps for itself.
 */
import type { Actions, BillKind, Book, Module } from '../firm.ts'
import { Refusal, text, type Row } from '../answers.ts'
import { goodsOf, goodsRow, lists, named } from '../masters.ts'
import { packageOf, packages, type Package } from '../packages.ts'

/** What is packed under a barcode, weighed as it is and reckoned dry. */
function contents({ code, goods, batch, quantity }: Package): Row {
  // The package's place in the list picks its customer and production line, so they stay the same
  // however often it is scanned.
  const place = packages.findIndex(pack => pack.code === code)
  // A quantity of 100 gives 102 here and 101.49 as ComWeightQuantity below.
  const NetWeightQuantity = Number((quantity * 1.02).toFixed(2))
  return {
    ...goodsRow(goodsOf(goods)!),
    MatPackageCode: code,
    ProductNumber: batch,
    Quantity: quantity,
    NetWeightQuantity,
    NetMoistureRate: 8.5,
    ComMoistureRate: 8,
    ComWeightQuantity: Number((NetWeightQuantity * 0.995).toFixed(2)),
    BaccCode: lists.Customer![place % lists.Customer!.length]!.code,
    WareHouseCode: lists.WareHouse![0]!.code,
    ProductLineCode: lists.ProductLine![place % lists.ProductLine!.length]!.code,
  }
}

/** Equal parts of a package, under barcodes of their own. */
function partsOf(pack: Package, copies: number, nextBarcode: () => string): Row[] {
  // The three amounts are taken out of the rest so that they can be divided; the net weight
  // returns as VisualUnitQuantity. 102 in 4 copies makes 25.5 each.
  const { NetWeightQuantity, ComWeightQuantity, Quantity, ...goods } = contents(pack)
  const part = (whole: unknown) => Number((Number(whole) / copies).toFixed(2))
  return Array.from({ length: copies }, () => ({
    ...goods,
    MatPackageCode: nextBarcode(),
    VisualUnitQuantity: part(NetWeightQuantity),
    ComWeightQuantity: part(ComWeightQuantity),
    Quantity: part(Quantity),
  }))
}

function known(code: unknown) {
  const pack = packageOf(code)
  if (!pack) throw new Refusal(`包号${text(code)}不存在`)
  return pack
}

const rows = (...ReturnTable: Row[]) => ({ code: 200, data: { ReturnTable: ReturnTable.map(named) } })

/** Barcodes are made once and never again. */
const barcodes = (last: number) => () => `B${++last}`

/**
 * The number is spread last, so it replaces one that a line already has. Numbers are strings and
 * start at '1'.
 */
const numbered = ({ tables }: BillKind, lines: Row[]) =>
  lines.map((line, place) => ({ ...line, [tables!.SubTable!.id]: String(place + 1) }))

/** The bill tells all of what is in the package, which is asked for before the save. */
function saving(common: Actions, { kind, find }: Book, packed: (map: Row) => Row): Actions {
  // The package is looked up before the common Insert runs, so a refusal comes before anything is
  // saved.
  return {
    Insert(body, user) {
      const told = packed(body.map as Row)
      const answer = common.Insert!(body, user)
      const { header, tables } = find((answer.data as Row)[kind.id])
      // Where both have a field, the header's own value wins over what the package tells.
      // Object.assign changes the found header itself and not a copy.
      Object.assign(header, { ...told, ...header })
      tables.SubTable = numbered(kind, tables.SubTable!)
      return answer
    },
  }
}

function bill(title: string, prefix: string, word: string): BillKind {
  const kind: BillKind = {
    title,
    prefix,
    id: word + 'MainID',
    number: word + 'Code',
    status: word,
    states: { '01': '未审核', '02': '已审核' },
    header: 'DeptCode PersonCode Remark',
    required: 'DeptCode MatPackageCode',
    tables: { SubTable: { id: word + 'SubID', quantity: 'Quantity' } },
    /** Sample bills are about one package and its parts. */
    agree({ header, tables }, { one, whole, digits }) {
      // A sample has 2 to 5 parts. Their VisualUnitQuantity is renamed to NetWeightQuantity, and
      // the first line alone gets the remark.
      const pack = one(packages)
      const DecomposeCopies = whole(2, 5)
      const parts = partsOf(pack, DecomposeCopies, () => 'B25' + digits(5))
      Object.assign(header, contents(pack), { DecomposeCopies })
      tables.SubTable = numbered(
        kind,
        parts.map(({ VisualUnitQuantity, ...part }, place) => ({
          ...part,
          NetWeightQuantity: VisualUnitQuantity,
          RemarkSub: place ? '' : '尾数包',
        })),
      )
    },
  }
  return kind
}

/** The barcodes of packages. */
export const barManage: Module = {
  id: '0621',
  name: '包装条码',
  folder: 'BarManage',
  menu: { 包装条码: { 拆包分码: 'UCSpliting', 合包组码: 'UCCombine' } },
  bills: {
    UCSpliting: {
      ...bill('拆包分码单', 'CBFM', 'Spliting'),
      also(common, book) {
        // The counter lives in this closure and counts up before use, so the first barcode is
        // B2700001.
        const next = barcodes(2700000)
        return {
          ScanningBar: ({ BasicBarcode }) => rows(contents(known(BasicBarcode))),
          CreateBar({ BasicBarcode, DecomposeCopies }) {
            const copies = Number(DecomposeCopies)
            // Missing input becomes NaN and an empty string 0, so both are refused, as is 2.5.
            if (!Number.isInteger(copies) || copies < 1 || copies > 100)
              throw new Refusal('分解分数应为1至100的整数')
            return rows(...partsOf(known(BasicBarcode), copies, next))
          },
          ...saving(common, book, ({ MatPackageCode }) => contents(known(MatPackageCode))),
        }
      },
    },
    UCCombine: {
      ...bill('合包组码单', 'HBZM', 'Combine'),
      also(common, book) {
        const next = barcodes(2800000)
        return {
          ScanningBar: ({ BasicBarcode }) => rows(contents(known(BasicBarcode))),
          CreateBar: () => rows({ MatPackageCode: next() }),
          ...saving(common, book, ({ MatPackageCode, MatInCode }) => {
            // The barcode must be new here, the opposite of splitting, where it has to be known.
            if (packageOf(MatPackageCode)) throw new Refusal(`条码${text(MatPackageCode)}已被使用`)
            const goods = goodsOf(MatInCode)
            return goods ? goodsRow(goods) : {}
          }),
        }
      },
    },
  },
}

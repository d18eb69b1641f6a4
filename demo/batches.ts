/*
 * Gathers scanned packages in memory, in batches under ids that the client chooses, until a bill
 * is made of them. CreateData has to come first, because the other actions look their batch up and
 * refuse an id they do not find. ScanningBar only checks a barcode and shows its row; InsertBar is
 * what puts packages in. ServerData reports the packages and the bill lines worked out from them,
 * and the functions beside the actions let other code read a batch and end it.
 */
import { Refusal, text, type Answer, type Row } from './answers.ts'
import { goodsTable } from './bills/kinds.ts'
import { purchased } from './bills/shapes.ts'
import { goodsOf } from './masters.ts'
import { allBills } from './modules/index.ts'
import { linesFrom, packageOf, packageRow, type Figures, type Package } from './packages.ts'

interface Batch {
  /** The kind of bill for which codes are gathered, where the client says so. */
  billCode: string
  /** The goods to which a cited document limits the batch. */
  limit: Set<string>
  /**
   * By the package's own code, so that a package stands in a batch once, however often it is put
   * in.
   */
  packages: Map<string, Package>
}

/**
 * Missing text reads as no tables and a missing table as no rows, so callers can map over the
 * result without checks.
 */
const rowsOf = (datas: unknown, table: string) =>
  ((JSON.parse(text(datas) || '{}') as Record<string, Row[]>)[table] ?? []) as Row[]

/** The lines have the names of the bills that are made of them, or those of receipts where nobody tells for what. */
function figuresOf({ billCode }: Batch): Figures {
  // Without a code no kind is looked for. A code that no kind has, and a kind without a goods
  // table, also end at the receipt names.
  const kind = Object.values(allBills).find(kind => billCode && kind.billCode === billCode)
  return (kind && goodsTable(kind)?.[1]) ?? { quantity: 'InQuantity', ...purchased }
}

/** Barcodes that are being gathered for bills. */
export function createBatches() {
  const batches = new Map<string, Batch>()

  function batchOf(id: unknown) {
    const batch = batches.get(text(id))
    if (!batch) throw new Refusal('扫描批次不存在，请重新打开扫描页面')
    return batch
  }
  function known(code: unknown) {
    const pack = packageOf(code)
    if (!pack) throw new Refusal(`条码${text(code)}不存在`)
    return pack
  }
  function allowed(batch: Batch, code: unknown) {
    const pack = known(code)
    // An empty limit allows all goods; it does not forbid them all.
    if (batch.limit.size && !batch.limit.has(pack.goods))
      throw new Refusal(`条码${pack.code}的货品“${goodsOf(pack.goods)!.name}”不在引用的单据中`)
    return pack
  }

  const actions: Record<string, (body: Row) => Answer> = {
    '/CreateData'({ Guid, datas, BillCode }) {
      // An id that is still in use is refused, since setting it again would drop what has been
      // scanned under it.
      if (!text(Guid) || batches.has(text(Guid))) throw new Refusal('扫描批次号无效')
      const limit = rowsOf(datas, 'LimitMaterialTable').map(({ MatInCode }) => text(MatInCode))
      // Barcodes that a bill already holds need only exist; the limit is not applied to them. An
      // unknown one refuses the call before the batch is set.
      const saved = rowsOf(datas, 'InOutBarTable').map(({ BasicBarcode }) => known(BasicBarcode))
      batches.set(text(Guid), {
        billCode: text(BillCode),
        limit: new Set(limit),
        packages: new Map(saved.map(pack => [pack.code, pack])),
      })
      return { code: 200 }
    },
    '/ScanningBar'({ Guid, BasicBarcode }) {
      const batch = batchOf(Guid)
      const pack = allowed(batch, BasicBarcode)
      if (batch.packages.has(pack.code)) throw new Refusal(`条码${pack.code}已扫描，请勿重复扫描`)
      return { code: 200, data: { MainTable: [packageRow(pack)] } }
    },
    '/InsertBar'({ datas }) {
      const rows = rowsOf(datas, 'InOutBarTable')
      if (!rows.length) throw new Refusal('没有要加入的条码')
      const packages = rows.map(row => ({
        batch: batchOf(row.BarServiceID),
        pack: allowed(batchOf(row.BarServiceID), row.BasicBarcode),
      }))
      // Every row has passed its checks by now, so one refused row leaves all batches as they
      // were. The rows may belong to different batches.
      for (const { batch, pack } of packages) batch.packages.set(pack.code, pack)
      return { code: 200 }
    },
    '/RemoveBar'({ Guid, BasicBarcode }) {
      const pack = known(BasicBarcode)
      if (!batchOf(Guid).packages.delete(pack.code)) throw new Refusal(`条码${pack.code}不在本单中`)
      return { code: 200 }
    },
    '/ServerData'({ Guid }) {
      const batch = batchOf(Guid)
      const packages = [...batch.packages.values()]
      return {
        code: 200,
        data: {
          BarDetailTable: packages.map(packageRow),
          BarSummaryTable: linesFrom(packages, figuresOf(batch)),
        },
      }
    },
  }

  return {
    actions,
    // Refuses an empty batch, so the caller gets at least one package.
    packagesIn(id: string) {
      const packages = [...batchOf(id).packages.values()]
      if (!packages.length) throw new Refusal('请先扫描货品条码')
      return packages
    },
    // An empty id means that nothing was scanned and gives an empty code, while an unknown id is
    // refused.
    billCodeOf: (id: string) => (id ? batchOf(id).billCode : ''),
    close: (id: string) => void batches.delete(id),
    /** A server that restarts has lost them. */
    restart: () => batches.clear(),
  }
}

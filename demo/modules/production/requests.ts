/*
 * Defines the bills by which production draws material, hands finished goods to the warehouse and
 * confirms assembled output. Each is created from a cited task, whose open quantity is copied into
 * the lines where the cite gives a `work`. The `worksOut` functions of the lines turn a requested
 * quantity into what has been moved, by the factor `done`. Picking also wraps the creating call to
 * propose storage places, and assembled output derives its header totals from its lines.
 */
import type { Actions, BillKind, Table } from '../../firm.ts'
import type { Row } from '../../answers.ts'
import { sumOf, unitAs } from '../../bills/shapes.ts'
import { itemOf } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { whereGoodsLie } from '../../stock.ts'
import { less, ofTask, ownMake } from './shared.ts'

/**
 * Kinds extend `request.header` by their own fields, so a field added here reaches them all;
 * `satisfies` keeps it a plain string that can be put into a template.
 */
const request = {
  ...ownMake,
  samples: 'cited',
  header: 'DeptCode PersonCode Remark',
  known: ofTask,
} satisfies Partial<BillKind>

const picked: Table = {
  id: 'PickAppriseSubID',
  quantity: 'Quantity',
  counted: 'anew',
  fields: 'WareHouseCode LocationCode ProductNumber ProductDate InvalidityDate EOutDrawTime RemarkSub',
  // Picking is all or nothing, while issuing follows the share done: for a Quantity of 40, a share
  // of 0.5 gives 40 picked and 20 issued, and a share of 0 gives 0 for both. A warehouse that is
  // not found counts as having no locations.
  worksOut: ({ WareHouseCode, Quantity }, done) => ({
    EPickQuantity: done ? Quantity : 0,
    EOutQuantity: rounded(Number(Quantity) * done),
    IsExistLocation: !!itemOf('WareHouseCode', WareHouseCode)?.more.IsExistLocation,
  }),
}

/** Goods with a storage location of their own are proposed from there; for others somebody has to choose. */
const proposingPlaces = ({ TaskCreate }: Actions): Actions => ({
  // Lets the common call build the proposal and then completes its lines in place, which is why
  // the same answer is returned.
  TaskCreate(body, user) {
    const answer = TaskCreate!(body, user)
    for (const line of (answer.data as { SubTable: Row[] }).SubTable) {
      // Only the first place found is considered. If the goods lie nowhere, `place` is undefined
      // and the line stays without a proposal.
      const [place] = whereGoodsLie(line).rows!
      // Copies all fields of the place, so those the line has under the same names are
      // overwritten.
      if (place?.IsExistLocation) Object.assign(line, place)
    }
    return answer
  },
})

/** What the line asks of the warehouse, and what it hands over. */
export const requests: Record<string, BillKind> = {
  SCPickApprise: {
    ...request,
    title: '领料申请',
    prefix: 'LLSQ',
    id: 'PickAppriseMainID',
    number: 'PickAppriseCode',
    status: 'Apprise',
    states: { '01': '待提交', '02': '待出库', '03': '已执行', '04': '已出库' },
    open: '02 03',
    header: `${request.header} PickingTypeCode`,
    // What is used up for development belongs to no order.
    worksOut: ({ PickingTypeCode }) => ({
      IsPublic: PickingTypeCode === '04',
      IsPrivate: PickingTypeCode !== '04',
    }),
    required: 'PickingTypeCode PersonCode PartyEntryCode PRCTaskID MatInCode',
    tables: { SubTable: picked },
    cites: [
      {
        refer: 'ReferTask',
        create: 'TaskCreate',
        from: 'SCPRCTask',
        hands: 'PRCTaskID PRCTaskID PRCTaskID',
        origin: { id: 'PRCTaskID' },
        same: 'PRCTaskID',
        open: '03 04 05',
        again: { counts: 'TaskStatus', status: 'Picking' },
      },
    ],
    also: proposingPlaces,
  },
  SCDeliveryOut: {
    ...request,
    title: '产入申请',
    prefix: 'CRSQ',
    id: 'IngoingMainID',
    number: 'IngoingCode',
    status: 'Delivery',
    states: { '01': '待提交', '02': '待入库', '03': '已执行', '04': '已入库' },
    open: '02 03',
    listsLines: true,
    required: 'PersonCode PartyEntryCode ShopStoreCode ReferBillCode',
    tables: {
      SubTable: {
        id: 'IngoingSubID',
        quantity: 'OutQuantity',
        counted: 'anew',
        required: 'PRCTaskID',
        fields: 'PRCTaskID ProductNumber ProductDate InvalidityDate RemarkSub',
        // The amount stored follows the share done: an OutQuantity of 30 at 0.5 gives 15, which is
        // the field that `sums` names.
        worksOut: ({ OutQuantity }, done) => ({ EMoveInQuantity: rounded(Number(OutQuantity) * done) }),
        sums: 'EMoveInQuantity',
      },
    },
    cites: [
      {
        refer: 'ReferTask',
        create: 'TaskCreate',
        from: 'SCPRCTask',
        hands: 'PRCTaskID MatInCode ProductNumber MayReferQuantity',
        origin: { id: 'PRCTaskID' },
        open: '04 05',
        into: 'SubTable',
        work: { whole: 'Quantity', taken: 'ApplyQuantity', left: 'MayReferQuantity', by: 'OutQuantity' },
        lineTakes: { ...unitAs('PU'), ReferQuantity: 'MayReferQuantity', OutQuantity: 'MayReferQuantity' },
      },
    ],
  },
  SCSimplifyOut: {
    ...request,
    title: '组装产出单',
    prefix: 'ZZCC',
    id: 'SimplifyOutMainID',
    number: 'SimplifyOutCode',
    status: 'Simplify',
    states: { '01': '待确认', '02': '已确认' },
    header: `${request.header} SimplifyMainID AcceptQuantity VerifyDeliveryQuantity VerifyScrapQuantity`,
    required: 'PersonCode PartyEntryCode ShopStoreCode SimplifyMainID MatInCode',
    // The header follows the lines: quantities of 30 and 20 with 2 scrapped give 50 accepted and
    // 48 good. Whatever stood in the two header fields is overwritten.
    agree({ header, tables }) {
      header.AcceptQuantity = sumOf(tables.SubTable!, 'Quantity')
      // Needs the total set just before. Missing scrap counts as zero in `less`, so all accepted
      // pieces are then good.
      header.VerifyDeliveryQuantity = less(header.AcceptQuantity, header.VerifyScrapQuantity)
    },
    tables: {
      SubTable: {
        id: 'GradingID',
        quantity: 'Quantity',
        counted: 'anew',
        fields: 'SimplifyMainID ProductNumber RemarkSub',
      },
    },
    cites: [
      {
        refer: 'ReferTask',
        create: 'TaskCreate',
        from: 'SCSimplifyTask',
        hands: 'SimplifyMainID SimplifyMainID SimplifyMainID',
        origin: { id: 'SimplifyMainID' },
        into: 'SubTable',
        work: {
          whole: 'TaskQuantity',
          taken: 'EDeliveryTaskQuantity',
          left: 'MayReferQuantity',
          by: 'Quantity',
        },
        takes: {
          PRCTaskID: 'SimplifyMainID',
          PRCTaskCode: 'SimplifyCode',
          AcceptQuantity: 'MayReferQuantity',
          VerifyDeliveryQuantity: 'MayReferQuantity',
        },
        lineTakes: {
          ...unitAs('PU'),
          ProductNumber: 'BatchNumber',
          ReferQuantity: 'MayReferQuantity',
          Quantity: 'MayReferQuantity',
        },
        remembered: true,
        same: 'MatInCode',
      },
    ],
  },
}

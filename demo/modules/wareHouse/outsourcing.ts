/*
 * Builds the three bills for goods at outside processors from one function, which takes the titles
 * and codes of a bill and the word for the document it cites. Such a bill doubles as a purchase:
 * new ones are checked by their processor fields, others by the purchase fields. The issue then
 * replaces the tables to accept quantities under a second name.
 */
import type { BillKind, Module } from '../../firm.ts'
import { text, type Row } from '../../answers.ts'
import { words } from '../../bills/kinds.ts'
import { cite, goods, purchase, purchased, stockBill } from '../../bills/shapes.ts'
import { titleOf } from '../../masters.ts'

export const menu: Module['menu'] = {
  委外发料: {
    委外发料单: 'KFDelegateOut',
    选择通知单发料: 'KFDelegateOutReferTrustSend',
    新建委外发料: 'KFDelegateOutCreate',
  },
  委外收货: {
    委外收货单: 'KFDelegateDeliver',
    选择验收单收货: 'KFDelegateDeliverReferTrustAccept',
    新建委外收货: 'KFDelegateDeliverCreate',
  },
  委外退货: {
    委外退货单: 'KFDelegateExit',
    选择通知单退货: 'KFDelegateExitReferTrustBack',
    新建委外退货: 'KFDelegateExitCreate',
  },
}

export const operations: Module['operations'] = {
  KFS1: '委外发料 委外补料',
  KFS2: '委外退货 委外返修',
  KFS3: '委外完工入库 委外余料收回',
}

/** A new bill tells who processes the goods; later ones tell of a purchase. */
const required = (header: Row) =>
  'TrustBaccCode' in header ? 'TrustBaccCode BusinessTypeID TrustNatureCode' : purchase.required

/**
 * Copied from `purchased` with one more field, and used twice: in the common tables and again in
 * those of the issue, which replace them.
 */
const boxed = { ...purchased, fields: 'PartBoxNumber' }

const outsourcing = (
  told: Pick<BillKind, 'title' | 'prefix' | 'status' | 'operations'>,
  documents: string,
): BillKind => ({
  ...stockBill,
  ...purchase,
  ...told,
  header: `${purchase.header} TrustBaccCode TrustNatureCode TrustSendCode TrustOrderCode ContractCode
    ${documents}Code`,
  known: 'OperationTypeCode',
  required: 'DeptCode WareHouseCode',
  // Goes beyond the static `required` list, which has just the department and the warehouse,
  // because the rest depends on the header. The presence of TrustBaccCode counts, not its value: a
  // header that has it empty is still treated as new and is asked for it.
  refuses({ header }) {
    // Stops at the first field without text, so one message comes back at a time. If none is
    // missing, `missing` is undefined and nothing is refused.
    const missing = words(required(header)).find(field => !text(header[field]))
    return missing && `请填写${titleOf(missing)}`
  },
  tables: goods('InOutSubID', 'InQuantity', boxed),
  cites: [
    {
      ...cite(documents),
      takes: { TrustBaccCode: 'BaccCode', TrustOrderCode: 'OrderCode' },
      // It follows from the business unit.
      asks: 'CompanyID CompanyName',
    },
  ],
  agree({ header }, { likely }) {
    // Has to come before the clearing below. In the other order, a bill made by hand that lost its
    // BaccCode would lose its processor too.
    header.TrustBaccCode = header.BaccCode
    // Nobody has told yet what only a purchase needs.
    if (header.GenerationTypeNumber === 'ManuallyCreate' && likely(0.5))
      Object.assign(header, { BaccCode: '', BillingTypeCode: '', PurchaseTypeCode: '' })
  },
})

/** What outside processors get and bring back. */
export const bills: Module['bills'] = {
  KFDelegateDeliver: outsourcing(
    { title: '委外收货单', prefix: 'KWR', status: 'DelegateDeliver', operations: 'KFS3' },
    'TrustAccept',
  ),
  KFDelegateExit: outsourcing(
    { title: '委外退货单', prefix: 'KWT', status: 'DelegateExit', operations: 'KFS2' },
    'TrustBack',
  ),
  KFDelegateOut: {
    ...outsourcing(
      { title: '委外发料单', prefix: 'KWF', status: 'DelegateOut', operations: 'KFS1' },
      'TrustSend',
    ),
    // Issues made by hand tell what goes out, and are kept like all others.
    tables: goods('InOutSubID', 'InQuantity', { ...boxed, alias: { OutQuantity: 'InQuantity' } }),
  },
}

import { typed, type Checks } from '../kit'
import * as by from '../bills/filters'
import { asAgreed, outsourcingDocuments, outsourcingFilters, processing } from '../bills/outsourcing'
import { storedPurchaseLines, typedCorrection } from '../bills/purchase'
import { scannedBill } from '../bills/scannedBill'
import { company, operationOf, twoTabs } from '../bills/stock'

type Asked = Checks<'BusinessTypeID' | 'CompanyID' | 'OperationTypeCode'>

interface Outsourced {
  name: string
  controller: string
  status: string
  billCode: string
  /** What has been agreed with the processor, and the word for it in the controller's actions. */
  document: string
  word: string
  /** What it asks for between the processor and the nature of the work. */
  asks: Asked
}

const documents = ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract']

const checksWith = (asks: Asked) => ({
  DeptCode: '请填写部门',
  WareHouseCode: '请填写仓库',
  TrustBaccCode: '请填写委外单位',
  ...asks,
  TrustNatureCode: '请填写委外性质',
})

/** A scanned bill about goods that an outside processor gets or brings back. */
export function outsourcing({ document, word, asks, ...told }: Outsourced) {
  const bill = scannedBill({
    ...told,
    tabs: twoTabs,
    shows: {
      日期: 'BillDate',
      委外单位: 'TrustBaccName',
      仓库: 'WareHouseName',
      部门: 'DeptName',
      库管员: 'PersonName',
    },
    header: processing({ partner: by.partner, company }, operationOf(told.billCode)),
    lines: storedPurchaseLines(...documents),
    checks: checksWith(asks),
    counterparty: 'BaccCode',
  })

  return {
    list: (details: string) =>
      bill.list({ details, filters: outsourcingFilters(typed(word + 'Code', document + '号')) }),

    details: (correction: string) => bill.details({ correction }),

    scan: bill.scan,

    refer: (page: string) => bill.refer(outsourcingDocuments('选择' + document, word, page)),

    cite: (asked = asks) =>
      bill.cite({ 1: `/${word}Create` }, { sources: asAgreed, checks: checksWith(asked) }),

    update: () => typedCorrection(told, ...documents),
  }
}

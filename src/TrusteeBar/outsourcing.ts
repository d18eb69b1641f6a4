import { looked, notTaken, picked, remark, typed, type Checks } from '../kit'
import { outsourcingDocuments } from '../bills/documents'
import * as by from '../bills/filters'
import { storedPurchaseLines, typedCorrection } from '../bills/purchase'
import { scannedBill } from '../bills/scannedBill'
import {
  cited,
  company,
  heading,
  more,
  officeContact,
  operationOf,
  project,
  twoTabs,
  unit,
  wareHouse,
} from '../bills/stock'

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

const processor = picked('TrustBacc', '委外单位', 'TrustBaccRef')
const nature = looked('TrustNature', '委外性质', 'TrustNature')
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
    header: [
      ...heading,
      operationOf(told.billCode),
      picked('Dept', '部门', 'DeptRef'),
      picked('Person', '库管员', 'PersonRef'),
      ...more(picked('Counterman', '经办人', 'CountermanRef')),
      wareHouse,
      ...more(by.partner, project, cited),
      ...officeContact,
      remark('Remark', '备注'),
      unit,
      company,
      processor,
      nature,
    ],
    lines: storedPurchaseLines(...documents),
    checks: checksWith(asks),
    counterparty: 'BaccCode',
  })

  return {
    list: (details: string) =>
      bill.list({
        details,
        filters: [
          ...by.date,
          unit,
          company,
          by.number,
          typed(word + 'Code', document + '号'),
          by.person,
          by.dept,
          by.partner,
          by.wareHouse,
        ],
      }),

    details: (correction: string) => bill.details({ correction }),

    scan: bill.scan,

    refer: (page: string) => bill.refer(outsourcingDocuments('选择' + document, word, page)),

    /** Who is in charge of a document stays so. */
    cite: (asked = asks) =>
      bill.cite(
        { 1: `/${word}Create` },
        { people: 'cited', sources: notTaken(nature, ...officeContact), checks: checksWith(asked) },
      ),

    update: () => typedCorrection(told, ...documents),
  }
}

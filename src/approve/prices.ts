/*
 * Describes the pages on which an approver chooses between suppliers' prices, for two kinds of
 * documents with the same list and the same shape of header. Their details differ in what comes
 * first: a comparison starts from the suppliers and holds the goods under each, while a parity
 * starts from the goods and holds the suppliers under each. The nesting is told by `holds`, whose
 * `by` names the fields that tie the inner rows to the outer line.
 */
import { about, details, list, strong, type BillLine, type Section } from '../kit'
import { makers } from '../bills/bill'
import { goodsName } from '../bills/goods'
import { approvalDetails, approvalList, type ApprovalKind } from './approval'
import { kinds } from './kinds'

/**
 * Which supplier gets the order: quotations compared as a whole, or goods by goods. Without them nobody can decide.
 */

const prices = (kind: ApprovalKind) =>
  list(
    approvalList(kind, {
      经办人: about('PersonName'),
      日期: 'BillDate',
      部门: 'DeptName',
      工程项目: 'ProjectName',
      业务单元: 'BusinessTypeName',
    }),
  )

/**
 * The label of the document's number differs by kind, so it comes in as a computed key, and stands
 * first because it is written first.
 */
const header = (label: string, code: string) => ({
  [label]: code,
  日期: 'BillDate',
  公司机构: 'CompanyName',
  业务单元: 'BusinessTypeName',
  部门: 'DeptName',
  经办人: 'PersonName',
})

const assist: Section = {
  title: '辅助信息',
  pairs: {
    采购类型: 'PurchaseTypeName',
    工程项目: 'ProjectName',
    备注: 'Remark',
    ...makers,
  },
}

/** Servers call him either. */
const supplier = '{BaccName|SupplierName}'

/**
 * Kept apart from quoteLine because the flat section of a comparison needs the same pairs with the
 * supplier in front of them.
 */
const quoted = {
  规格型号: 'SpeciModel',
  单位: 'UnitName',
  数量: 'Quantity',
  单价: 'InTaxPrice',
  金额: 'InTaxMoney',
  交货日期: 'DeliveryDate',
  备注: 'RemarkSub',
}

const quoteLine: BillLine = { title: goodsName, pairs: quoted }

export const PHCompare = prices(kinds.Compare)

/**
 * Both sections read ComparisonChildTable: first under the supplier whose QuoteMainID a row
 * shares, then as one flat list. A row with QuoteMainID 5 thus belongs to the quotation 5 above
 * and appears again below, where the supplier has to be a pair of its own because no outer line
 * tells it.
 */
export const PHCompareDetails = details(
  approvalDetails(kinds.Compare, {
    header: header('比较单号', 'CompareCode'),
    headerDecides: false,
    sections: [
      {
        title: '供应商报价',
        table: 'ComparisonParentTable',
        always: true,
        line: {
          title: supplier,
          pairs: {
            报价单号: 'QuoteCode',
            报价日期: 'BillDate',
            报价金额: strong('QuoteMoney'),
            付款条件: 'PaymentTermName',
          },
          holds: { title: '报价货品', table: 'ComparisonChildTable', by: ['QuoteMainID'], line: quoteLine },
        },
      },
      {
        title: '报价明细',
        table: 'ComparisonChildTable',
        always: true,
        line: { ...quoteLine, pairs: { 供应商: supplier, ...quoted } },
      },
      assist,
    ],
  }),
)

export const PHParity = prices(kinds.Parity)

export const PHParityDetails = details(
  approvalDetails(kinds.Parity, {
    header: header('比价单号', 'ParityCode'),
    headerDecides: false,
    sections: [
      {
        title: '询价货品',
        table: 'SubTable',
        always: true,
        line: {
          title: goodsName,
          pairs: {
            询价单号: 'InquiryCode',
            规格型号: 'SpeciModel',
            数量: '{Quantity} {UnitName}',
            需求日期: 'RequireDate',
          },
          holds: {
            title: '供应商报价',
            table: 'ParitySourceTable',
            by: ['InquiryMainID', 'InquirySubID'],
            line: {
              title: supplier,
              pairs: {
                单价: strong('InTaxPrice'),
                金额: 'InTaxMoney',
                交货日期: 'DeliveryDate',
                付款条件: 'PaymentTermName',
                备注: 'RemarkSub',
              },
            },
          },
        },
      },
      assist,
    ],
  }),
)

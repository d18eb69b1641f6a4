/*
 * Describes the list of purchase requests and the page of a single one. Both take the same kind,
 * which has no stem of its own, so its id and number are RequisiteMainID and RequisiteCode. The
 * urgent mark is shown by both pages.
 */
import { about, details, list } from '../kit'
import { files, urgent } from '../bills/approval'
import { makers } from '../bills/bill'
import { goodsSection } from '../bills/goods'
import { approvalDetails, approvalList } from './approval'
import { kinds } from './kinds'

/** What a department asks the purchasers to buy. */
export const PHRequisite = list(
  approvalList(
    kinds.Requisite,
    {
      经办人: about('PersonName'),
      紧急采购: urgent,
      申请日期: 'BillDate',
      部门: 'DeptName',
      采购类型: 'PurchaseTypeName',
      项目名称: 'ProjectName',
    },
    { choicesFirst: true },
  ),
)

/**
 * `makers` stands in the header, since there is no section for assisting facts as orders have. It
 * is spread last, so a label that it shares with the pairs above would take its value from
 * `makers`.
 */
export const PHRequisiteDetails = details(
  approvalDetails(kinds.Requisite, {
    header: {
      请购单号: 'RequisiteCode',
      公司机构: 'CompanyName',
      申请日期: 'BillDate',
      业务单元: 'BusinessTypeName',
      部门: 'DeptName',
      经办人: 'PersonName',
      紧急采购: urgent,
      采购类型: 'PurchaseTypeName',
      采购组织: 'SupplyBranchName',
      项目名称: 'ProjectName',
      备注: 'Remark',
      ...makers,
    },
    sections: [
      goodsSection('RequisiteSubID', {
        规格型号: 'SpeciModel',
        单位: 'UnitName',
        货品属性: 'MaterialCharacter',
        件数: 'VisualUnitQuantity',
        需求日期: 'RequireDate',
        数量: 'Quantity',
        销售订单: 'SellOrderCode',
        备注: 'RemarkSub',
      }),
      files('RequisiteDocumentTable'),
    ],
  }),
)

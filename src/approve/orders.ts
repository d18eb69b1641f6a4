/*
 * Describes the list and the details page of orders, once for buying and once for selling, out of
 * two functions that both sides share. A kind from `kinds` brings the controller, page and field
 * names; approvalList or approvalDetails joins it with the labelled fields given here, and list or
 * details makes the page of that. What differs between the sides comes in as arguments, so a
 * change inside either function reaches both.
 */
import { about, amount, details, list } from '../kit'
import { files } from '../bills/approval'
import { makers } from '../bills/bill'
import { goodsSection } from '../bills/goods'
import { amountsAndMoney } from '../bills/office'
import { approvalDetails, approvalList, contactPairs, type ApprovalKind } from './approval'
import { kinds } from './kinds'

/** Orders to suppliers and from customers, told apart by what the other party is called. */

const orders = (kind: ApprovalKind, partner: string) =>
  list(
    approvalList(kind, {
      经办人: about('PersonName'),
      订单金额: amount('OrderMoney'),
      [partner]: 'BaccName',
      订单日期: 'BillDate',
      部门: 'DeptName',
      项目名称: 'ProjectName',
    }),
  )

/**
 * `type` is spread between 经办人 and 合同编号, so its pair takes that place; a label that is used again
 * further down would lose its value to the later one. OrderCode can be written out because both
 * kinds have the stem Order.
 */
const orderDetails = (kind: ApprovalKind, partner: string, type: Record<string, string>) =>
  details(
    approvalDetails(kind, {
      header: {
        订单编号: 'OrderCode',
        公司机构: 'CompanyName',
        订单日期: 'BillDate',
        业务单元: 'BusinessTypeName',
        部门: 'DeptName',
        经办人: 'PersonName',
        ...type,
        合同编号: 'ContractCode',
        订单金额: 'OrderMoney',
        [partner]: about('BaccName'),
        项目名称: 'ProjectName',
        备注: 'Remark',
      },
      sections: [
        goodsSection('OrderSubID', {
          规格型号: 'SpeciModel',
          单位: 'UnitName',
          货品属性: 'MaterialCharacter',
          件数: 'VisualUnitQuantity',
          交货日期: 'DeliveryDate',
          数量: 'Quantity',
          申请部门: 'ApplyDeptName',
          单价: 'InTaxPrice',
          申请人: 'ApplyPersonName',
          金额: 'InTaxMoney',
          备注: 'RemarkSub',
        }),
        {
          title: '辅助信息',
          pairs: {
            开票类型: 'BillingTypeName',
            付款条件: 'PaymentTermName',
            运输方式: 'TransferWayName',
            结算方式: 'SettleName',
            ...contactPairs,
            ...makers,
          },
        },
        files('OrderDocumentTable'),
      ],
      totals: { table: 'SubTable', of: amountsAndMoney },
    }),
  )

export const PHBuyOrder = orders(kinds.BuyOrder, '供应商')
export const PHBuyOrderDetails = orderDetails(kinds.BuyOrder, '供应商', { 采购类型: 'PurchaseTypeName' })

export const PHSellOrder = orders(kinds.SellOrder, '客户')
export const PHSellOrderDetails = orderDetails(kinds.SellOrder, '客户', { 销售类型: 'SellTypeName' })

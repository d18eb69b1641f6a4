import {
  carried,
  constant,
  dated,
  folded,
  looked,
  ofHeader,
  orBlank,
  picked,
  remark,
  sameAs,
  shown,
  toggled,
  typed,
  type Field,
} from '../kit'
import { purchaseMoney, purchasePrice, taxRate } from '../bills/purchase'
import {
  applicant,
  lotNumber,
  inQuantity,
  lineRemark,
  location,
  more,
  pieces,
  project,
  references,
  shelfLife,
  stockLines,
  terms,
  wareHouse,
  unit,
} from '../bills/stock'

/** Bills of the firm's own warehouse with its suppliers. Each names everybody who has to do with the goods. */

const contact = folded('联系信息')(
  typed('ContactAddress', '联系地址'),
  typed('ContactPerson', '联系人'),
  typed('PostCode', '邮政编码'),
  typed('PostAddress', '邮政地址'),
  typed('TelephoneCode', '电话'),
  typed('MobileTeleCode', '手机号'),
  typed('Fax', '传真'),
  typed('Email', 'Email'),
)

const transport = folded('运输信息')(
  picked('TrafficUnit', '承运单位', 'BaccRef'),
  typed('TrafficNumber', '运单号'),
  typed('TrafficPaymentCode', '运费付款'),
)
const driver = folded('运输信息')(
  typed('DriverCode', '司机编号'),
  typed('DriverName', '司机姓名'),
  typed('DriverPhoneCode', '司机电话'),
  typed('VehicleCode', '车牌号'),
)

/** `cited` are the numbers of the documents that only bills of this kind cite. */
export const purchaseTrade = <const Key extends string>(...cited: Key[]) => [
  ...carried('InOutMainID'),
  shown('InOutCode', '单据号'),
  dated('BillDate', '单据日期', 'never empty'),
  ...more(shown('GenerationTypeNumber', '创建方式', 'GenerationTypeName')),
  shown('CompanyID', '公司机构', 'CompanyName'),
  unit,
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  ...more(picked('Counterman', '采购员', 'CountermanRef')),
  wareHouse,
  looked('BillingType', '开票类型', 'BillingType'),
  ...carried('PayableModeCode'),
  looked('PurchaseType', '采购类型', 'PurchaseType'),
  picked('Bacc', '供应商', 'SupplierRef'),
  picked('BusBacc', '垫付单位', 'BaccRef'),
  picked('MovBacc', '发货单位', 'BaccRef'),
  picked('TaxBacc', '开票单位', 'BaccRef'),
  ...contact,
  ...more(project, ...terms),
  ...transport,
  ...more(dated('PayingDate', '付款日期')),
  ...driver,
  ...carried('IsNonStockBusiness'),
  shown('ReferBillCode', '引用单号'),
  remark('Remark', '备注'),
  ...carried(...cited),
  ...carried('ContractCode', 'PurchaseOrderCode', 'PoundMainID', 'PoundCode', 'IsEntrustWork'),
  ...carried('EntrustContractCode', 'EntrustOrderCode', 'EntrustBaccCode'),
  ...carried('PayingPurchaseMoney', 'EPayingApplyMoney', 'EPayingPaymentMoney'),
  ...more(toggled('IsCashSettlement', '现金结算')),
]

export const purchaseTradeChecks = {
  BusinessTypeID: '请填写业务单元',
  DeptCode: '请填写部门',
  BaccCode: '请填写供应商',
  BillingTypeCode: '请填写开票类型',
  PurchaseTypeCode: '请填写采购类型',
  WareHouseCode: '请填写仓库',
  BusBaccCode: '请填写垫付单位',
  MovBaccCode: '请填写发货单位',
  TaxBaccCode: '请填写开票单位',
}

/** Lines tell the weight, which is the quantity, and of which documents they are part. */
export const purchaseTradeLines = (isCited: Field, ...documents: string[]) =>
  stockLines({
    quantity: inQuantity,
    pieces,
    prices: [purchasePrice, purchaseMoney],
    fields: [
      ...orBlank(lotNumber, ...shelfLife),
      ...carried('InOutSubID', 'MatInCode', 'UnitCode'),
      inQuantity,
      purchasePrice,
      purchaseMoney,
      taxRate,
      ...carried('VisualUnitCode', 'VisualUnitBaseRate'),
      // Goods that are not counted in pieces say nothing of them.
      { ...pieces, ifMissing: null },
      ...carried('UnitBaseRate', 'IsExistVisualUnit'),
      location,
      ...applicant,
      lineRemark,
      isCited,
      ...references(...documents, 'Contract'),
      ...carried('PoundMainID', 'PoundCode'),
      ...references('Planning', 'EntrustContract', 'EntrustOrder'),
      ...carried('EntrustOrderRawID', 'IsPresent'),
      sameAs('NetWeightQuantity', inQuantity),
      constant('NetMoistureRate', 0),
      constant('ComMoistureRate', 0),
      sameAs('ComWeightQuantity', inQuantity),
      constant('PartBoxNumber', 0),
      ofHeader('InOutMainID'),
    ],
  })

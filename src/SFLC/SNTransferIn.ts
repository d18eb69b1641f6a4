/*
 * Shows goods returned to a production centre: first the bills already received, then the
 * documents from which something can still be received. The received ones are a list and a details
 * page written out in full. For the others, sent builds a list and a details page per kind of
 * document, joined by one acceptance, and is called once for each of three kinds. Rows that
 * several pages have in common are constants, spread or placed whole into each page.
 */
import {
  about,
  details,
  fromMaster,
  labelled,
  list,
  long,
  period,
  picked,
  strong,
  typed,
  type PairRows,
  type Pairs,
  type Section,
} from '../kit'
import { acceptance } from '../bills/acceptance'
import { madeBy } from '../bills/bill'
import { stockActions } from '../bills/decisions'
import { goodsOf, goodsSection, placeAndDates, shownGoods } from '../bills/goods'
import { wareHouse } from '../bills/header'
import { operationType } from '../bills/internal'

/**
 * Every path in this module begins with it, the accepting ones included.
 */
const controller = '/SNTransferIn'
const title = '领料退回『详情』'

/**
 * A list of fields, not a single one: it is spread into the filters, and its keys are mapped into
 * sends.
 */
const days = period('退回日期')
const number = typed('IngoingCode', '退回单号')

/**
 * The key of the quantity is left to the caller, because a received bill holds it in InQuantity
 * whereas a sent document is read through a template of two keys.
 */
const goods = (quantity: string): PairRows => [
  { 规格型号: 'SpeciModel', 单位: 'UnitName' },
  { 货品属性: 'MaterialCharacter', 数量: quantity },
  { 批号: strong('ProductNumber'), 净重: 'NetWeightQuantity' },
  { 回潮: 'NetMoistureRate', 包数: 'PartBoxNumber' },
]
const remark = { 备注: long('RemarkSub') }
/**
 * Used whole as a header row and spread among the pairs of a list row, so it has to stay a plain
 * object of pairs.
 */
const company = { 公司机构: 'CompanyName', 加工机构: 'ProductBranchName' }
/**
 * The title comes after the spread so that it replaces the one goodsSection may bring. Taking the
 * parameters from goodsSection keeps both signatures in step.
 */
const goodsLines = (...told: Parameters<typeof goodsSection>): Section => ({
  ...goodsSection(...told),
  title: '明细物料',
})

// --- what has been received --------------------------------------------------------------------------

/** Goods that a production centre has received. Nobody writes such a bill: it is made by accepting what was sent. */
export const SNTransferIn = list({
  title: '领料退回记录',
  path: controller + '/getList',
  counts: controller + '/getStatusDetail',
  status: 'TransferIn',
  tabs: { 待审核: '01', 已审核: '02' },
  filters: [
    ...days,
    picked('Dept', '生产车间', 'DeptRef'),
    picked('Person', '经办人', 'PersonRef'),
    wareHouse,
    operationType('KFPickingBack'),
    number,
  ],
  sends: [
    ...days.map(({ key }) => key),
    ...[number.key, 'PersonCode', 'DeptCode', 'OperationTypeCode', wareHouse.key],
  ],
  id: 'IngoingMainID',
  row: {
    title: '{RowNumberID} 单据号—{IngoingCode}',
    pairs: {
      生产车间: about('DeptName'),
      单据日期: 'BillDate',
      生产中心: 'ProductLineName',
      生产班组: 'ProductTeamName',
      经办人: 'PersonName',
    },
    more: {
      生产班次: 'PartyEntryName',
      出入性质: 'IngoingNatureName',
      ...company,
      制单人: 'MakerName',
      提交人: 'CheckerName',
    },
  },
  opens: { page: 'SNTransferInDetails', made: { InOutMainID: 'IngoingMainID' } },
})

/**
 * The list knows a bill by IngoingMainID but this page by InOutMainID. The made entry in the
 * list's opens bridges the two names, so renaming the id here means changing it there.
 */
export const SNTransferInDetails = details({
  title,
  id: 'InOutMainID',
  load: controller + '/getOne',
  header: [
    { 单据号: 'IngoingCode', 单据日期: 'BillDate' },
    company,
    { 生产中心: 'ProductLineName', 生产班组: 'ProductTeamName' },
    { 生产班次: 'PartyEntryName', 生产车间: 'DeptName' },
    { 出入性质: 'IngoingNatureName', 经办人: 'PersonName' },
    { 引用单号: 'ReferBillCode' },
    { 备注: long('Remark') },
    ...madeBy,
  ],
  sections: [
    goodsLines('IngoingSubID', [...goods('InQuantity'), ...placeAndDates, remark], {
      ofHeader: ['IsExistLocation'],
    }),
    {
      title: '条码明细',
      table: 'IngoingBarTable',
      line: shownGoods('SequenceSubID', [
        { 货品条码: 'BasicBarcode', 批号: 'ProductNumber' },
        { 规格型号: 'SpeciModel', 货品特征: 'MaterialCharacter' },
        { 单位: 'UnitName', 数量: 'Quantity' },
        { 净重: 'NetWeightQuantity', 回潮: 'NetMoistureRate' },
        { 附加信息: long('BarcodeDetails') },
      ]),
    },
  ],
  totals: { table: 'SubTable', of: { 数量: 'InQuantity', 件数: 'VisualUnitQuantity' } },
  actions: stockActions(controller, 'IngoingCode'),
})

// --- what can be received ----------------------------------------------------------------------------

interface Sent {
  /** The word before MainID, SubID and Code. */
  word?: string
  /**
   * The label of BillDate in the list; 退回日期 if left out.
   */
  dated?: string
  /** What a row tells besides the workshop for which the goods are, and what it tells on demand. */
  shows: Pairs
  /**
   * A record of pairs like shows, whereas header is a list of rows: shared rows are spread
   * differently into each.
   */
  more: Pairs
  /**
   * Stands between the row of number and date, which is the same for all kinds, and the rows on
   * who made the bill.
   */
  header: PairRows
}

/** Where the goods lay, and for what. */
const place = { 存放位置: 'ShopStoreName', 生产任务: 'PRCTaskCode' }

/** Documents with which others have sent goods, and one of them with its goods. */
function sent(kind: string, { word = 'InOut', dated = '退回日期', shows, more, header }: Sent) {
  // The word yields three keys. Without one they are InOutCode, InOutMainID and InOutSubID; with
  // Ingoing they are IngoingCode, IngoingMainID and IngoingSubID.
  const code = word + 'Code'
  // One acceptance serves both list and details, so both go to the same create path with the same
  // id. For ClientOut that path is /SNTransferIn/ClientOutCreate.
  const accepted = acceptance(`${controller}/${kind}Create`, word + 'MainID')
  // Names two keys because the quantity may stand under either. Lines and totals share the
  // template, so that the sum reads the same figures as the lines.
  const quantity = '{OutQuantity|InQuantity}'
  return {
    refer: list({
      title: '车间退回创建『领料退回』',
      path: `${controller}/Refer${kind}`,
      filters: [
        ...days,
        fromMaster('Dept', '生产车间'),
        fromMaster('Material', '货品编号'),
        fromMaster('MaterialSort', '货品分类'),
        typed('PRCTaskCode', '生产任务'),
        number,
      ],
      row: {
        title: `{RowNumberID} 单据号-{${code}}`,
        pairs: { 领料车间: about('DeptName'), [dated]: 'BillDate', ...shows },
        more,
        unfolds: { ...goodsOf(`${controller}/Refer${kind}QuerySub`), label: '货品信息' },
      },
      ...accepted.rows(`SNTransferInRefer${kind}Details`),
    }),
    details: accepted.details({
      title,
      load: `${controller}/get${kind}One`,
      header: [{ 单据号: code, 单据日期: 'BillDate' }, ...header, ...madeBy],
      sections: [goodsLines(word + 'SubID', [...goods(quantity), place, remark])],
      totals: { table: 'SubTable', of: { 数量: quantity, 净重: 'NetWeightQuantity' } },
    }),
  }
}

const centre = { 公司机构: 'CompanyName', 生产中心: 'ProductLineName' }
/**
 * Two rows, therefore spread, while centre and made are single rows that can also be merged into
 * the pairs of a list.
 */
const fetched: PairRows = [
  { 领料车间: 'DeptName', 领料员: 'CountermanName' },
  { 仓库: 'WareHouseName', 库管员: 'PersonName' },
]
const made = { 业务类型: 'OperationTypeName', 创建方式: 'GenerationTypeName' }
const customer = { 受托客户: long('EntrustBaccName') }
const project = { 项目名称: long('ProjectName') }

/**
 * The header common to ClientOut and FactoryOut. They differ in a single row, for whom the goods
 * were meant: the customer for one, the project for the other.
 */
const whole = (whose: PairRows[number]): PairRows => [
  centre,
  ...fetched,
  made,
  { 引用单号: 'ReferBillCode', 专料申请: 'PickAppriseCode' },
  whose,
  { 领取要求: long('Remark') },
]

/**
 * The kind is woven into names: ClientOut gives the paths /SNTransferIn/ReferClientOut and
 * /SNTransferIn/getClientOutOne, and the page SNTransferInReferClientOutDetails. That page name is
 * built as a string inside sent, so the export has to be spelled exactly like it; the compiler
 * doesn't notice a difference.
 */
export const { refer: SNTransferInReferClientOut, details: SNTransferInReferClientOutDetails } = sent(
  'ClientOut',
  {
    dated: '单据日期',
    shows: { 仓库: 'WareHouseName', 领料员: 'CountermanName', 受托客户: 'EntrustBaccName' },
    more: { ...centre, 库管员: 'PersonName', 业务类型: 'OperationTypeName' },
    header: whole(customer),
  },
)

/**
 * Gives neither word nor dated, so its keys begin with InOut and its date is labelled 退回日期.
 */
export const { refer: SNTransferInReferFactoryOut, details: SNTransferInReferFactoryOutDetails } = sent(
  'FactoryOut',
  {
    shows: { 仓库: 'WareHouseName', 领料员: 'CountermanName', 项目名称: 'ProjectName' },
    more: { ...centre, 库管员: 'PersonName', ...made },
    header: whole(project),
  },
)

const between: PairRows = [
  company,
  { 生产中心: 'ProductLineName', 领取中心: 'SendProductLineName' },
  { 领料车间: 'DeptName', 库管员: 'PersonName' },
  { 出入性质: 'IngoingNatureName', 业务类型: 'OperationTypeName' },
]

/**
 * The one kind whose keys begin with Ingoing. Two production centres take part, so its rows name
 * both the producing and the fetching one.
 */
export const { refer: SNTransferInReferTransferOut, details: SNTransferInReferTransferOutDetails } = sent(
  'TransferOut',
  {
    word: 'Ingoing',
    shows: { 生产中心: labelled('ProductLineName'), 领取中心: labelled('SendProductLineName') },
    more: {
      受托客户: 'EntrustBaccName',
      库管员: 'PersonName',
      出入性质: 'IngoingNatureName',
      业务类型: 'OperationTypeName',
      ...company,
    },
    header: [
      ...between,
      { 创建方式: 'GenerationTypeName', 引用单号: 'ReferBillCode' },
      customer,
      { 备注: long('Remark') },
    ],
  },
)

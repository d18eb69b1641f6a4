/*
 * Builds what two kinds of package bill have in common, the one that splits a package and the one
 * that puts several together. From four names, packageBill makes a list page, a details page, a
 * create form and the table of new barcodes, all keyed by ids that are derived from one word. On
 * the create form, goodsTable shows what a package holds, but is marked as unsent. The bill keeps
 * its own note of the goods through noteGoods, which the effects of both forms call whenever the
 * package or the lines change.
 */
import {
  about,
  amount,
  barcode,
  byToday,
  byUser,
  carried,
  dated,
  form,
  fromMaster,
  inserts,
  long,
  number,
  ofHeader,
  period,
  remark,
  required,
  starred,
  typed,
  withDecimals,
  type Field,
  type Filter,
  type FormDefinition,
  type Pairs,
  type TableDefinition,
  type Values,
} from '../kit'
import { makers, pagesOf } from '../bills/bill'
import { decisions } from '../bills/decisions'
import { goodsAndSize } from '../bills/goods'
import { textOf, type Row } from '../lib/server'

/** A bill about the barcodes of packages: one kind splits a package, the other puts packages together. */
interface PackageBill {
  /**
   * Heads the titles: 合包组码 gives the form 合包组码『新建』 and the barcode table 合包组码信息.
   */
  name: string
  /** Its number and its date are called by it: 拆包单号, 拆包日期. */
  verb: string
  /**
   * A path with a leading slash and none at its end, because actions are appended as they are:
   * /UCCombine becomes /UCCombine/Insert.
   */
  controller: string
  /** The keys of its ids, its number and its status begin with it. */
  word: string
}

/** What a package holds, as the server tells it. */
const contents: Pairs = {
  货品分类: 'MaterialSortName',
  规格型号: 'SpeciModel',
  货品特征: 'MaterialCharacter',
  数量: '{Quantity}{UnitName}',
  净重: 'NetWeightQuantity',
  回潮: 'NetMoistureRate',
  生产中心: 'ProductLineName',
  仓库: 'WareHouseName',
}
/**
 * Shared by the goods table of the form and by both sections of the details page, so goods are
 * titled alike in all three.
 */
const goodsTitle = '{MaterialName}({MaterialCode})'

/** The goods of the package are told on the form, and the first of them noted in the bill's header. */
export const goodsTable = (heading: string): TableDefinition => ({
  table: 'ReturnTable',
  heading,
  title: goodsTitle,
  pairs: contents,
  fields: [],
  fixed: true,
  unsent: true,
})

/**
 * The create form takes its header fields from this list and noteGoods copies by it, so a key
 * added here is both declared and filled.
 */
const notedGoods = carried(
  ...['BaccCode', 'MatInCode', 'ProductNumber', 'UnitCode', 'UnitBaseRate', 'Quantity', 'NetWeightQuantity'],
  ...['NetMoistureRate', 'ComMoistureRate', 'ComWeightQuantity'],
)
/**
 * Changes the given values in place and overwrites every noted key, even one that the goods lack,
 * so that nothing of a former package stays behind. Called without goods, as when another package
 * is chosen, it empties the whole note.
 */
export function noteGoods(values: Values, goods: Row = {}) {
  for (const { key } of notedGoods) values[key] = textOf(goods[key])
}

/**
 * Returns copies that fall back to 0 when empty; the fields passed in are left unchanged.
 */
const orNought = (...fields: Field[]): Field[] => fields.map(field => ({ ...field, ifEmpty: 0 }))

/**
 * Of the four parts it returns, three are functions that make a page or form, while barcodes is
 * plain data, to be spread into a line table and extended there.
 */
export function packageBill({ name, verb, controller, word }: PackageBill) {
  // For the word Combine these are CombineMainID, CombineCode and CombineSubID.
  const [id, code, line] = [word + 'MainID', word + 'Code', word + 'SubID']
  // Serves the list and the details page. The create form is built apart from it and puts its own
  // save path together from the controller.
  const pages = pagesOf({ name, controller, id, status: word })

  return {
    // The narrowing filter is used three times: as a filter, by its key among the parameters sent,
    // and as a label with its name in the unfolded row. It must therefore have a name; the
    // assertion only satisfies the type checker and supplies nothing.
    list: (told: { details: string; creates: string; narrows: Filter; barcode: string }) =>
      pages.list({
        tabs: { 未审核: '01', 已审核: '02' },
        filters: [
          ...period(verb + '日期'),
          fromMaster('Dept', '部门'),
          fromMaster('Person', '经办人'),
          fromMaster('Bacc', '客户', 'Customer'),
          told.narrows,
          fromMaster('Material', '货品'),
          typed(code, verb + '单号'),
          barcode('MatPackageCode', told.barcode),
        ],
        sends: [
          ...['billDateStart', 'billDateEnd', code, 'MatPackageCode', 'PersonCode', 'DeptCode', 'BaccCode'],
          ...[told.narrows.key, 'MaterialCode'],
        ],
        row: {
          title: `{RowNumberID} ${verb}单号—{${code}}`,
          pairs: {
            货品名称: about(goodsAndSize),
            数量: amount('Quantity'),
            [verb + '日期']: 'BillDate',
            包号: 'MatPackageCode',
          },
          more: {
            货品编码: 'MaterialCode',
            [told.narrows.label]: told.narrows.name!,
            部门: 'DeptName',
            经办人: 'PersonName',
            客户: 'BaccName',
            制单人: 'MakerName',
            提交人: 'CheckerName',
          },
        },
        details: told.details,
        creates: told.creates,
      }),

    // Both kinds share this header, including DecomposeCopies, for which only the splitting form
    // has a field.
    details: () =>
      pages.details({
        header: {
          [verb + '单号']: code,
          [verb + '日期']: 'BillDate',
          部门: 'DeptName',
          经办人: 'PersonName',
          包号: 'MatPackageCode',
          分解分数: 'DecomposeCopies',
          备注: long('Remark'),
          ...makers,
        },
        sections: [
          {
            title: '分码信息',
            table: 'SubTable',
            always: true,
            line: {
              number: line,
              title: goodsTitle,
              pairs: {
                包号: 'MatPackageCode',
                规格型号: 'SpeciModel',
                货品特征: 'MaterialCharacter',
                单位: 'UnitName',
                数量: 'Quantity',
                净重: 'NetWeightQuantity',
                回潮: 'NetMoistureRate',
                备注: long('RemarkSub'),
              },
            },
          },
          { title: '货品信息', pairs: { '货品名称(编码)': long(goodsTitle), ...contents } },
        ],
        actions: decisions(controller, `申请{${code}}`),
      }),

    /** `barcode` is the field of the package, `more` are fields that only one of the two kinds has. */
    create: ({
      barcode,
      more = [],
      ...told
    }: { barcode: Field; more?: Field[] } & Pick<FormDefinition, 'lines' | 'effects' | 'sources'>) =>
      form<string>({
        title: name + '『新建』',
        header: [
          dated('BillDate', verb + '日期', 'never empty'),
          ...carried(id, code),
          fromMaster('Dept', '部门'),
          fromMaster('Person', '经办人'),
          barcode,
          ...notedGoods,
          ...more,
          remark('Remark', '备注'),
        ],
        checks: { DeptCode: required, MatPackageCode: '请填写包号' },
        saves: inserts(controller + '/Insert', 'again'),
        ...told,
        sources: { ...byToday, ...byUser, ...told.sources },
      }),

    /** The barcodes of a bill, each with its net weight. */
    barcodes: {
      heading: name + '信息',
      title: '包号:{MatPackageCode}',
      place: line,
      fields: [
        ...carried(
          line,
          'MatPackageCode',
          'BaccCode',
          'MatInCode',
          'ProductNumber',
          'UnitCode',
          'UnitBaseRate',
        ),
        ...orNought(...carried('Quantity')),
        ...starred(number('NetWeightQuantity', '净重', 4)),
        ...withDecimals(2, ...carried('NetMoistureRate', 'ComMoistureRate')),
        ...orNought(...carried('ComWeightQuantity')),
        ...carried('RemarkSub'),
        ofHeader(id),
      ],
    } satisfies TableDefinition,
  }
}

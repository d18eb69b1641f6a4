/*
 * Describes papers by controller: the names of their fields, and a function that makes up the
 * content peculiar to a kind from a bill's header and lines. Two builders, contract and order,
 * make the kinds that differ in little more than title, prefix, types and partners; the rest are
 * written out in papers. Totals are summed from the lines that are passed in, so the money in
 * headers and tables follows from the goods. Chance comes from the Random that is handed over, and
 * every draw moves it on, so adding, dropping or reordering a draw changes what the same seed
 * gives afterwards.
 */
import { text, type Row } from '../answers.ts'
import { contact, type Bill } from '../bills/kinds.ts'
import { lists } from '../masters.ts'
import type { Random } from '../random.ts'

/** Documents that somebody approves before the firm is bound by them. */
export interface PaperKind {
  title: string
  /** The fields that hold a document's id, its number and a line's number. */
  id: string
  /**
   * Contracts and supplements read this field of the header by its literal name in more, to derive
   * the numbers of related documents from it. Whoever renames it here has to change it there too.
   */
  number: string
  lineId: string
  prefix: string
  /**
   * The list in which contract looks up the name for BaccCode. Kinds without it, such as
   * PHRequisite, give none.
   */
  partners?: 'Supplier' | 'Customer'
  header: string[]
  /** Fields and tables that only this kind has. */
  more?: (bill: Bill, chances: Random) => { header?: Row; lines?: Row[]; tables?: Record<string, Row[]> }
}

/**
 * Every kind here starts its header with these; the kinds that name a BaccCode add the contact
 * fields as well.
 */
const office = ['DeptCode', 'PersonCode', 'BusinessTypeID', 'CompanyID', 'ProjectCode', 'Remark']

/**
 * The names hold spaces, #, % and full-width brackets, which have to be encoded once a name
 * becomes part of a URL.
 */
const FILES = [
  '盖章扫描件.pdf',
  '技术协议 45#圆钢 100%检验.pdf',
  '供应商报价单（第二版）.xlsx',
  '现场照片.jpg',
]

/**
 * Gives up to three files, and often none, so a document's table of files may be empty. Names are
 * drawn independently and can repeat; the codes tell the files apart.
 */
const filesOf = ({ one, whole, digits }: Random): Row[] =>
  Array.from({ length: whole(0, 3) }, () => {
    // Drawn once, because the path has to hold the same code as the row: F0012345 lies at
    // \2026\F0012345.png.
    const FileCode = 'F' + digits(7)
    return { FileCode, FullFileName: one(FILES), FilePath: `\\2026\\${FileCode}.png` }
  })

/**
 * Rounding to cents removes what binary fractions leave behind: 0.1 and 0.2 give 0.3. No lines
 * give 0, but a line without InTaxMoney turns the whole sum into NaN.
 */
const sumOf = (lines: Row[]) =>
  Number(lines.reduce((sum, line) => sum + Number(line.InTaxMoney), 0).toFixed(2))

/**
 * Also multiplies a price by a quantity, since part may exceed 1: share(12.35, 3) is 37.05.
 */
const share = (money: number, part: number) => Number((money * part).toFixed(2))

/**
 * Works on the text alone: 2024-03-05 becomes 2025-03-05. The date must therefore begin with a
 * year of four digits; whatever follows the year is kept.
 */
const yearAfter = (date: unknown) => `${Number(text(date).slice(0, 4)) + 1}${text(date).slice(4)}`

/** The number of a document that came before this one. */
const codeBefore = (prefix: string, code: unknown) => prefix + text(code).slice(-10)

// --- contracts ---------------------------------------------------------------------------------------

const NAMES = ['年度供货框架合同', '设备采购合同', '加工承揽合同', '新厂区智能立体仓库及输送系统总承包合同']
/**
 * The order counts: a contract takes between none and three clauses from the start, while a
 * supplement lists them all. A fourth clause would not reach contracts until the upper bound there
 * is raised.
 */
const CLAUSES = {
  质量保证: '货到验收合格后质保12个月，质保期内出现质量问题，乙方应在接到通知后48小时内到场处理。',
  违约责任: '逾期交货每日按合同总额的0.05%支付违约金。',
  争议解决: '协商不成的，由甲方所在地人民法院管辖。',
}
/**
 * Contracts take the first few as stages of payment at 25% each, so all four make up the total;
 * another stage would need another ratio. Costs of services go through them in turn and start
 * again after the last.
 */
const STAGES = ['预付款', '发货款', '验收款', '质保金']

/** How far a contract has been executed. */
function executed(total: number, { whole }: Random): Row {
  // Between 0 and 1 in tenths, drawn once so that the amounts and both rates tell of the same
  // progress.
  const part = whole(0, 10) / 10
  // The order matters, as each later word gets a smaller amount. With a total of 1000 and a part
  // of 0.5, Order gets 500, Rewinding 500 / (7/6) = 428.57 and Incept, the ninth, 214.29. None can
  // exceed the total.
  const money = ['Order', 'Rewinding', 'Stock', 'Carry', 'Settle', 'Invoice', 'Apply', 'Payment', 'Incept']
  return {
    EContractMoney: total,
    ...Object.fromEntries(
      money.map((word, place) => [`E${word}Money`, share(total, part / (1 + place / 6))]),
    ),
    EOrderQuantity: whole(10, 900),
    ERewindingQuantity: whole(10, 500),
    EStockQuantity: whole(5, 400),
    EProductQuantity: whole(5, 400),
    ContractQuantityRate: `${part * 100}%`,
    ContractMoneyRate: `${part * 100}%`,
    PromiseProductRate: '98%',
    EFactProductRate: '97.6%',
  }
}

/** Contracts about services name costs in place of goods. */
const costs = (lines: Row[], { one }: Random): Row[] =>
  lines.map((line, place) => ({
    ...line,
    MaterialName: one(['安装调试费', '设计费', '运输及吊装费', '房屋租金']),
    MaterialCode: `FY${place + 1}`,
    SectionName: STAGES[place % STAGES.length],
  }))

const contract = (
  title: string,
  prefix: string,
  types: string[],
  {
    partners = 'Supplier',
    services = false,
  }: { partners?: 'Supplier' | 'Customer'; services?: boolean } = {},
): PaperKind => ({
  title,
  id: 'ContractMainID',
  number: 'ContractCode',
  lineId: 'ContractSubID',
  prefix,
  partners,
  header: [...office, ...contact, ...types, 'BaccCode', 'ContractSortCode', 'BillingTypeCode', 'SettleCode'],
  // The total is taken from the lines as they came; costs replaces names and codes but leaves the
  // money alone, so it holds for services too. SubjectDescribe is set after that step and thus
  // names the cost, not the goods. Numbers of earlier documents keep the last ten characters of
  // this one: CGHT2403050001 leads to CGJH2403050001 and QG2403050001.
  more({ header, lines }, chances) {
    const { one, whole, digits } = chances
    const total = sumOf(lines)
    const partner = lists[partners]!.find(({ code }) => code === header.BaccCode)?.name
    const Name = one(NAMES)
    return {
      header: {
        ContractName: `${text(partner)}${Name}`,
        ContractNumber: `HT-${digits(6)}`,
        ContractStartDate: header.BillDate,
        ContractEndDate: yearAfter(header.BillDate),
        ContractModeCode: one(['MatEntry  ', 'Material', 'MaterialSort']),
        ContractModeName: '按货品',
        ContractDescribe: '双方本着平等互利的原则，经友好协商，就本合同所列货品的供应、验收与结算达成一致。',
        ContractOffModeName: '自动关闭',
        SettleModeName: '按合同结算',
        SupplierName: partner,
        BisectionPerson: header.ContactPerson,
        PlanningCode: codeBefore('CGJH', header.ContractCode),
        RequisiteCode: codeBefore('QG', header.ContractCode),
        ContactAddress: header.ArriveAddress,
        ...executed(total, chances),
      },
      lines: (services ? costs(lines, chances) : lines).map(line => ({
        ...line,
        SubjectDescribe: line.MaterialName,
        DeliveryDate: header.BillDate,
      })),
      tables: {
        ContractPayTable: STAGES.slice(0, whole(0, 4)).map((SectionName, place) => ({
          ContractSubID: place + 1,
          SectionName,
          PayDate: header.BillDate,
          PayRatio: '25%',
          PayMoney: share(total, 0.25),
          PaymentTermName: '货到30天',
          SettleName: '银行转账',
        })),
        ContractClauseTable: Object.entries(CLAUSES)
          .slice(0, whole(0, 3))
          .map(([ClauseName, ClauseMemo], place) => ({ ContractSubID: place + 1, ClauseName, ClauseMemo })),
        ContractDocumentTable: filesOf(chances),
        ContractSupplementTable: Array.from({ length: whole(0, 1) }, () => ({
          SupplementMainID: 1,
          SupplementName: '交货期顺延补充协议',
          SupplementCode: 'BC' + digits(8),
          BusinessTypeName: '机械零部件事业部',
          BisectionPerson: header.ContactPerson,
          DeptName: '采购部',
          PersonName: '何雨桐',
          ContractStartDate: header.BillDate,
        })),
      },
    }
  },
})

/**
 * The keys become part of the controllers' names in papers: Buy turns into PHBuyContract. Renaming
 * a key renames the controller.
 */
export const contracts = {
  Buy: contract('采购合同', 'CGHT', ['PurchaseTypeCode', 'ContractTypeCode']),
  Entrust: contract('受托合同', 'STHT', ['EntrustTypeCode'], { partners: 'Customer' }),
  Pay: contract('付款合同', 'FKHT', ['PurchaseTypeCode'], { services: true }),
  Rec: contract('收款合同', 'SKHT', ['SellTypeCode'], { partners: 'Customer', services: true }),
  Sell: contract('销售合同', 'XSHT', ['SellTypeCode', 'ContractTypeCode'], { partners: 'Customer' }),
  Trust: contract('委外合同', 'WWHT', ['TrustNatureCode']),
}

// --- what else is approved ---------------------------------------------------------------------------

const order = (
  title: string,
  prefix: string,
  type: string,
  partners: 'Supplier' | 'Customer',
): PaperKind => ({
  title,
  id: 'OrderMainID',
  number: 'OrderCode',
  lineId: 'OrderSubID',
  prefix,
  partners,
  header: [...office, ...contact, type, 'BaccCode', 'BillingTypeCode', 'PaymentTermCode', 'SettleCode'],
  // The lines are copied with the date added, so the rows of the bill that was passed in stay as
  // they were.
  more: ({ header, lines }, chances) => ({
    header: { OrderMoney: sumOf(lines) },
    lines: lines.map(line => ({ ...line, DeliveryDate: header.BillDate })),
    tables: { OrderDocumentTable: filesOf(chances) },
  }),
})

/** What several suppliers want for the same goods. */
const quoted = (line: Row, { one, whole }: Random): Row => {
  // Between 92% and 112% of the line's own price: 50 at 97% gives 48.5. The money is then worked
  // out from this rounded price, so that price times quantity matches what is shown; 10 pieces
  // cost 485.
  const price = share(Number(line.InTaxPrice), whole(92, 112) / 100)
  return {
    ...line,
    BaccName: one(lists.Supplier!).name,
    InTaxPrice: price,
    InTaxMoney: share(price, Number(line.Quantity)),
    PaymentTermName: one(lists.PaymentTerm!).name,
  }
}

const SUPPLEMENTS = ['EM07', 'EX07', 'ET07', 'EY07']

/** By the controllers that approve them. */
export const papers: Record<string, PaperKind> = {
  ...Object.fromEntries(Object.entries(contracts).map(([word, kind]) => [`PH${word}Contract`, kind])),
  PHProjectContract: contract('项目合同', 'XMHT', [], { services: true }),
  PHBuyOrder: order('采购订单', 'CGDD', 'PurchaseTypeCode', 'Supplier'),
  PHSellOrder: order('销售订单', 'XSDD', 'SellTypeCode', 'Customer'),
  PHRequisite: {
    title: '采购申请',
    id: 'RequisiteMainID',
    number: 'RequisiteCode',
    lineId: 'RequisiteSubID',
    prefix: 'QG',
    header: [...office, 'PurchaseTypeCode', 'SupplyBranchCode'],
    more: ({ header, lines }, chances) => ({
      lines: lines.map(line => ({ ...line, RequireDate: header.BillDate })),
      tables: { RequisiteDocumentTable: filesOf(chances) },
    }),
  },
  PHPayingApply: {
    title: '付款申请',
    id: 'ApplyMainID',
    number: 'ApplyCode',
    lineId: 'ApplySubID',
    prefix: 'FKSQ',
    partners: 'Supplier',
    header: [...office, ...contact, 'BaccCode', 'SettleCode', 'ExpenseSortCode', 'TradingAccountCode'],
    more({ header, lines }, chances) {
      // Just one of the two tables is made, under a computed name such as PayingApplyStockInTable;
      // the other is absent rather than empty. Its rows take over the money of the lines, so they
      // add up to ApplyMoney in the header.
      const table = chances.one(['StockIn', 'Payables'])
      return {
        header: {
          ApplyMoney: sumOf(lines),
          PayingDate: header.BillDate,
          ApplyDeptCode: header.DeptCode,
          ApplyPersonCode: header.PersonCode,
          BankAccountNumber: '6222' + chances.digits(15),
          BranchBankName: '中国工商银行股份有限公司城东支行',
        },
        tables: {
          [`PayingApply${table}Table`]: lines.map(line => ({
            ...line,
            BillDate: header.BillDate,
            InOutCode: 'RK' + chances.digits(8),
            PayablesCode: 'YF' + chances.digits(8),
            PayingApplyMoney: line.InTaxMoney,
            ApplyMoney: line.InTaxMoney,
          })),
          ApplyDocumentTable: filesOf(chances),
        },
      }
    },
  },
  PHCompare: {
    title: '报价比较单',
    id: 'CompareMainID',
    number: 'CompareCode',
    lineId: 'CompareSubID',
    prefix: 'BJ',
    header: [...office, 'PurchaseTypeCode'],
    more({ header, lines }, chances) {
      const quotations = chances.whole(2, 4)
      // One inner list for each quotation, with a row for every line. The supplier is drawn once
      // per quotation and replaces the one that quoted draws for each line. Two quotations may
      // come from the same supplier, so QuoteMainID is what separates them.
      const ComparisonChildTable = Array.from({ length: quotations }, (_, place): Row[] => {
        const { name } = chances.one(lists.Supplier!)
        return lines.map(line => ({
          ...quoted(line, chances),
          BaccName: name,
          QuoteMainID: String(place + 1),
        }))
      })
      // The parents are built from the lists while these are still nested, and flat comes last:
      // three quotations for two lines give three parents and six children. On a bill without
      // lines a parent has no supplier and QuoteMoney is 0.
      return {
        tables: {
          ComparisonParentTable: ComparisonChildTable.map((lines, place) => ({
            QuoteMainID: place + 1,
            QuoteCode: 'BJD' + chances.digits(7),
            BaccName: lines[0]?.BaccName,
            BillDate: header.BillDate,
            QuoteMoney: sumOf(lines),
            PaymentTermName: lines[0]?.PaymentTermName,
          })),
          ComparisonChildTable: ComparisonChildTable.flat(),
        },
      }
    },
  },
  PHParity: {
    title: '询价比价单',
    id: 'ParityMainID',
    number: 'ParityCode',
    lineId: 'InquirySubID',
    prefix: 'XJ',
    header: [...office, 'PurchaseTypeCode'],
    more({ header, lines }, chances) {
      // Lines alternate between two inquiries: the first and third belong to 7, the second and
      // fourth to 8. A bill with a single line has inquiry 7 alone.
      const asked = lines.map((line, place) => ({
        ...line,
        InquiryMainID: 7 + (place % 2),
        InquiryCode: `XJD${7 + (place % 2)}`,
        RequireDate: header.BillDate,
      }))
      // Each line gets one to three quotations of its own, each with its own supplier, unlike
      // PHCompare, where one supplier quotes for all lines. A quotation keeps the fields of its
      // line, but InquiryMainID becomes text.
      return {
        lines: asked,
        tables: {
          ParitySourceTable: asked.flatMap(line =>
            Array.from({ length: chances.whole(1, 3) }, () => ({
              ...quoted(line, chances),
              InquiryMainID: String(line.InquiryMainID),
            })),
          ),
        },
      }
    },
  },
  PHAllContractSupplement: {
    title: '补充协议',
    id: 'SupplementMainID',
    number: 'SupplementCode',
    lineId: 'SupplementSubID',
    prefix: 'BCXY',
    header: [...office, ...contact, 'BaccCode'],
    // Returns an empty list of lines, where PHCompare leaves lines out altogether. The contract it
    // belongs to is derived from its own number: BCXY2403050001 supplements CGHT2403050001.
    more: ({ header }, chances) => ({
      header: {
        BillCode: chances.one(SUPPLEMENTS),
        SupplementName: '交货期顺延补充协议',
        SupplementDescribe: '原合同约定的交货期顺延30日，其余条款不变。',
        ContractCode: codeBefore('CGHT', header.SupplementCode),
        ContractName: NAMES[0],
        ContractStartDate: header.BillDate,
        ContractEndDate: yearAfter(header.BillDate),
        BisectionPerson: header.ContactPerson,
      },
      lines: [],
      tables: {
        ContractClauseTable: Object.entries(CLAUSES).map(([ClauseName, ClauseMemo], place) => ({
          ContractSubID: place + 1,
          ClauseName,
          ClauseMemo,
        })),
        ContractDocumentTable: filesOf(chances),
      },
    }),
  },
}

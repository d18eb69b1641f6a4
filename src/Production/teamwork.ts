import * as kit from '../kit'
import { pagesOf } from '../bills/bill'
import {
  about,
  blankAtFirst,
  byToday,
  byUser,
  carried,
  long,
  notZero,
  ofHeader,
  period,
  remark,
  required,
  strong,
  typed,
  under,
  type Field,
  type ListDefinition,
  type PairRows,
  type Pairs,
  type ReferDefinition,
  type RowCard,
  type TableDefinition,
} from '../kit'
import { madeBy, productName, signed, workshopBill } from './bill'
import * as by from './filters'
import { capacity } from './work'

/** What teams and single workers are given to do, and what they report of it, process by process. */
export interface Teamwork extends Required<Pick<ListDefinition, 'status' | 'tabs'>> {
  /** What its users call it, and how it comes about: the titles of its pages follow. */
  name: string
  making: '下达' | '处理'
  controller: string
  /** The fields that hold a bill's id, its number and the ids of its lines. */
  id: string
  number: string
  line: string
  header: readonly Field[]
  /** What rows call its date, where that is not the word of the header. */
  dayInRows?: string
  /** What a line tells besides its process. */
  tells?: Pairs
  /** What it holds besides that and a remark; no figure that the user fills in may be missing. */
  fields: readonly Field[]
  doubts?: TableDefinition['doubts']
}

export interface Processes
  extends Pick<ReferDefinition, 'filters' | 'keepsFilters'>, Pick<RowCard, 'title' | 'pairs' | 'more'> {
  /** By whom they are found besides: the last filter that is sent. */
  whose: 'BaccCode' | 'ProductTeamCode'
  action: string
  /** Under which ids a process is cited. */
  ids: [document: string, line: string]
  create: string
}

export function teamwork(bill: Teamwork) {
  const { name, making, controller, status, tabs, id, number, line } = bill
  const told = { name, controller, id, status }
  /** What its date is called. */
  const day = bill.header.find(({ key }) => key === 'BillDate')!.label
  const { dayInRows = day } = bill
  const figures = bill.fields.filter(({ editor }) => editor?.by === 'number')

  /** `stored` are the fields of a bill that is corrected. */
  const form = ([header, lines]: [header: string, lines: string], ...stored: string[]) => ({
    shows: {
      ...(stored.length && { [name]: number }),
      生产中心: 'ProductLineName',
      公司机构: 'CompanyName',
      生产计划: 'PRCOrderCode',
      生产任务: 'PRCTaskCode',
      产品编号: 'MatInCode',
      产品名称: 'MaterialDescribe',
      生产批号: 'BatchNumber',
    },
    header: [...under(header)(...bill.header), ...carried(...stored)],
    checks: {
      DeptCode: required,
      PersonCode: required,
      ProductTeamCode: required,
      PartyEntryCode: required,
    },
    lines: {
      heading: lines,
      title: '{ProcessName}（{ProcessNumber}）',
      // Several tasks may go through the same process.
      pairs: {
        产品描述: strong(productName),
        生产任务: 'PRCTaskCode',
        工序内容: 'ProcessContent',
        生产中心: 'ProductLineName',
        作业工艺: 'TechnicsName',
        单位: 'MeasureUnitName',
        ...bill.tells,
      },
      fields: [
        ...carried(line, 'ROSTaskID', 'PRCTaskID', 'SequenceID'),
        ...bill.fields,
        remark('RemarkSub', '备注'),
        ...(stored.length ? [ofHeader(id)] : []),
        ...capacity,
      ],
      checks: Object.fromEntries(
        figures.map(({ key }) => [key, notZero('生产任务{PRCTaskCode}的任务量未填写')]),
      ),
      doubts: bill.doubts,
      oneByOne: true as const,
      place: line,
      fixed: true as const,
    },
  })

  return {
    /** `more` is what only some of them tell. */
    list: (details: string, more?: Pairs) =>
      pagesOf(told).list({
        tabs,
        filters: [...period(day), ...blankAtFirst(by.company), ...by.ofWork, typed(number, name)],
        sends: [
          'billDateStart',
          'billDateEnd',
          'ProductLineCode',
          'ProductTeamCode',
          'MaterialCode',
          'PRCTaskCode',
          'DeptCode',
          number,
          'BatchNumber',
          'uuid',
          'unitType',
          'PersonCode',
          'CompanyID',
        ],
        row: {
          title: `{RowNumberID} ${name}—{${number}}`,
          pairs: {
            产品描述: about(productName),
            [dayInRows]: 'BillDate',
            生产班组: 'ProductTeamName',
            生产中心: 'ProductLineName',
          },
          more: { 生产批号: 'BatchNumber', 生产车间: 'DeptName', ...more, ...signed },
          unfolds: {
            label: '加工信息',
            path: controller + '/getListSub',
            table: 'SubTable',
            text: 'ExecInfo',
            none: '暂无加工信息',
          },
        },
        details,
      }),

    /** `shows` is what a line tells. */
    details: (update: string, shows: PairRows) =>
      workshopBill({ ...told, called: `任务{${number}}`, update }).details({
        header: [
          { [name]: number, [day]: 'BillDate' },
          { 加工机构: 'ProductBranchName', 生产中心: 'ProductLineName' },
          { 生产任务: 'PRCTaskCode', 生产计划: 'PRCOrderCode' },
          { 生产车间: 'DeptName', 负责人: 'PersonName' },
          { 生产班组: 'ProductTeamName', 生产班次: 'PartyEntryName' },
          { 产品描述: productName },
          { 生产批号: 'BatchNumber', 公司机构: 'CompanyName' },
          { 备注: long('Remark') },
          ...madeBy,
        ],
        sections: [
          {
            title: '工序信息',
            table: 'SubTable',
            always: true,
            line: { number: 'SequenceID', title: '工序-{ProcessName}', pairs: shows },
          },
        ],
      }),

    /** The processes that can be given out or reported. */
    refer: ({ action, whose, ids: [document, process], title, pairs, more, create, ...found }: Processes) =>
      kit.refer({
        title: name + making,
        path: controller + action,
        ...found,
        sends: [
          'PRCTaskCode',
          'MaterialCode',
          'ProductLineCode',
          'MaterialSortCode',
          'BatchNumber',
          'PRCOrderCode',
          'WorkCenterCode',
          whose,
        ],
        apart: `{${document}},{${process}}`,
        many: true,
        row: { title: '{RowNumberID} ' + title, pairs, more },
        makes: { page: create },
      }),

    create: (action: string, ...headings: [header: string, lines: string]) =>
      kit.form({
        title: `${name}[${making}]`,
        cites: controller + action,
        ...form(headings),
        sources: { ...byToday, ...byUser },
        saves: kit.inserts(controller + '/Insert', 'close'),
      }),

    /** `stored` are the bill's own keys, as a correction sends them. */
    update: (...stored: string[]) =>
      kit.form({
        title: name + '[修改]',
        corrects: controller + '/getOne',
        ...form(['基本信息修改', '工序信息修改'], ...stored),
        sources: byToday,
        saves: kit.updates(controller + '/Update'),
      }),
  }
}

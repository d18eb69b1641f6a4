/*
 * Builds the two forms in which a report is corrected, both through one builder. The page's
 * parameters bring the two ids of the report; the builder reads the stored report with them, lays
 * the caller's fields between shared ones, and sends the same ids back with the correction. What
 * differs between a whole task and a single process is handed in: path, extra lines to show,
 * fields and checks.
 */
import {
  carried,
  dependent,
  form,
  notNegative,
  number,
  positive,
  required,
  result,
  total,
  unsent,
  type Field,
  type FormDefinition,
  type Pairs,
} from '../../kit'
import { textOf } from '../../lib/server'

/** Reports that are put right before they are submitted. */

const team = dependent('ProductTeam', '生产班组', 'ProductLineCode')
const shift = dependent('PartyEntry', '生产班次', 'ProductLineCode')
/**
 * The pickers above are named without the ending, but a choice is checked and sent under the name
 * with `Code` added.
 */
const whoMadeIt = { ProductTeamCode: '请填生产班组', PartyEntryCode: required }

/**
 * `path`, `shows` and `fields` are worked into the form; `title` and `checks` pass through
 * untouched.
 */
interface Entry extends Pick<FormDefinition, 'title' | 'checks'> {
  path: string
  shows?: Pairs
  fields: readonly Field[]
}

const entry = ({ path, shows, fields, ...page }: Entry) =>
  form(({ ScanYieldingID, ScanEntryID }) => {
    // Ids may arrive as numbers, and 5 becomes '5' here. One object serves the question and the
    // form's sources, so what is read and what is saved can't name different reports.
    const names = { ScanYieldingID: textOf(ScanYieldingID), ScanEntryID: textOf(ScanEntryID) }
    return {
      ...page,
      corrects: '/SCScanYielding/getOne',
      by: names,
      shows: {
        生产任务: 'PRCTaskCode',
        产品编号: 'MatInCode',
        产品名称: 'MaterialDescribe',
        生产批号: 'BatchNumber',
        ...shows,
        生产工: 'PersonName',
        生产中心: 'ProductLineName',
        计量单位: 'MeasureUnitName',
        扫码时间: 'ScanOperationTime',
      },
      header: [
        ...unsent(...carried('ProductLineCode')),
        ...fields,
        ...carried('ScanYieldingID', 'ScanEntryID'),
      ],
      sources: names,
      large: true,
      saves: { path, label: '确定', done: '修改成功!', then: 'close' },
    }
  })

/** A production task that is done. */
export const SCScanPRCTaskUpdate = entry({
  title: '生产任务报工[修改]',
  path: '/SCScanYielding/PRCTaskUpdate',
  fields: [team, shift, number('DeliveryQuantity', '完工数量')],
  checks: { ...whoMadeIt, DeliveryQuantity: positive(required) },
})

/**
 * Kept as constants because the header and the sum need the same fields: 3 and 0 give a
 * `DeliveryQuantity` of 3.
 */
const genuine = number('VerifyGenuineQuantity', '正品数量')
const scrap = number('VerifyScrapQuantity', '废品数量')

/** One process of a task. */
export const SCScanROSTaskUpdate = entry({
  title: '生产工序报工[修改]',
  path: '/SCScanYielding/ROSTaskUpdate',
  shows: { 工序编号: 'ProcessNumber', 工序名称: 'ProcessName' },
  fields: [
    team,
    shift,
    dependent('BusyworkCenter', '作业中心', 'ProductLineCode'),
    dependent('Resource', '生产设备', 'ProductLineCode'),
    genuine,
    scrap,
    result('DeliveryQuantity', total(genuine, scrap)),
  ],
  checks: {
    ...whoMadeIt,
    BusyworkCenterCode: required,
    ResourceCode: required,
    VerifyGenuineQuantity: notNegative(required),
    VerifyScrapQuantity: notNegative(required),
  },
})

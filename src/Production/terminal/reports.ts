import { strong, type Pairs } from '../../kit'
import { codeOf, NoAnswer, post, refusalOf, rowsOf, succeeded, textOf, type Row } from '../../lib/server'
import { identity } from '../../lib/user'

/** The reports that wait to be submitted; the server keeps them for each device. */

/** The server knows them by a key of its own, which holds the same id as `uuid`. */
function callReports(action: string, entry: object = {}, once = true) {
  const { userName, dbName, uuid, unitType } = identity()
  const keys = { userName, dbName, QuillomarDongleID: uuid, uuid, unitType }
  return post('/SCScanYielding' + action, { ...keys, ...entry }, { once })
}

/** What names one of them. */
export const namesOf = ({ ScanYieldingID, ScanEntryID }: Row) => ({ ScanYieldingID, ScanEntryID })

/** The last one scanned comes first. */
export async function initialize(): Promise<Row[]> {
  const answer = await callReports('/Initialize', {}, false)
  if (!succeeded(answer)) throw refusalOf(answer)
  // Where there are none, the table may come as null.
  const entries = answer.data && answer.data.MainTable
  if (entries === undefined) throw new NoAnswer(answer, true, '服务器没有给出扫码数据')
  return rowsOf(entries).reverse()
}
export const remove = (entry: Row) => callReports('/Delete', namesOf(entry))
export const submit = () => callReports('/Submit')

/** A whole production task, or one of its processes. */
interface EntryKind {
  page: string
  shows: Pairs
}

const product = { 产品名称: 'MaterialDescribe', 产品编号: 'MatInCode', 生产批号: 'BatchNumber' }
const worker = {
  生产中心: 'ProductLineName',
  生产工: 'PersonName',
  生产班组: 'ProductTeamName',
  生产班次: 'PartyEntryName',
}

const task: EntryKind = {
  page: 'SCScanPRCTaskUpdate',
  shows: {
    ...product,
    ...worker,
    完工数量: strong('{DeliveryQuantity}{MeasureUnitName}'),
    扫码时间: 'ScanOperationTime',
  },
}
const process: EntryKind = {
  page: 'SCScanROSTaskUpdate',
  shows: {
    ...product,
    工序编号: 'ProcessNumber',
    工序名称: 'ProcessName',
    ...worker,
    作业中心: 'BusyworkCenterName',
    生产设备: 'ResourceName',
    正品数量: strong('{VerifyGenuineQuantity}{MeasureUnitName}'),
    废品数量: '{VerifyScrapQuantity}{MeasureUnitName}',
    扫码时间: 'ScanOperationTime',
  },
}

export const kindOf = ({ ScanEntryType }: Row) => (codeOf(ScanEntryType) === '1' ? task : process)
export const taskOf = ({ PRCTaskCode }: Row) => textOf(PRCTaskCode).trim()

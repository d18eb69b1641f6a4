import type { Actions, BillKind, Book, Content } from '../../firm.ts'
import { text, type Row } from '../../answers.ts'
import { itemOf } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import type { Random } from '../../random.ts'

/** What the workshops make themselves, and those who work there. */
export const ownMake: Pick<BillKind, 'partners' | 'choices'> = {
  partners: 'Customer',
  choices: { Material: 'OwnMake', Person: 'Worker', Handover: 'Worker', Verifyer: 'Inspector' },
}

/** What every bill tells of its product, of how it is made, and where. */
const product = `MatInCode MaterialCode MaterialName MatInName MaterialDescribe SpeciModel MaterialCharacter
  MaterialSortCode UnitCode UnitBaseRate MeasureUnitCode BOMMainID BOMCode BOMDescribe RoutingID RoutingCode
  RoutingDescribe BOMOfRoutingDescribe ProductLineCode WorkCenterCode ProductTeamCode PartyEntryCode ShopStoreCode`

/** And of the plan and the task to which it belongs. */
const origin = `CompanyID ProductBranchCode BaccCode PRCTypeCode TaskTypeCode BatchNumber TrackingCode PRCOrderID
  PRCOrderCode`

export const ofPlan = `${product} ${origin}`
export const ofTask = `${ofPlan} PRCTaskID PRCTaskCode`

/** One process of a task, whoever does it. */
export const step = `SequenceID ProcessCode ProcessName ProcessNumber ProcessContent TechnicsName ProductLineCode
  WorkCenterCode CapacityCode BusyworkCenterCode ResourceCode WIPCode MeasureUnitCode PrepareDuration ProcessDuration
  WorkDuration TaskQuantity DeliveryDate IsQualityVerify IsRepareBucket ROSTaskID PRCTaskID PRCTaskCode MatInCode
  MaterialDescribe`

/** The line of its process is known, whatever a save tells of it. */
export const fixed = 'ProductLineCode ProcessName MatInCode MaterialDescribe'

export const teamwork = 'DeptCode PersonCode ProductTeamCode PartyEntryCode Remark'

/** How rows tell of a process, and how much of it is to be done. */
export const toldOf = (line: Row): Row => ({
  ProcessInfo: `${text(line.SequenceID)} ${text(line.ProcessName)}：${text(line.ProcessContent)}`,
  taskInfo: `任务量${text(line.TaskQuantity)}${itemOf('UnitCode', line.MeasureUnitCode)?.name ?? ''}，${text(line.DeliveryDate)}前完工`,
})

/** What is left of a quantity without a part of it. */
export const less = (quantity: unknown, part: unknown) =>
  rounded(Number(quantity || 0) - Number(part || 0), 4)

/** How much of a quantity has been made by now, and what of it was scrapped. */
export function madeOf(quantity: unknown, done: number) {
  const made = Math.round(Number(quantity || 0) * done)
  const scrap = Math.floor(made / 20)
  return { made, scrap, good: made - scrap }
}

const SLOTS = [1, 2, 3, 4, 5].map(place => `Person${place}Code`)

/** The fields of up to five workers; nobody stands there twice. */
export function inSlots(workers: unknown[]): Row {
  const once = [...new Set(workers)]
  return Object.fromEntries(SLOTS.map((slot, place) => [slot, once[place] ?? '']))
}

/** Splits what sample reports count into good pieces and scrap. */
export function counted({ header, tables }: Content, { likely }: Random) {
  for (const row of [header, ...(tables.SubTable ?? [])]) {
    if (SLOTS[0]! in row) Object.assign(row, inSlots(SLOTS.map(slot => row[slot])))
    const made = Number(row.DeliveryQuantity ?? row.TaskQuantity ?? 0)
    const scrap = made > 1 && likely(0.3) ? 1 : 0
    const counts = {
      VerifyScrapQuantity: scrap,
      VerifyGenuineQuantity: made - scrap,
      VerifyDeliveryQuantity: made - scrap,
    }
    for (const [field, count] of Object.entries(counts)) if (field in row) row[field] = count
  }
}

/** The names of the up to five workers of a row. */
export const workersOf = (row: Row) =>
  SLOTS.map(slot => itemOf('PersonCode', row[slot])?.name)
    .filter(Boolean)
    .join('、')

/** What a row of a list unfolds: a text for each process. */
export const unfolding = (_: Actions, { find, linesOf }: Book): Actions => ({
  getListSub: body => ({
    code: 200,
    data: {
      SubTable: linesOf(find(body.id), 'SubTable').map(line => ({
        ExecInfo: `${text(line.SequenceID)} ${text(line.ProcessName)}：任务量${text(line.TaskQuantity)}，${text(line.DeliveryDate)}完工`,
      })),
    },
  }),
})

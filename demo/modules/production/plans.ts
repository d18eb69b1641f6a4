/*
 * Defines production plans and the two kinds of tasks made from them. Plans cite sales orders,
 * demands or stock gaps, and tasks cite plans, each taking over the quantity that is still open.
 * Progress is not entered piece by piece: the worksOut and follows functions derive quantities,
 * material and processes from the header and from done, the share of the work that has been
 * finished. As they all start from the same header and share, the figures of a task agree across
 * its tables.
 */
import type { Actions, BillKind, Book, Cite, Table } from '../../firm.ts'
import { Refusal, text, type Row } from '../../answers.ts'
import { itemOf, lists } from '../../masters.ts'
import { packagesOf, rounded } from '../../packages.ts'
import { partsOf, processesOf } from '../../recipes.ts'
import { inStock } from '../../stock.ts'
import { madeOf, ofPlan, ownMake, toldOf } from './shared.ts'

/**
 * Plans and production tasks share these states. Assembly tasks have four states of their own in
 * which the same numbers mean something else: 02 waits for release here, but is already released
 * there.
 */
const states = { '01': '待审核', '02': '待下达', '03': '已下达', '04': '已执行', '05': '已完工' }

/** Plans and tasks go the same way, and tell their state in English. */
const released: Pick<BillKind, 'states' | 'stateWords' | 'open' | 'steps'> = {
  states,
  stateWords: {
    '01': 'Established',
    '02': 'Confirmation',
    '03': 'Release',
    '04': 'Executive',
    '05': 'Completion',
  },
  open: '03 04',
  steps: {
    Check: { from: '01', to: '02', refusal: '已审核，不能重复审核' },
    Abandon: { from: '02', to: '01', refusal: '尚未审核或已下达，不能弃审' },
    Release: { from: '02', to: '03', refusal: '尚未审核或已下达，不能下达' },
    Retract: { from: '03', to: '02', refusal: '尚未下达或已执行，不能收回' },
    Technology: { from: '04', to: '05', refusal: '尚未执行或已完工，不能完工' },
  },
}

/**
 * These header fields are common to plans and both kinds of tasks.
 */
const schedule = 'ScrapRate AimReceiptQuantity ManufactureDate DeliveryDate'

/** How far something has been made, under the names that plans and tasks have for it. */
function execution(quantity: unknown, { ManufactureDate, DeliveryDate }: Row, done: number): Row {
  // The durations follow from the pieces made at fixed rates, so 10 pieces give 8, 7 and 6. The
  // dates stay empty while done is 0, and any progress fills both from the planned ones.
  const { made, scrap, good } = madeOf(quantity, done)
  return {
    EDeliveryTaskQuantity: made,
    EDeliveryDeliveryQuantity: good,
    EDeliveryScrapQuantity: scrap,
    EWorkDuration: rounded(made * 0.8),
    EBillingDuration: rounded(made * 0.7),
    EValidityDuration: rounded(made * 0.6),
    EManufactureDate: done ? ManufactureDate : '',
    EDeliveryDate: done ? DeliveryDate : '',
  }
}

/** Tells what the warehouses lack for a plan. */
const completeness = (common: Actions, { find }: Book): Actions => ({
  // This is the usual list narrowed to state 02, the one from which Release starts. The state is
  // set after the body is spread, so it replaces any that the page sent.
  ReleaseQuery: (body, user) => common.getList!({ ...body, OrderStatusCode: '02' }, user),
  CompletelyCheck({ PRCOrderID }) {
    const { MatInCode, OrderQuantity } = find(PRCOrderID).header
    // Having exactly enough will do: 12 needed and 12 in stock is fine, 11 in stock is reported.
    const short = partsOf(MatInCode, Number(OrderQuantity)).flatMap(([goods, needed]) => {
      const there = inStock(goods.MatInCode)
      const name = `${text(goods.MaterialName)} ${text(goods.SpeciModel)}`
      return there < needed ? [`${name} 需要${needed}${text(goods.UnitName)}，库存${there}`] : []
    })
    // All lacking parts are gathered before refusing, so that one message names every one of them.
    // The check changes neither the plan nor the stock.
    if (short.length) throw new Refusal(`原料不齐：${short.join('；')}`)
    return { code: 200 }
  },
})

/** The batch that is to be used first. */
function oldest({ MatInCode }: Row): Row {
  // Without any package the default gives empty texts, so the fields are there all the same. A
  // package with no batch number gets no production date either.
  const [{ batch, made, expires } = { batch: '', made: '', expires: '' }] = packagesOf(text(MatInCode))
  return { ProductNumber: batch, ProductDate: batch && made, InvalidityDate: expires }
}

/** The material that a task needs, and how much of it has been fetched and used. */
const needed: Table = {
  id: 'FeedRequirementID',
  quantity: 'RequirementQuantity',
  // Material is fetched in full as soon as a task has begun, but used in step with the work. With
  // 40 needed and a quarter done, 40 have been picked and 10 fed.
  follows: ({ MatInCode, TaskQuantity }, done) =>
    partsOf(MatInCode, Number(TaskQuantity)).map(([goods, needed], place) => ({
      ...goods,
      FeedRequirementID: place + 1,
      MaterialDescribe: `${text(goods.MaterialName)} ${text(goods.SpeciModel)}`,
      RequirementQuantity: needed,
      PickingQuantity: done ? needed : 0,
      FeedQuantity: rounded(needed * done),
      ReturnBackQuantity: 0,
      ...oldest(goods),
    })),
}

/** The same batch by batch. */
const used: Table = {
  id: 'PickingID',
  // Lines are numbered from 1 in the order of partsOf, just as in the table of needed material, so
  // equal numbers stand for the same part.
  follows: ({ MatInCode, TaskQuantity }, done) =>
    partsOf(MatInCode, Number(TaskQuantity)).map(([goods, needed], place) => {
      // With 40 needed and a quarter done, 40 are fetched and 10 consumed, which leaves 30. Before
      // the work begins all three are 0.
      const fetched = done ? needed : 0
      const consumed = rounded(needed * done)
      // The supplier is picked by the remainder of the article number, so a part keeps the same
      // one at every reading. This needs MatInCode to be numeric.
      return {
        PickingID: place + 1,
        MatInCode: goods.MatInCode,
        MatInName: goods.MaterialName,
        UnitName: goods.UnitName,
        ProductNumber: oldest(goods).ProductNumber,
        SupplierName: lists.Supplier![Number(goods.MatInCode) % lists.Supplier!.length]!.name,
        PickingQuantity: fetched,
        ReturnBackQuantity: 0,
        BackflushQuantity: consumed,
        ScrapQuantity: 0,
        RemainingQuantity: rounded(fetched - consumed),
      }
    }),
}

/** The processes of a task, each with what has been assigned, made and checked of it. */
function processes(header: Row, done: number): Row[] {
  // Every process gets the quantity and progress of the whole task, so all of them stand equally
  // far. The ID is the task ID times 100 plus the place from 1: the third process of task 37 is
  // 3703. IDs stay distinct as long as no task has more than 100 processes.
  const quantity = Number(header.TaskQuantity)
  const { made, scrap, good } = madeOf(quantity, done)
  return processesOf(header.MatInCode, quantity).map((process, place) => {
    const { PrepareDuration, ProcessDuration, ProductTeamCode } = process
    // The first worker whose teams include that of the process stands for it. Each team that a
    // process names needs at least one worker, or reading the name below fails.
    const worker = lists.Worker!.find(({ more }) => (more.teams as unknown[]).includes(ProductTeamCode))!
    // Preparation is counted once, with the good pieces: 10 of them at 0.5 and a preparation of 1
    // make 6. Scrap is charged with the time per piece alone.
    return {
      ...process,
      ROSTaskID: String(Number(header.PRCTaskID) * 100 + place + 1),
      PRCTaskID: header.PRCTaskID,
      PRCTaskCode: header.PRCTaskCode,
      /** A process that nobody in particular has been given. */
      TaskIndividSubID: '0',
      TaskQuantity: quantity,
      AssignQuantity: made,
      ExtantQuantity: quantity - made,
      ReportableQuantity: quantity,
      ReviewQuantity: 0,
      VerifyQuantity: 0,
      EDeliveryQuantity: made,
      VerifyDeliveryQuantity: good,
      VerifyScrapQuantity: scrap,
      EVerifyDeliveryQuantity: good,
      EVerifyScrapQuantity: scrap,
      FeedQuantity: made,
      DeliveryDuration: rounded(good * Number(ProcessDuration) + Number(PrepareDuration)),
      ScrapDuration: rounded(scrap * Number(ProcessDuration)),
      DeliveryDate: header.DeliveryDate,
      EDeliveryDate: header.DeliveryDate,
      AccreditDate: header.ManufactureDate,
      EPersonName: worker.name,
      EVerifyerName: itemOf('PersonCode', 'P0029')!.name,
    }
  })
}

/**
 * A new task takes both its quantity and the quantity it aims to deliver from what the plan has
 * not yet assigned.
 */
const ofPlans: Cite = {
  refer: 'ReferPRCOrder',
  create: 'PRCOrderCreate',
  from: 'SCPRCOrder',
  hands: 'PRCOrderID PRCOrderID PRCOrderID',
  origin: { id: 'PRCOrderID' },
  work: { whole: 'OrderQuantity', taken: 'ETaskQuantity', left: 'ENoAssignQuantity', by: 'TaskQuantity' },
  takes: { TaskQuantity: 'ENoAssignQuantity', AimReceiptQuantity: 'ENoAssignQuantity' },
}

/** What somebody needs is offered until plans have all of it. */
const planned = (needed: string): Cite['work'] => ({ whole: needed, left: needed, by: 'OrderQuantity' })

/**
 * Both kinds of tasks are built on this. PRCOrderID is required, so a task cannot be saved without
 * its plan. Using satisfies checks the fields but keeps their exact types for the spreads below.
 */
const task = {
  ...ownMake,
  status: 'Task',
  samples: 'cited',
  header: `DeptCode PersonCode TaskTypeCode CostCenterCode CostObjectCode TaskQuantity ${schedule} Remark`,
  known: ofPlan,
  required: `DeptCode PersonCode CostObjectCode ProductLineCode MatInCode UnitCode TaskQuantity AimReceiptQuantity
    PRCOrderID`,
} satisfies Partial<BillKind>

/**
 * In each kind the order of the spreads matters: released comes after the shared base, so its
 * states win, and fields written out below replace both.
 */
export const plans: Record<string, BillKind> = {
  SCPRCOrder: {
    ...ownMake,
    ...released,
    title: '生产计划',
    prefix: 'SCJH',
    id: 'PRCOrderID',
    number: 'PRCOrderCode',
    status: 'Order',
    samples: 'cited',
    header: `DeptCode PersonCode PRCTypeCode CostObjectCode BaccCode OrderQuantity ${schedule} SellOrderMainID
      SellOrderSubID SellOrderCode Remark`,
    known: ofPlan.replace(/PRCOrder\w+/g, ''),
    required: `DeptCode PersonCode PRCTypeCode CostObjectCode MatInCode UnitCode OrderQuantity AimReceiptQuantity
      ManufactureDate DeliveryDate`,
    // A plan is handed to tasks as a whole: for 20 pieces, 0 are assigned and 20 open until work
    // begins, then 20 are assigned and 0 open.
    worksOut: (header, done) => ({
      ...execution(header.OrderQuantity, header, done),
      ETaskQuantity: done ? header.OrderQuantity : 0,
      ENoAssignQuantity: done ? 0 : header.OrderQuantity,
    }),
    agree({ header }) {
      header.ScrapRate = 1
      // The sample plans aim to deliver the full quantity, with nothing taken off for the scrap
      // rate.
      header.AimReceiptQuantity = header.OrderQuantity
    },
    cites: [
      {
        refer: 'ReferSellOrder',
        create: 'SellOrderCreate',
        from: 'XSSellOrder',
        lines: true,
        hands: 'OrderMainID OrderSubID RabbetStockQuantity',
        origin: { id: 'SellOrderMainID', line: 'SellOrderSubID' },
        work: planned('RabbetStockQuantity'),
        asks: 'DeptCode PersonCode Remark',
        takes: {
          SellOrderMainID: 'OrderMainID',
          SellOrderSubID: 'OrderSubID',
          SellOrderCode: 'OrderCode',
          OrderQuantity: 'RabbetStockQuantity',
          AimReceiptQuantity: 'RabbetStockQuantity',
        },
      },
      {
        refer: 'ReferPlanOrder',
        create: 'PlanOrderRelease',
        from: 'PlanOrder',
        hands: 'PlanOrderID PlanOrderID PlanOrderID',
        work: planned('OrderQuantity'),
        takes: { OrderQuantity: 'OrderQuantity', AimReceiptQuantity: 'OrderQuantity' },
        remembered: true,
        same: 'MatInCode',
      },
      {
        refer: 'ReferProduct',
        create: 'ProductCreate',
        from: 'ProductGap',
        hands: 'MatInCode UnitCode RabbetStockQuantity',
        work: planned('RabbetStockQuantity'),
        takes: { OrderQuantity: 'RabbetStockQuantity', AimReceiptQuantity: 'RabbetStockQuantity' },
        remembered: true,
      },
    ],
    also: completeness,
  },

  SCPRCTask: {
    ...task,
    ...released,
    title: '生产任务',
    prefix: 'SCRW',
    id: 'PRCTaskID',
    number: 'PRCTaskCode',
    tables: {
      ROSRequirementTable: { id: 'ROSTaskID', follows: processes, worksOut: toldOf },
      ProcessTaskTable: { id: 'ROSTaskID', follows: processes },
      FeedRequirementTable: needed,
      PickingTable: used,
    },
    // With 20 to make and 8 made, 12 are left to assign. All 8 are open to the warehouse, as
    // nothing counts as delivered yet.
    worksOut(header, done) {
      const { made } = madeOf(header.TaskQuantity, done)
      return {
        ...execution(header.TaskQuantity, header, done),
        TaskIndividSubID: '0',
        ENoAssignQuantity: Number(header.TaskQuantity) - made,
        // What the warehouse may receive of it.
        ProductNumber: header.BatchNumber,
        Quantity: made,
        DirectQuantity: 0,
        OutQuantity: 0,
        SurplusQuantity: made,
      }
    },
    cites: [{ ...ofPlans, same: 'PRCOrderID' }],
  },

  SCSimplifyTask: {
    ...task,
    title: '组装任务',
    prefix: 'ZZRW',
    id: 'SimplifyMainID',
    number: 'SimplifyCode',
    states: { '01': '待下达', '02': '已下达', '03': '已执行', '04': '已完工' },
    open: '02 03',
    tables: { FeedRequirementTable: needed, PickingTable: used },
    // The open quantity uses the same madeOf as execution does, so pieces made and pieces open add
    // up to TaskQuantity.
    worksOut: (header, done) => ({
      ...execution(header.TaskQuantity, header, done),
      VerifyScrapQuantity: 0,
      // Those who report of it know it as any task.
      PRCTaskID: header.SimplifyMainID,
      PRCTaskCode: header.SimplifyCode,
      TaskIndividSubID: '0',
      ENoAssignQuantity: Number(header.TaskQuantity) - madeOf(header.TaskQuantity, done).made,
    }),
    cites: [{ ...ofPlans, remembered: true, same: 'MatInCode' }],
  },
}

/*
 * Defines the bills on which finished work is reported and inspected, as settings keyed by bill
 * kind with a few functions among them. Quantities start in a cited task or earlier report, reach
 * the new bill through `takes` or `lineTakes`, and are turned into good pieces, durations and
 * money by `worksOut`. `agree` makes the figures within one bill fit each other, and `also` adds
 * calls or wraps common ones. Each kind spreads `report` first, so a key written after it replaces
 * the shared one as a whole.
 */
import type { Actions, BillKind, Cite, Table } from '../../firm.ts'
import { itemOf, lists, named } from '../../masters.ts'
import { Refusal, text, type Row } from '../../answers.ts'
import { words } from '../../bills/kinds.ts'
import { rounded } from '../../packages.ts'
import {
  counted,
  fixed,
  inSlots,
  less,
  ofTask,
  ownMake,
  step,
  teamwork,
  unfolding,
  workersOf,
} from './shared.ts'

/**
 * Shared by the reports of workers, teams and single processes; kinds with a shorter course spell
 * out their own states.
 */
const yielding = { '01': '未审核', '02': '已审核', '03': '待质检', '04': '已质检' }
/**
 * These names must match the slots that `inSlots` writes and `workersOf` reads, or workers would
 * be filled in under fields the bill does not list.
 */
const workers = 'Person1Code Person2Code Person3Code Person4Code Person5Code'
const counts = 'DeliveryQuantity VerifyGenuineQuantity VerifyScrapQuantity'

/**
 * Kinds that set their own `agree` lose `counted` unless they call it themselves, as the team
 * report and the inspection do.
 */
const report = {
  ...ownMake,
  samples: 'cited',
  header: teamwork,
  known: ofTask,
  required: 'DeptCode PersonCode',
  agree: counted,
} satisfies Partial<BillKind>

/** Processes that are reported, each with what was made and checked. */
const lines = (id: string, more: string): Table => ({
  id,
  fields: `${step} ${counts} VerifyerCode VerifyDate GenuineDuration ScrapDuration ${more} RemarkSub`,
  required: 'ROSTaskID PRCTaskID SequenceID DeliveryQuantity',
  fixed,
})

/** What has been done of a task is reported bit by bit. */
const reported = (left: string, taken?: string): Cite['work'] => ({
  whole: 'TaskQuantity',
  taken,
  left,
  by: 'DeliveryQuantity',
})
/**
 * Lets several fields start from one cited quantity: with 'ReportableQuantity' and 'TaskQuantity
 * DeliveryQuantity' both fields map to 'ReportableQuantity', so a new report proposes all that is
 * left as done.
 */
const allOf = (left: string, fields: string) => Object.fromEntries(words(fields).map(field => [field, left]))

/**
 * A report may cover part of a task line: DeliveryQuantity uses up the TaskQuantity of the cited
 * line, and the rest is offered as ReportableQuantity.
 */
const ofTeams: Cite = {
  refer: 'ReferSection',
  create: 'SectionCreate',
  from: 'SCTaskAssign',
  lines: true,
  hands: 'TaskTeamMainID TaskTeamSubID',
  origin: { id: 'TaskTeamMainID', line: 'TaskTeamSubID' },
  work: reported('ReportableQuantity'),
  lineTakes: allOf('ReportableQuantity', 'TaskQuantity DeliveryQuantity VerifyGenuineQuantity'),
}
/**
 * Keeps the quantities and call names of `ofTeams`, but must replace `hands` and `origin` together
 * with `from`, since the ids of a team task do not identify a worker's task.
 */
const ofWorkers: Cite = {
  ...ofTeams,
  from: 'SCTaskIndivid',
  hands: 'TaskIndividMainID TaskIndividSubID',
  origin: { id: 'TaskIndividMainID', line: 'TaskIndividSubID' },
}

/**
 * Compares as text because `includes` does not convert types, so a numeric code would never match.
 * A worker may belong to several teams; an unknown code gives an empty list, and the order is that
 * of the worker list.
 */
const teamOf = (code: unknown) =>
  lists
    .Worker!.filter(({ more }) => (more.teams as unknown[]).includes(text(code)))
    .map(worker => worker.code)

/** Who works in a team or at a machine; and the proposal, of which the server tells the counts apart. */
const people = (common: Actions): Actions => ({
  // Proposes the first member as PersonCode and fills the slots with the members. An unknown team
  // is refused.
  getProductTeam({ ProductTeamCode }) {
    const team = itemOf('ProductTeamCode', ProductTeamCode)
    if (!team) throw new Refusal('生产班组不存在')
    const members = teamOf(team.code)
    // Takes the first shift on the team's production line. Each line with a team needs a shift in
    // the master data, as the next step reads its code without a check.
    const shift = lists.PartyEntry!.find(({ more }) => more.ProductLineCode === team.more.ProductLineCode)!
    const told = { PersonCode: members[0], PartyEntryCode: shift.code, ...inSlots(members) }
    // The flag is true only from two members on, as the first already stands in PersonCode; a
    // machine, which proposes no PersonCode, sets it from one member on.
    return { code: 200, data: { ReturnTable: [named({ ...told, IsExistsPerson: members.length > 1 })] } }
  },
  getResource({ ResourceCode }) {
    const machine = itemOf('ResourceCode', ResourceCode)
    if (!machine) throw new Refusal('生产设备不存在')
    // The team is derived from the machine's line: line code '02' gives 'T0201'. This relies on
    // team codes being built that way; when no worker has such a team the slots stay empty. At
    // most two workers are proposed for a machine.
    const members = teamOf(`T${text(machine.more.ProductLineCode)}01`).slice(0, 2)
    return {
      code: 200,
      data: { ReturnTable: [named({ ...inSlots(members), IsExistsPerson: members.length > 0 })] },
    }
  },
  // Runs the common proposal first and then only rearranges its answer, so whatever the common
  // call refuses is refused here too.
  ROSTaskCreate(body, user) {
    const { code, data } = common.ROSTaskCreate!(body, user)
    // The rest pattern takes the two counts out of the header. The default of an empty row lets an
    // empty MainTable pass, with an empty header and undefined counts.
    const [{ DeliveryQuantity, VerifyGenuineQuantity, ...header } = {} as Row] = (
      data as { MainTable: Row[] }
    ).MainTable
    // The data is built anew, so other tables of the common answer are not handed on.
    return {
      code,
      data: { MainTable: [header], ReturnTable: [{ DeliveryQuantity, VerifyGenuineQuantity }] },
    }
  },
})

/** An hour of piecework. */
const WAGE = 32

/**
 * Serves for durations and for money alike, since both are a quantity times a rate: 12 pieces at
 * 0.25 give 3. An empty string counts as zero, but an undefined value makes the result NaN.
 */
const hours = (quantity: unknown, each: unknown) => rounded(Number(quantity) * Number(each))

/** What was made and scrapped, and what inspectors say of it. */
export const reports: Record<string, BillKind> = {
  SCIndividYielding: {
    ...report,
    title: '个人报工单',
    prefix: 'GRBG',
    id: 'IndividYieldingMainID',
    number: 'IndividYieldingCode',
    status: 'Yielding',
    states: yielding,
    tables: {
      SubTable: lines(
        'IndividYieldingSubID',
        'PersonCode TaskTeamMainID TaskTeamSubID TaskIndividMainID TaskIndividSubID',
      ),
    },
    cites: [ofWorkers],
    also: unfolding,
  },
  SCTeamYielding: {
    ...report,
    title: '班组报工单',
    prefix: 'BZBG',
    id: 'TeamYieldingMainID',
    number: 'TeamYieldingCode',
    status: 'Yielding',
    states: yielding,
    tables: { SubTable: lines('TeamYieldingSubID', `${workers} TaskTeamMainID TaskTeamSubID`) },
    // Fills in the workers before counting, and calls `counted` itself because this method
    // replaces the one from `report`.
    agree(content, chances) {
      const { ProductLineCode } = content.header
      const teams = lists.ProductTeam!.filter(({ more }) => more.ProductLineCode === ProductLineCode)
      // Hides the outer `workers`, which holds field names, while this one holds a row of slots.
      // Members of all teams on the line are joined; `inSlots` drops repeated ones and keeps the
      // first five.
      const workers = inSlots(teams.flatMap(({ code }) => teamOf(code)))
      // Every line gets the same five slots, overwriting workers it had before. `counted` passes
      // them through `inSlots` again, which changes nothing as they are already distinct.
      for (const line of content.tables.SubTable!) Object.assign(line, workers)
      counted(content, chances)
    },
    cites: [ofTeams],
    also: unfolding,
  },
  SCSingleYielding: {
    ...report,
    title: '单序报工单',
    prefix: 'DXBG',
    id: 'SingleYieldingID',
    number: 'SingleYieldingCode',
    status: 'Yielding',
    states: yielding,
    header: `${teamwork} ${counts} ${workers}`,
    known: `${ofTask} ${step} VerifyerCode`,
    required: 'PersonCode',
    // This bill has no lines, so the durations come from the header's own counts: 8 good pieces
    // and 2 scrapped at a ProcessDuration of 0.5 give 4 and 1.
    worksOut: header => ({
      PersonAnyName: workersOf(header),
      GenuineDuration: hours(header.VerifyGenuineQuantity, header.ProcessDuration),
      ScrapDuration: hours(header.VerifyScrapQuantity, header.ProcessDuration),
    }),
    cites: [
      {
        refer: 'PendingQuery',
        create: 'ROSTaskCreate',
        from: 'SCPRCTask',
        lines: true,
        hands: 'ROSTaskID TaskIndividSubID',
        origin: { id: 'PRCTaskID', line: 'ROSTaskID' },
        work: reported('ReportableQuantity', 'EDeliveryQuantity'),
        takes: allOf('ReportableQuantity', 'TaskQuantity DeliveryQuantity VerifyGenuineQuantity'),
      },
    ],
    also: people,
  },
  SCSimpleYielding: {
    ...report,
    title: '组装报工单',
    prefix: 'ZZBG',
    id: 'SimpleYieldingID',
    number: 'SimpleYieldingCode',
    status: 'Yielding',
    states: { '01': '未审核', '02': '已审核' },
    header: `${teamwork} ${counts}`,
    required: 'ProductTeamCode PartyEntryCode ShopStoreCode PRCTaskID MatInCode',
    // Good pieces are derived and not taken from input: 20 delivered with 3 scrapped give 17.
    // Empty scrap is stored as 0, so that both counts are numbers.
    worksOut: ({ DeliveryQuantity, VerifyScrapQuantity }) => ({
      VerifyGenuineQuantity: less(DeliveryQuantity, VerifyScrapQuantity),
      VerifyScrapQuantity: Number(VerifyScrapQuantity || 0),
    }),
    cites: [
      {
        refer: 'AssignQuery',
        create: 'ROSTaskCreate',
        from: 'SCSimplifyTask',
        hands: 'PRCTaskID TaskIndividSubID',
        origin: { id: 'PRCTaskID' },
        work: reported('ENoAssignQuantity'),
        takes: { DeliveryQuantity: 'ENoAssignQuantity' },
        alone: true,
      },
    ],
  },
  /** What single pieces earned their workers; terminals write it. */
  SCBookYielding: {
    ...report,
    title: '报工记录',
    prefix: 'BGJL',
    id: 'BookYieldingID',
    number: 'BookYieldingCode',
    status: 'Yielding',
    states: { '01': '已报工' },
    steps: {},
    header: `PersonCode PersonCardCode RecordWorkCode EquipTypeCode EquipmentCode BarPartNumber NormalOutTime BarUnitName
      WorkQuantity WorkPrice WorkMoney`,
    known: `${ofTask} ${step}`,
    // Replaces `counted` altogether, as this record has no scrap to split off. It books one
    // worker's pieces with a price.
    agree({ header }, { whole }) {
      // Only the first P is replaced, so 'P012' becomes the card '66012' and a card can be traced
      // back to its worker.
      header.PersonCardCode = text(header.PersonCode).replace('P', '66')
      // A piece is booked at each of its processes.
      header.BarPartNumber = `GJ${text(header.PRCTaskID)}0001`
      // Drawing a whole number and dividing by ten keeps prices to one decimal: 45 becomes 4.5.
      header.WorkPrice = whole(8, 90) / 10
      // Has to come after the price is set, since it reads it: 10 pieces at 4.5 earn 45.
      header.WorkMoney = hours(header.WorkQuantity, header.WorkPrice)
    },
    cites: [
      {
        refer: 'ReferYielding',
        create: 'YieldingCreate',
        from: 'SCIndividYielding',
        lines: true,
        origin: { id: 'IndividYieldingMainID', line: 'IndividYieldingSubID' },
        takes: {
          EquipmentCode: 'ResourceCode',
          WorkQuantity: 'VerifyGenuineQuantity',
          BarUnitName: 'MeasureUnitName',
        },
      },
    ],
  },

  SCTaskOutput: {
    ...report,
    title: '工序报工单',
    prefix: 'GXBG',
    id: 'TaskOutputMainID',
    number: 'TaskOutputCode',
    status: 'Output',
    states: { '01': '待提交', '02': '已提交', '03': '已质检' },
    open: '02 03',
    listsLines: true,
    header: `${teamwork} TaskQuantity`,
    required: 'PersonCode PartyEntryCode PRCTaskID MatInCode',
    tables: {
      SubTable: {
        id: 'TaskOutputSubID',
        fields: `${step} TaskIndividMainID TaskIndividSubID TaskAssignMainID TaskAssignSubID HandoverCode PersonCode
          PartyEntryCode RoutingID IndividQuantity DeliveryQuantity VerifyDeliveryQuantity VerifyScrapQuantity
          DeliveryDuration ScrapDuration ElementMoney VerifyerCode VerifyDate ROSDeliveryID ROSVerifyID RemarkSub`,
        required: 'ROSTaskID SequenceID ProcessCode',
        // What was reported in error is taken back by a negative report.
        refuses: ({ DeliveryQuantity, VerifyScrapQuantity }) =>
          Math.abs(Number(VerifyScrapQuantity)) > Math.abs(Number(DeliveryQuantity)) && '检验废品超过完工量',
        fixed,
        // Only good pieces earn money. With 10 delivered, 2 scrapped and a ProcessDuration of 0.5,
        // 8 are good, the durations are 4 and 1, and the money is 8 × (0.5 × 32) = 128. A negative
        // report of -10 and -2 gives the same figures with a minus sign and so cancels it.
        worksOut({ ProcessDuration, DeliveryQuantity, VerifyScrapQuantity }) {
          const good = less(DeliveryQuantity, VerifyScrapQuantity)
          return {
            VerifyDeliveryQuantity: good,
            DeliveryDuration: hours(good, ProcessDuration),
            ScrapDuration: hours(VerifyScrapQuantity, ProcessDuration),
            ElementMoney: hours(good, Number(ProcessDuration) * WAGE),
          }
        },
      },
    },
    cites: [
      {
        ...ofWorkers,
        refer: 'ReferIndivid',
        create: 'IndividCreate',
        hands: 'TaskIndividMainID TaskIndividSubID TaskIndividSubID',
        work: reported('IndividQuantity'),
        lineTakes: {
          TaskAssignMainID: 'TaskTeamMainID',
          TaskAssignSubID: 'TaskTeamSubID',
          DeliveryQuantity: 'IndividQuantity',
        },
      },
    ],
  },
  SCTaskVerify: {
    ...report,
    title: '工序质检单',
    prefix: 'GXZJ',
    id: 'TaskVerifyID',
    number: 'TaskVerifyCode',
    status: 'Verify',
    states: { '01': '待质检', '02': '未审核', '03': '已审核' },
    steps: {
      Check: { from: '02', to: '03', refusal: '尚未质检或已提交' },
      Abandon: { from: '03', to: '02', refusal: '尚未提交，不能撤回' },
    },
    header: `${teamwork} ${step} DeliveryQuantity DeliveryDuration ScrapDuration ROSDeliveryID ROSVerifyID TaskOutputMainID
      TaskOutputSubID VerifyerCode VerifyDate VerifyGenuineQuantity VerifyScrapQuantity ScrapVerifyTypeCode
      ScrapVerifyDescribe`,
    known: `${ofTask} ${step} PersonAnyName`,
    required: 'DeptCode PersonCode PRCTaskID MatInCode VerifyerCode VerifyDate',
    tables: {
      SubTable: {
        id: 'TaskVerifyResultID',
        each: 'ScrapVerifyType',
        fields: 'ScrapVerifyQuantity ScrapVerifyDescribe RemarkSub',
      },
    },
    /** All that a sample has scrapped had one reason. */
    agree(content, chances) {
      // Must come first: it sets the header's VerifyScrapQuantity, which is then read and given to
      // the lines.
      counted(content, chances)
      const { VerifyScrapQuantity, ScrapVerifyTypeCode } = content.header
      for (const line of content.tables.SubTable!) {
        // Each line stands for one scrap reason, and the one whose code equals the header's gets
        // the whole count. With 1 piece scrapped the matching line shows 1 and the others 0, so
        // the lines add up to the header.
        const isIt = text(line.ScrapVerifyTypeCode) === text(ScrapVerifyTypeCode)
        line.ScrapVerifyQuantity = isIt ? VerifyScrapQuantity : 0
        // A reason that did not occur must not keep a description or remark.
        if (!isIt) Object.assign(line, { ScrapVerifyDescribe: '', RemarkSub: '' })
      }
    },
    cites: [
      {
        refer: 'ReferOutput',
        create: 'OutputCreate',
        from: 'SCTaskOutput',
        lines: true,
        hands: 'TaskOutputMainID TaskOutputSubID TaskOutputSubID',
        origin: { id: 'TaskOutputMainID', line: 'TaskOutputSubID' },
        takes: { VerifyDeliveryQuantity: 'VerifyDeliveryQuantity' },
        asks: 'VerifyerCode VerifyDate',
        same: 'TaskOutputSubID',
      },
    ],
    also: ({ Insert }) => ({
      /** Only a new check calls its good pieces as the report does. */
      Insert({ map, ...body }, user) {
        // Takes the count out under its cited name and puts it back as VerifyGenuineQuantity,
        // written last so that it wins over a value sent under that name. The body is copied, so
        // the caller's map stays as it was.
        const { VerifyDeliveryQuantity, ...told } = map as Row
        return Insert!({ ...body, map: { ...told, VerifyGenuineQuantity: VerifyDeliveryQuantity } }, user)
      },
    }),
  },
}

/*
 * Defines the two steps by which production work is handed out: first from a production task to
 * teams, then from a team's task to single workers. Both kinds share one set of defaults and one
 * shape of lines, and differ in what they cite and in the ids they carry along. Both use
 * TaskQuantity as the amount to hand on and as the amount that uses it up, so a line can be split
 * among several receivers.
 */
import type { BillKind, Cite, Table } from '../../firm.ts'
import type { Row } from '../../answers.ts'
import { fixed, ofTask, ownMake, step, teamwork, toldOf, unfolding } from './shared.ts'

/**
 * Neither kind overrides these, so a change here affects team and worker tasks alike, including
 * the texts that `unfolding` gives for a list row.
 */
const task = {
  ...ownMake,
  samples: 'cited',
  open: '02 03',
  header: teamwork,
  known: ofTask,
  required: 'DeptCode PersonCode ProductTeamCode PartyEntryCode PRCTaskID MatInCode',
  also: unfolding,
} satisfies Partial<BillKind>

/**
 * `more` names the fields that only one kind has; team tasks pass none, while worker tasks add the
 * worker and the team line they come from.
 */
const lines = (id: string, more: string): Table => ({
  id,
  fields: `${step} ${more} RemarkSub`,
  required: 'ROSTaskID PRCTaskID SequenceID TaskQuantity',
  fixed,
  // For a TaskQuantity of 50 the line shows 50 as IndividQuantity, the field from which
  // SCTaskOutput takes its DeliveryQuantity, and zero as checked. The texts of `toldOf` are
  // derived from the line as well and so follow its changes.
  worksOut: (line: Row) => ({
    IndividQuantity: line.TaskQuantity,
    VerifyDeliveryQuantity: 0,
    VerifyScrapQuantity: 0,
    ...toldOf(line),
  }),
})

/** A process is handed on bit by bit, to one team or worker after the other. */
const assigned: Cite['work'] = { whole: 'TaskQuantity', left: 'TaskQuantity', by: 'TaskQuantity' }

/** Who does the processes of production tasks. */
export const tasks: Record<string, BillKind> = {
  SCTaskAssign: {
    ...task,
    title: '班组任务',
    prefix: 'BZRW',
    id: 'TaskTeamMainID',
    number: 'TaskTeamCode',
    status: 'Assign',
    states: { '01': '待确认', '02': '已确认', '03': '已派工', '04': '已完工' },
    tables: { SubTable: lines('TaskTeamSubID', '') },
    cites: [
      {
        refer: 'ReferSection',
        create: 'SectionCreate',
        from: 'SCPRCTask',
        lines: true,
        hands: 'PRCTaskID ROSTaskID',
        origin: { id: 'PRCTaskID', line: 'ROSTaskID' },
        work: assigned,
        asks: 'DeptCode PersonCode',
      },
    ],
  },
  SCTaskIndivid: {
    ...task,
    title: '个人任务',
    prefix: 'GRRW',
    id: 'TaskIndividMainID',
    number: 'TaskIndividCode',
    status: 'Individ',
    states: { '01': '未审核', '02': '已审核', '03': '已执行', '04': '已完工' },
    tables: { SubTable: lines('TaskIndividSubID', 'PersonCode TaskTeamMainID TaskTeamSubID') },
    cites: [
      {
        refer: 'ReferAssign',
        create: 'AssignCreate',
        from: 'SCTaskAssign',
        lines: true,
        hands: 'TaskTeamMainID TaskTeamSubID',
        origin: { id: 'TaskTeamMainID', line: 'TaskTeamSubID' },
        work: assigned,
      },
    ],
  },
}

/*
 * Describes one `teamwork` bill for what teams report and takes its list, details, picker and two
 * forms from it, so they share controller, ids and fields. The workers are five numbered places,
 * not lines of a table.
 */
import { long, starred } from '../kit'
import { report, reportFields, reportLine, unreported } from './teamReports'
import { teamwork } from './teamwork'
import { worker } from './work'

/**
 * Place 3 becomes `worker('Person3', '生产工3')`. The details page writes out the same five names, so
 * another place has to be added there, too.
 */
const member = (place: number) => worker(`Person${place}`, `生产工${place}`)

/** What a team has made of its task; up to five of its workers share a process. */
const bill = teamwork({
  ...report,
  name: '班组报工',
  controller: '/SCTeamYielding',
  id: 'TeamYieldingMainID',
  number: 'TeamYieldingCode',
  line: 'TeamYieldingSubID',
  fields: reportFields(...starred(member(1)), ...[2, 3, 4, 5].map(member)),
})

export const SCTeamYielding = bill.list('SCTeamYieldingDetails')

export const SCTeamYieldingDetails = bill.details(
  'SCTeamYieldingUpdate',
  reportLine('工序质检', {
    班组人员: long('{Person1Name},{Person2Name},{Person3Name},{Person4Name},{Person5Name}'),
  }),
)

export const SCTeamYieldingReferTaskTeam = bill.refer({
  ...unreported,
  ids: ['TaskTeamMainID', 'TaskTeamSubID'],
  title: '班组任务-{PRCTaskCode}',
  create: 'SCTeamYieldingCreate',
})

export const SCTeamYieldingCreate = bill.create('/SectionCreate', '班组报工信息填写', '班组任务信息填写')

export const SCTeamYieldingUpdate = bill.update('TeamYieldingMainID', 'TeamYieldingCode')

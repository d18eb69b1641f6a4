/*
 * Declares the pages for work reports of single workers by laying their names, ids and a worker
 * field over the shared team report. Reports are made from individual tasks and corrected from
 * their details.
 */
import { carried, long, starred } from '../kit'
import { report, reportFields, reportLine, unreported } from './teamReports'
import { teamwork } from './teamwork'
import { worker } from './work'

/** What single workers have made of their tasks. */
const bill = teamwork({
  ...report,
  name: '个人报工',
  controller: '/SCIndividYielding',
  id: 'IndividYieldingMainID',
  number: 'IndividYieldingCode',
  line: 'IndividYieldingSubID',
  fields: [
    ...reportFields(...starred(worker('Person', '生产工'))),
    ...carried('TaskIndividMainID', 'TaskIndividSubID'),
  ],
})

export const SCIndividYielding = bill.list('SCIndividYieldingDetails')

export const SCIndividYieldingDetails = bill.details(
  'SCIndividYieldingUpdate',
  reportLine('工序准备', { 生产工: long('PersonName') }),
)

/**
 * These two ids are also carried by the report's fields, which ties a report to the task it came
 * from.
 */
export const SCIndividYieldingReferTaskIndivid = bill.refer({
  ...unreported,
  ids: ['TaskIndividMainID', 'TaskIndividSubID'],
  title: '个人任务-{PRCTaskCode}',
  create: 'SCIndividYieldingCreate',
})

export const SCIndividYieldingCreate = bill.create('/SectionCreate', '班组报工信息填写', '班组任务信息填写')

export const SCIndividYieldingUpdate = bill.update('IndividYieldingCode', 'IndividYieldingMainID')

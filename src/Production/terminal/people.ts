/*
 * Shows who works at the terminal, and builds the form by which somebody comes, leaves or changes
 * shift. The page's buttons hand over an id, and the form derives its title, its paths and its
 * editable fields from that. Choosing a card empties what the last card brought, then asks whose
 * the new one is; choosing work asks for its mode. Saving goes through the station, since pieces
 * that wait have to be dealt with before duty changes, and a lost answer is settled by looking the
 * card up in the terminal's list.
 */
import { knownIn } from '../../lib/known'
import { ask, codeOf, refusalOf, succeeded, textOf } from '../../lib/server'
import { askTerminal, atTerminal, isAsWanted, isRegistered, type Terminal } from './calls'
import { binds, registers, workplace } from './definition'
import {
  carried,
  dependent,
  empties,
  form,
  leftEmpty,
  looked,
  required,
  shown,
  unsent,
  when,
  type Effect,
} from '../../kit'
import { ownStation } from './station'
import { terminalPage } from './terminalPage'

const PEOPLE = '/SCPersonBinding/getOne'

/**
 * Without anybody in the list there is nobody to leave or to change shift, so those two buttons
 * need a row as well as a terminal.
 */
const manned = ({ terminal, rows }: Terminal) => !!terminal && rows.length > 0

/** Who works at the terminal. */
export const SCPersonBinding = terminalPage({
  title: '绑定人员',
  load: PEOPLE,
  has: 'ScanDeviceID',
  none: '暂无注册数据',
  after: [registers, binds],
  shows: workplace,
  people: {
    heading: '人员信息',
    title: '卡号-{PersonCardCode}',
    shows: {
      员工编号: 'PersonCode',
      员工名称: 'PersonName',
      生产班组: 'ProductTeamName',
      生产班次: 'PartyEntryName',
      作业工种: 'RecordWorkName',
      绑定模式: 'BindingModeName',
      上机时间: 'KnockOnTime',
      上机时长: 'KnockOnBucket',
      组长卡号: 'LeaderCardCode',
      组长编号: 'LeaderCode',
      组长名称: 'LeaderName',
    },
  },
  actions: [
    { label: '下班', kind: 'undo', when: manned, opens: 'SCPersonBindingEdit', extras: { id: 2 } },
    { label: '换班', kind: 'undo', when: manned, opens: 'SCPersonBindingEdit', extras: { id: 3 } },
    { label: '上班', when: isRegistered, opens: 'SCPersonBindingEdit', extras: { id: 1 } },
  ],
})

const card = dependent('PersonCard', '员工卡号', 'ProductLineCode')
const person = shown('PersonCode', '员工编号')
const personName = shown('PersonName', '员工名称')
const team = shown('ProductTeamCode', '生产班组', 'ProductTeamName')
const shift = looked('PartyEntry', '生产班次', 'PartyEntry', ['ProductLineCode'])
const work = looked('RecordWork', '作业工种', 'RecordWork', ['ProductLineCode', 'ProcessCode'])
const mode = shown('BindingModeName', '绑定模式')

/**
 * The keys are shown, too: the form's title is the key with an ending, so renaming one changes
 * what the user reads.
 */
const changes = {
  上班: '/SCPersonBinding/KnockOnSave',
  下班: '/SCPersonBinding/KnockOffSave',
  换班: '/SCPersonBinding/KnockShiftSave',
}

/** A card tells whose it is, with the team and the shift of that person. A shift chosen meanwhile stays. */
const bringsPerson =
  (path: string): Effect['does'] =>
  async ({ values }) => {
    // Remembered before the wait, to be compared with the card that stands in the form afterwards.
    const { PersonCardCode } = values
    const answer = await ask(path, me => ({ ...atTerminal(me), PersonCardCode }))
    // Another card has been chosen meanwhile. Its own question fills the form; this late answer
    // would mix two people.
    if (values.PersonCardCode !== PersonCardCode) return
    const row = answer.data?.MainTable?.[0]
    if (!row) throw refusalOf(answer)
    // `||=` fills only what is empty: a shift S3 chosen during the wait stays though the card says
    // S2. It relies on the fields having been emptied when the card changed. A field without a
    // separate name is filled under its key alone.
    for (const { key, name = key } of [person, personName, team, shift])
      for (const field of [key, name]) values[field] ||= textOf(row[field])
  }

/**
 * The mode follows from the work, so it is asked for anew with each choice.
 */
const bringsMode: Effect['does'] = async ({ values }) => {
  const { RecordWorkCode } = values
  const answer = await ask('/SCPersonBinding/RecordWork', me => ({
    ...atTerminal(me),
    RecordworkCode: RecordWorkCode,
  }))
  // A refusal leaves the mode as it is and stops nothing, unlike a card that isn't known. An
  // answer for work that is no longer chosen is dropped.
  if (succeeded(answer) && values.RecordWorkCode === RecordWorkCode)
    values.BindingModeName = textOf(answer.data?.MainTable?.[0]?.BindingModeName)
}

/** Somebody comes to the terminal (1), leaves it (2), or changes the shift. */
export const SCPersonBindingEdit = form(({ id }) => {
  // Only 1 and 2 are listed; 3, like an id that is missing or unknown, means a change of shift.
  const name = knownIn<keyof typeof changes>({ 1: '上班', 2: '下班' }, codeOf(id)) ?? '换班'
  const leaves = name === '下班'
  // A change of shift begins like coming to work.
  const begins = leaves ? '/SCPersonBinding/KnockOff' : '/SCPersonBinding/KnockOn'
  return {
    title: name + '编辑',
    cites: begins + 'Initialize',
    by: atTerminal,
    shows: {
      终端编号: 'ScanDeviceCode',
      终端名称: 'ScanDeviceName',
      生产中心: 'ProductLineName',
      生产设备: 'EquipmentName',
      生产工序: 'ProcessName',
    },
    header: [
      ...carried('ScanDeviceID'),
      ...unsent(...carried('ProductLineCode', 'ProcessCode')),
      card,
      ...unsent(person, personName, team),
      ...[shift, work].map(field => (leaves ? { ...field, editor: undefined } : field)),
      ...unsent(mode),
    ],
    // They belong to a card, not to the terminal.
    sources: leftEmpty(person, personName, team),
    checks: {
      ...(!leaves && { PartyEntryCode: required, RecordWorkCode: required }),
      PersonCardCode: required,
    },
    large: true,
    effects: [
      when(card, empties(person, personName, team, shift)),
      when(card, bringsPerson(begins + 'Person')),
      when(work, bringsMode),
    ],
    saves: {
      path: changes[name],
      // The save is handed over, not started: where pieces still hold the change up, `changeDuty`
      // throws and `save` is never called.
      through: save => ownStation().changeDuty(save),
      done: '操作完成!',
      // The terminal tells shifts and work by their names.
      async isSaved(_, { PersonCardCode, PartyEntryName, RecordWorkName }) {
        // Whoever leaves is looked for by card alone. Otherwise shift and work must match as well,
        // or a change from 早班 to 中班 would count as saved while the old row still stands.
        const wanted = { PersonCardCode, ...(!leaves && { PartyEntryName, RecordWorkName }) }
        const { rows } = await askTerminal(PEOPLE)
        return rows.some(row => isAsWanted(row, wanted)) !== leaves
      },
      then: 'close',
    },
  }
})

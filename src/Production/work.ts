import { carried, dependent, fromMaster, looked, outlasting, unsent } from '../kit'

/** Who works where. */

export const workshop = fromMaster('Dept', '生产车间')
export const inCharge = fromMaster('Person', '负责人')
export const team = looked('ProductTeam', '生产班组', 'ProductTeam')
/** One of the shifts on the bill's production line. */
export const shift = dependent('PartyEntry', '生产班次', 'ProductLineCode')

/** Somebody of the bill's team: worker('Person', '生产工'). */
export const worker = <Stem extends string>(stem: Stem, label: string) =>
  outlasting(team)({
    ...looked(stem, label, 'Person', ['ProductTeamCode']),
    needs: { ProductTeamCode: '请先填写生产班组' },
  })[0]

/** What a process asks for: the places and machines of its line depend on it. */
export const capacity = unsent(...carried('CapacityCode', 'WorkCenterCode'))
export const workPlace = looked('BusyworkCenter', '作业中心', 'BusyworkCenter', [
  'CapacityCode',
  'WorkCenterCode',
])
/** One of the machines at the line's place. */
export const [equipment] = outlasting(workPlace)({
  ...looked('Resource', '生产设备', 'Resource', ['CapacityCode', 'BusyworkCenterCode']),
  needs: { BusyworkCenterCode: '请先填写作业中心' },
})

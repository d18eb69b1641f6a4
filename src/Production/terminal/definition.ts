import type { Page } from '../../lib/pages'
import type { Row } from '../../lib/server'
import type { Terminal } from './calls'
import type { Action, Pairs } from '../../kit'

/** Where the terminal stands, and what is done there. */
export const workplace: Pairs = {
  终端编号: 'ScanDeviceCode',
  终端名称: 'ScanDeviceName',
  加工机构: 'ProductBranchName',
  生产中心: 'ProductLineName',
  设备编号: 'EquipmentCode',
  设备名称: 'EquipmentName',
  工序编号: 'ProcessCode',
  工序名称: 'ProcessName',
}

/** What makes the phone a terminal at which people work. */
export interface Step {
  says: string
  /** Where it is done, if not here. */
  page?: string
  /** The terminal has this once the step is done. */
  gives: string
}
export const registers: Step = { page: 'SCDeviceRegister', says: '先注册终端', gives: 'ScanDeviceCode' }
export const binds: Step = { page: 'SCDeviceBinding', says: '先绑定设备', gives: 'EquipmentCode' }
export const mans: Step = { page: 'SCPersonBinding', says: '先绑定人员', gives: 'BindingPerson' }

/** What the user can do: open a page, fill in a form, or have the server do something to the terminal. */
export type TerminalAction = Pick<Action, 'label' | 'kind'> & { when: (terminal: Terminal) => boolean } & (
    | { opens: string; extras: Row }
    | { fills: (terminal: Row) => Page }
    | Pick<Action, 'path' | 'confirm' | 'done'>
  )

/** A page about the phone as a terminal. */
export interface TerminalDefinition {
  title: string
  load: string
  /** The terminal is shown once it has this. */
  has: string
  /** Said until then. */
  none: string
  /** What must have been done before, in this order. */
  after?: readonly Step[]
  shows: Pairs
  /** Who works there. */
  people?: { heading: string; title: string; shows: Pairs }
  actions: readonly TerminalAction[]
}

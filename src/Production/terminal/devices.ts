/*
 * Defines two pages for the phone as a terminal: one registers it, the other binds it to
 * equipment. Each loads the terminal from the server, and the `when` of an action decides from
 * that answer whether it applies. Forms that are filled in get an `isSaved` that asks the same
 * address again and judges by what is stored there. Binding comes after registration, since its
 * form starts from the registered terminal.
 */
import { codeOf } from '../../lib/server'
import { terminalId } from '../../lib/user'
import { askTerminal, isAsWanted, isRegistered, type Terminal } from './calls'
import { registers, workplace } from './definition'
import {
  byUser,
  dependent,
  form,
  fromMaster,
  long,
  looked,
  remark,
  required,
  shown,
  typed,
  unsent,
  type FormDefinition,
} from '../../kit'
import { terminalPage } from './terminalPage'

/**
 * A terminal can be registered and still have no equipment, so the row alone does not answer this.
 */
const bound = ({ terminal }: Terminal) => !!codeOf(terminal?.EquipmentCode)

const REGISTRATION = '/SCDeviceRegister/getOne'
const BINDING = '/SCDeviceBinding/getOne'

/**
 * `begins` carries what differs between registering and correcting: where the first values come
 * from and how the form is saved.
 */
const registration = (begins: Pick<FormDefinition, 'known' | 'sources' | 'saves'>) =>
  form({
    title: '终端注册',
    header: [
      shown('ScanDeviceID', '终端内码'),
      typed('ScanDeviceCode', '终端编号'),
      typed('ScanDeviceName', '终端名称'),
      fromMaster('Person', '负责人'),
      looked('ProductLine', '生产中心', 'ProductLine'),
      remark('Remark', '备注', '输入'),
    ],
    first: ['ScanDeviceID', 'ScanDeviceCode', 'ScanDeviceName', 'ProductLineCode'],
    checks: {
      ScanDeviceCode: required,
      ScanDeviceName: required,
      ProductLineCode: required,
    },
    large: true,
    ...begins,
  })

/** Makes the phone a terminal of a production centre. */
export const SCDeviceRegister = terminalPage({
  title: '终端注册',
  load: REGISTRATION,
  has: 'ScanDeviceID',
  none: '暂无注册数据',
  shows: {
    终端内码: 'ScanDeviceID',
    终端编号: 'ScanDeviceCode',
    终端名称: 'ScanDeviceName',
    加工机构: 'ProductBranchName',
    生产中心: 'ProductLineName',
    负责人编号: 'PersonCode',
    负责人名称: 'PersonName',
    备注: long('Remark'),
  },
  actions: [
    {
      label: '注册',
      // Registering is offered only without a row and the other two actions only with one, so it
      // never appears beside them.
      when: terminal => !isRegistered(terminal),
      fills: () =>
        registration({
          sources: { ...byUser, ScanDeviceID: terminalId },
          saves: {
            path: '/SCDeviceRegister/Insert',
            label: '注册',
            done: '注册成功!',
            // No row existed when this was offered, so finding one is proof enough. An empty table
            // gives false, but an answer without the table throws.
            isSaved: async () => isRegistered(await askTerminal(REGISTRATION)),
            then: 'again',
          },
        }),
    },
    {
      label: '修改',
      when: isRegistered,
      fills: terminal =>
        registration({
          known: terminal,
          saves: {
            path: '/SCDeviceRegister/Update',
            done: '修改成功!',
            // The row exists before the update too, so its presence proves nothing. Each field
            // sent is compared instead: a name changed from T1 to T2 counts as saved once the
            // server gives T2. Stored fields that were not sent are ignored.
            isSaved: async sent => isAsWanted((await askTerminal(REGISTRATION)).terminal, sent),
            then: 'again',
          },
        }),
    },
    {
      label: '注销',
      kind: 'delete',
      when: isRegistered,
      path: '/SCDeviceRegister/Delete',
      confirm: '确认要注销吗？',
      done: '注销成功!',
    },
  ],
})

/** Binds the terminal to a piece of equipment, which gives it its process. */
export const SCDeviceBinding = terminalPage({
  title: '绑定设备',
  load: BINDING,
  has: 'EquipmentCode',
  none: '暂无注册数据',
  after: [registers, { says: '请绑定设备', gives: 'EquipmentCode' }],
  shows: workplace,
  actions: [
    {
      label: '绑定',
      // An unregistered phone is not bound either, hence both conditions. Other equipment can be
      // chosen only after unbinding.
      when: terminal => isRegistered(terminal) && !bound(terminal),
      fills: terminal =>
        form({
          title: '绑定设备',
          header: [
            shown('ScanDeviceID', '终端内码'),
            ...unsent(
              shown('ScanDeviceCode', '终端编号'),
              shown('ScanDeviceName', '终端名称'),
              shown('ProductLineCode', '生产中心', 'ProductLineName'),
            ),
            {
              ...dependent('Equipment', '设备名称', 'ProductLineCode'),
              needs: { ProductLineCode: '请先注册终端' },
            },
          ],
          known: terminal,
          sources: { ScanDeviceID: terminalId },
          checks: { EquipmentCode: '请填写设备编号' },
          large: true,
          saves: {
            path: '/SCDeviceBinding/Insert',
            label: '绑定',
            done: '绑定成功!',
            // Checks that some equipment is bound, not which; this suffices because the action is
            // offered only while there is none.
            isSaved: async () => bound(await askTerminal(BINDING)),
            then: 'again',
          },
        }),
    },
    {
      label: '解绑',
      kind: 'undo',
      when: bound,
      path: '/SCDeviceBinding/Delete',
      confirm: '确认要解除绑定吗？',
      done: '解绑成功!',
    },
  ],
})

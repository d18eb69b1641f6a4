/*
 * Plays the phones that serve as terminals on the shop floor: they are registered, bound to a
 * machine, staffed, and then used to report work. Each firm has its own `Shop`, kept in memory,
 * while the tasks are shared by all firms. Control follows a fixed order: `register`, then
 * binding, then `knock` to bring people on duty, then `reportPiece`, and each step refuses if the
 * one before it is missing. Reports by task or process go another way, through a queue for each
 * device that needs no registered terminal.
 */
import type { Firm, Module } from '../firm.ts'
import { Refusal, text, type Answer, type Row } from '../answers.ts'
import { itemOf, lists, named, titleOf } from '../masters.ts'
import { random } from '../random.ts'

/** A phone in a workshop, with who works there and what they have made. */
interface Terminal {
  record: Row
  /**
   * In the order they came on duty: the first leads those who come later, the last is credited
   * with the pieces.
   */
  people: Row[]
  pieces: Row[]
}

interface Shop {
  terminals: Map<string, Terminal>
  /** The reports that wait to be submitted, by the device that has scanned them. */
  queues: Map<string, Row[]>
  /**
   * The last number given to a batch of scans, counted over all devices of the firm; the first
   * batch gets 5001.
   */
  lastQueue: number
}

/**
 * Keyed by the firm object, so two firms never see each other's terminals, and the data can go
 * when the firm itself is dropped.
 */
const shops = new WeakMap<Firm, Shop>()
function shopOf(firm: Firm): Shop {
  const known = shops.get(firm) ?? { terminals: new Map(), queues: new Map(), lastQueue: 5000 }
  shops.set(firm, known)
  return known
}

// --- what is made ------------------------------------------------------------------------------------

const { one, whole, digits } = random('tasks')

/**
 * Codes run from RW26040001 and are all ten characters long, so none is the beginning of another.
 * Finding a task by the start of a barcode relies on that.
 */
const tasks: Row[] = lists.OwnMake!.slice(0, 6).map(({ name, more }, place) => ({
  PRCTaskID: 40001 + place,
  PRCTaskCode: 'RW26040' + String(place + 1).padStart(3, '0'),
  MatInCode: more.MatInCode,
  MatInName: name,
  MaterialDescribe: `${name} ${text(more.SpeciModel)}`,
  MeasureUnitCode: more.UnitCode,
  BatchNumber: '2604' + digits(3),
  BaccCode: one(lists.Customer!).code,
  ProductLineCode: lists.ProductLine![place % lists.ProductLine!.length]!.code,
  DeliveryQuantity: whole(4, 60),
}))
/**
 * Needs an entry for the production line in the list: callers read its code straight away and
 * would fail without one.
 */
const ofLine = (list: string, line: unknown) =>
  lists[list]!.find(({ more }) => more.ProductLineCode === line)!

/** A task has a barcode, each of its processes one with the process behind it, each piece one with its number. */
const barcodeOf = {
  task: ({ PRCTaskCode }: Row) => text(PRCTaskCode),
  process: ({ PRCTaskCode }: Row, step: number) => `${text(PRCTaskCode)}-${step}0`,
  // Task RW26040001 gives GJ260400010002 for its second piece. The eight digits of the task and
  // four of the piece make the twelve that `taskOfPiece` insists on.
  piece: ({ PRCTaskCode }: Row, number: number) =>
    `GJ${text(PRCTaskCode).slice(2)}${String(number).padStart(4, '0')}`,
}
/**
 * Accepts the bare task code as well as one with a process behind it, such as RW26040001-20.
 */
const taskUnder = (code: string) => tasks.find(({ PRCTaskCode }) => code.startsWith(text(PRCTaskCode)))
const taskOfPiece = (code: string) =>
  tasks.find(
    ({ PRCTaskCode }) => /^GJ\d{12}$/.test(code) && code.startsWith('GJ' + text(PRCTaskCode).slice(2)),
  )

// --- answers -----------------------------------------------------------------------------------------

const done: Answer = { code: 200 }
/**
 * SubTable is left out when no lines are passed, but an empty list still gives an empty SubTable.
 */
const tables = (main: Row[], lines?: Row[]): Answer => ({
  code: 200,
  data: { MainTable: main.map(named), ...(lines && { SubTable: lines.map(named) }) },
})
/**
 * The Swedish locale writes the date as year-month-day followed by the time; sixteen characters
 * keep it down to the minute.
 */
const now = () => new Date().toLocaleString('sv').slice(0, 16)

function check(map: Row, ...required: string[]) {
  for (const field of required) if (!text(map[field])) throw new Refusal(`请填写${titleOf(field)}`)
  // Beyond the required fields, any filled field whose name ends in Code has to exist in the
  // master data. Empty ones pass, and so do those for which `titleOf` merely gives the name back.
  for (const [field, value] of Object.entries(map))
    if (text(value) && /Code$/.test(field) && titleOf(field) !== field && !itemOf(field, value))
      throw new Refusal(`${titleOf(field)}“${text(value)}”不存在`)
}

/**
 * Gives undefined for an unknown device, which the reading actions answer with empty tables.
 * Actions that change something go through `terminalOf` or `boundOf`, which refuse instead.
 */
const found = (body: Row, firm: Firm) => shopOf(firm).terminals.get(text(body.ScanDeviceID))
function terminalOf(body: Row, firm: Firm) {
  const terminal = found(body, firm)
  if (!terminal) throw new Refusal('终端尚未注册')
  return terminal
}
function boundOf(body: Row, firm: Firm) {
  const terminal = terminalOf(body, firm)
  // Unbinding leaves an empty string here, which counts as not bound, just like a field that was
  // never set.
  if (!terminal.record.EquipmentCode) throw new Refusal('终端尚未绑定设备')
  return terminal
}

// --- the terminal ------------------------------------------------------------------------------------

function register(body: Row, firm: Firm, known: boolean): Answer {
  // `known` tells an update from a first registration. Every test comes before the record is
  // touched, so a refused request changes nothing.
  const { terminals } = shopOf(firm)
  const map = body.map as Row
  const id = text(map.ScanDeviceID)
  if (!id) throw new Refusal('缺少终端内码')
  check(map, 'ScanDeviceCode', 'ScanDeviceName', 'ProductLineCode')
  // One test for both cases: an update needs the device to be there, a registration needs it not
  // to be.
  if (terminals.has(id) !== known) throw new Refusal(known ? '终端尚未注册' : '终端已注册')
  for (const [other, { record }] of terminals)
    if (other !== id && record.ScanDeviceCode === map.ScanDeviceCode)
      throw new Refusal(`终端编号${text(map.ScanDeviceCode)}已被使用`)
  const terminal = terminals.get(id) ?? { record: {}, people: [], pieces: [] }
  // The machine belongs to the production line it was bound under, so the line can't change while
  // the binding stands.
  if (terminal.record.EquipmentCode && terminal.record.ProductLineCode !== text(map.ProductLineCode))
    throw new Refusal('终端已绑定设备，请先解绑再更换生产中心')
  const ProductBranchCode = lists.ProductBranch![0]!.code
  // The record is changed in place, so an update keeps the people on duty and the pieces reported.
  // The line is stored as text because it is later compared strictly with codes from the master
  // data.
  Object.assign(terminal.record, map, { ProductLineCode: text(map.ProductLineCode), ProductBranchCode })
  terminals.set(id, terminal)
  return done
}

/**
 * In the reading actions, `flat` turns a missing record into an empty table: `[[]]` becomes `[]`,
 * while a record stays as the single row.
 */
const devices: Module['calls'] = {
  '/SCDeviceRegister/getOne': (body, firm) => tables([found(body, firm)?.record ?? []].flat()),
  '/SCDeviceRegister/Insert': (body, firm) => register(body, firm, false),
  '/SCDeviceRegister/Update': (body, firm) => register(body, firm, true),
  '/SCDeviceRegister/Delete'(body, firm) {
    if (terminalOf(body, firm).people.length) throw new Refusal('终端还有员工在岗，请先下班')
    shopOf(firm).terminals.delete(text(body.ScanDeviceID))
    return done
  },
  '/SCDeviceBinding/getOne': (body, firm) => tables([found(body, firm)?.record ?? []].flat()),
  '/SCDeviceBinding/Insert'({ map }, firm) {
    const { record } = terminalOf(map as Row, firm)
    check(map as Row, 'EquipmentCode')
    const equipment = itemOf('EquipmentCode', (map as Row).EquipmentCode)!
    // Keeps terminal and machine on the same production line. `personOf` later holds the people to
    // that line too.
    if (equipment.more.ProductLineCode !== record.ProductLineCode)
      throw new Refusal(`设备“${equipment.name}”不属于终端的生产中心`)
    Object.assign(record, { EquipmentCode: equipment.code, ProcessCode: equipment.more.ProcessCode })
    return done
  },
  '/SCDeviceBinding/Delete'(body, firm) {
    const { record, people } = boundOf(body, firm)
    // People have to leave first: `knock` asks for a bound terminal, so nobody left behind could
    // go off duty afterwards.
    if (people.length) throw new Refusal('终端还有员工在岗，请先下班')
    Object.assign(record, { EquipmentCode: '', ProcessCode: '' })
    return done
  },
}

// --- the people --------------------------------------------------------------------------------------

const modes = ['计件', '计时']
/**
 * Even numbers are paid by the piece, odd ones by time: 01 gives 计时, 02 gives 计件.
 */
const modeOf = (work: unknown) => modes[Number(work) % modes.length]!

/**
 * Turns a card into the person who holds it, provided they belong to the terminal's production
 * line. Team and shift are the first ones listed for that line; `worker` replaces the shift with
 * the one chosen.
 */
function personOf({ PersonCardCode }: Row, { record }: Terminal): Row {
  const card = itemOf('PersonCardCode', PersonCardCode)
  if (!card) throw new Refusal('员工卡号不存在')
  if (card.more.ProductLineCode !== record.ProductLineCode) throw new Refusal(`${card.name}不属于此生产中心`)
  return {
    PersonCode: card.more.PersonCode,
    ProductTeamCode: ofLine('ProductTeam', record.ProductLineCode).code,
    PartyEntryCode: ofLine('PartyEntry', record.ProductLineCode).code,
  }
}

/**
 * Cards are stored as text by `worker`, so the one asked for is made text before comparing.
 */
const isWith = (map: Row) => (person: Row) => person.PersonCardCode === text(map.PersonCardCode)

/**
 * Brings a person on duty or sends them off, as `comes` says. The device is named inside `map`
 * here, not beside it as in most other actions, which is why `map` is what goes to `boundOf`.
 */
function knock(body: Row, firm: Firm, comes: boolean): Answer {
  const map = body.map as Row
  const terminal = boundOf(map, firm)
  check(map, 'PersonCardCode', ...(comes ? ['PartyEntryCode', 'RecordWorkCode'] : []))
  // Refuses both to bring somebody who is already there and to send off somebody who is not.
  if (terminal.people.some(isWith(map)) === comes) throw new Refusal(comes ? '员工已在岗' : '员工不在岗')
  terminal.people = terminal.people.filter(person => !isWith(map)(person))
  // Runs after the filter, so the leader is looked for among the others. If `worker` refuses the
  // card, nobody has been added.
  if (comes) terminal.people.push(worker(map, terminal))
  return done
}
function worker(map: Row, terminal: Terminal): Row {
  // Whoever comes to an empty terminal has no leader. Later ones copy the leader's codes and name
  // as they come, and keep them even when the leader goes.
  const leader = terminal.people[0]
  return {
    ...personOf(map, terminal),
    PersonCardCode: text(map.PersonCardCode),
    PartyEntryCode: text(map.PartyEntryCode),
    RecordWorkCode: text(map.RecordWorkCode),
    BindingModeName: modeOf(map.RecordWorkCode),
    KnockOnTime: now(),
    KnockOnBucket: '0小时',
    ...(leader && { LeaderCardCode: leader.PersonCardCode, LeaderCode: leader.PersonCode }),
    ...(leader && { LeaderName: itemOf('PersonCode', leader.PersonCode)!.name }),
  }
}

/**
 * Serves as the starting form for both coming and going: the terminal's record with the first kind
 * of work and the line's shift filled in.
 */
function beginning(body: Row, firm: Firm): Answer {
  const { record } = boundOf(body, firm)
  const RecordWorkCode = lists.RecordWork![0]!.code
  const PartyEntryCode = ofLine('PartyEntry', record.ProductLineCode).code
  return tables([{ ...record, PartyEntryCode, RecordWorkCode, BindingModeName: modeOf(RecordWorkCode) }])
}
const holder = (body: Row, firm: Firm) => tables([personOf(body, boundOf(body, firm))])

const people: Module['calls'] = {
  '/SCPersonBinding/getOne'(body, firm) {
    const terminal = found(body, firm)
    return tables(terminal ? [terminal.record] : [], terminal?.people ?? [])
  },
  '/SCPersonBinding/KnockOnInitialize': beginning,
  '/SCPersonBinding/KnockOffInitialize': beginning,
  '/SCPersonBinding/KnockOnPerson': holder,
  '/SCPersonBinding/KnockOffPerson'(body, firm) {
    // Asked before the card is looked up, so that the form for going off duty opens only for
    // somebody on duty at this terminal.
    if (!boundOf(body, firm).people.some(isWith(body))) throw new Refusal('员工不在岗')
    return holder(body, firm)
  },
  '/SCPersonBinding/RecordWork': ({ RecordworkCode }) =>
    tables([{ BindingModeName: modeOf(RecordworkCode) }]),
  '/SCPersonBinding/KnockOnSave': (body, firm) => knock(body, firm, true),
  '/SCPersonBinding/KnockOffSave': (body, firm) => knock(body, firm, false),
  '/SCPersonBinding/KnockShiftSave'(body, firm) {
    // Off and on again puts the person at the end of `people` with a new time, shift and kind of
    // work. From then on `reportPiece` credits them, until somebody else comes.
    knock(body, firm, false)
    return knock(body, firm, true)
  },
  /** Each production line has work of all kinds, whatever the process. */
  '/admin/getRecordWorkRely'({ RelyInfo1, RelyInfo2 }) {
    // The two codes only have to exist; the kinds of work are the same for all. If either is
    // unknown, the list is empty.
    const known = itemOf('ProductLineCode', RelyInfo1) && itemOf('ProcessCode', RelyInfo2)
    const rows = known
      ? lists.RecordWork!.map(({ code, name }) => ({ KeyFieldCode: code, KeyFieldName: name }))
      : []
    return { code: 200, rows, total: rows.length }
  },
}

// --- reports -----------------------------------------------------------------------------------------

function queueOf(firm: Firm, device: unknown) {
  const shop = shopOf(firm)
  const queue = shop.queues.get(text(device)) ?? []
  // Stored at once even when new, since callers push to the array they get and the next request
  // has to find it again.
  shop.queues.set(text(device), queue)
  return queue
}
function entryOf(body: Row, firm: Firm) {
  // A correction carries the two ids inside `map`, the other actions carry them directly. The
  // device is read from `uuid` beside them in either case.
  const { ScanYieldingID, ScanEntryID } = (body.map as Row | undefined) ?? body
  const entry = queueOf(firm, body.uuid).find(
    entry =>
      text(entry.ScanYieldingID) === text(ScanYieldingID) && text(entry.ScanEntryID) === text(ScanEntryID),
  )
  if (!entry) throw new Refusal('扫码记录不存在，请刷新后重试')
  return entry
}
/**
 * The device has to be named twice, and alike, before its whole queue is listed, cut or submitted.
 */
function owned(body: Row, firm: Firm) {
  if (text(body.QuillomarDongleID) !== text(body.uuid)) throw new Refusal('缺少加密锁号')
  return queueOf(firm, body.uuid)
}

function correct(body: Row, firm: Firm, ...required: string[]): Answer {
  const map = body.map as Row
  const entry = entryOf(body, firm)
  check(map, 'ProductTeamCode', 'PartyEntryCode', ...required)
  // Checks quantities as text before anything is merged: 12 and 12.5 pass, while -1, .5 and an
  // empty value are refused.
  for (const [field, value] of Object.entries(map))
    if (field.endsWith('Quantity') && !/^\d+\.?\d*$/.test(text(value)))
      throw new Refusal(`数量“${text(value)}”不正确`)
  Object.assign(entry, map)
  return done
}

const reports: Module['calls'] = {
  '/SCScanYielding/Initialize': (body, firm) => tables(owned(body, firm)),
  '/SCScanYielding/ScanBar'({ BasicBarcode, uuid }, firm) {
    const code = text(BasicBarcode)
    const task = taskUnder(code)
    if (!task) throw new Refusal(`条码${code}不是生产任务`)
    const queue = queueOf(firm, uuid)
    // Compares full barcodes, so a task and one of its processes can wait side by side in the same
    // queue.
    if (queue.some(({ code: known }) => known === code)) throw new Refusal(`条码${code}已在报工队列中`)
    const line = task.ProductLineCode
    const ofProcess = code !== barcodeOf.task(task)
    // RW26040001-20 gives 20 / 10 = step 2. A bare task code has no part behind the dash and gives
    // 0, and its process is then left out of the entry.
    const step = Number(code.split('-')[1] ?? 0) / 10
    const process = lists.Process![step % lists.Process!.length]!
    // The first entry draws a new batch number and the rest share it. Entry numbers go one above
    // the highest in the queue, so a deletion in between causes no duplicate: after 1 and 3 comes
    // 4. The good quantity of a process starts as all that the task has to deliver.
    queue.push({
      ...task,
      code,
      ScanYieldingID: queue[0]?.ScanYieldingID ?? ++shopOf(firm).lastQueue,
      ScanEntryID: Math.max(0, ...queue.map(({ ScanEntryID }) => Number(ScanEntryID))) + 1,
      ScanEntryType: ofProcess ? 2 : 1,
      PersonCode: ofLine('PersonCard', line).more.PersonCode,
      ProductTeamCode: ofLine('ProductTeam', line).code,
      PartyEntryCode: ofLine('PartyEntry', line).code,
      ScanOperationTime: now(),
      ...(ofProcess && {
        ProcessNumber: `${step}0`,
        ProcessCode: process.code,
        BusyworkCenterCode: ofLine('BusyworkCenter', line).code,
        ResourceCode: ofLine('Resource', line).code,
        VerifyGenuineQuantity: task.DeliveryQuantity,
        VerifyScrapQuantity: 0,
      }),
    })
    return done
  },
  '/SCScanYielding/getOne': (body, firm) => tables([entryOf(body, firm)]),
  '/SCScanYielding/Delete'(body, firm) {
    const queue = owned(body, firm)
    // `entryOf` searches the same array and throws if nothing matches, so `indexOf` never gives
    // -1, which would remove the last entry.
    queue.splice(queue.indexOf(entryOf(body, firm)), 1)
    return done
  },
  '/SCScanYielding/Submit'(body, firm) {
    const queue = owned(body, firm)
    if (!queue.length) throw new Refusal('没有可提交的扫码数据')
    // Empties the array in place, because the shop holds on to this very array. The next scan
    // finds no first entry and so starts a new batch.
    queue.length = 0
    return done
  },
  '/SCScanYielding/PRCTaskUpdate': (body, firm) => correct(body, firm),
  '/SCScanYielding/ROSTaskUpdate': (body, firm) => correct(body, firm, 'BusyworkCenterCode', 'ResourceCode'),
}

// --- single pieces -----------------------------------------------------------------------------------

function reportPiece(body: Row, firm: Firm): Terminal {
  // Records one finished piece at a bound terminal. All refusals come before the piece is added.
  const terminal = boundOf(body, firm)
  const code = text(body.BarPartNumber)
  const task = taskOfPiece(code)
  if (!task) throw new Refusal(`单件条码${code}不存在`)
  // Looks through all terminals of the firm, not just this one, so a piece counts once wherever it
  // is scanned.
  if (
    [...shopOf(firm).terminals.values()].some(({ pieces }) =>
      pieces.some(piece => piece.BarPartNumber === code),
    )
  )
    throw new Refusal(`单件条码${code}已报工`)
  // Credits whoever came on duty last.
  const person = terminal.people.at(-1)
  if (!person) throw new Refusal('终端没有在岗员工，请先上班')
  const { MatInCode, MatInName, BaccCode } = task
  // The newest piece stands first but has the highest row number, since the length is read before
  // the piece goes in. The person's data is copied, so the row keeps it after they go off duty.
  terminal.pieces.unshift({
    ...person,
    RowNumberID: terminal.pieces.length + 1,
    BarPartNumber: code,
    UnbindBrushTime: now(),
    MatInCode,
    MatInName,
    BaccCode,
  })
  return terminal
}

function station(body: Row, firm: Firm): Answer {
  const terminal = found(body, firm)
  if (!terminal) return tables([], [])
  // Joins the names of all on duty into one field for the screen, in the order they came.
  const BindingPerson = terminal.people
    .map(({ PersonCode }) => itemOf('PersonCode', PersonCode)!.name)
    .join('、')
  return tables([{ ...terminal.record, BindingPerson }], terminal.pieces)
}

const pieces: Module['calls'] = {
  '/SCUnbindBarBrush/getOne': station,
  '/SCUnbindBarBrush/RefreshBar': station,
  '/SCUnbindBarBrush/ScanningBar': (body, firm) => tables([], reportPiece(body, firm).pieces),
  '/SCUnbindBarBrush/MobileBar'(body, firm) {
    // The same report as ScanningBar makes, with the same refusals, but the answer carries no list
    // of pieces.
    reportPiece(body, firm)
    return done
  },
}

/** Phones as terminals of the shop floor. */
export const terminal: Module = {
  id: '0622',
  name: '车间终端',
  folder: 'Production',
  menu: {
    终端: { 终端注册: 'SCDeviceRegister', 绑定设备: 'SCDeviceBinding', 绑定人员: 'SCPersonBinding' },
    扫码报工: { 扫码报工处理: 'SCScanYielding', 单件快速报工: 'SCUnbindBarBrush' },
  },
  bills: {},
  calls: { ...devices, ...people, ...reports, ...pieces },
  barcodes: {
    扫码报工: tasks.flatMap<[string, string]>(task => [
      [barcodeOf.task(task), `${text(task.MaterialDescribe)} 整个任务`],
      [barcodeOf.process(task, 2), `${text(task.MaterialDescribe)} 工序20`],
    ]),
    单件快速报工: tasks.flatMap(task =>
      [1, 2].map((piece): [string, string] => [
        barcodeOf.piece(task, piece),
        `${text(task.MatInName)} 第${piece}件`,
      ]),
    ),
  },
}

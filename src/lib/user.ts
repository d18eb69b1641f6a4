import { phone } from '../platform'
import { baseStorage, keepFor, owner, runtimeStorage, searchHistory } from './stores'
import { windows } from './windows'

/** What a login stores of a user who is an employee. */
export interface Employee {
  PersonName: string
  PersonCode: string
  DeptCode: string
  DeptName: string
  CompanyName: string
  CompanyID: string
}

/** What a login stores of its user. */
export interface Login extends Partial<Employee> {
  /** The device's id, sent as `uuid`. */
  PlayerId: string
  /** The user's code on the ERP server. */
  UserName: string
  /** The name typed at login. */
  usercode: string
  dbName: string
  /** The name to show. */
  Name: string
  /** The company code typed at login. */
  unitType: string
}

/** The logged-in user as pages read it. */
export type User = Required<Omit<Login, 'PlayerId'>> & { UId: string | number }

/** Each value stands under a key of its own too, and these stay after a log-out to greet the next login. */
const KEYS = {
  UserName: 'username',
  usercode: 'usercode',
  dbName: 'dbName',
  Name: 'Name',
  PersonName: 'PersonName',
  PersonCode: 'PersonCode',
  DeptCode: 'DeptCode',
  DeptName: 'DeptName',
  CompanyName: 'CompanyName',
  CompanyID: 'CompanyID',
  unitType: 'unitType',
} as const satisfies Record<Exclude<keyof Login, 'PlayerId'>, string>

const FIELDS = Object.keys(KEYS) as (keyof typeof KEYS)[]

const kept = (key: string) => baseStorage.getItem<string>(key) ?? ''
const ofUser = (field: keyof typeof KEYS) => kept(KEYS[field])
const deviceId = () => baseStorage.getItem<{ id: string }>('user')?.id ?? 0

/** The id under which the phone is a terminal of the shop floor. */
export const terminalId = () => phone.device.id

export const storageUser = (): User => ({
  ...(Object.fromEntries(FIELDS.map(field => [field, ofUser(field)])) as Omit<User, 'UId'>),
  UId: deviceId(),
})

export const loggedIn = () => !!baseStorage.getItem('user') && !!serverAddress()

type Person = Pick<Login, 'unitType' | 'dbName' | 'UserName'>

/** The address at which this phone has met the firm stays its name, wherever its server moves. */
const firm = (unitType = ofUser('unitType')) => kept('firm ' + unitType) || kept('u')
const nameOf = ({ unitType, dbName, UserName }: Person) => [firm(unitType), dbName, UserName].join(' ')

/** Who is logged in on this phone; nobody has no name. */
const whoIsIn = () => (loggedIn() ? nameOf(storageUser()) : '')
/** Whether the open pages belong to somebody else. */
export const isAnother = (person: Person) => !!owner && owner !== nameOf(person)

export let restarting = false

/** Counts who has had the phone, nobody included. Whoever logs in again meanwhile goes on. */
export let logins = 0

/** The pages that open from now on belong to who is logged in. */
export function takeOver() {
  restarting = false
  if (whoIsIn() !== owner) logins++
  keepFor(whoIsIn())
}

/** Something that goes on whatever page is open, and belongs to who is logged in. */
export function ofLogin<T>(make: () => T) {
  let own: { login: number; made: T } | undefined
  return () => (own?.login === logins ? own : (own = { login: logins, made: make() })).made
}

/** What comes when its user has gone reaches nobody: the next one must not see it, nor is it done in their name. */
export async function inOwnLogin<T>(work: Promise<T>): Promise<T> {
  const own = logins
  try {
    return await work
  } finally {
    if (own !== logins) await new Promise(() => {})
  }
}

/** The phone has lost all that it kept, even the name that a log-out leaves. What is being written stays to be read. */
const isLeftAlone = () => !ofUser('UserName') && windows.some(({ entries }) => entries)

/**
 * Whether the open pages still are those of who is logged in. Another tab can change that: then the app starts anew,
 * and shows nothing of what the one before was at.
 */
export function isStillIn() {
  if (restarting) return false
  if (whoIsIn() === owner) return true
  if (isLeftAlone()) return false
  restarting = true
  phone.address.replace('', phone.address.depth() ?? 0)
  phone.packages.restart()
  return false
}

/** The password goes to the phone's keeper of secrets, and nowhere else. */
export function login(data: Login, password: string) {
  const record: Record<string, string> = { id: data.PlayerId }
  for (const field of FIELDS) {
    const text = String(data[field] ?? '')
    record[KEYS[field]] = text
    baseStorage.setItem(KEYS[field], text)
  }
  baseStorage.setItem('user', record)
  takeOver()
  void phone.credentials.remember(account(data), password).catch(() => {})
}

/** The same name may stand for other people in other firms. */
const account = ({ usercode, unitType }: Pick<Login, 'usercode' | 'unitType'>) => `${usercode}@${unitType}`

export const knownPassword = (user: Pick<Login, 'usercode' | 'unitType'>) =>
  phone.credentials.password(account(user)).catch(() => '')

/** Whether somebody has logged out since the app was opened. */
export let loggedOut = false

export function forgetLogin() {
  loggedOut = true
  baseStorage.removeItem('url')
  baseStorage.removeItem('user')
  searchHistory.clear()
  runtimeStorage.clear()
  takeOver()
}

export const serverAddress = () => baseStorage.getItem<{ u: string }>('url')?.u ?? ''

export function saveUrl(url: string) {
  baseStorage.setItem('firm ' + ofUser('unitType'), firm())
  baseStorage.setItem('u', url)
  baseStorage.setItem('url', { u: url })
}

/** The parameters by which the ERP server knows who asks. */
export const identity = () => ({
  userName: ofUser('UserName'),
  dbName: ofUser('dbName'),
  uuid: deviceId(),
  unitType: ofUser('unitType'),
})

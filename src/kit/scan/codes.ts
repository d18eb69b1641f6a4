import { unsent, type Unsent } from '../../lib/stores'
import { inOwnLogin } from '../../lib/user'

/** Codes that are sent one by one stand on the phone's disk until the server has them: the phone may die meanwhile. */

export interface ScannedCode {
  code: string
  /** Under which it stands on the disk. */
  name: string
  /** Whether it does, indeed. A full phone has it only until the app is closed. */
  isKept: Promise<boolean>
  /** The codes of the bill for which it was scanned. */
  beside: readonly string[]
  /** So many the server had when it was sent. Without an answer it may have one more by now. */
  after?: number
}

interface KeptCode extends Unsent, Pick<ScannedCode, 'code' | 'beside' | 'after'> {}

/** `place` is where it is looked for when the app has been closed. */
export function scannedCode(place: string, code: string, beside: readonly string[] = []): ScannedCode {
  // Later ones sort behind earlier ones.
  const name = `${place} ${Date.now()}${String(Math.random()).slice(1)}`
  const kept: KeptCode = { says: '条码 ' + code, code, beside }
  // The app may be closed before the disk has answered.
  unsent.putNow(name, kept)
  const written = unsent.change(name, () => kept)
  const isKept = written.then(
    () => true,
    () => false,
  )
  return { code, name, beside, isKept }
}

/** Notes after how many it is sent now, or that it hasn't gone in; false where another tab has seen to it. */
export async function noteSent(scanned: ScannedCode, after: number | undefined) {
  const { name, isKept, after: before } = scanned
  scanned.after = after
  if (!(await isKept)) return true
  let isOurs = true
  const note = (now?: KeptCode) => {
    isOurs = !!now && now.after === before
    return now && { ...now, after }
  }
  await unsent.change(name, note).catch(() => {})
  return isOurs
}

/** Nobody has to deal with it any more. */
export const forget = ({ name }: ScannedCode) => void unsent.change(name, () => undefined).catch(() => {})

/** What stands there since the app was closed. */
export async function codesLeft(place: string): Promise<ScannedCode[]> {
  const found = await unsent.find<KeptCode>(place + ' ')
  return found.map(({ name, thing: { code, beside, after } }) => ({
    ...{ code, beside, after, name },
    isKept: Promise.resolve(true),
  }))
}

/** Adds them to their queue. */
export async function collect(
  queue: { state: { codes: readonly ScannedCode[] }; add(...codes: ScannedCode[]): void },
  place: string,
) {
  const before = queue.state.codes
  const left = await inOwnLogin(codesLeft(place))
  const known = new Set([...before, ...queue.state.codes].map(({ name }) => name))
  queue.add(...left.filter(({ name }) => !known.has(name)))
}

import { unsent, type Unsent } from '../../lib/stores'

/** Codes that are sent one by one stand on the phone's disk until the server has them: the phone may die meanwhile. */

export interface ScannedCode {
  code: string
  /** Under which it stands on the disk. */
  name: string
  /** Whether it does, indeed. A full phone has it only until the app is closed. */
  isKept: Promise<boolean>
  /** The codes of the bill for which it was scanned. */
  beside: readonly string[]
  /** It has been sent, and had no answer: the server may have it. */
  isOut: boolean
}

interface KeptCode extends Unsent, Pick<ScannedCode, 'code' | 'beside' | 'isOut'> {}

/** `place` is where it is looked for when the app has been closed. */
export function scannedCode(place: string, code: string, beside: readonly string[] = []): ScannedCode {
  // Later ones sort behind earlier ones.
  const name = `${place} ${Date.now()}${String(Math.random()).slice(1)}`
  const kept: KeptCode = { says: '条码 ' + code, code, beside, isOut: false }
  // The app may be closed before the disk has answered.
  unsent.putNow(name, kept)
  const written = unsent.change(name, () => kept)
  const isKept = written.then(
    () => true,
    () => false,
  )
  return { code, name, beside, isOut: false, isKept }
}

/** Notes that it goes out now; false where another tab has seen to it. */
export async function goesOut(scanned: ScannedCode) {
  const { name, isKept } = scanned
  let isOurs = true
  if (await isKept)
    await unsent
      .change<KeptCode>(name, now => {
        isOurs = !!now && !now.isOut
        return now && { ...now, isOut: true }
      })
      .catch(() => {})
  scanned.isOut = true
  return isOurs
}

export const isDone = ({ name }: ScannedCode) => void unsent.change(name, () => undefined).catch(() => {})

/** What stands there since the app was closed. */
export async function codesLeft(place: string): Promise<ScannedCode[]> {
  const found = await unsent.find<KeptCode>(place + ' ')
  return found.map(({ name, thing: { code, beside, isOut } }) => ({
    ...{ code, beside, isOut, name },
    isKept: Promise.resolve(true),
  }))
}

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
}

interface KeptCode extends Unsent, Pick<ScannedCode, 'code' | 'beside'> {
  is: 'waits' | 'goes out'
}

function write(name: string, code: string, beside: readonly string[]) {
  const kept: KeptCode = { says: '条码 ' + code, code, beside, is: 'waits' }
  // The app may be closed before the disk has answered.
  unsent.putNow(name, kept)
  return unsent
    .change<KeptCode>(name, () => kept)
    .then(
      () => true,
      () => false,
    )
}

/** `place` is where it is looked for when the app has been closed. */
export function scannedCode(place: string, code: string, beside: readonly string[] = []): ScannedCode {
  // Later ones sort behind earlier ones.
  const name = `${place} ${Date.now()}${String(Math.random()).slice(1)}`
  return { code, name, beside, isKept: write(name, code, beside) }
}

/** Notes that it goes out now, and may do its work; false where another tab has seen to it. */
export async function goesOut({ name, isKept }: ScannedCode) {
  if (!(await isKept)) return true
  let isOurs = true
  await unsent
    .change<KeptCode>(name, now => {
      isOurs = now?.is === 'waits'
      return now && { ...now, is: 'goes out' }
    })
    .catch(() => {})
  return isOurs
}

/** It has not gone out after all. */
export const waitsAgain = (scanned: ScannedCode) =>
  void (scanned.isKept = write(scanned.name, scanned.code, scanned.beside))

export const isDone = ({ name }: ScannedCode) => void unsent.change(name, () => undefined).catch(() => {})

/** What stands there since the app was closed: codes that wait, and some that may have done their work. */
export async function codesLeft(place: string) {
  const found = await unsent.find<KeptCode>(place + ' ')
  const those = (which: KeptCode['is']) =>
    found
      .filter(({ thing }) => thing.is === which)
      .map(({ name, thing: { code, beside } }): ScannedCode => ({
        ...{ code, name, beside },
        isKept: Promise.resolve(true),
      }))
  return { waiting: those('waits'), unsure: those('goes out') }
}

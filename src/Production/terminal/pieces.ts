import { diskStorage } from '../../lib/stores'

/** Scanned pieces stand on the phone's disk until they have been reported: the phone may die meanwhile. */

export interface Piece {
  code: string
  /** Under which it stands on the disk. */
  name: string
  /** Whether it does, indeed. A full phone has it only until the app is closed. */
  isKept: Promise<boolean>
}

type Fate = 'waits' | 'goes out'
const write = (name: string, fate: Fate) =>
  diskStorage.setItem(name, fate).then(
    () => true,
    () => false,
  )

export function scannedPiece(code: string): Piece {
  // Later ones sort behind earlier ones.
  const name = `piece ${Date.now()}${String(Math.random()).slice(1)} ${code}`
  return { code, name, isKept: write(name, 'waits') }
}

/** Notes that its report goes out now; false where another tab has seen to it. */
export const goesOut = async ({ name, isKept }: Piece) =>
  !(await isKept) ||
  diskStorage.replaceItem(name, 'waits' satisfies Fate, 'goes out' satisfies Fate).catch(() => true)

/** It has not gone out after all. */
export const waitsAgain = (piece: Piece) => void (piece.isKept = write(piece.name, 'waits'))

export const isDone = ({ name }: Piece) => void diskStorage.removeItem(name).catch(() => {})

/** What stands there since the app was closed: pieces that wait, and some that may have been reported. */
export async function piecesLeft() {
  const waiting: Piece[] = []
  const unsure: Piece[] = []
  for (const name of (await diskStorage.keys()).sort()) {
    const [, code] = /^piece \S+ (.+)$/s.exec(name) ?? []
    if (!code) continue
    const isWaiting = (await diskStorage.getItem<Fate>(name)) === 'waits'
    ;(isWaiting ? waiting : unsure).push({ code, name, isKept: Promise.resolve(true) })
  }
  return { waiting, unsure }
}

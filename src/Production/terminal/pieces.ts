import { unsent, type Unsent } from '../../lib/stores'

/** Scanned pieces stand on the phone's disk until they have been reported: the phone may die meanwhile. */

export interface Piece {
  code: string
  /** Under which it stands on the disk. */
  name: string
  /** Whether it does, indeed. A full phone has it only until the app is closed. */
  isKept: Promise<boolean>
}

interface ScannedPiece extends Unsent {
  code: string
  is: 'waits' | 'goes out'
}

const write = (name: string, code: string) =>
  unsent
    .change<ScannedPiece>(name, () => ({ says: code, code, is: 'waits' }))
    .then(
      () => true,
      () => false,
    )

export function scannedPiece(code: string): Piece {
  // Later ones sort behind earlier ones.
  const name = `piece/${Date.now()}${String(Math.random()).slice(1)}`
  return { code, name, isKept: write(name, code) }
}

/** Notes that its report goes out now; false where another tab has seen to it. */
export async function goesOut({ name, isKept }: Piece) {
  if (!(await isKept)) return true
  let isOurs = true
  await unsent
    .change<ScannedPiece>(name, now => {
      isOurs = now?.is === 'waits'
      return now && { ...now, is: 'goes out' }
    })
    .catch(() => {})
  return isOurs
}

/** It has not gone out after all. */
export const waitsAgain = (piece: Piece) => void (piece.isKept = write(piece.name, piece.code))

export const isDone = ({ name }: Piece) => void unsent.change(name, () => undefined).catch(() => {})

/** What stands there since the app was closed: pieces that wait, and some that may have been reported. */
export async function piecesLeft() {
  const found = await unsent.find<ScannedPiece>('piece/')
  const pieces = found.map(({ name, thing: { code, is } }) => ({
    is,
    piece: { code, name, isKept: Promise.resolve(true) },
  }))
  const those = (which: ScannedPiece['is']) =>
    pieces.filter(({ is }) => is === which).map(({ piece }) => piece)
  return { waiting: those('waits'), unsure: those('goes out') }
}

import { readFileSync } from 'node:fs'
import { Refusal, text, type Row } from './answers.ts'
import type { File } from './files.ts'

/** Receipts that had been photographed before the demo starts; the id of such a photo ends with one of these. */
export const receipts = ['hotel', 'train', 'taxi', 'hardware']

const sample = (id: string) => {
  const receipt = receipts.find(receipt => id.endsWith('-' + receipt))
  return receipt ? readFileSync(new URL(`./photos/${receipt}.jpg`, import.meta.url)) : undefined
}

/** How the files of photos begin. */
const formats: [type: string, magic: string][] = [
  ['image/jpeg', 'ffd8ff'],
  ['image/png', '89504e47'],
  ['image/webp', '52494646'],
]
const typeOf = (photo: Buffer) =>
  formats.find(([, magic]) => photo.subarray(0, 4).toString('hex').startsWith(magic))?.[0]

export type Photos = ReturnType<typeof createPhotos>

/** The photos of all bills, kept apart from them: the bills name them by their ids. */
export function createPhotos() {
  const kept = new Map<string, Buffer | undefined>()
  const find = (id: string) => (kept.has(id) ? kept.get(id) : sample(id))

  return {
    find,
    put(id: string, data: unknown) {
      const photo = Buffer.from(text(data), 'base64')
      if (!typeOf(photo)) throw new Refusal('图片无法识别，请重新上传')
      kept.set(id, photo)
    },
    drop(id: string) {
      if (!find(id)) throw new Refusal('图片不存在或已被删除')
      kept.set(id, undefined)
    },
    /** Of the photos that a bill names those that have come, with the path under which anybody gets them. */
    among: (rows: Row[] = []): Row[] =>
      rows.flatMap(({ AttachmentGuid, FileName }) => {
        const id = text(AttachmentGuid)
        return find(id) ? [{ AttachmentGuid: id, FileName, FilePath: `photos/${id}` }] : []
      }),
    read(id: string): File | undefined {
      const photo = find(id)
      return photo && { type: typeOf(photo)!, content: photo }
    },
  }
}

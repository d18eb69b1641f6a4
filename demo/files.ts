import { toBuffer } from 'bwip-js/node'
import { Refusal, text, type Answer, type Row } from './answers.ts'

export interface File {
  type: string
  content: string | Uint8Array
}

/** Every attachment of the demo is a picture of its own code. */
async function picture(path: string): Promise<File> {
  const code = path
    .split('/')
    .at(-1)!
    .replace(/\.\w+$/, '')
  return { type: 'image/png', content: await toBuffer({ bcid: 'qrcode', text: code, scale: 8, padding: 4 }) }
}

/** Attachments: a copy is prepared for each download, and dropped when the client has it. */
export function createFiles() {
  const prepared = new Set<string>()
  let last = 0
  const named = (datas: unknown) => JSON.parse(text(datas) || '{}') as Row

  const actions: Record<string, (body: Row) => Answer> = {
    '/admin/BX_ReimburseApply_Getfile2'({ datas }) {
      const { FileCode, FileName } = named(datas)
      if (!text(FileCode)) throw new Refusal(`附件“${text(FileName)}”不存在`)
      const path = `/temp/${++last}/${text(FileCode)}.png`
      prepared.add(path)
      return {
        code: 200,
        data: { AttachmentReturnTable: [{ FileFullPath: path.replaceAll('/', '\\') }] },
      }
    },
    '/admin/BX_ReimburseApply_Deletefile2'({ datas }) {
      const path = text(named(datas).FileFullPath)
      if (!prepared.delete(path)) throw new Refusal('文件不存在')
      return { code: 200 }
    },
  }
  return {
    actions,
    /** A prepared copy, or an attachment under the path that its bill names. */
    read: (path: string) => (path.startsWith('/temp/') && !prepared.has(path) ? undefined : picture(path)),
  }
}

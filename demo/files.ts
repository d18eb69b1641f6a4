import { Refusal, text, type Answer, type Row } from './answers.ts'

export interface File {
  type: string
  content: string | Uint8Array
}

/** A page of paper that says which file it is; its letters are those that every viewer has. */
function paper(words: string) {
  const drawing = `BT /F 24 Tf 60 700 Td (${words}) Tj ET`
  return `%PDF-1.4
1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj
2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj
3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>endobj
4 0 obj<</Length ${drawing.length}>>stream
${drawing}
endstream endobj
5 0 obj<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>endobj
trailer<</Root 1 0 R>>
`
}

async function fileOf(path: string): Promise<File> {
  const code = path
    .split('/')
    .at(-1)!
    .replace(/\.\w+$/, '')
  if (path.endsWith('.pdf')) return { type: 'application/pdf', content: paper(`HX ${code}`) }
  const { toBuffer } = await import('bwip-js/node')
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
      const [, ending = ''] = /\.(pdf|png|jpe?g)$/i.exec(text(FileName)) ?? []
      if (!text(FileCode) || !ending) throw new Refusal(`附件“${text(FileName)}”不存在`)
      const path = `/temp/${++last}/${encodeURIComponent(text(FileCode))}.${ending.toLowerCase()}`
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
    read: (path: string) => (path.startsWith('/temp/') && !prepared.has(path) ? undefined : fileOf(path)),
  }
}

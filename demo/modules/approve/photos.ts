/*
 * Draws a picture in memory for a file code and returns it as a base64 data URL. The handler reads
 * the code from the JSON in `datas` and refuses an empty one; the code then seeds the line
 * lengths, and the pixel rows are deflated and framed as PNG chunks.
 */
import { crc32, deflateSync } from 'node:zlib'
import { Refusal, text, type Answer, type Row } from '../../answers.ts'
import { random } from '../../random.ts'

/** The photos of sample claims are till receipts: lines of print on a strip of paper, different for each id. */

const [WIDTH, HEIGHT, MARGIN] = [240, 400, 24]

/**
 * The length counts the content alone, while the checksum covers name and content, as PNG demands.
 */
function chunk(name: string, content: Buffer) {
  const [size, sum, named] = [Buffer.alloc(4), Buffer.alloc(4), Buffer.concat([Buffer.from(name), content])]
  size.writeUInt32BE(content.length)
  sum.writeUInt32BE(crc32(named))
  return Buffer.concat([size, named, sum])
}

function receipt(id: string) {
  const { whole } = random(id)
  const lengths = Array.from({ length: HEIGHT / 20 }, () => whole(40, WIDTH - 2 * MARGIN))
  const rows = Array.from({ length: HEIGHT }, (_, y) => {
    // Row 45 prints with lengths[2], as 45 % 20 is 5; row 50 stays blank.
    const printed = y > MARGIN && y < HEIGHT - MARGIN && y % 20 < 9 ? lengths[Math.floor(y / 20)]! : 0
    const dots = Array.from({ length: WIDTH }, (_, x) =>
      x >= MARGIN && x < MARGIN + printed && x % 9 < 7 ? 70 : 244,
    )
    // The leading 0 is the row's PNG filter type: none.
    return Buffer.from([0, ...dots])
  })
  const header = Buffer.alloc(13)
  header.writeUInt32BE(WIDTH)
  header.writeUInt32BE(HEIGHT, 4)
  header[8] = 8
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(Buffer.concat(rows))),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

export const photos = {
  '/admin/BX_ReimburseApply_Getphoto2'({ datas }: Row): Answer {
    const FileCode = text((JSON.parse(text(datas) || '{}') as Row).FileCode)
    if (!FileCode) throw new Refusal('图片不存在')
    const FileData = 'data:image/png;base64,' + receipt(FileCode).toString('base64')
    return { code: 200, data: { AttachmentReturnTable: [{ FileCode, FileData }] } }
  },
}

/** Reads codes from pictures in a thread of its own. Answers nothing where the reader cannot be loaded. */
import { prepareZXingModule, readBarcodes, type ReaderOptions, type ReadResult } from 'zxing-wasm/reader'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

prepareZXingModule({ overrides: { locateFile: () => wasm } })

const options: ReaderOptions = {
  formats: [
    'Aztec',
    'Codabar',
    // The other Code 39 takes the /N of P/N-1 for a full stop.
    'Code39Std',
    'Code93',
    'Code128',
    'DataMatrix',
    'EANUPC',
    'ITF',
    'PDF417',
    'QRCode',
  ],
  textMode: 'Plain',
  // Older label printers write Chinese so, and don't say it.
  characterSet: 'GB18030',
}
const utf8 = new TextDecoder('utf-8', { fatal: true })

/** What a hand scanner types: of a UPC code only the digits that it bears. */
function textOf({ format, text, extra, bytes }: ReadResult) {
  if (format === 'UPCE') return (JSON.parse(extra) as { UPCE: string }).UPCE
  if (format === 'EAN13') return text.replace(/^0/, '')
  try {
    return utf8.decode(bytes)
  } catch {
    return text
  }
}

onmessage = async ({ data }: MessageEvent<ImageData>) => {
  try {
    const codes = await readBarcodes(data, options)
    postMessage(
      codes.map(code => {
        const { topLeft, topRight, bottomRight, bottomLeft } = code.position
        return { rawValue: textOf(code), cornerPoints: [topLeft, topRight, bottomRight, bottomLeft] }
      }),
    )
  } catch {
    postMessage(undefined)
  }
}

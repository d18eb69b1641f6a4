/** Reads codes from pictures in a thread of its own. Answers nothing where the detector cannot be loaded. */
import { BarcodeDetector, prepareZXingModule, type BarcodeFormat } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

prepareZXingModule({ overrides: { locateFile: () => wasm } })
let detector: BarcodeDetector | undefined

onmessage = async ({ data }: MessageEvent<{ picture: ImageData; formats: BarcodeFormat[] }>) => {
  try {
    detector ??= new BarcodeDetector({ formats: data.formats })
    const codes = await detector.detect(data.picture)
    postMessage(
      codes.map(({ rawValue, format, boundingBox: { x, y, width, height } }) => ({
        rawValue,
        format,
        boundingBox: { x, y, width, height },
      })),
    )
  } catch {
    postMessage(undefined)
  }
}

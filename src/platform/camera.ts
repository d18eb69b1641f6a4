import type { Camera, Scanner } from './phone'

/** The linear and matrix codes on goods, packages and work orders; a phone's own detector knows all or few. */
const FORMATS = [
  'aztec',
  'codabar',
  'code_39',
  'code_93',
  'code_128',
  'data_matrix',
  'ean_8',
  'ean_13',
  'itf',
  'pdf417',
  'qr_code',
  'upc_a',
  'upc_e',
]

/** Milliseconds of rest between two pictures. */
const REST = 50
/** Milliseconds a code must be out of sight before it counts as another one; some pictures of it are blurred. */
const GONE = 1500

interface Code {
  rawValue: string
  cornerPoints: { x: number; y: number }[]
}

interface Reader {
  read(picture: ImageData): Promise<Code[]>
  close(): void
}

declare class BarcodeDetector {
  static getSupportedFormats(): Promise<string[]>
  constructor(options: { formats: string[] })
  detect(picture: ImageData): Promise<Code[]>
}

/** The browser's detector, where it reads every format; on phones without Google's services it fails at work. */
async function nativeReader(): Promise<Reader | undefined> {
  if (typeof BarcodeDetector === 'undefined') return undefined
  try {
    const known = await BarcodeDetector.getSupportedFormats()
    if (!FORMATS.every(format => known.includes(format))) return undefined
    const detector = new BarcodeDetector({ formats: FORMATS })
    await detector.detect(new ImageData(64, 64))
    return { read: picture => detector.detect(picture), close() {} }
  } catch {
    return undefined
  }
}

/** The app's own detector. A cheap phone needs 200 ms for a picture, so it works beside the page. */
async function ownReader(): Promise<Reader> {
  const worker = new Worker(new URL('./camera.reader.ts', import.meta.url), { type: 'module' })
  const reader: Reader = {
    read: picture =>
      new Promise((resolve, reject) => {
        worker.onmessage = ({ data }: MessageEvent<Code[] | undefined>) =>
          data ? resolve(data) : reject(new Error('扫码组件没有加载，请检查网络'))
        worker.onerror = () => reject(new Error('扫码组件没有加载，请检查网络'))
        worker.postMessage(picture, [picture.data.buffer as ArrayBuffer])
      }),
    close: () => worker.terminate(),
  }
  try {
    await reader.read(new ImageData(64, 64))
  } catch (failure) {
    reader.close()
    throw failure
  }
  return reader
}

const openReader = async () => (await nativeReader()) ?? ownReader()

const REFUSALS: Record<string, string> = {
  NotAllowedError: '没有使用摄像头的权限，请在系统设置中允许',
  NotFoundError: '没有找到摄像头',
  NotReadableError: '摄像头正被其他应用使用',
}

async function openCamera(screen: HTMLVideoElement, left: AbortSignal) {
  if (!navigator.mediaDevices) throw new Error('当前网址不是安全连接（https），浏览器不开放摄像头')
  try {
    const stream = await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
    })
    screen.srcObject = stream
    const close = () => {
      stop(stream)
      // A browser never lets go of a screen that has its stream, nor of the page around it.
      screen.srcObject = null
    }
    // The detector may still be loading when the user leaves: the camera does not stay on for it.
    if (left.aborted) close()
    left.addEventListener('abort', close)
    return stream
  } catch (failure) {
    const { name, message } = failure as DOMException
    throw new Error(REFUSALS[name] ?? message, { cause: failure })
  }
}

/** Takes pictures of what the user sees: a code beside the screen is not meant. */
function pictures(screen: HTMLVideoElement) {
  const canvas = document.createElement('canvas')
  const paper = canvas.getContext('2d', { willReadFrequently: true })
  return () => {
    const { videoWidth, videoHeight, clientWidth, clientHeight } = screen
    if (!paper || !videoWidth || !clientWidth || !clientHeight) return undefined
    // The screen is filled with the picture, whose edges are cut off.
    const scale = Math.max(clientWidth / videoWidth, clientHeight / videoHeight)
    const width = Math.round(clientWidth / scale)
    const height = Math.round(clientHeight / scale)
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    paper.drawImage(screen, (width - videoWidth) / 2, (height - videoHeight) / 2)
    return paper.getImageData(0, 0, width, height)
  }
}

/** Of several codes in view the user means the one in the middle. */
function aimedAt(codes: Code[], { width, height }: ImageData) {
  const aside = ({ cornerPoints: [first, , opposite] }: Code) =>
    Math.hypot(first!.x + opposite!.x - width, first!.y + opposite!.y - height)
  return codes.sort((one, other) => aside(one) - aside(other))[0]
}

const rest = () => new Promise(resolve => setTimeout(resolve, REST))

class CameraScanner implements Scanner {
  private open = true
  private held = false
  /** When the codes that have been read were last in view: several labels may lie side by side. */
  private inView = new Map<string, number>()
  private track: MediaStreamTrack | undefined

  constructor(
    private stream: MediaStream,
    private reader: Reader,
    private picture: () => ImageData | undefined,
    private onCode: (text: string) => void,
  ) {
    this.track = stream.getVideoTracks()[0]
  }

  async watch(onFault: (fault: Error) => void) {
    const fault = (failure: Error) => {
      if (!this.open) return
      this.close()
      onFault(failure)
    }
    this.track?.addEventListener('ended', () => fault(new Error('摄像头已断开')))
    try {
      for (; this.open; await rest()) if (!this.held) await this.look()
    } catch (failure) {
      fault(failure as Error)
    }
  }

  private async look() {
    const picture = this.picture()
    if (!picture) return
    const codes = await this.reader.read(picture)
    if (this.held || !this.open) return
    const now = performance.now()
    for (const [text, seen] of this.inView) if (now - seen > GONE) this.inView.delete(text)
    for (const { rawValue } of codes) this.see(rawValue, now)
    const code = aimedAt(codes, picture)
    if (!code || this.inView.has(code.rawValue)) return
    this.inView.set(code.rawValue, now)
    this.onCode(code.rawValue)
  }

  private see(text: string, now: number) {
    if (this.inView.has(text)) this.inView.set(text, now)
  }

  get hasTorch() {
    return !!(this.track?.getCapabilities?.() as { torch?: boolean } | undefined)?.torch
  }

  async torch(on: boolean) {
    await this.track?.applyConstraints({ advanced: [{ torch: on } as MediaTrackConstraintSet] })
  }

  pause() {
    this.held = true
  }

  resume() {
    this.held = false
    const now = performance.now()
    for (const text of this.inView.keys()) this.see(text, now)
  }

  close() {
    this.open = false
    this.reader.close()
    stop(this.stream)
  }
}

function stop(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop()
}

export const scan: Camera['scan'] = async (screen, onCode, onFault, left) => {
  // The detector loads while the user is asked for the camera.
  const [stream, reader] = await Promise.allSettled([openCamera(screen, left), openReader()])
  if (stream.status === 'fulfilled' && reader.status === 'fulfilled') {
    const scanner = new CameraScanner(stream.value, reader.value, pictures(screen), onCode)
    if (left.aborted) scanner.close()
    left.addEventListener('abort', () => scanner.close())
    void scanner.watch(onFault)
    return scanner
  }
  if (stream.status === 'fulfilled') stop(stream.value)
  if (reader.status === 'fulfilled') reader.value.close()
  throw stream.status === 'rejected' ? stream.reason : (reader as PromiseRejectedResult).reason
}

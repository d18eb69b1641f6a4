import { made, type Wanted } from './pictures'
import type { SmallPhoto } from './phone'

let worker: Worker | undefined

/** Draws a photo where nobody waits for it: this file is its own worker, so it must need no other file of the app. */
function byWorker(wanted: Wanted) {
  const drawing = (worker ??= new Worker(import.meta.url, { type: 'module' }))
  return new Promise<SmallPhoto>((resolve, reject) => {
    drawing.onmessage = ({ data }: MessageEvent<SmallPhoto | string>) =>
      typeof data === 'string' ? reject(new Error(data)) : resolve(data)
    // Firefox before 114 starts no worker that is a module.
    drawing.onerror = fault => {
      fault.preventDefault()
      worker = undefined
      resolve(made(wanted))
    }
    drawing.postMessage(wanted)
  })
}

if (typeof document === 'undefined')
  addEventListener('message', ({ data }: MessageEvent<Wanted>) => {
    made(data).then(
      photo => postMessage(photo),
      (fault: unknown) => postMessage(String(fault)),
    )
  })

/** One photo at a time: each takes as much memory as a cheap phone has to spare. */
let before: Promise<unknown> = Promise.resolve()

export function draw(photo: Blob, name?: string): Promise<SmallPhoto> {
  const draws = typeof OffscreenCanvas === 'undefined' ? made : byWorker
  const drawn = before.then(() => draws({ photo, name }))
  before = drawn.catch(() => {})
  return drawn
}

const BASE64 = /^data:[^,]*,/

export const toText = (photo: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve((reader.result as string).replace(BASE64, ''))
    reader.onerror = () => reject(reader.error!)
    reader.readAsDataURL(photo)
  })

export const fromText = async (text: string) =>
  (await fetch(BASE64.test(text) ? text : 'data:image/jpeg;base64,' + text)).blob()

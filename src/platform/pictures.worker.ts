import { made, type Wanted } from './pictures'

/** Draws photos where nobody waits for it. */
addEventListener('message', ({ data }: MessageEvent<Wanted>) => {
  made(data).then(
    photo => postMessage(photo),
    (fault: unknown) => postMessage(String(fault)),
  )
})

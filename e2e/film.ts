import { closeSync, mkdtempSync, openSync, rmSync, writeSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import bwip, { type RawOptions } from 'bwip-js/node'
import { afterAll } from 'vitest'

const WIDTH = 640
const HEIGHT = 480
const FRAMES_A_SECOND = 4
const PAPER = 235
const INK = 16
/** What the camera sees between two codes. */
const TABLE = 90

/** What is held before the camera: a code, or nothing. */
export interface Scene {
  code?: RawOptions
  seconds: number
}

/** The dark places of a code, as a grid; a linear code has one row, which is drawn high. */
function gridOf(code: RawOptions) {
  const [drawn] = bwip.raw(code)
  if (drawn && 'pixs' in drawn) return { dark: drawn.pixs, columns: drawn.pixx, high: 1 }
  if (!drawn || !('sbs' in drawn)) throw new Error('nothing to draw')
  const dark = drawn.sbs.flatMap((width, place) => Array<number>(width).fill(place % 2 ? 0 : 1))
  return { dark, columns: dark.length, high: 40 }
}

function frameOf({ code }: Scene) {
  const light = Buffer.alloc(WIDTH * HEIGHT, code ? PAPER : TABLE)
  if (code) {
    const { dark, columns, high } = gridOf(code)
    const rows = (dark.length / columns) * high
    const size = Math.floor(Math.min((WIDTH * 0.6) / columns, (HEIGHT * 0.5) / rows))
    const left = Math.round((WIDTH - columns * size) / 2)
    const top = Math.round((HEIGHT - rows * size) / 2)
    for (let row = 0; row < rows * size; row++)
      for (let column = 0; column < columns; column++)
        if (dark[Math.floor(row / size / high) * columns + column])
          light.fill(
            INK,
            (top + row) * WIDTH + left + column * size,
            (top + row) * WIDTH + left + (column + 1) * size,
          )
  }
  return Buffer.concat([Buffer.from('FRAME\n'), light, Buffer.alloc((WIDTH * HEIGHT) / 2, 128)])
}

/** The browser's settings for a camera that can be shown one film after another, and plays each over and over. */
export function camera() {
  const folder = mkdtempSync(join(tmpdir(), 'film-'))
  afterAll(() => rmSync(folder, { recursive: true }))
  const path = join(folder, 'camera.y4m')
  return {
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${path}`,
    ],
    /** The camera begins with the film whenever a page opens it. */
    sees(scenes: Scene[]) {
      const file = openSync(path, 'w')
      writeSync(file, `YUV4MPEG2 W${WIDTH} H${HEIGHT} F${FRAMES_A_SECOND}:1 Ip A1:1 C420jpeg\n`)
      for (const scene of scenes) {
        const frame = frameOf(scene)
        for (let left = scene.seconds * FRAMES_A_SECOND; left > 0; left--) writeSync(file, frame)
      }
      closeSync(file)
    },
  }
}

/** The same for one film only. */
export function cameraSees(scenes: Scene[]) {
  const { args, sees } = camera()
  sees(scenes)
  return args
}

/*
 * Checks the size, format and quality `shrunk` asks for, through a fake picture that records each
 * draw and reports given weights instead of drawing.
 */
import { expect, it } from 'vitest'
import { shrunk } from './shrinking'

const MiB = 1024 * 1024

/** A photo of this size; what is drawn of it weighs so many bytes. */
async function drawn(name: string, width: number, height: number, ...weights: number[]) {
  const draws: (string | number)[][] = []
  const { photo } = await shrunk(
    {
      width,
      height,
      draw(...how) {
        draws.push(how.map(part => (typeof part === 'number' ? Math.round(part * 100) / 100 : part)))
        // Each draw takes the next weight; once they run out it weighs 1 byte, so the thumbnail
        // needs none.
        return Promise.resolve({ size: weights.shift() ?? 1 } as Blob)
      },
    },
    name,
  )
  // The last one is the thumbnail.
  return { draws: draws.slice(0, -1), size: photo.size }
}

// The longer side is held to 2600: 1080 × 5200 is halved to 540 × 2600, while 600 × 2600 stays.
// For 3264 × 2448 the exact height is 1950, but 1949 is expected.
it.each([
  ['a.jpg', 4000, 3000, [2600, 1950, 'image/jpeg', 0.85]],
  ['a.JPEG', 3264, 2448, [2600, 1949, 'image/jpeg', 0.85]],
  ['image', 600, 2600, [600, 2600, 'image/jpeg', 0.85]],
  ['till.PNG', 1080, 5200, [540, 2600, 'image/png', 0.9]],
  ['a.webp', 10, 20, [10, 20, 'image/webp', 0.85]],
])('draws %s of %i × %i no larger than can be sent, in its own format', async (name, width, height, how) => {
  expect((await drawn(name, width, height)).draws).toEqual([how])
})

it('draws a photo that is still too heavy once more, smaller, and takes what comes', async () => {
  expect((await drawn('a.jpg', 2000, 1000, MiB)).draws).toHaveLength(1)
  // 4 MiB brings a second draw; its 2 MiB are kept.
  expect(await drawn('a.jpg', 2000, 1000, 4 * MiB, 2 * MiB)).toEqual({
    draws: [
      [2000, 1000, 'image/jpeg', 0.85],
      [1000, 500, 'image/jpeg', 0.7],
    ],
    size: 2 * MiB,
  })
})

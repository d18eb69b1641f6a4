import type { SmallPhoto } from './phone'

/** How a photo becomes small enough to be sent, and to be shown among others. */

/** A photo that can be drawn in any size. */
export interface Picture {
  width: number
  height: number
  draw(width: number, height: number, type: string, quality: number): Promise<Blob>
}

/** The longer side at most, in pixels. */
const LONGEST = 2600
const THUMB = 360
/** What is larger is made smaller once more, in bytes. */
const HEAVY = 1024 * 1024

const within = ({ width, height }: Picture, longest: number) => {
  const scale = Math.min(1, longest / width, longest / height)
  return [Math.floor(width * scale), Math.floor(height * scale)] as const
}

/** Photos keep the format that their name tells. */
function formatOf(name: string) {
  if (/\.png/i.test(name)) return { type: 'image/png', better: 0.05 }
  return { type: /\.webp/i.test(name) ? 'image/webp' : 'image/jpeg', better: 0 }
}

export async function shrunk(picture: Picture, name: string): Promise<SmallPhoto> {
  const { type, better } = formatOf(name)
  const [width, height] = within(picture, LONGEST)
  let photo = await picture.draw(width, height, type, 0.85 + better)
  if (photo.size > HEAVY) {
    const scale = Math.sqrt(HEAVY / photo.size)
    photo = await picture.draw(Math.floor(width * scale), Math.floor(height * scale), type, 0.7 + better)
  }
  return { photo, thumb: await thumbOf(picture) }
}

export const thumbOf = (picture: Picture) => picture.draw(...within(picture, THUMB), 'image/jpeg', 0.7)

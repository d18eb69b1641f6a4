import type { Page } from 'playwright-core'

interface Shot {
  name: string
  width: number
  height: number
  /** The camera was held upright, which only the note in the file tells. */
  upright?: true
  /** Nothing is painted in it. */
  transparent?: true
}

/** By which cameras note that the left side of what they have written is the top. */
const HELD_UPRIGHT = Buffer.from(
  'ffe10022 457869660000 4d4d002a00000008 0001 011200030000000100060000 00000000'.replaceAll(' ', ''),
  'hex',
)

/** A photo as cameras write it: red on the left, blue on the right. */
export async function photo(page: Page, { name, width, height, upright, transparent }: Shot) {
  const type = transparent ? 'image/png' : 'image/jpeg'
  const text = await page.evaluate(
    async ([width, height, type]) => {
      const canvas = new OffscreenCanvas(width, height)
      const context = canvas.getContext('2d')!
      for (const [place, colour] of (type === 'image/png' ? [] : ['#c22', '#22c']).entries()) {
        context.fillStyle = colour
        context.fillRect((place * width) / 2, 0, width / 2, height)
      }
      const bytes = new Uint8Array(await (await canvas.convertToBlob({ type })).arrayBuffer())
      return btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))
    },
    [width, height, type] as const,
  )
  const bytes = Buffer.from(text, 'base64')
  const parts = [bytes.subarray(0, 2), ...(upright ? [HELD_UPRIGHT] : []), bytes.subarray(2)]
  return { name, mimeType: type, buffer: Buffer.concat(parts) }
}

/** How large a photo is that was sent as a text, and the colours at its top and at its bottom. */
export const look = (page: Page, text: unknown) =>
  page.evaluate(async text => {
    const image = await createImageBitmap(await (await fetch('data:image/jpeg;base64,' + text)).blob())
    const { width, height } = image
    const context = new OffscreenCanvas(width, height).getContext('2d')!
    context.drawImage(image, 0, 0)
    const colourAt = (y: number) => {
      const [red = 0, green = 0, blue = 0] = context.getImageData(width / 2, y, 1, 1).data
      if (green > 250) return 'white'
      return red > blue ? 'red' : 'blue'
    }
    return { width, height, top: colourAt(5), bottom: colourAt(height - 5) }
  }, String(text))

import { shrunk, thumbOf, type Picture } from './shrinking'

const canvasOf = (width: number, height: number) =>
  typeof OffscreenCanvas === 'undefined'
    ? Object.assign(document.createElement('canvas'), { width, height })
    : new OffscreenCanvas(width, height)

const written = (canvas: ReturnType<typeof canvasOf>, type: string, quality: number) =>
  'convertToBlob' in canvas
    ? canvas.convertToBlob({ type, quality })
    : new Promise<Blob>((resolve, reject) =>
        canvas.toBlob(
          photo => (photo ? resolve(photo) : reject(new Error('no memory for a photo'))),
          type,
          quality,
        ),
      )

/** Browsers turn a photo the right way by themselves. */
async function opened(photo: Blob): Promise<Picture & { close(): void }> {
  const image = await createImageBitmap(photo)
  return {
    width: image.width,
    height: image.height,
    close: () => image.close(),
    async draw(width, height, type, quality) {
      const canvas = canvasOf(width, height)
      const context = canvas.getContext('2d') as CanvasRenderingContext2D
      context.imageSmoothingQuality = 'high'
      // What has no ground of its own would get a black one, as dark as what is written there.
      context.fillStyle = '#fff'
      context.fillRect(0, 0, width, height)
      context.drawImage(image, 0, 0, width, height)
      const drawn = await written(canvas, type, quality)
      // WebKit makes no WebP, but a PNG, which weighs several times as much.
      return drawn.type === type ? drawn : written(canvas, 'image/jpeg', quality)
    },
  }
}

/** What is asked for a photo; without a name only a thumbnail. */
export interface Wanted {
  photo: Blob
  name?: string
}

export async function made({ photo, name }: Wanted) {
  const picture = await opened(photo)
  try {
    return name === undefined ? { photo, thumb: await thumbOf(picture) } : await shrunk(picture, name)
  } finally {
    picture.close()
  }
}

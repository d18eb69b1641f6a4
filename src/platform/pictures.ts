import { shrunk, thumbOf, type Picture } from './shrinking'

const canvasOf = (width: number, height: number) =>
  typeof OffscreenCanvas === 'undefined'
    ? Object.assign(document.createElement('canvas'), { width, height })
    : new OffscreenCanvas(width, height)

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
      context.drawImage(image, 0, 0, width, height)
      if ('convertToBlob' in canvas) return canvas.convertToBlob({ type, quality })
      return new Promise((resolve, reject) =>
        canvas.toBlob(
          drawn => (drawn ? resolve(drawn) : reject(new Error('no memory for a photo'))),
          type,
          quality,
        ),
      )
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

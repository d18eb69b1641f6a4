import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { inject } from 'vitest'
import { figure } from './figure'

interface Chunk {
  file: string
  css?: string[]
}

figure('the largest module folder, JavaScript and CSS of its own, compressed', 40, 'KB', async () => {
  const read = (file: string) => readFileSync(join(inject('dist'), file))
  const chunks = JSON.parse(read('.vite/manifest.json').toString()) as Record<string, Chunk>
  const folders = Object.entries(chunks).filter(([source]) => /^src\/\w+\/index\.ts$/.test(source))
  const sizes = folders.map(([, { file, css = [] }]) =>
    [file, ...css].reduce((all, part) => all + gzipSync(read(part)).length, 0),
  )
  return Math.max(...sizes) / 1000
})

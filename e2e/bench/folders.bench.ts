/*
 * Weighs the built app without opening a browser: it reads files from the folder provided under
 * 'dist', compresses them in memory and holds the sizes against budgets. One figure finds its
 * files in Vite's manifest, the other by listing the assets folder.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { inject } from 'vitest'
import { figure } from './figure'

interface Chunk {
  name?: string
  file: string
}

const read = (file: string) => readFileSync(join(inject('dist'), file))
/**
 * Compresses each file by itself, as they are served one by one, and counts 1000 bytes to the
 * kilobyte.
 */
const kilobytes = (files: string[]) =>
  files.reduce((all, file) => all + gzipSync(read(file)).length, 0) / 1000

figure('the largest file of module folders, compressed', 16, 'KB', async () => {
  const chunks = JSON.parse(read('.vite/manifest.json').toString()) as Record<string, Chunk>
  const shared = ['index', 'kit', 'camera.reader']
  const others = Object.values(chunks).filter(({ name }) => name && !shared.includes(name))
  return Math.max(...others.map(({ file }) => kilobytes([file])))
})

figure('the whole app without the barcode reader, compressed', 212, 'KB', async () => {
  const code = readdirSync(join(inject('dist'), 'assets')).filter(name => /\.(js|css)$/.test(name))
  return kilobytes(code.filter(name => !name.includes('reader')).map(name => join('assets', name)))
})

import { strFromU8, unzipSync } from 'fflate'
import { PackageError } from './phone'
import { isNewest, layOver, START } from './versions'

const TYPES: Record<string, string> = {
  html: 'text/html; charset=utf-8',
  js: 'text/javascript',
  css: 'text/css',
  svg: 'image/svg+xml',
  png: 'image/png',
  wasm: 'application/wasm',
}

/** What a page cannot say of itself. */
const GUARD = {
  'Content-Security-Policy': "frame-ancestors 'none'",
  'X-Content-Type-Options': 'nosniff',
  'Referrer-Policy': 'no-referrer',
}

/** The files of a package by their addresses, as a web server would give them. */
const served = (files: Record<string, Uint8Array<ArrayBuffer>>) =>
  Object.fromEntries(
    Object.entries(files).map(([name, content]) => {
      const headers = {
        ...GUARD,
        'Content-Type': TYPES[name.replace(/.*\./, '')] ?? 'application/octet-stream',
      }
      return [name === 'index.html' ? START : '/' + name, new Response(content, { headers })]
    }),
  )

/** A package is the zip of a build, with its version and the installation it is for in files of these names. */
export async function installResources(file: Blob, wanted: string) {
  const { version, installation, ...files } = unzipSync(new Uint8Array(await file.arrayBuffer()))
  if (!version || !files['index.html']) throw new PackageError(-3, '这不是资源包')
  // The build of another firm would send names and passwords there, though the same key has signed it.
  if (!installation || strFromU8(installation) !== wanted)
    throw new PackageError(-7, '安装包是为其他系统制作的')
  const name = strFromU8(version).trim()
  if (!(await isNewest(name))) throw new PackageError(-4, '安装包不比手机上的版本新')
  await layOver(name, served(files)).catch(() => {
    throw new PackageError(-5, '没有存下来，请清理手机的存储空间')
  })
}

import { PackageError } from './phone'
import { served } from './served'
import { isNewest, layOver, START } from './versions'
import { unzip } from './zip'

/** The files of a package by their addresses. */
const byAddress = (files: Record<string, Blob>) =>
  Object.fromEntries(
    Object.entries(files).map(([name, content]) => [
      name === 'index.html' ? START : '/' + name,
      served(name, content),
    ]),
  )

/** A package is the zip of a build, with its version and the installation it is for in files of these names. */
export async function installResources(file: Blob, wanted: string) {
  const none: Record<string, Blob> = {}
  const { version, installation, ...files } = await unzip(file).catch(() => none)
  if (!version || !files['index.html']) throw new PackageError(-3, '这不是资源包')
  // The build of another firm would send names and passwords there, though the same key has signed it.
  if ((await installation?.text()) !== wanted) throw new PackageError(-7, '安装包是为其他系统制作的')
  const name = (await version.text()).trim()
  if (!(await isNewest(name))) throw new PackageError(-4, '安装包不比手机上的版本新')
  await layOver(name, byAddress(files)).catch(() => {
    throw new PackageError(-5, '没有存下来，请清理手机的存储空间')
  })
}

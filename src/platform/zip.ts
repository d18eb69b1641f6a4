const HEADER = 0x04034b50

/** The files in a zip such as our own build writes, by their names. Every browser that takes packages can inflate. */
export async function unzip(zip: Blob): Promise<Record<string, Blob>> {
  const bytes = new DataView(await zip.arrayBuffer())
  const files: Record<string, Blob> = {}
  // Each file stands behind a header of its own, and a table of contents behind the last.
  for (let at = 0; bytes.getUint32(at, true) === HEADER;) {
    const size = bytes.getUint32(at + 18, true)
    const name = at + 30
    const more = name + bytes.getUint16(at + 26, true)
    const start = more + bytes.getUint16(at + 28, true)
    const isDeflated = bytes.getUint16(at + 8, true)
    at = start + size
    const content = zip.slice(start, at)
    files[await zip.slice(name, more).text()] = isDeflated
      ? await new Response(content.stream().pipeThrough(new DecompressionStream('deflate-raw'))).blob()
      : content
  }
  return files
}

/** A browser never asks again for a module that once failed to load. So its file is fetched as a mere text first. */
async function come(file: string) {
  const href = '/' + file
  const answer = await fetch(href)
  // Some web servers answer with the start page where a file is missing.
  const isPage = answer.headers.get('Content-Type')?.startsWith('text/html')
  if (!answer.ok || isPage) throw new Error(`${href} ${answer.status}`)
  await answer.text()
  document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))
}

const files: Record<string, Promise<void> | undefined> = {}

/** Loads a module once all files that it needs are there. What failed to come is asked for again the next time. */
export async function loadWith<Module>(load: () => Promise<Module>, needed: readonly string[] = []) {
  const coming = needed.map(
    file =>
      (files[file] ??= come(file).catch(fault => {
        files[file] = undefined
        throw fault
      })),
  )
  await Promise.all(coming)
  return load()
}

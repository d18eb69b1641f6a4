/** A browser never asks again for a module that once failed to load. So its file is fetched as a mere text first. */
async function fetched(link: HTMLLinkElement) {
  const file = await fetch(link.href)
  // Some web servers answer with the start page where a file is missing.
  const isPage = file.headers.get('Content-Type')?.startsWith('text/html')
  if (!file.ok || isPage) throw new Error(`${link.href} ${file.status}`)
  await file.text()
  link.rel = 'modulepreload'
}

const files: Record<string, Promise<unknown> | undefined> = {}
function come(file: string) {
  const link = document.createElement('link')
  link.href = '/' + file
  document.head.append(link)
  return fetched(link).catch(fault => {
    files[file] = undefined
    throw fault
  })
}

/** Loads a module once all files that it needs are there. What failed to come is asked for again the next time. */
export async function loadWith<Module>(load: () => Promise<Module>, needed: readonly string[] = []) {
  await Promise.all(needed.map(file => (files[file] ??= come(file))))
  return load()
}

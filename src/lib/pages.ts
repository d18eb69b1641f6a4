import type { Component } from 'vue'
import { knownIn } from './known'

/** A page: what draws it, and the definition by which it differs from others of its design. */
export interface Page<Definition = unknown> {
  component: Component
  definition?: Definition
}

/** The pages of one folder, by name. */
export type Folder = Record<string, Page>

type Load = () => Promise<Folder>

/** Some pages of a folder, which come without the rest of it. */
export interface Part {
  folder: string
  pages: RegExp
  load: Load
}

interface Registry {
  /** Loads a folder when one of its pages first opens. */
  folders: Record<string, Load>
  /** What users call the module of a folder. */
  modules: Record<string, string>
  parts: readonly Part[]
  /** Second names that pages answer to. */
  aliases: Record<string, string>
}

export const registry: Registry = { folders: {}, modules: {}, parts: [], aliases: {} }

/** "../refer/DeptRef.html" seen from "Trustee/NKStockIn" is "refer/DeptRef". */
export function resolvePage(page: string, from = '') {
  const path = page.startsWith('/') ? [] : from.split('/').slice(0, -1)
  for (const step of page
    .replace(/[?#].*$/, '')
    .replace(/\.\w+$/, '')
    .split('/')) {
    if (step === '..') path.pop()
    else if (step && step !== '.') path.push(step)
  }
  const full = path.join('/')
  return knownIn(registry.aliases, full) ?? full
}

const loaded = new WeakMap<Load, Folder>()

async function load(folder: Load) {
  const pages = await folder()
  loaded.set(folder, pages)
  return pages
}

/**
 * The page under a path; pages of the shell's own root stand in the folder "". What has been loaded once is there
 * without a wait, so that its pages are drawn with the next frame.
 */
export function loadPage(path: string): Page | undefined | Promise<Page | undefined> {
  const cut = path.lastIndexOf('/')
  const name = path.slice(cut + 1)
  const named = (pages: Folder) => (Object.hasOwn(pages, name) ? pages[name] : undefined)
  const folder = path.slice(0, Math.max(cut, 0))
  if (!Object.hasOwn(registry.folders, folder)) return undefined
  const part = registry.parts.find(part => part.folder === folder && part.pages.test(name))
  const source = part?.load ?? registry.folders[folder]!
  const pages = loaded.get(source)
  return pages ? named(pages) : load(source).then(named)
}

/** The pages that came with that of a path. */
export const pagesBeside = (path: string): Page[] =>
  Object.values(loaded.get(registry.folders[path.slice(0, path.lastIndexOf('/'))]!) ?? {})

import type { Folder } from './lib/pages'

/** Every folder of pages, loaded when one of its pages first opens. The shell's own root is "". */
export const folders: Record<string, () => Promise<Folder>> = {
  '': () => import('./shell/root'),
  login: () => import('./shell/login'),
  index: () => import('./shell/menu'),
  my: () => import('./shell/my'),
  system: () => import('./shell/system'),
  refer: async () => (await import('./refer')).pages,
  kit: () => import('./kit/pages'),
  Trustee: () => import('./Trustee'),
  WorkShop: async () => (await import('./WorkShop')).pages,
}

/** Second names under which some menus and pages know a page. */
export const aliases: Record<string, string> = {}

import { shallowReactive } from 'vue'
import { phone } from '../../platform'
import { PageWindow } from '../../lib/windows'
import type { IconName } from '../icons'

const tabs: { page: string; name: string; icon: IconName }[] = [
  { page: 'index/home', name: '首页', icon: 'home' },
  { page: 'index/twoHome', name: '常用', icon: 'star' },
  { page: 'my/user', name: '我的', icon: 'person' },
]

/**
 * The three tabs: windows of their own, which live as long as the shell and are only shown and hidden. A tab whose turn
 * has not come yet is loaded, and asks for nothing.
 */
export function tabShell(window: PageWindow) {
  phone.statusBar('#fff', 'dark')
  const shell = shallowReactive({
    tabs: tabs.map(tab => ({ ...tab, window: PageWindow.create(tab.page, {}, {}, window) })),
    active: 'index/home',
  })
  const seen = shallowReactive(new Set([shell.active]))
  function show(page: string) {
    if (page === shell.active) return
    shell.active = page
    // What the user has added to the favourites meanwhile shows at once.
    if (page === 'index/twoHome' && seen.has(page)) shell.tabs.find(tab => tab.page === page)?.window.reload()
    seen.add(page)
  }

  return { shell, seen, show }
}

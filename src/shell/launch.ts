import { localFlags } from '../lib/stores'
import { toast } from '../lib/tips'
import { loggedIn } from '../lib/user'
import { quit, readAddress, startWith, type PageWindow } from '../lib/windows'
import { phone } from '../platform'

/** The pages that lie below all others. */
const GROUND = ['main', 'hello', 'login/login']

/**
 * A page that an address asks for above the ground. A picker has nobody there who would wait for a choice, and a
 * scanner no bill whose codes it could show.
 */
function wantedPage(address: string) {
  const wanted = readAddress(address)
  if (!wanted || GROUND.includes(wanted.path) || wanted.path.startsWith('refer/')) return undefined
  return wanted.path.startsWith('kit/') ? { ...wanted, extras: {} } : wanted
}

/** Opens the tab shell, with the page that an address asks for above it. */
export const openShell = (address = '') => startWith('main', {}, wantedPage(address))

/** Opens what the address asks for; who is not logged in sees the login first, or the guide. */
export function launch() {
  const address = phone.address.read()
  if (loggedIn()) openShell(address)
  else if (wantedPage(address)) startWith('login/login', { next: address.slice(1) })
  else if (readAddress(address)?.path === 'login/login')
    startWith('login/login', readAddress(address)?.extras)
  else startWith(localFlags.getItem('guide') ? 'login/login' : 'hello')
}

/** Below the ground lies nothing: going back twice within a second leaves the app. */
export function quitOnSecondBack(window: PageWindow) {
  let first = -Infinity
  window.beforeBack(() => {
    const now = Date.now()
    if (now - first < 1000) quit()
    else {
      first = now
      toast('再按一次会退出哦')
    }
    return false
  })
}

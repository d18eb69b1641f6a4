import { registry } from './lib/pages'
import { localFlags } from './lib/stores'
import { loggedIn } from './lib/user'
import { followAddress, readAddress, startWith } from './lib/windows'
import { aliases, folders } from './registry'

/** Opens what the address asks for above the tab shell; who is not logged in sees the guide or the login. */
function open() {
  const wanted = readAddress()
  if (!loggedIn()) startWith(localFlags.getItem('guide') ? 'login/login' : 'hello')
  else if (wanted && !['main', 'hello', 'login/login'].includes(wanted.path)) startWith('main', {}, wanted)
  else startWith('main')
}

export function start() {
  Object.assign(registry, { folders, aliases })
  followAddress(open)
  open()
}

import { registry } from './lib/pages'
import { followAddress } from './lib/windows'
import { aliases, folders } from './registry'
import { launch } from './shell/launch'

export function start() {
  Object.assign(registry, { folders, aliases })
  followAddress(launch)
  launch()
}

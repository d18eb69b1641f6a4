import { registry } from './lib/pages'
import { followAddress } from './lib/windows'
import { aliases, folders, parts } from './registry'
import { launch } from './shell/launch'

export function start() {
  Object.assign(registry, { folders, parts, aliases })
  followAddress(launch)
  launch()
}

import { registry } from './lib/pages'
import { isStillIn, takeOver } from './lib/user'
import { followAddress } from './lib/windows'
import { aliases, folders, parts } from './registry'
import { phone } from './platform'
import { launch } from './shell/launch'

export function start() {
  Object.assign(registry, { folders, parts, aliases })
  takeOver()
  phone.texts.onChange(isStillIn)
  followAddress(launch)
  launch()
}

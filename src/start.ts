import { watch } from 'vue'
import { tellWhatIsLeft } from './lib/left'
import { registry } from './lib/pages'
import { unsent } from './lib/stores'
import { alert } from './lib/tips'
import { isStillIn, takeOver } from './lib/user'
import { followAddress, windows } from './lib/windows'
import { aliases, folders, modules, parts } from './registry'
import { phone } from './platform'
import { launch } from './shell/launch'
import { followView } from './shell/view'

export function start() {
  Object.assign(registry, { folders, modules, parts, aliases })
  takeOver()
  phone.texts.onChange(isStillIn)
  watch(() => windows.length, isStillIn)
  followView()
  followAddress(launch)
  launch()
  // The menus come first. A form that is opened later then finds at once what waits on the phone.
  setTimeout(() => void unsent.find().then(tellWhatIsLeft, () => {}), 1000)
  if (!phone.texts.lasting)
    void alert('浏览器不允许本应用保存数据：关闭后要重新登录，没有提交的内容不会保留。')
}

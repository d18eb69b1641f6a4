import { watch } from 'vue'
import { drawn } from './lib/drawing'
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
  // A form that is opened later finds at once what waits on the phone.
  void drawn().then(() => unsent.find())
  if (!phone.texts.lasting)
    void alert('浏览器不允许本应用保存数据：关闭后要重新登录，没有提交的内容不会保留。')
}

import { createApp } from 'vue'
import './theme.css'
import { phone } from './platform'
import { start } from './start'
import App from './shell/App.vue'

start()
createApp(App).mount('#app')
// Text stands on the first page even while the phone is put aside and nothing is drawn.
setTimeout(() => {
  if (document.getElementById('app')?.textContent) phone.packages.started()
})

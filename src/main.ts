import { createApp } from 'vue'
import './theme.css'
import { start } from './start'
import App from './shell/App.vue'

start()
createApp(App).mount('#app')

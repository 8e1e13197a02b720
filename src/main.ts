import { createApp } from 'vue'
import App from './app/App.vue'
import './app/theme.css'
import { entry, routes, tabs } from './app/routes'
import { RequestFailure } from './common/helper'
import { restartIfReplaced } from './common/session'
import NavBar from './components/NavBar.vue'
import { takeHandOver } from './features/session/login'
import { DialogWithdrawn } from './platform/dialogs'
import { watchForMissingCode } from './platform/missing-code'
import { configurePages, followAddress, reLaunch } from './platform/pages'
import { onStorageChange } from './platform/storage'
import { measureBars } from './platform/system'
import { keepAppOnPhone } from './platform/updates'

declare module 'vue' {
  interface GlobalComponents {
    NavBar: typeof NavBar
  }
}

configurePages({ routes, tabs: tabs.map((tab) => tab.path), entry })
measureBars()
watchForMissingCode()
reLaunch(entry)
followAddress(takeHandOver)
onStorageChange(restartIfReplaced)

const app = createApp(App)
app.component('NavBar', NavBar)
// The user has been told of a failed request, and a withdrawn dialog is no failure.
const isSettled = (error: unknown) => error instanceof RequestFailure || error instanceof DialogWithdrawn
app.config.errorHandler = (error) => {
  if (!isSettled(error)) console.error(error)
}
addEventListener('unhandledrejection', (event) => {
  if (isSettled(event.reason)) event.preventDefault()
})
app.mount('#app')

// All files are kept for use without a connection, once the app itself stands.
addEventListener('load', () => setTimeout(keepAppOnPhone, 1000))

import { setTimeout as delay } from 'node:timers/promises'
import { createDesktopHost } from './index.ts'
import { windowOptions } from './test-window.ts'

// A minimal application for the life-cycle tests; it prints each event on a line of its own.
const [application = '', ...args] = process.argv.slice(2)
const host = createDesktopHost({ application, arguments: args })
const tell = (word: string) => process.stdout.write(`${word}\n`)

if (!host.requestSingleInstance()) {
  tell('second')
  host.exit(3)
}
host.onQuit(async () => {
  await delay(50)
  tell('quit')
})
host.onAllWindowsClosed(() => {
  tell('closed')
  host.quit()
})
process.on('SIGUSR2', () => host.relaunch())
const window = await host.openWindow(windowOptions())
window.onCrashed((crashed, reason) => tell(`${crashed}:${reason}`))
await window.loaded
tell('loaded')

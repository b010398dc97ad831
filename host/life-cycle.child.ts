import { setTimeout as delay } from 'node:timers/promises'
import { createDesktopHost } from './index.ts'
import { windowOptions } from './test-window.ts'

// A whole application for the tests of starting and ending: it tells what happens, one word a line.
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

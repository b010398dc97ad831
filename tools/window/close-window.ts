import { readlinkSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'

/** Closes the window of the application with this data folder, also one that is about to open, until it has ended. */
export async function closeWindow(folder: string, ended: Promise<unknown>): Promise<void> {
  let isRunning = true
  void ended.then(() => {
    isRunning = false
  })
  for (; isRunning; await delay(100)) {
    const browser = browserOf(join(folder, 'window'))
    try {
      if (browser) process.kill(browser, 'SIGTERM')
    } catch {
      // it has just ended by itself
    }
  }
}

/** Chromium names the process that uses a profile in a link: `host-1234`. */
function browserOf(profile: string): number | undefined {
  try {
    return Number(readlinkSync(join(profile, 'SingletonLock')).split('-').at(-1))
  } catch {
    return undefined
  }
}

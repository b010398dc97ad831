import { join } from 'node:path'
import { styleBlankPage } from './blank-page.ts'
import { browserArguments } from './browser-arguments.ts'
import { type Browser, startBrowser } from './browser-process.ts'
import type { WindowFrame } from './desktop-host.ts'
import { findBrowser } from './find-browser.ts'
import type { System } from './system.ts'
import { prepareProfile } from './window-profile.ts'

export interface MainBrowserOptions {
  readonly system: System
  /** A function, because the data folder may change before the first start. */
  readonly userData: () => string
  readonly hasDisplay: boolean
  readonly debuggingPort?: string
  readonly onEnded: () => void
}

/** The browser that shows the main window: one at a time, started early or when the window opens. */
export interface MainBrowser {
  start(frame: WindowFrame): Promise<Browser>
  close(): Promise<void>
}

export function createMainBrowser({
  system,
  userData,
  hasDisplay,
  debuggingPort,
  onEnded,
}: MainBrowserOptions): MainBrowser {
  let current: Promise<Browser> | undefined

  async function launch(frame: WindowFrame): Promise<Browser> {
    if (!hasDisplay) console.error('There is no display, so the window runs unseen.')
    const program = findBrowser(system)
    if (!program) throw new Error('Install Chromium, Chrome or Edge: the window is shown with one of them.')
    const profile = join(userData(), 'window')
    prepareProfile(profile)
    const args = browserArguments(frame, { headless: !hasDisplay, debuggingPort })
    const browser = await startBrowser(program, profile, args)
    // fails only when the window is already gone, which `showPage` reports
    await styleBlankPage(browser.protocol, frame).catch(() => undefined)
    return browser
  }
  function forget(): void {
    current = undefined
  }

  return {
    start(frame) {
      if (current) return current
      current = launch(frame)
      current.then(browser => browser.ended.then(forget).then(onEnded), forget)
      return current
    },
    async close() {
      // a browser that did not start has nothing to close
      const browser = await current?.catch(() => undefined)
      await browser?.close()
    },
  }
}

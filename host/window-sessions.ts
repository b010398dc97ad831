import { join } from 'node:path'
import { attachToPage, blankPageAddress, styleBlankPage } from './blank-page.ts'
import { browserArguments, windowArguments } from './browser-arguments.ts'
import { type Browser, startBrowser } from './browser-process.ts'
import type { WindowFrame } from './desktop-host.ts'
import { findBrowser } from './find-browser.ts'
import { findFirstWindow } from './first-window.ts'
import { fitToScreen } from './fit-to-screen.ts'
import { hasDisplay } from './has-display.ts'
import type { System } from './system.ts'
import { type BlankWindow, listWindows, type WindowList, type WindowRequest } from './window-list.ts'
import { prepareProfile } from './window-profile.ts'

const NO_BROWSER =
  'ثبّت متصفح Chromium أو Chrome أو Edge، فبه تظهر النافذة.\nInstall Chromium, Chrome or Edge: the window is shown with one of them.'

interface WindowSessionsOptions {
  readonly system: System
  /** A function, because the data folder may change before the first start. */
  readonly userData: () => string
  readonly debuggingPort?: string
  readonly onAllClosed: () => void
}

/**
 * The browsers that show windows. Each session has one, with a profile folder of its own, from its first window
 * until its last is closed: a browser can keep only one session on the disk.
 */
interface WindowSessions {
  /** Starts the application's own session early. */
  prepare(frame: WindowFrame): void
  /** Without a name, in the application's own session. */
  openWindow(request: WindowRequest, session?: string): Promise<BlankWindow>
  close(): Promise<void>
}

interface Session {
  readonly browser: Browser
  readonly windows: WindowList
}

export function createWindowSessions(options: WindowSessionsOptions): WindowSessions {
  const { system, userData, onAllClosed } = options
  const headless = !hasDisplay(system)
  const sessions = new Map<string | undefined, Promise<Session>>()
  const closing = Promise.withResolvers<void>()
  let hadWindow = false

  async function launch(frame: WindowFrame, name: string | undefined): Promise<Session> {
    if (headless) console.error('There is no display, so the window runs unseen.')
    const program = findBrowser(system)
    if (!program) throw new Error(NO_BROWSER)
    const profile = join(userData(), name === undefined ? 'window' : `window-${encodeURIComponent(name)}`)
    prepareProfile(profile)
    // further browsers pick a free port, and write it to their profile folder
    const debuggingPort = options.debuggingPort && (name === undefined ? options.debuggingPort : '0')
    const browser = await startBrowser(program, profile, browserArguments(frame, { headless, debuggingPort }))
    // also while it waits for a sign-in, which nobody may ever finish
    void closing.promise.then(() => browser.close())
    const openAnother = async (next: WindowFrame, givenUp: AbortSignal) => {
      if (headless) {
        await browser.protocol.send('Target.createTarget', { url: blankPageAddress(next), newWindow: true })
        return
      }
      // the protocol only opens windows with tabs; a second start hands its app window to the running browser
      const args = [`--user-data-dir=${profile}`, ...windowArguments(next)]
      const { status, stderr } = await system.execute({ program, args }, givenUp)
      if (status !== 0) throw new Error(`The browser opened no further window (${status}). ${stderr}`.trim())
    }
    const targetId = await findFirstWindow(browser, frame, givenUp => openAnother(frame, givenUp)).catch(
      async failure => {
        await browser.close()
        throw failure
      },
    )
    hadWindow = true
    // fails only when the window is already gone, which opening it reports
    await styleFirstPage(browser, targetId, frame).catch(() => undefined)
    return { browser, windows: listWindows(browser, { frame, targetId }, openAnother) }
  }

  function start(frame: WindowFrame, name: string | undefined): Promise<Session> {
    const running = sessions.get(name)
    if (running) return running
    const session = launch(frame, name)
    sessions.set(name, session)
    const forget = () => void sessions.delete(name)
    void session
      .then(({ browser }) => browser.ended.then(forget), forget)
      // a step later, when the windows have reported a crash, and one that waited for this end is starting
      .then(() => sessions.size === 0 && hadWindow && onAllClosed())
    return session
  }

  async function openWindow(request: WindowRequest, name?: string): Promise<BlankWindow> {
    const { browser, windows } = await start(request, name)
    if (!windows.isOver) {
      const window = await windows.open(request)
      // without a display, the browser only claims to have a small screen
      if (!headless) await fitToScreen(window).catch(() => undefined /* the window was closed meanwhile */)
      return window
    }
    await browser.ended
    return openWindow(request, name)
  }

  return {
    // `openWindow` reports a failure
    prepare: frame => void start(frame, undefined).catch(() => undefined),
    openWindow,
    async close() {
      closing.resolve()
      // a browser that did not start has nothing to close
      await Promise.allSettled([...sessions.values()].map(async session => (await session).browser.close()))
    },
  }
}

async function styleFirstPage({ protocol }: Browser, targetId: string, frame: WindowFrame): Promise<void> {
  await styleBlankPage(await attachToPage(protocol, targetId), frame)
}

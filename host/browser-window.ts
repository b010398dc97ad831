import { BrowserUnreachable, type HostWindow, type WindowOptions } from './desktop-host.ts'
import { bridgePage } from './page-bridge.ts'
import { pageLoaded } from './page-loads.ts'
import { answerPageRequests } from './page-requests.ts'
import { evaluateInPage, windowBasics } from './window-basics.ts'
import type { BlankWindow } from './window-list.ts'

const BLOCKED = 'net::ERR_BLOCKED_BY_ADMINISTRATOR'

/** Loads the application's own page in a window. */
export async function showPage(window: BlankWindow, options: WindowOptions): Promise<HostWindow> {
  const { browser, targetId, page } = window
  page.on('Page.javascriptDialogOpening', ({ type }) => {
    // cancel the reload or close that the page blocked, without prompting the user
    if (type === 'beforeunload') page.tell('Page.handleJavaScriptDialog', { accept: false })
  })
  const basics = windowBasics(window, options)

  const shown = pageLoaded(page, targetId, new URL(options.address).origin)
  page.tell('Page.enable')
  const bridge = bridgePage(page, targetId, options)
  await Promise.all([answerPageRequests(page, options), bridge.ready])
  const { promise: refused, reject: refuse } = Promise.withResolvers<never>()
  page.send('Page.navigate', { url: options.address }).then(
    ({ errorText }) => errorText === BLOCKED && refuse(new BrowserUnreachable('blocked')),
    () => undefined, // the window was closed
  )
  const loaded = Promise.race([shown, refused])
  loaded.catch(() => undefined) // not everybody waits for it
  // or Back would return to the blank page
  void shown.then(() => page.tell('Page.resetNavigationHistory'))

  return Object.assign(basics, {
    loaded,
    onCrashed(listener) {
      browser.protocol.on('Target.targetCrashed', crash => {
        if (crash.targetId === targetId) listener('page', crash.status, crash.errorCode)
      })
      void browser.ended.then(crash => crash && listener('browser', crash.reason, crash.exitCode))
    },
    push: bridge.push,
    evaluate: script => evaluateInPage(page, script),
  } satisfies Omit<HostWindow, keyof typeof basics>)
}

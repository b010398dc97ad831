import { attachToWindow } from './blank-page.ts'
import type { Browser } from './browser-process.ts'
import type { PageException } from './browser-protocol.ts'
import type { HostWindow, WindowOptions } from './desktop-host.ts'
import { keepMinimumSize } from './minimum-size.ts'
import { bridgePage } from './page-bridge.ts'
import { blankPageShown, pageLoaded } from './page-loads.ts'
import { answerPageRequests } from './page-requests.ts'

/** Attaches to the browser's initial window and loads our page in it. */
export async function showPage(browser: Browser, options: WindowOptions): Promise<HostWindow> {
  const { protocol } = browser
  const { targetId, page } = await attachToWindow(protocol)

  let closed = false
  protocol.on('Target.targetDestroyed', gone => {
    // on some platforms the browser outlives its last window, so close it
    if (gone.targetId === targetId) void browser.close()
  })
  void browser.ended.then(() => {
    closed = true
  })
  protocol.on('Target.targetCreated', ({ targetInfo: { type, url, targetId } }) => {
    const isTools = url.startsWith('devtools:')
    if (isTools ? !options.developerTools : type === 'page') protocol.tell('Target.closeTarget', { targetId })
  })
  page.on('Page.javascriptDialogOpening', ({ type }) => {
    // cancel the reload or close that the page blocked, without prompting the user
    if (type === 'beforeunload') page.tell('Page.handleJavaScriptDialog', { accept: false })
  })
  keepMinimumSize(protocol, page, targetId, { width: options.minimumWidth, height: options.minimumHeight })

  const loaded = pageLoaded(page, targetId, new URL(options.address).origin)
  page.tell('Page.enable')
  const bridge = bridgePage(page, targetId, options)
  await Promise.all([blankPageShown(protocol, targetId), answerPageRequests(page, options), bridge.ready])
  page.tell('Page.navigate', { url: options.address })
  // or Back would return to the blank page
  void loaded.then(() => page.tell('Page.resetNavigationHistory'))

  return {
    loaded,
    get closed() {
      return closed
    },
    onClosed: listener => void browser.ended.then(() => listener()),
    onCrashed(listener) {
      protocol.on('Target.targetCrashed', crash => {
        if (crash.targetId === targetId) listener('page', crash.status, crash.errorCode)
      })
      void browser.ended.then(crash => crash && listener('browser', crash.reason, crash.exitCode))
    },
    push: bridge.push,
    async evaluate(script) {
      const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
        expression: script,
        awaitPromise: true,
        returnByValue: true,
        userGesture: true,
      })
      if (exceptionDetails) throw new Error(textOf(exceptionDetails))
      return result.value
    },
    close: browser.close,
  }
}

/** The error's message, without its name and stack. */
function textOf({ text, exception }: PageException): string {
  const description = exception?.description ?? String(exception?.value ?? text)
  return description.replace(/^\w*Error: /, '').replace(/\n {4}at [\s\S]*$/, '')
}

import type { WebWindow, WebWindowOptions } from './desktop-host.ts'
import { listenToPage } from './page-messages.ts'
import { pageScripts } from './page-scripts.ts'
import { grantOnly, guardPages } from './site-guards.ts'
import { evaluateInPage, windowBasics } from './window-basics.ts'
import type { BlankWindow } from './window-list.ts'

/** Makes a window ready for the pages of one web site. They get no bridge. */
export async function showWebSite(window: BlankWindow, options: WebWindowOptions): Promise<WebWindow> {
  const { browser, targetId, page } = window
  const { origin, permissions } = options
  const basics = windowBasics(window, options)
  /** The document in the main frame, while it is one of the site's. */
  let document: string | undefined
  let whenLoaded: (() => void)[] = []
  /** The navigation that brought the main frame's document. */
  let shown = { loaderId: '', hasLoaded: false }

  page.on('Runtime.executionContextsCleared', () => {
    document = undefined
  })
  page.on('Runtime.executionContextCreated', ({ context: { auxData, uniqueId, ...context } }) => {
    if (auxData.isDefault && auxData.frameId === targetId)
      document = context.origin === origin ? uniqueId : undefined
  })
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id === targetId) shown = { loaderId: frame.loaderId, hasLoaded: false }
  })
  page.on('Page.loadEventFired', () => {
    if (document === undefined) return
    shown.hasLoaded = true
    for (const resolve of whenLoaded) resolve()
    whenLoaded = []
  })
  page.tell('Page.enable')
  await Promise.all([
    listenToPage(page, targetId, { ...options, scripts: pageScripts(origin, options) }).ready,
    guardPages(page, targetId, options),
    permissions && grantOnly(browser.protocol, origin, permissions),
  ])

  async function navigate(address: string): Promise<void> {
    const { errorText, loaderId } = await page.send('Page.navigate', { url: address })
    if (errorText) throw new Error(`${origin} could not be loaded (${errorText}).`)
    // a busy process hears of the load together with this answer
    const hasLoaded = shown.loaderId === loaderId && shown.hasLoaded
    // without a loader, only the fragment has changed
    if (loaderId && !hasLoaded) await new Promise<void>(resolve => whenLoaded.push(resolve))
    // or Back would return to the blank page
    page.tell('Page.resetNavigationHistory')
  }

  return Object.assign(basics, {
    async load(address) {
      try {
        await Promise.race([navigate(address), window.whenClosed])
      } catch (failure) {
        // closing the window aborts its request before the browser reports it closed
        if (await isOpen(window)) throw failure
      }
    },
    async evaluate(script) {
      if (document === undefined) throw new Error(`The window shows no page of ${origin}.`)
      return evaluateInPage(page, script, document)
    },
    focus: () => page.tell('Page.bringToFront'),
  } satisfies Omit<WebWindow, keyof typeof basics>)
}

const isOpen = ({ browser, targetId }: BlankWindow): Promise<boolean> =>
  browser.protocol.send('Target.getTargets').then(
    ({ targetInfos }) => targetInfos.some(target => target.targetId === targetId),
    () => false, // the browser has ended
  )

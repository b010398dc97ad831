import type { PausedRequest } from './browser-protocol.ts'
import type { WebPermission, WebWindowOptions } from './desktop-host.ts'
import { passOn } from './page-requests.ts'
import type { ProtocolSession } from './protocol-client.ts'
import { shownAddresses } from './shown-addresses.ts'

const BROWSER_PERMISSIONS: Readonly<Record<WebPermission, readonly string[]>> = {
  media: ['audioCapture', 'videoCapture'],
  notifications: ['notifications'],
}

/** Each grant refuses whatever it doesn't name, so the user is never asked. */
export async function grantOnly(
  browser: ProtocolSession,
  origin: string,
  granted: readonly WebPermission[],
): Promise<void> {
  const permissions = granted.flatMap(name => BROWSER_PERMISSIONS[name])
  await browser.send('Browser.resetPermissions')
  await browser.send('Browser.grantPermissions', { permissions: [] })
  await browser.send('Browser.grantPermissions', { origin, permissions })
}

/** A grant holds for the frames of a page too, unless the page's response says otherwise. */
const NOT_FOR_FRAMES = { 'Permissions-Policy': 'microphone=(self), camera=(self)' }
/** Other pages never get a microphone. Once we answer for them, they couldn't reach their own network either. */
const SECURE_ORIGIN = /^https:|^http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:|$)/

/** Stops what the page's own guard can't see, such as redirects. Frames and resources may come from anywhere. */
export function guardPages(
  page: ProtocolSession,
  mainFrame: string,
  options: WebWindowOptions,
): Promise<void> {
  const { origin, permissions } = options
  const shown = new RegExp(shownAddresses(options))

  async function answer(paused: PausedRequest): Promise<void> {
    const { requestId, request, frameId } = paused
    if (frameId !== mainFrame) page.tell('Fetch.continueRequest', { requestId })
    else if (shown.test(request.url)) await passOn(page, paused, NOT_FOR_FRAMES)
    else page.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
  }
  page.on('Fetch.requestPaused', paused => {
    answer(paused).catch(() =>
      page.tell('Fetch.failRequest', { requestId: paused.requestId, errorReason: 'Failed' }),
    )
  })
  const pages = { urlPattern: '*', resourceType: 'Document' } as const
  const hasMedia = permissions?.includes('media') && SECURE_ORIGIN.test(origin)
  const responses = hasMedia ? [{ ...pages, requestStage: 'Response' as const }] : []
  if (options.pages || hasMedia) {
    // a service worker's answers would never pass here
    page.tell('Network.enable', { maxTotalBufferSize: 0 })
    page.tell('Network.setBypassServiceWorker', { bypass: true })
  }
  return page.send('Fetch.enable', { patterns: [pages, ...responses] })
}

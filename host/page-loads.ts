import type { TargetInfo } from './browser-protocol.ts'
import type { ProtocolSession } from './protocol-client.ts'

/**
 * Waits until the browser process, not only the renderer, has committed the initial blank page; its target
 * then has a title. Navigating earlier loses protocol messages.
 */
export function blankPageShown(browser: ProtocolSession, targetId: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const check = (target: TargetInfo) => {
      if (target.targetId === targetId && target.title) resolve()
    }
    browser.on('Target.targetInfoChanged', ({ targetInfo }) => check(targetInfo))
    browser.send('Target.getTargets').then(({ targetInfos }) => targetInfos.forEach(check), reject)
  })
}

/** Settles when the main frame has loaded a page of this origin. */
export function pageLoaded(page: ProtocolSession, mainFrame: string, origin: string): Promise<void> {
  let address = ''
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id === mainFrame) address = frame.url
  })
  return new Promise(resolve =>
    page.on('Page.loadEventFired', () => {
      if (address.startsWith(`${origin}/`)) resolve()
    }),
  )
}

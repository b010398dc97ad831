import type { ProtocolSession } from './protocol-client.ts'

/**
 * Waits until the blank page of the start is in place. An address that is opened while it still comes up
 * costs the browser its record of the page: events and scripts of ours would then be missing at times.
 */
export async function blankPageShown(page: ProtocolSession): Promise<void> {
  const shown = new Promise<unknown>(resolve => page.on('Page.frameNavigated', resolve))
  const { frameTree } = await page.send('Page.getFrameTree')
  if (!frameTree.frame.url.startsWith('data:')) await shown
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

import { evaluateInPage } from './window-basics.ts'
import type { BlankWindow } from './window-list.ts'

const SCREEN = '[screen.availLeft, screen.availTop, screen.availWidth, screen.availHeight]'

/** The browser opens a window in the size asked for even where the screen is smaller, as at many tills. */
export async function fitToScreen({ browser, page, targetId }: BlankWindow): Promise<void> {
  const [screen, { windowId, bounds }] = await Promise.all([
    evaluateInPage(page, SCREEN),
    browser.protocol.send('Browser.getWindowForTarget', { targetId }),
  ])
  const [left, top, width, height] = screen as [number, number, number, number]
  if ((bounds.width ?? 0) <= width && (bounds.height ?? 0) <= height) return
  browser.protocol.tell('Browser.setWindowBounds', {
    windowId,
    bounds: {
      left,
      top,
      width: Math.min(bounds.width ?? width, width),
      height: Math.min(bounds.height ?? height, height),
    },
  })
}

import type { ProtocolSession } from './protocol-client.ts'

interface WindowSize {
  readonly width: number
  readonly height: number
}

const settledMs = 300

/**
 * The browser has no minimum window size, so a too-small window is enlarged once resizing stops. It is tried
 * only once, in case the window manager enforces the small size.
 */
export function keepMinimumSize(
  browser: ProtocolSession,
  page: ProtocolSession,
  targetId: string,
  minimum: WindowSize,
): void {
  let settling: NodeJS.Timeout | undefined
  page.on('Page.frameResized', () => {
    clearTimeout(settling)
    settling = setTimeout(
      () => grow().catch(() => undefined /* the window was closed meanwhile */),
      settledMs,
    )
    settling.unref()
  })

  async function grow(): Promise<void> {
    const { windowId, bounds } = await browser.send('Browser.getWindowForTarget', { targetId })
    const { width = minimum.width, height = minimum.height, windowState } = bounds
    if (windowState !== 'normal' || (width >= minimum.width && height >= minimum.height)) return
    browser.tell('Browser.setWindowBounds', {
      windowId,
      bounds: { width: Math.max(width, minimum.width), height: Math.max(height, minimum.height) },
    })
  }
}

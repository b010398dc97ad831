import type { WindowFrame } from './desktop-host.ts'
import type { ProtocolClient } from './protocol-client.ts'

/**
 * The URL of the window's initial blank page. Until a page has a title, the browser shows the URL up to the
 * "?" in the title bar, so that part is just the title.
 */
export const blankPageAddress = ({ title }: WindowFrame): string => `data:${encodeURIComponent(title)}?,`

/** Sets the blank page's title and background, which its URL can't carry. */
export async function styleBlankPage(browser: ProtocolClient, frame: WindowFrame): Promise<void> {
  const { page } = await attachToWindow(browser)
  page.tell('Page.enable')
  await page.send('Page.addScriptToEvaluateOnNewDocument', {
    source: `(${styleInPage})(${JSON.stringify(frame)})`,
    runImmediately: true,
  })
}

/** Opens a new protocol session on the page of the browser's initial window. */
export async function attachToWindow(browser: ProtocolClient) {
  const { targetInfos } = await browser.send('Target.getTargets')
  const target = targetInfos.find(({ type }) => type === 'page')
  if (!target) throw new Error('The window was closed before its page could be shown.')
  const { targetId } = target
  const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
  return { targetId, page: browser.session(sessionId) }
}

/** Serialized and run in the page, so it must not use outer variables. */
function styleInPage({ title, background }: WindowFrame): void {
  if (window !== window.top || location.protocol !== 'data:') return
  function style(): void {
    document.title = title
    document.documentElement.style.background = background
  }
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', style)
  else style()
}

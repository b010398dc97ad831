import type { WindowFrame } from './desktop-host.ts'
import type { ProtocolClient } from './protocol-client.ts'

/**
 * The address of the empty page that the window starts with. Until a page has a title, the browser heads the
 * window with the part of this address before the "?", so that part is the title and nothing else.
 */
export const blankPageAddress = ({ title }: WindowFrame): string => `data:${encodeURIComponent(title)}?,`

/** Gives the blank page its title and its colour, which its address can't carry. */
export async function styleBlankPage(browser: ProtocolClient, frame: WindowFrame): Promise<void> {
  const { page } = await attachToWindow(browser)
  page.tell('Page.enable')
  await page.send('Page.addScriptToEvaluateOnNewDocument', {
    source: `(${styleInPage})(${JSON.stringify(frame)})`,
    runImmediately: true,
  })
}

/** A session of its own with the page of the window that the browser opened at its start. */
export async function attachToWindow(browser: ProtocolClient) {
  const { targetInfos } = await browser.send('Target.getTargets')
  const target = targetInfos.find(({ type }) => type === 'page')
  if (!target) throw new Error('The window was closed before its page could be shown.')
  const { targetId } = target
  const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
  return { targetId, page: browser.session(sessionId) }
}

/** Its text is sent to the browser, so it uses nothing from outside itself. */
function styleInPage({ title, background }: WindowFrame): void {
  if (window !== window.top || location.protocol !== 'data:') return
  function style(): void {
    document.title = title
    document.documentElement.style.background = background
  }
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', style)
  else style()
}

import { BrowserUnreachable, type WindowFrame } from './desktop-host.ts'
import { styleInPage } from './in-page/blank-page-style.ts'
import type { ProtocolClient, ProtocolSession } from './protocol-client.ts'

/**
 * The URL of the window's initial blank page. Until a page has a title, the browser shows the URL up to the
 * "?" in the title bar, so that part is just the title.
 */
export const blankPageAddress = ({ title }: WindowFrame): string => `data:${encodeURIComponent(title)}?,`

/** Sets the blank page's title and background, which its URL can't carry. */
export async function styleBlankPage(
  page: ProtocolSession,
  { title, background }: WindowFrame,
): Promise<void> {
  page.tell('Page.enable')
  await page.send('Page.addScriptToEvaluateOnNewDocument', {
    source: `(${styleInPage})(${JSON.stringify({ title, background })})`,
    runImmediately: true,
  })
}

/** Opens a new protocol session on a page. Where a policy forbids developer tools, the browser refuses that. */
export async function attachToPage(browser: ProtocolClient, targetId: string): Promise<ProtocolSession> {
  try {
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
    return browser.session(sessionId)
  } catch (failure) {
    throw failure instanceof Error && failure.message.endsWith(': Not allowed')
      ? new BrowserUnreachable('forbidden')
      : failure
  }
}

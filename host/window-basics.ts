import type { PageException } from './browser-protocol.ts'
import type { AnyWindow, AnyWindowOptions } from './desktop-host.ts'
import { keepMinimumSize } from './minimum-size.ts'
import type { ProtocolSession } from './protocol-client.ts'
import type { BlankWindow } from './window-list.ts'

/** What every window does, whatever page it shows. */
export function windowBasics(window: BlankWindow, options: AnyWindowOptions): AnyWindow {
  const { browser, page, targetId } = window
  const { minimumWidth: width = 0, minimumHeight: height = 0 } = options
  keepMinimumSize(browser.protocol, page, targetId, { width, height })
  return {
    get closed() {
      return window.isClosed
    },
    onClosed: listener => void window.whenClosed.then(listener),
    close: window.close,
  }
}

/** Runs a script, in this very document where one is named, and returns its value as plain data. */
export async function evaluateInPage(
  page: ProtocolSession,
  script: string,
  uniqueContextId?: string,
): Promise<unknown> {
  const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
    expression: script,
    uniqueContextId,
    awaitPromise: true,
    returnByValue: true,
    userGesture: true,
  })
  if (exceptionDetails) throw new Error(textOf(exceptionDetails))
  return result.value
}

/** The error's message, without its name and stack. */
function textOf({ text, exception }: PageException): string {
  const description = exception?.description ?? String(exception?.value ?? text)
  return description.replace(/^\w*Error: /, '').replace(/\n {4}at [\s\S]*$/, '')
}

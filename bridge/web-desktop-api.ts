import { createDesktopApi } from './desktop-api.ts'
import { isWebClient } from './is-web-client.ts'
import { printInFrame } from './print-in-frame.ts'
import { invoke } from './web-transport.ts'

/** Installs the desktop API in a browser's page, over HTTP. */
export function installWebDesktopApi(): void {
  if (!isWebClient) return
  // no message is ever pushed to a browser
  const api = createDesktopApi(invoke, () => () => {})
  api.printing.printReceipt = async input => {
    const { html, format } = await api.printing.previewReceipt(input)
    await printInFrame(html)
    return { ok: true, printerName: null, format, copies: 1 }
  }
  globalThis.desktopApi = api
}

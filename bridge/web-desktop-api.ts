import type { ReceiptFormat } from '#contract/printing.ts'
import { createDesktopApi } from './desktop-api.ts'
import { isWebClient } from './is-web-client.ts'
import { printInFrame } from './print-in-frame.ts'
import { invoke } from './web-transport.ts'

/** Installs the desktop API in a browser's page, over HTTP. */
export function installWebDesktopApi(): void {
  if (!isWebClient) return
  // no message is ever pushed to a browser
  const api = createDesktopApi(invoke, () => () => {})
  api.printing.printReceipt = input => api.printing.previewReceipt(input).then(printPreview)
  api.purchases.print = input => api.purchases.preview(input).then(printPreview)
  globalThis.desktopApi = api
}

async function printPreview({ html, format }: { readonly html: string; readonly format: ReceiptFormat }) {
  await printInFrame(html)
  return { ok: true, printerName: null, format, copies: 1 } as const
}

/*
 * Runs a receipt's printing in a browser from `ipcClient` down to the hidden frame, with a fake
 * page, clock and server. The preview comes from the stubbed `fetch`, `printInFrame` puts it into
 * the fake frame, and the tests follow when that frame is removed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ipcClient } from './ipc-client.ts'
import { installWebDesktopApi } from './web-desktop-api.ts'

// these need a real layout, which the printing story in a browser has
vi.mock('./page-fonts.ts', () => ({ withPageFonts: (html: string) => html }))
// Only the measuring is replaced. The real `paperOf` still runs and takes this receipt for A4, so
// no roll style is added to the frame's document, which the fake lacks.
vi.mock('./paper-layout.ts', async original => ({ ...(await original()), layOutAsOnPaper: async () => 0 }))

/** As much of a frame as printing needs. It loads as soon as it is in the page. */
class Frame extends EventTarget {
  readonly attributes: Record<string, string> = {}
  readonly style = { cssText: '' }
  readonly contentWindow = Object.assign(new EventTarget(), { focus: vi.fn(), print: vi.fn() })
  readonly remove = vi.fn()
  srcdoc = ''
  setAttribute(name: string, value: string) {
    this.attributes[name] = value
  }
}
let frame: Frame

beforeEach(() => {
  vi.useFakeTimers()
  frame = new Frame()
  // Loads during `append`, so the code under test must listen for the event before it adds the
  // frame.
  const body = { append: () => frame.dispatchEvent(new Event('load')) }
  vi.stubGlobal('document', { baseURI: 'https://shop.example/', createElement: () => frame, body })
  // `printInFrame` tests the focused element against this class, so the name must exist even
  // though the fake document has no focused element.
  vi.stubGlobal('HTMLElement', Frame)
  vi.stubGlobal('fetch', async (_: URL, { body }: { body: string }) => {
    expect(JSON.parse(body)).toEqual({ channel: 'printing:preview-receipt', args: [{ saleId: 's1' }] })
    return Response.json({ result: { html: '<p>15.00</p>', format: 'a4', saleId: 's1' } })
  })
  // Works before the second test too: `isWebClient` was fixed when its module loaded, so the API
  // installed earlier doesn't stop it.
  installWebDesktopApi()
})
afterEach(() => vi.useRealTimers())

test.each([
  ['the dialog has closed', () => frame.contentWindow.dispatchEvent(new Event('afterprint'))],
  ['a minute has passed', () => vi.advanceTimersByTime(60_000)],
])('a browser prints a receipt from a frame that is gone once %s', async (_, end) => {
  const printed = { ok: true, printerName: null, format: 'a4', copies: 1 }
  expect(await ipcClient.printing.printReceipt({ saleId: 's1' })).toEqual(printed)
  expect(frame).toMatchObject({
    srcdoc: '<p>15.00</p>',
    attributes: { sandbox: 'allow-same-origin allow-modals' },
  })
  expect(frame.contentWindow.print).toHaveBeenCalledOnce()
  // The frame must outlive the call to `print`, since the promise settles while the dialog may
  // still be open.
  expect(frame.remove).not.toHaveBeenCalled()
  end()
  expect(frame.remove).toHaveBeenCalledOnce()
})

test('a dialog that does not open fails the printing and leaves no frame', async () => {
  // The throw comes before the one-minute timer is set, so only the error path can remove the
  // frame.
  frame.contentWindow.print.mockImplementation(() => {
    throw new Error('blocked')
  })
  await expect(ipcClient.printing.printReceipt({ saleId: 's1' })).rejects.toThrow('blocked')
  expect(frame.remove).toHaveBeenCalledOnce()
})

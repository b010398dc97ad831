import type { HiddenPage } from './hidden-page.ts'
import { A4, MM_PER_INCH } from './sheets.ts'

const PIECE_BYTES = 256 * 1024

interface PdfOptions {
  /** For pages that name no size of their own, which get A4. */
  readonly landscape?: boolean
  readonly footer?: string
}

/** Has the browser make the PDF, and fetches it from there piece by piece. */
export async function* pdfPieces(
  { page, step, layoutMs }: HiddenPage,
  { landscape, footer }: PdfOptions = {},
): AsyncIterable<Uint8Array> {
  const printing = page.send('Page.printToPDF', {
    paperWidth: A4.widthMm / MM_PER_INCH,
    paperHeight: A4.heightMm / MM_PER_INCH,
    landscape,
    preferCSSPageSize: true,
    printBackground: true,
    displayHeaderFooter: footer !== undefined,
    // an empty text would bring the browser's own header
    headerTemplate: '<span></span>',
    footerTemplate: footer,
    generateTaggedPDF: false,
    transferMode: 'ReturnAsStream',
  })
  const { stream: handle } = await step(printing, layoutMs())
  for (;;) {
    const { data, base64Encoded, eof } = await step(page.send('IO.read', { handle, size: PIECE_BYTES }))
    if (data) yield Buffer.from(data, base64Encoded ? 'base64' : 'utf8')
    if (eof) return
  }
}

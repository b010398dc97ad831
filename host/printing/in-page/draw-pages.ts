// These functions are serialized and run in the drawing page, so they must not use outer variables.

import type { PDFDocumentProxy } from 'pdfjs-dist'

/** What the drawing page keeps between the calls. */
export interface Drawing {
  /** Set by the library's own script. */
  readonly pdfjsLib: typeof import('pdfjs-dist')
  pieces?: Uint8Array<ArrayBuffer>[]
  pdf?: PDFDocumentProxy
  page: OffscreenCanvasRenderingContext2D
  picture: Blob
}

export async function awaitLibrary(): Promise<void> {
  if (document.readyState !== 'complete')
    await new Promise(resolve => addEventListener('load', resolve, { once: true }))
}

/** Makes room for the next PDF. */
export async function closePdf(): Promise<void> {
  const { pdf } = window as unknown as Drawing
  await pdf?.loadingTask.destroy()
  Object.assign(window, { pieces: undefined, pdf: undefined, page: undefined, picture: undefined })
}

export function addPdfPiece(base64: string): void {
  const drawing = window as unknown as Drawing
  drawing.pieces ??= []
  drawing.pieces.push(Uint8Array.from(atob(base64), letter => letter.charCodeAt(0)))
}

/** Returns the number of pages. */
export async function openPdf(): Promise<number> {
  const drawing = window as unknown as Drawing
  const data = await new Blob(drawing.pieces).arrayBuffer()
  delete drawing.pieces
  const options = { useSystemFonts: false, useWasm: false, stopAtErrors: true }
  const pdf = await drawing.pdfjsLib.getDocument({ data, ...options }).promise
  drawing.pdf = pdf
  return pdf.numPages
}

export async function drawPage(index: number, width: number, height: number): Promise<void> {
  const drawing = window as unknown as Drawing
  // an opaque canvas would get letters with coloured edges, as for a screen
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })
  if (!context) throw new Error(`The browser has no room for ${width} by ${height} dots.`)
  drawing.page = context
  const page = await drawing.pdf?.getPage(index + 1)
  if (!page) throw new Error('No PDF is open.')
  const scale = width / page.getViewport({ scale: 1 }).width
  await page.render({
    canvas: null,
    canvasContext: context as unknown as CanvasRenderingContext2D,
    viewport: page.getViewport({ scale }),
    intent: 'print',
  }).promise
  page.cleanup()
}

/** A part of the packed page, in Base64. */
export async function readPicture(from: number, length: number): Promise<string> {
  const { picture } = window as unknown as Drawing
  const reader = new FileReader()
  reader.readAsDataURL(picture.slice(from, from + length))
  await new Promise((resolve, reject) => Object.assign(reader, { onload: resolve, onerror: reject }))
  return String(reader.result).split(',')[1] ?? ''
}

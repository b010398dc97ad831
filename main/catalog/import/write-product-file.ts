/*
 * Builds an export as base64 text, in CSV or workbook format. One generator feeds both writers,
 * putting the header line before the pages and counting rows as they are drawn.
 */
import type { ProductExportResult } from '#contract/product-import.ts'
import { WORKBOOK_MIME_TYPE, WorkbookWriter } from '#main/spreadsheets/index.ts'
import { ImportProcess } from './import-process.ts'

type Format = ProductExportResult['format']
type Line = readonly string[]

export const MIME_TYPES: Readonly<Record<Format, string>> = { csv: 'text/csv', xlsx: WORKBOOK_MIME_TYPE }

/** Other requests run between the pages. */
export async function writeProductFile(
  name: string,
  format: Format,
  headers: Line,
  pages: Iterable<readonly Line[]>,
): Promise<ProductExportResult> {
  let rowCount = 0
  // Lazy: a page is fetched when the writer asks for it, and rowCount is complete only after the
  // writer ends. Pages of 500 and 20 rows give 520; the header isn't counted.
  function* lines() {
    yield [headers]
    for (const page of pages) {
      rowCount += page.length
      yield page
    }
  }
  const dataBase64 = await (format === 'csv' ? writeCsv(lines()) : writeWorkbook(lines()))
  return { dataBase64, rowCount, format, fileName: `${name}.${format}`, mimeType: MIME_TYPES[format] }
}

async function writeCsv(pages: Iterable<readonly Line[]>): Promise<string> {
  await using sheet = new ImportProcess()
  // Waiting for each page keeps the lines in order and lets other work run in between.
  for (const page of pages) await sheet.ask('addLines', page)
  return await sheet.ask('writeCsv')
}

async function writeWorkbook(pages: Iterable<readonly Line[]>): Promise<string> {
  await using workbook = new WorkbookWriter()
  // "@" is the text format: a barcode keeps its zeros when its cell is edited
  const sheet = await workbook.addSheet({ name: 'Products', cellFormat: '@', fitColumns: true })
  for (const page of pages) await sheet.addRows(page)
  return await workbook.toBase64()
}

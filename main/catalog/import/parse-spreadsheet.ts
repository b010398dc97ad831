import { isUtf8 } from 'node:buffer'
import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import type { ProductImportFileInput } from '#contract/product-import.ts'
import { parseCsvText } from './csv.ts'
import type { ParsedFile } from './parsed-file.ts'
import { parseWorkbook } from './workbook.ts'

export function parseSpreadsheet({ fileName, mimeType, dataBase64 }: ProductImportFileInput): ParsedFile {
  const bytes = Buffer.from(dataBase64, 'base64')
  const isCsv = /\.csv$/i.test(fileName) || mimeType.includes('csv')
  // decoded as UTF-8 anyway, every Arabic name would be stored as question marks
  if (isCsv && !isUtf8(bytes)) throw refusal(fileMessages.foreignCsv)
  const file = isCsv ? parseCsvText(bytes.toString()) : parseWorkbook(bytes)
  if (file.headers.length === 0) throw refusal(fileMessages.importWithoutHeaders)
  return file
}

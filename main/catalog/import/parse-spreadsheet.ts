import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import type { ProductImportFileInput } from '#contract/product-import.ts'
import { parseCsvText } from './csv.ts'
import { decodeText } from './decode-text.ts'
import type { ParsedFile } from './parsed-file.ts'
import { parseWorkbook } from './workbook.ts'

export function parseSpreadsheet({ fileName, mimeType, dataBase64 }: ProductImportFileInput): ParsedFile {
  const bytes = Buffer.from(dataBase64, 'base64')
  // .txt is what a spreadsheet program names its "Unicode text"
  const isText = /\.(?:csv|txt)$/i.test(fileName) || mimeType.includes('csv')
  const file = isText ? parseCsvText(decodeText(bytes)) : parseWorkbook(bytes)
  if (file.headers.length === 0) throw refusal(fileMessages.importWithoutHeaders)
  return file
}

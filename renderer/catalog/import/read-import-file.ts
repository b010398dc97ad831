/*
 * Turns a chosen file into its name, MIME type and base64 content, and a failed read into a
 * refusal the user can understand.
 */
import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import type { ProductImportFileInput } from '#contract/product-import.ts'
import { contentOf, readAsDataUrl } from '#renderer/ui/read-as-data-url.ts'

export async function readFileAsBase64(file: File): Promise<ProductImportFileInput> {
  const dataUrl = await readAsDataUrl(file).catch(() => {
    // e.g. the file is still locked by the spreadsheet program
    throw refusal(fileMessages.unreadableFile)
  })
  // Browsers leave `type` empty for files they don't recognise, hence the generic fallback.
  return {
    fileName: file.name,
    mimeType: file.type || 'application/octet-stream',
    dataBase64: contentOf(dataUrl),
  }
}

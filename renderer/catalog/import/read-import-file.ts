import { AuthDomainError } from '#contract/domain-error.ts'
import { formMessages } from '#contract/form-messages.ts'
import type { ProductImportFileInput } from '#contract/product-import.ts'
import { contentOf, readAsDataUrl } from '#renderer/ui/read-as-data-url.ts'

export async function readFileAsBase64(file: File): Promise<ProductImportFileInput> {
  const dataUrl = await readAsDataUrl(file).catch(() => {
    // as when the spreadsheet program still holds it
    throw new AuthDomainError('VALIDATION_FAILED', formMessages.unreadableFile.en)
  })
  return {
    fileName: file.name,
    mimeType: file.type || 'application/octet-stream',
    dataBase64: contentOf(dataUrl),
  }
}

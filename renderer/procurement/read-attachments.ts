import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'
import { contentOf, readAsDataUrl } from '#renderer/ui/read-as-data-url.ts'

const MAX_FILES = 10
const MAX_FILE_BYTES = 5 * 1024 * 1024

/** Reads all the chosen files, or fails for all of them with a message for the user. */
export async function readAttachments(
  files: readonly File[],
  heldCount: number,
): Promise<ProcurementAttachmentInput[]> {
  if (heldCount + files.length > MAX_FILES) throw new Error('الحد الأقصى عشرة مرفقات.')
  if (files.some(({ size }) => size > MAX_FILE_BYTES)) throw new Error('الحد الأقصى للمرفق 5 ميجابايت.')
  return Promise.all(files.map(readAttachment))
}

async function readAttachment(file: File): Promise<ProcurementAttachmentInput> {
  const dataUrl = await readAsDataUrl(file).catch(cause => {
    throw new Error('تعذر قراءة المرفق.', { cause })
  })
  // systems disagree about the type of an XML file
  const type = file.name.toLowerCase().endsWith('.xml') ? 'application/xml' : file.type
  // any other type is refused when the form is sent
  const mimeType = type as ProcurementAttachmentInput['mimeType']
  return { fileName: file.name, mimeType, dataBase64: contentOf(dataUrl) }
}

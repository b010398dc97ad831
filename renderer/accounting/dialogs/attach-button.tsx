import { Paperclip } from 'lucide-react'
import type { AttachmentInput } from '#contract/accounting-entries.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { buttonClasses } from '#renderer/ui/button.tsx'
import { FileChooser } from '#renderer/ui/file-chooser.tsx'
import { useT } from '#renderer/ui/language.ts'
import { contentOf, readAsDataUrl } from '#renderer/ui/read-as-data-url.ts'
import { invoiceFileFault, invoiceFileType } from './invoice-file.ts'

interface AttachButtonProps {
  readonly label: string
  /** As high as the fields of a form, instead of small and plain. */
  readonly isField?: boolean
  readonly onPicked: (attachment: AttachmentInput) => void
  /** Takes the text of a refusal, in the screen's language. */
  readonly onError: (text: string) => void
}

/** Picks the invoice file of a journal entry. */
export function AttachButton({ label, isField, onPicked, onError }: AttachButtonProps) {
  const t = useT()
  async function pick(file: File) {
    const fault = invoiceFileFault(file)
    if (fault) return onError(t(fault))
    const dataUrl = await readAsDataUrl(file).catch(() => undefined)
    if (!dataUrl) return onError(t(fileMessages.unreadableFile))
    onPicked({
      fileName: file.name,
      mimeType: invoiceFileType.parse(file.type),
      dataBase64: contentOf(dataUrl),
    })
  }
  return (
    <FileChooser
      label={label}
      accept={invoiceFileType.options.join(',')}
      className={buttonClasses(isField ? {} : { look: 'ghost', size: 'small' })}
      onChoose={pick}
    >
      <Paperclip />
      {label}
    </FileChooser>
  )
}

/*
 * Lists stored attachments as links and downloads one when it is clicked. The list holds only
 * summaries; the content is fetched by id at that moment and passed on to be saved. One useAction
 * serves all the links, so a running download disables every one of them, and a failure shows in a
 * single alert below.
 */
import { Download } from 'lucide-react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ProcurementAttachmentSummary } from '#contract/procurement-attachments.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { downloadExport } from '#renderer/ui/download-export.ts'
import { pressable } from '#renderer/ui/press.ts'
import { useAction } from '#renderer/ui/use-action.ts'

interface ProcurementAttachmentLinksProps {
  /**
   * The size is rounded up to whole KB, so 1 byte reads as 1 KB and 1025 bytes as 2 KB.
   */
  readonly attachments: readonly ProcurementAttachmentSummary[]
}

/** Downloads the papers stored with a supplier or a purchase. Shows nothing when there are none. */
export function ProcurementAttachmentLinks({ attachments }: ProcurementAttachmentLinksProps) {
  const { isBusy, error, run } = useAction()
  // Must stay below the hook, since React needs the same hooks to be called on every render, also
  // when the list is empty.
  if (attachments.length === 0) return null
  const download = (id: string) =>
    run(async () => {
      // The name and type for the saved file come from this answer, not from the summary that the
      // link shows.
      const { fileName, mimeType, dataBase64 } = await ipcClient.purchases.attachment(id)
      await downloadExport(fileName, mimeType, dataBase64)
    })
  return (
    <ArabicBlock className="flex flex-col gap-2">
      <div className="flex flex-wrap gap-x-5 gap-y-1.5">
        {attachments.map(({ id, fileName, sizeBytes }) => (
          <button
            key={id}
            type="button"
            className="flex min-w-0 items-center gap-1.5 rounded-small text-accent-text not-aria-disabled:hover:underline aria-disabled:opacity-50"
            {...pressable({ disabled: isBusy, onClick: () => download(id) })}
          >
            <Download className="size-4 shrink-0" aria-hidden />
            <bdi title={fileName} className="truncate">
              {fileName}
            </bdi>{' '}
            <bdi className="shrink-0">({Math.ceil(sizeBytes / 1024)} KB)</bdi>
          </button>
        ))}
      </div>
      {error && (
        <div ref={bringIntoView}>
          <Alert title="تعذر تنزيل المرفق. تحقق من الصلاحيات والاتصال.">{error.message}</Alert>
        </div>
      )}
    </ArabicBlock>
  )
}

import { LoaderCircle, Printer } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReceiptFormat } from '#contract/printing.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { Reloading } from '#renderer/ui/loading.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { formatOptions } from './format-options.ts'
import { PaperSheet } from './paper-sheet.tsx'
import { printReceipt } from './print-receipt.ts'
import { printing } from './printing-labels.ts'
import { usePaperJob } from './use-paper-job.ts'

interface ReceiptPreviewDialogProps {
  /** The dialog is open while there is a sale. */
  readonly saleId: string | undefined
  readonly canPrint: boolean
  readonly onClose: () => void
  /** Shows the failure of a print that ended after the dialog was closed. */
  readonly onLateFailure: (message: string) => void
}

/** A completed sale's document, as it will be printed. Keep it mounted: it remembers the chosen format. */
export function ReceiptPreviewDialog({ saleId, ...others }: ReceiptPreviewDialogProps) {
  const [format, setFormat] = useState<ReceiptFormat>('thermal')
  if (!saleId) return null
  // keyed, so that the previous sale's receipt isn't shown while this one loads
  return <OpenPreview key={saleId} saleId={saleId} format={format} onFormatChange={setFormat} {...others} />
}

interface OpenPreviewProps extends ReceiptPreviewDialogProps {
  readonly saleId: string
  readonly format: ReceiptFormat
  readonly onFormatChange: (format: ReceiptFormat) => void
}

function OpenPreview({ saleId, format, onFormatChange, canPrint, onClose, onLateFailure }: OpenPreviewProps) {
  const t = useT()
  const direction = useDirection()
  const job = usePaperJob(onLateFailure)
  const preview = useRequest(() => {
    job.clearError()
    return ipcClient.printing.previewReceipt({ saleId, format, direction })
  }, [format, direction])
  const error = job.error ?? preview.error
  return (
    <Dialog
      open
      size="large"
      onOpenChange={onClose}
      title={t(printing.receiptPreview)}
      footer={
        <>
          <Button onClick={onClose}>{t(common.close)}</Button>
          <Button
            look="primary"
            disabled={!canPrint || job.isBusy || !preview.value}
            onClick={() => job.start(() => printReceipt(saleId, format), onClose)}
          >
            {job.isBusy ? <LoaderCircle className="animate-spin" /> : <Printer />}
            {t(job.isBusy ? common.printing : printing.printReceipt)}
          </Button>
        </>
      }
    >
      <div className="flex h-[min(48rem,100dvh-12rem)] flex-col gap-3 pt-0.5">
        <div className="flex justify-between gap-2">
          <ChoiceButtons
            label={t(printing.format)}
            className="w-44"
            options={formatOptions(t)}
            value={format}
            onValueChange={onFormatChange}
          />
          <RefreshButton request={preview} />
        </div>
        {error && <Alert>{error}</Alert>}
        <Reloading isBusy={preview.isBusy} label={t(printing.loadingPreview)} className="grow">
          <div className="grow overflow-y-scroll rounded-medium border bg-sunken p-4">
            {preview.value ? (
              <PaperSheet title={t(printing.receiptPreview)} html={preview.value.html} />
            ) : (
              !preview.isBusy && (
                <p className="pt-12 text-center text-quiet">{t(printing.previewEmptyHint)}</p>
              )
            )}
          </div>
        </Reloading>
      </div>
    </Dialog>
  )
}

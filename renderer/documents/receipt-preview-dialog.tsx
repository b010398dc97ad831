import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReceiptFormat } from '#contract/printing.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { PaperPreviewDialog, type PreviewControls } from './paper-preview-dialog.tsx'
import { printReceipt } from './print-receipt.ts'
import { printing } from './printing-labels.ts'

interface ReceiptPreviewDialogProps extends PreviewControls {
  /** The dialog is open while there is a sale. */
  readonly saleId: string | undefined
}

const LABELS = {
  title: printing.receiptPreview,
  sheet: printing.receiptPreview,
  empty: printing.previewEmptyHint,
  print: printing.printReceipt,
}

/** A completed sale's document, as it will be printed. Keep it mounted: it remembers the chosen format. */
export function ReceiptPreviewDialog({ saleId, ...controls }: ReceiptPreviewDialogProps) {
  const direction = useDirection()
  const [format, setFormat] = useState<ReceiptFormat>('thermal')
  if (!saleId) return null
  return (
    <PaperPreviewDialog
      key={saleId} // so that the previous sale's receipt isn't shown while this one loads
      {...controls}
      labels={LABELS}
      format={format}
      onFormatChange={setFormat}
      load={() => ipcClient.printing.previewReceipt({ saleId, format, direction })}
      print={() => printReceipt(saleId, format)}
    />
  )
}

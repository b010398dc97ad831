/*
 * Fetches a purchase's paper and attachments in one go and gives them to the paper dialog, along
 * with the ways to print and export. The chosen format is kept here and goes into both the preview
 * and the print, so they match. An export's error is kept apart and shown below the attachments.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReceiptFormat } from '#contract/printing.ts'
import { PaperPreviewDialog, type PreviewControls } from '#renderer/documents/paper-preview-dialog.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { ProcurementAttachmentLinks } from '../procurement-attachment-links.tsx'
import { purchases } from '../purchase-labels.ts'
import { DesktopExport } from './desktop-export.tsx'

interface PurchasePreviewDialogProps extends PreviewControls {
  /** The dialog is open while there is one. */
  readonly purchaseId: string | undefined
}

/**
 * Labels and not texts, so they can stand outside the component and remain one object for all
 * renders.
 */
const LABELS = {
  title: purchases.purchaseInvoicePreview,
  sheet: purchases.purchasePreviewTitle,
  empty: purchases.selectPurchaseToPreview,
  print: purchases.printInvoice,
}

/** The report wants a period even for one document. */
const ALL_TIME = { from: '1970-01-01T00:00:00.000Z', to: '2100-01-01T00:00:00.000Z' }

/** A purchase or a return on paper, with the supplier's own papers. Keep it mounted: it remembers the format. */
export function PurchasePreviewDialog({ purchaseId, ...controls }: PurchasePreviewDialogProps) {
  // Both states come before the early return, as hooks must run in the same order in each render.
  const [format, setFormat] = useState<ReceiptFormat>('thermal')
  const [exportError, setExportError] = useState<string>()
  // Without an id the paper dialog is unmounted, and its `key` makes a fresh one for another
  // purchase, so what it held for one can't appear under the next.
  if (!purchaseId) return null
  // A new load clears the last export's error. If either request fails, the whole load does, so
  // the paper isn't handed on without its attachments.
  const load = async () => {
    setExportError(undefined)
    // The default covers a purchase whose `attachments` is undefined.
    const [{ html }, { attachments = [] }] = await Promise.all([
      ipcClient.purchases.preview({ purchaseId, format }),
      ipcClient.purchases.get(purchaseId),
    ])
    return { html, attachments }
  }
  return (
    <PaperPreviewDialog
      key={purchaseId}
      {...controls}
      labels={LABELS}
      format={format}
      onFormatChange={setFormat}
      load={load}
      print={() => ipcClient.purchases.print({ purchaseId, format })}
      tools={
        <DesktopExport
          build={() => ipcClient.purchases.exportData({ ...ALL_TIME, purchaseId })}
          showError={setExportError}
        />
      }
    >
      {preview => (
        <>
          <ProcurementAttachmentLinks attachments={preview?.attachments ?? []} />
          {exportError && <Alert>{exportError}</Alert>}
        </>
      )}
    </PaperPreviewDialog>
  )
}

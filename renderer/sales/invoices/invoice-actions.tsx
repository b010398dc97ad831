/*
 * Prints an invoice or saves it as an A4 PDF, and offers the ways to close, preview or start a
 * debit note, which the parent carries out. Printing and PDF export run as two separate jobs, each
 * with its own busy state and error, so one does not disable the button of the other. Outcomes
 * appear above the buttons.
 */
import { Eye, FileDown, FilePlus2, LoaderCircle, Printer } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { ExportInvoicePdfResult } from '#contract/printing.ts'
import { printReceipt } from '#renderer/documents/print-receipt.ts'
import { usePaperJob } from '#renderer/documents/use-paper-job.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { refusalText } from '#renderer/ui/refusal-text.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { invoices } from './invoice-labels.ts'

export interface InvoiceActionsProps {
  /**
   * Without it neither Print nor PDF is shown. PDF also needs a client that is not the web client.
   */
  readonly canPrint: boolean
  readonly onClose: () => void
  readonly onPreview: () => void
  /** Absent when this document or this user can have no debit note. */
  readonly onDebitNote?: () => void
  /** The page's error line, which outlasts the dialog. */
  readonly showError: (message: string | undefined) => void
}

/** The foot of an invoice's dialog: its buttons, under the outcome of the last print or PDF. */
export function InvoiceActions(props: InvoiceActionsProps & { readonly saleId: string }) {
  const t = useT()
  const { saleId, canPrint, onClose, onPreview, onDebitNote, showError } = props
  // Undefined until an export has ended. A result without a `filePath` stands for a cancelled
  // save: the text then says so and no path follows it.
  const [saved, setSaved] = useState<ExportInvoicePdfResult>()
  const pdf = usePaperJob(showError)
  const printing = useAction()

  const savePdf = () =>
    pdf.start(() => {
      // Takes away the outcome of the last export, so its path is not read as that of the one now
      // running.
      setSaved(undefined)
      return ipcClient.printing.exportInvoicePdf({ saleId, format: 'a4' })
    }, setSaved)
  const print = () =>
    printing.run(() => {
      // Clears the page's line before a new try, so an old refusal does not stay beside it.
      showError(undefined)
      return printReceipt(saleId).catch((failure: unknown) => {
        // The page's line gets the text as well, because the user may close the dialog before the
        // print fails.
        showError(refusalText(failure))
        // Thrown again so that `useAction` sees a failed job and not one that ended well; the
        // alert in this foot reads `printing.error`.
        throw failure
      })
    })
  return (
    <div className="flex min-w-0 grow flex-col gap-3">
      {printing.error && <Alert>{printing.error.message}</Alert>}
      {pdf.error && <Alert>{pdf.error}</Alert>}
      {saved && (
        <p role="status" className="text-quiet wrap-anywhere">
          {t(saved.filePath ? invoices.pdfSaved : invoices.saveCancelled)}
          <bdi dir="ltr">{saved.filePath}</bdi>
        </p>
      )}
      <div className="flex flex-wrap justify-end gap-2">
        <Button onClick={onClose}>{t(common.close)}</Button>
        {onDebitNote && (
          <Button onClick={onDebitNote}>
            <FilePlus2 />
            {t(invoices.debitNote)}
          </Button>
        )}
        <Button onClick={onPreview}>
          <Eye />
          {t(invoices.previewTemplate)}
        </Button>
        {canPrint && !isWebClient && (
          <Button disabled={pdf.isBusy} onClick={savePdf}>
            {pdf.isBusy ? <LoaderCircle className="animate-spin" /> : <FileDown />}
            {t(pdf.isBusy ? invoices.exporting : invoices.pdf)}
          </Button>
        )}
        {canPrint && (
          <Button look="primary" disabled={printing.isBusy} onClick={print}>
            {printing.isBusy ? <LoaderCircle className="animate-spin" /> : <Printer />}
            {t(printing.isBusy ? invoices.printing : invoices.print)}
          </Button>
        )}
      </div>
    </div>
  )
}

/*
 * Exports the invoices of the current filters through the bridge and shows a spinner while that
 * runs. It is also disabled while the list itself is loading.
 */
import { Files, LoaderCircle } from 'lucide-react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Button } from '#renderer/ui/button.tsx'
import { currentDirection, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { invoices } from './invoice-labels.ts'
import { type InvoiceListing, queryOf } from './use-invoice-list.ts'

interface BundlePdfButtonProps {
  readonly listing: InvoiceListing
  readonly showError: (message: string | undefined) => void
}

/** Saves all invoices that the filters find as one PDF. */
export function BundlePdfButton({ listing, showError }: BundlePdfButtonProps) {
  const t = useT()
  const { isBusy, run } = useAction()
  async function save() {
    showError(undefined)
    try {
      // Built from the filter with page 1, not the page on show, so the file does not depend on
      // how far the user has paged.
      await ipcClient.printing.exportInvoicesPdf(queryOf(listing.filter, 1))
    } catch (failure) {
      const { code, message } = toAuthError(failure, currentDirection())
      // The failure ends here as a message and is not thrown again, so `run` sees a save that
      // finished.
      showError(code === 'AUTH_NOT_FOUND' ? t(invoices.noMatches) : message)
    }
  }
  return (
    <Button disabled={isBusy || listing.request.isBusy} onClick={() => run(save)}>
      {isBusy ? <LoaderCircle className="animate-spin" /> : <Files />}
      {t(isBusy ? invoices.preparingPdf : invoices.bundlePdf)}
    </Button>
  )
}

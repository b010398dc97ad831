/*
 * Asks the service for a workbook of the invoices that match the current filter and passes it to
 * the download helper. Afterwards it compares the exported rows with the list's total, and reports
 * a shortfall or a failure through showError.
 */
import { Download, LoaderCircle } from 'lucide-react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Button } from '#renderer/ui/button.tsx'
import { downloadExport } from '#renderer/ui/download-export.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { refusalText } from '#renderer/ui/refusal-text.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { invoices } from './invoice-labels.ts'
import { type InvoiceListing, queryOf } from './use-invoice-list.ts'

interface WorkbookButtonProps {
  readonly listing: InvoiceListing
  readonly showError: (message: string | undefined) => void
}

/** Saves the invoices that the filters find as a workbook. */
export function WorkbookButton({ listing, showError }: WorkbookButtonProps) {
  const t = useT()
  const { isBusy, run } = useAction()
  async function save() {
    // Clears the message of an earlier attempt first.
    showError(undefined)
    try {
      // Takes the filter from the listing but always page 1, whichever page is on screen.
      const file = await ipcClient.sales.exportInvoices(queryOf(listing.filter, 1))
      const isSaved = await downloadExport(file.fileName, file.mimeType, file.dataBase64)
      // Without a loaded list the total is 0, so no shortfall is reported.
      const total = listing.request.value?.total ?? 0
      // the service exports the newest ones only, and an accountant must not take them for all
      if (isSaved && file.rowCount < total)
        showError(fill(t(invoices.exportCutShort), { count: file.rowCount, total }))
    } catch (failure) {
      // Caught here, so the failure reaches the page's error text instead of the button's own
      // action.
      showError(refusalText(failure))
    }
  }
  return (
    <Button disabled={isBusy} onClick={() => run(save)}>
      {isBusy ? <LoaderCircle className="animate-spin" /> : <Download />}
      {t(isBusy ? invoices.exporting : invoices.exportExcel)}
    </Button>
  )
}

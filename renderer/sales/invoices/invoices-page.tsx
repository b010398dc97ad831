/*
 * Shows the invoice list, or the design area in its place, and coordinates the dialogs around a
 * document: details, paper preview and debit note. The list's filter, page and request live in
 * useInvoiceList, called here and shared with the list and the export buttons. Opening a row sets
 * the shown document, from which the preview and the debit note start. Failures from exports,
 * dialogs, the opening hand-over and the list request meet in one error text.
 */
import { ListRestart, PencilRuler } from 'lucide-react'
import { useEffect, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { DesignArea } from '#renderer/documents/design/design-area.tsx'
import { ReceiptPreviewDialog } from '#renderer/documents/receipt-preview-dialog.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { consumePendingInvoice } from '../cart/pending-invoice.ts'
import { BundlePdfButton } from './bundle-pdf-button.tsx'
import { DebitNoteDialog } from './debit-note-dialog.tsx'
import { InvoiceDetailDialog } from './invoice-detail-dialog.tsx'
import { invoices } from './invoice-labels.ts'
import { InvoiceList } from './invoice-list.tsx'
import { useInvoiceList } from './use-invoice-list.ts'
import { type ShownInvoice, withEInvoices } from './with-e-invoices.ts'
import { WorkbookButton } from './workbook-button.tsx'

interface InvoicesPageProps {
  readonly actor: AuthenticatedUser
  /**
   * Null hides the design button, so the design area can't be opened.
   */
  readonly track: BusinessTrack | null
}

/** Every issued sales invoice, credit note and debit note. */
export function InvoicesPage({ actor, track }: InvoicesPageProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  // A document is held here with its e-invoice state, and undefined means that the detail dialog
  // is closed. The state is not refreshed when the list reloads.
  const [shown, setShown] = useState<ShownInvoice>()
  const [debited, setDebited] = useState<SafeSaleSummary>()
  const [previewedId, setPreviewedId] = useState<string>()
  const [paperError, setPaperError] = useState<string>()
  // Hiding the list for the design area doesn't lose its filter or page, because the listing hook
  // belongs to this component.
  const [isDesigning, setDesigning] = useState(false)
  const handOver = useAction()
  // The callback runs at the start of each load and clears the two errors that would otherwise
  // stay in front of the list's own.
  const listing = useInvoiceList(may('zatca.view'), () => {
    handOver.clearError()
    setPaperError(undefined)
  })

  /** For a document that doesn't come from the list. */
  async function show(sale: SafeSaleSummary) {
    // The helper takes a list, so the one sale is wrapped and unwrapped. Without the permission,
    // or when the states can't be read, the sale still opens, with its e-invoice unknown.
    const [invoice] = await withEInvoices([sale], may('zatca.view'))
    setShown(invoice)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => {
    const saleId = consumePendingInvoice()
    // Running through handOver puts a failed fetch into the error text below.
    if (saleId) void handOver.run(async () => await show(await ipcClient.sales.get(saleId)))
  }, [])

  // Swaps the dialogs: the open sale becomes the one to debit, and its details close.
  const writeDebitNote = () => {
    setDebited(shown)
    setShown(undefined)
  }
  // Keeps the filter but goes back to page 1. It reloads even when page 1 is already showing,
  // because each request raises the listing's turn.
  const showNewest = () => {
    setDebited(undefined)
    listing.showPage(1)
  }
  // The new note is opened directly, without waiting for the list, where the current filter might
  // leave it out.
  const showDebitNote = (note: SafeSaleSummary) => {
    showNewest()
    void show(note)
  }
  // Unlike showNewest this drops the filter as well, and it leaves the design area so that the
  // list can be seen.
  const showSaved = () => {
    setDesigning(false)
    listing.showAll()
  }
  // The first one present wins: paper and export failures, then the hand-over, then the list. Only
  // one is shown at a time.
  const error = paperError ?? handOver.error?.message ?? listing.request.error
  return (
    <Page>
      <PageHeader
        overline={t(invoices.finance)}
        title={t(invoices.title)}
        description={t(invoices.description)}
      >
        <Button disabled={listing.request.isBusy} onClick={showSaved}>
          <ListRestart />
          {t(invoices.showSaved)}
        </Button>
        <RefreshButton request={listing.request} />
        {/* the web server refuses both exports */}
        {!isWebClient && <WorkbookButton listing={listing} showError={setPaperError} />}
        {may('printing.print') && !isWebClient && (
          <BundlePdfButton listing={listing} showError={setPaperError} />
        )}
        {track && (
          <Button onClick={() => setDesigning(!isDesigning)}>
            <PencilRuler />
            {t(isDesigning ? invoices.hideDesign : invoices.design)}
          </Button>
        )}
      </PageHeader>
      {!isDesigning && <InvoiceList listing={listing} error={error} onOpen={setShown} />}
      {isDesigning && error && <Alert>{error}</Alert>}
      {isDesigning && track && <DesignArea track={track} canPrint={may('printing.print')} />}
      {shown && (
        <InvoiceDetailDialog
          sale={shown}
          onClose={() => setShown(undefined)}
          canPrint={may('printing.print')}
          onPreview={() => setPreviewedId(shown.id)}
          showError={setPaperError}
          onDebitNote={shown.kind === 'sale' && may('sales.return') ? writeDebitNote : undefined}
        />
      )}
      <ReceiptPreviewDialog
        saleId={previewedId}
        canPrint={may('printing.print')}
        onClose={() => setPreviewedId(undefined)}
        onLateFailure={setPaperError}
      />
      {debited && (
        <DebitNoteDialog
          sale={debited}
          onClose={() => setDebited(undefined)}
          closeAndReload={showNewest}
          onIssued={showDebitNote}
        />
      )}
    </Page>
  )
}

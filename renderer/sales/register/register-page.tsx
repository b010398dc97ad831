import { useState } from 'react'
import { fromCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { PrinterSettingsDialog } from '#renderer/documents/printer-settings-dialog.tsx'
import { ReceiptPreviewDialog } from '#renderer/documents/receipt-preview-dialog.tsx'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { ExpiredStockWarning } from '../cart/expired-stock-warning.tsx'
import { registerStore } from '../cart/register-store.ts'
import { useCartTotals, useRegisterStore } from '../cart/use-register-store.ts'
import { type Buyer, buyerOf } from '../customers/buyer.ts'
import { RegisterPaymentDialog } from '../payment/register-payment-dialog.tsx'
import { BusinessBuyerPanel } from './business-buyer-panel.tsx'
import { CartTable } from './cart-table.tsx'
import { EntryBar } from './entry-bar.tsx'
import { LastSalePanel } from './last-sale-panel.tsx'
import { focusBarcode } from './register-fields.ts'
import { register } from './register-labels.ts'
import { changeSelectedQuantity, moveSelection, removeSelectedLine } from './selected-line.ts'
import { SummaryPanel } from './summary-panel.tsx'
import { useCheckout } from './use-checkout.ts'
import { useClearTwice } from './use-clear-twice.ts'
import { useLookUps } from './use-look-ups.ts'
import { useProductEntry } from './use-product-entry.ts'
import { useRegisterShortcuts } from './use-register-shortcuts.ts'

interface RegisterPageProps {
  readonly actor: AuthenticatedUser
}

/** A store's counter: scan, pay, next customer. */
export function RegisterPage({ actor }: RegisterPageProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  const [error, showError] = useState<string>()
  const [buyer, setBuyer] = useState<Buyer>()
  const [previewedId, setPreviewedId] = useState<string>()
  const [isInSettings, setInSettings] = useState(false)
  const totals = useCartTotals()
  const saleType = useRegisterStore(cart => cart.saleType)
  const lookUps = useLookUps()
  const checkout = useCheckout({ may, buyer, showError, onSold: () => setBuyer(undefined) })
  const isScanning = !checkout.isPaying && !previewedId && !isInSettings
  const entry = useProductEntry({ isScanning, lookUps, showError })
  const clearing = useClearTwice(() => {
    setBuyer(undefined)
    checkout.forgetLastSale()
    focusBarcode()
  })

  const { isBusy, inTurn, afterAll } = lookUps
  const changeQuantity = (by: 1 | -1) => () => {
    const limit = changeSelectedQuantity(by)
    if (limit) showError(t(limit))
  }
  const actions = {
    focusBarcode,
    pay: () => afterAll(checkout.pay),
    clear: () => inTurn(clearing.press),
    increase: () => inTurn(changeQuantity(1)),
    decrease: () => inTurn(changeQuantity(-1)),
    removeLine: () => inTurn(removeSelectedLine),
    selectPrevious: () => inTurn(() => moveSelection(-1)),
    selectNext: () => inTurn(() => moveSelection(1)),
  }
  useRegisterShortcuts(actions)

  function chooseCustomer(customer: SafeCustomerSummary) {
    registerStore.getState().setCustomer(customer)
    // always the customer's own details, or the last company's VAT number would be written onto this one
    if (buyer || customer.vatNumber) setBuyer(buyerOf(customer))
    showError(undefined)
    focusBarcode()
  }
  // a dialog gives the focus back to where it was
  function openSettings() {
    focusBarcode()
    setInSettings(true)
  }
  function openPreview(saleId: string) {
    focusBarcode()
    setPreviewedId(saleId)
  }
  const canPay = may('sales.complete') && !checkout.isShiftBlocked && totals.lines.length > 0 && !isBusy
  return (
    <div className="flex h-full gap-4 overflow-y-auto p-4 contain-strict max-md:flex-col">
      <h1 className="sr-only">{t(getShellRoute('register').label)}</h1>
      <div className="flex min-w-0 grow flex-col gap-2.5">
        <EntryBar
          isBusy={isBusy}
          onCode={entry.enterCode}
          onProduct={entry.pick}
          onCustomer={chooseCustomer}
          onError={showError}
          onPrinting={may('printing.read') ? openSettings : undefined}
        />
        {checkout.isShiftBlocked && <Alert tone="warn">{t(register.shiftRequiredModule)}</Alert>}
        {error && <Alert>{error}</Alert>}
        <ExpiredStockWarning />
        <CartTable totals={totals} mayDiscount={may('sales.discount')} />
        <LastSalePanel
          sale={checkout.lastSale}
          canPrint={may('printing.print')}
          onPreview={may('printing.read') ? openPreview : undefined}
          showError={showError}
        />
      </div>
      <SummaryPanel
        totals={totals}
        mayDiscount={may('sales.discount')}
        buyer={<BusinessBuyerPanel buyer={buyer} disabled={isBusy} onChange={setBuyer} />}
      >
        <Button look="primary" size="large" className="h-12!" disabled={!canPay} onClick={actions.pay}>
          {t(register.payShortcut)}
        </Button>
        <Button
          look={clearing.isArmed ? 'danger' : 'outline'}
          className="px-2!"
          disabled={isBusy}
          onClick={actions.clear}
        >
          {t(clearing.isArmed ? register.confirmClearShortcut : register.clearCancelShortcut)}
        </Button>
      </SummaryPanel>
      <RegisterPaymentDialog
        open={checkout.isPaying}
        total={fromCents(totals.totalCents)}
        saleType={saleType}
        onOpenChange={checkout.setPaying}
        onComplete={checkout.complete}
      />
      <ReceiptPreviewDialog
        saleId={previewedId}
        canPrint={may('printing.print')}
        onClose={() => setPreviewedId(undefined)}
        onLateFailure={showError}
      />
      {isInSettings && (
        <PrinterSettingsDialog
          canManage={may('printing.manage')}
          onClose={() => setInSettings(false)}
          onLateFailure={showError}
        />
      )}
    </div>
  )
}

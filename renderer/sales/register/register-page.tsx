/*
 * Joins the parts of the counter: barcode entry, cart, search, customer, notices, last sale,
 * totals and the payment dialog. The ticket lives in the register store; this page keeps one error
 * text and gives its setter to the hooks and fields that may need it. Shortcuts and the two large
 * buttons run the same actions. Those that touch the ticket pass through the look-ups, since a
 * scanned code may still be waiting for its product when the next key is pressed.
 */
import { useState } from 'react'
import { fromCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { useRegisterPrinting } from '#renderer/documents/use-register-printing.tsx'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { useIsLate } from '#renderer/ui/use-is-late.ts'
import { ExpiredStockWarning } from '../cart/expired-stock-warning.tsx'
import { NoticeList } from '../cart/notice-list.tsx'
import { dismissNotices, keepPrintFailure } from '../cart/notices.ts'
import { registerStore } from '../cart/register-store.ts'
import { LOOK_UP_LATE_MS, useLookUps } from '../cart/use-look-ups.ts'
import { useMissedScans } from '../cart/use-missed-scans.ts'
import { useCartTotals, useRegisterStore } from '../cart/use-register-store.ts'
import { buyerOf } from '../customers/buyer.ts'
import { RegisterPaymentDialog } from '../payment/register-payment-dialog.tsx'
import { TicketEnd } from '../payment/ticket-end.tsx'
import { TicketNotice } from '../payment/ticket-notice.tsx'
import { BarcodeEntry } from './barcode-entry.tsx'
import { BusinessBuyerPanel } from './business-buyer-panel.tsx'
import { CartTable } from './cart-table.tsx'
import { EntryBar } from './entry-bar.tsx'
import { LastSalePanel } from './last-sale-panel.tsx'
import { barcodeField, focusBarcode } from './register-fields.ts'
import { register } from './register-labels.ts'
import { changeSelectedQuantity, moveSelection, removeSelectedLine } from './selected-line.ts'
import { SummaryPanel } from './summary-panel.tsx'
import { useAwaitedQuantity } from './use-awaited-quantity.tsx'
import { useCheckout } from './use-checkout.ts'
import { useClearTwice } from './use-clear-twice.ts'
import { useProductEntry } from './use-product-entry.ts'
import { useRegisterShortcuts } from './use-register-shortcuts.ts'
import { useTicketCount } from './use-ticket-count.ts'
import './register-page.css'

interface RegisterPageProps {
  readonly actor: AuthenticatedUser
}

/** A store's counter: scan, pay, next customer. */
export function RegisterPage({ actor }: RegisterPageProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  const [error, showError] = useState<string>()
  // A print failure is kept among the notices and not in the page's error text, which the next
  // success or failure elsewhere would replace.
  const printing = useRegisterPrinting({ may, showError: keepPrintFailure, beforeOpening: focusBarcode })
  const totals = useCartTotals()
  const saleType = useRegisterStore(cart => cart.saleType)
  const lookUps = useLookUps()
  const checkout = useCheckout({ may, showError })
  // Product entry is told to stop while the payment dialog or a printing window covers the
  // counter.
  const isScanning = !checkout.isPaying && !printing.isOpen
  const entry = useProductEntry({ isScanning, lookUps, showError })
  useMissedScans({ enabled: printing.isOpen })
  // The ticket count serves as the key of EntryBar: when it changes, React mounts the bar anew,
  // and a half-typed search is gone.
  const { ticket, nextTicket } = useTicketCount()
  const clearing = useClearTwice(() => {
    nextTicket()
    checkout.forgetLastSale()
  })

  const { isBusy, inTurn, onLatest, isLatestOpen, afterAll } = lookUps
  const isLate = useIsLate(isBusy, LOOK_UP_LATE_MS)
  const awaitedQuantity = useAwaitedQuantity(lookUps)
  // Returns a function, because onLatest takes the step to run and not its result. If
  // changeSelectedQuantity returns a label, it is shown as the error; otherwise an earlier error
  // stays.
  const changeQuantity = (by: 1 | -1) => () => {
    const limit = changeSelectedQuantity(quantity => quantity + by)
    if (limit) showError(t(limit))
  }
  /** One thing at a time: the field at hand, then a mistyped code, and only then the notices. */
  function giveUp() {
    // With "404" in the barcode field and a notice on screen, the first press empties the field
    // and the second dismisses the notice. From another input, such as the search, a press leaves
    // the notices alone and only moves on to setAside, which runs in each case. The value can be
    // set directly because the field is uncontrolled.
    const field = barcodeField()
    const { activeElement } = document
    if (field?.value) {
      field.value = ''
      showError(undefined)
    } else if (!(activeElement instanceof HTMLInputElement) || activeElement === field) dismissNotices()
    setAside()
  }
  // Also runs when a notice is dismissed by its button, so both ways forget the refused code and
  // return to the barcode.
  function setAside() {
    entry.forgetRefused()
    focusBarcode()
  }
  // The focus moves at once and the press itself goes through inTurn, so it may take effect later.
  // A first press on a filled cart with no look-up open leaves the focus where it is.
  function clear() {
    // not when the cart is cleared: behind a slow scan, the next code may be half typed by then
    if (clearing.isArmed || isLatestOpen() || totals.lines.length === 0) focusBarcode()
    inTurn(clearing.press)
  }
  // The names must match the Shortcut values of register-shortcuts.ts, as a key press is looked up
  // by them. The wrappers differ on purpose: paying waits for all look-ups, a quantity change or
  // removal belongs to the latest one, and moving the selection keeps its place in the order.
  const actions = {
    focusBarcode,
    pay: () => afterAll(() => checkout.pay('cash')),
    payByCard: () => afterAll(() => checkout.pay('card')),
    clear,
    increase: () => onLatest(changeQuantity(1)),
    decrease: () => onLatest(changeQuantity(-1)),
    removeLine: () => onLatest(removeSelectedLine),
    selectPrevious: () => inTurn(() => moveSelection(-1)),
    selectNext: () => inTurn(() => moveSelection(1)),
    giveUp,
  }
  useRegisterShortcuts(actions)

  function chooseCustomer(customer: SafeCustomerSummary) {
    // Read at the moment of the choice, so the comparison uses the cart as it is now and not as it
    // was at the last render.
    const { buyer, customerId, setCustomer } = registerStore.getState()
    if (customer.id === customerId) return focusBarcode() // what was typed for its invoice stays
    // The buyer is touched only if one was already entered or the customer has a VAT number; for a
    // private customer on a fresh ticket it stays unset.
    setCustomer(customer)
    // always the customer's own details, or the last company's VAT number would be written onto this one
    if (buyer || customer.vatNumber) registerStore.setState({ buyer: buyerOf(customer) })
    showError(undefined)
    focusBarcode()
  }
  const isBlocked = checkout.isShiftBlocked || checkout.isTicketOver
  // Governs the Pay button alone. F4 and F7 reach checkout.pay through the actions, so a rule
  // meant for every way of paying belongs there.
  const canPay = may('sales.complete') && !isBlocked && totals.lines.length > 0 && !isBusy
  return (
    <div className="flex h-full gap-4 overflow-y-auto p-4 contain-strict max-md:flex-col">
      <h1 className="sr-only">{t(getShellRoute('register').label)}</h1>
      <div className="register-counter min-w-0 grow">
        <BarcodeEntry
          isBusy={isBusy}
          onCode={entry.enterTyped}
          onTab={awaitedQuantity.onTab}
          awaitedQuantity={awaitedQuantity.field}
        />
        <div className="mt-2.5 flex flex-col [grid-area:cart]">
          <CartTable totals={totals} mayDiscount={may('sales.discount')} />
        </div>
        <EntryBar
          key={ticket} // the search text goes with its customer
          onProduct={entry.pick}
          onSearch={entry.search}
          onCustomer={chooseCustomer}
          onError={showError}
          onPrinting={printing.openSettings}
        />
        <div className="mt-2.5 flex flex-col gap-2.5 [grid-area:messages] empty:hidden">
          {checkout.isShiftBlocked && <Alert tone="warn">{t(register.shiftRequiredModule)}</Alert>}
          {error && <Alert>{error}</Alert>}
          {isLate && <Alert tone="warn">{t(common.stillTrying)}</Alert>}
          <NoticeList buttonText={register.dealtWith} onDismiss={setAside} />
          <TicketNotice />
          <TicketEnd />
          <ExpiredStockWarning />
        </div>
        <div className="mt-2.5 [grid-area:sold] empty:hidden">
          <LastSalePanel sale={checkout.lastSale} {...printing.lastSaleActions} />
        </div>
      </div>
      <SummaryPanel
        totals={totals}
        mayDiscount={may('sales.discount')}
        buyer={<BusinessBuyerPanel disabled={isBusy} />}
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
        firstMethod={checkout.method}
        onOpenChange={checkout.setPaying}
        onComplete={checkout.complete}
      />
      {printing.dialogs}
    </div>
  )
}

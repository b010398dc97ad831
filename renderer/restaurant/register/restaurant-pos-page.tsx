/*
 * Puts a café's selling screen together: the menu on one side, the current order on the other, and
 * the dialogs for options, add-ons, payment and printing. Taps and scans enter through one item
 * entry and its queue of look-ups, which fills the shared register store; the order lines and
 * totals are read back from there. Paying and clearing join the same queue, so they act on a cart
 * that already holds the items tapped before. The page itself keeps just the error text and the
 * line whose add-ons are being edited.
 */
import { useState } from 'react'
import { fromCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { PaymentInput } from '#contract/sales.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { useRegisterPrinting } from '#renderer/documents/use-register-printing.tsx'
import type { RegisterCartLine } from '#renderer/sales/cart/cart-line.ts'
import { ExpiredStockWarning } from '#renderer/sales/cart/expired-stock-warning.tsx'
import { NoticeList } from '#renderer/sales/cart/notice-list.tsx'
import { keepPrintFailure } from '#renderer/sales/cart/notices.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { LOOK_UP_LATE_MS, useLookUps } from '#renderer/sales/cart/use-look-ups.ts'
import { useMissedScans } from '#renderer/sales/cart/use-missed-scans.ts'
import { useCartTotals } from '#renderer/sales/cart/use-register-store.ts'
import { RegisterPaymentDialog } from '#renderer/sales/payment/register-payment-dialog.tsx'
import { useSaleCompletion } from '#renderer/sales/payment/use-sale-completion.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { useClearTwice } from '#renderer/sales/register/use-clear-twice.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { useIsLate } from '#renderer/ui/use-is-late.ts'
import { useProductPages } from '../use-product-pages.ts'
import { AddOnDialog } from './add-on-dialog.tsx'
import { cafeRegister } from './cafe-register-labels.ts'
import { noteLimitOf, restaurantCheckoutInput } from './checkout-input.ts'
import { MenuPanel } from './menu-panel.tsx'
import { OrderChoice, useOrderChoice } from './order-choice.tsx'
import { OrderFoot } from './order-foot.tsx'
import { OrderLines } from './order-lines.tsx'
import { useDoubleTapGuard } from './use-double-tap-guard.ts'
import { useItemEntry } from './use-item-entry.tsx'

const CAFE_POS_PAGE_SIZE = 48

/**
 * The user's permissions decide whether paying, VAT changes and reading the categories are
 * offered.
 */
interface RestaurantPosPageProps {
  readonly actor: AuthenticatedUser
}

/** A café's counter: tap the menu, choose the options, pay. */
export function RestaurantPosPage({ actor }: RestaurantPosPageProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  const [error, showError] = useState<string>()
  const clearError = () => showError(undefined)
  // The line whose add-on dialog is open, or undefined while it is closed. Setting it also stops
  // scans from being entered as items.
  const [addOnLine, setAddOnLine] = useState<RegisterCartLine>()
  // Asking for the kind "sale" keeps supplies off the menu, since they are stored as products too.
  const menu = useProductPages({ itemKind: 'sale', pageSize: CAFE_POS_PAGE_SIZE, pauseMs: 300 })
  // The note limit, the checkout request and the foot of the order all take their tag from this
  // one object, so they agree on order type and table.
  const order = useOrderChoice()
  // Stays on the window while this page is mounted, so the dialogs rendered below are covered as
  // well.
  useDoubleTapGuard()
  // The cart counts in whole cents, so 1250 stands for 12.50. The foot and the payment dialog
  // share this one converted value and cannot show different amounts.
  const total = fromCents(useCartTotals().totalCents)

  const checkout = useSaleCompletion({
    may,
    // Reads the store when the request is built, not when the page last rendered, so the request
    // holds the cart as it is at that moment.
    requestOf: payments => restaurantCheckoutInput(registerStore.getState(), order.tag, payments),
    showError,
  })
  // Uses `entry`, which is declared further down. That works because the callback first runs after
  // the render has passed that line. The failure is thrown again so that the payment dialog still
  // learns of it.
  const complete = (payments: PaymentInput[]) =>
    checkout.complete(payments).catch((failure: unknown) => {
      // a price or an option may have changed at another screen: tapped again, the item must come as it is now
      entry.forgetOptions()
      // Not awaited, so the dialog gets the failure without waiting for the menu to load.
      void menu.reload()
      throw failure
    })
  // Print failures go to the notices and not to `showError`, so `clearError` does not remove them
  // when the next item is entered.
  const printing = useRegisterPrinting({ may, showError: keepPrintFailure })
  const { isBusy, inTurn, addInTurn, afterAll } = useLookUps()
  // A scan must not add items behind an open dialog. The option chooser is missing here because
  // `useItemEntry` checks for it itself.
  const isScanning = !checkout.isPaying && !addOnLine && !printing.isOpen
  const { entry, chooser } = useItemEntry({ isScanning, addInTurn, clearError })
  // Time spent in the open option chooser belongs to the cashier and is no slow look-up. Without
  // this exception, a long choice would bring up the "still trying" warning.
  const isWaiting = isBusy && !chooser
  const isLate = useIsLate(isWaiting, LOOK_UP_LATE_MS)
  // Covers the printing and add-on dialogs, during which `isScanning` is false. Payment and the
  // option chooser are not part of this condition.
  useMissedScans({ enabled: printing.isOpen || addOnLine !== undefined })

  // both wait for the taps before them
  const pay = () => afterAll(() => checkout.setPaying(registerStore.getState().lines.length > 0))
  const clearing = useClearTwice(clearError, cart => cart.unanswered !== null)
  return (
    <section
      aria-label={t(cafeRegister.title)}
      className="flex h-full touch-manipulation gap-3 overflow-y-auto p-3 contain-strict max-md:flex-col"
    >
      <h1 className="sr-only">{t(cafeRegister.title)}</h1>
      <MenuPanel
        menu={menu}
        entry={entry}
        mayReadCategories={may('categories.read')}
        onPrinting={printing.openSettings}
      >
        {checkout.isShiftBlocked && <Alert tone="warn">{t(register.shiftRequiredModule)}</Alert>}
        {error && <Alert>{error}</Alert>}
        {isLate && <Alert tone="warn">{t(common.stillTrying)}</Alert>}
        <NoticeList buttonText={cafeRegister.dealtWith} />
      </MenuPanel>
      {/* absolute and contained, or each tap would lay out the menu's hundreds of tiles again */}
      <div className="relative shrink-0 max-md:min-h-full md:w-90 xl:w-104">
        <aside
          aria-label={t(cafeRegister.cart)}
          className="@container absolute inset-0 flex flex-col overflow-y-auto rounded-medium border bg-raised contain-strict"
        >
          <div className="flex shrink-0 flex-col gap-2 p-3">
            <h2 className="text-large font-semibold [@media(max-height:45rem)]:sr-only">
              {t(cafeRegister.currentOrder)}
            </h2>
            <OrderChoice order={order} />
            <ExpiredStockWarning />
          </div>
          <OrderLines
            noteLimit={noteLimitOf(order.tag)}
            mayChangeVat={may('sales.discount')}
            onAddOn={setAddOnLine}
            showError={showError}
          />
          <OrderFoot
            total={total}
            orderTag={order.tag}
            lastSale={checkout.lastSale}
            lastSaleActions={printing.lastSaleActions}
            mayPay={may('sales.complete') && !checkout.isShiftBlocked && !checkout.isTicketOver}
            isWaiting={isWaiting}
            onPay={pay}
            isClearing={clearing.isArmed}
            onClear={() => inTurn(clearing.press)}
          />
        </aside>
      </div>
      {chooser}
      {addOnLine && <AddOnDialog line={addOnLine} onClose={() => setAddOnLine(undefined)} />}
      <RegisterPaymentDialog
        open={checkout.isPaying}
        total={total}
        saleType="cash"
        onOpenChange={checkout.setPaying}
        onComplete={complete}
      />
      {printing.dialogs}
    </section>
  )
}

/*
 * Shows one supplier in a dialog with three tabs, all fed by a single request that loads the
 * supplier, its documents and its statement together. Starting a return from the history tab first
 * fetches the full purchase, which then goes to the return dialog nested in this one. A completed
 * return reloads the account in place and tells the caller, so that the screen behind can refresh
 * too.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import type { SupplierDetailSummary } from '#contract/suppliers.ts'
import { AccountStatement } from '#renderer/ui/account-statement.tsx'
import { ActiveBadge } from '#renderer/ui/active-badge.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { Fact, FactTiles } from '#renderer/ui/fact.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { PurchaseReturnDialog } from '../returns/purchase-return-dialog.tsx'
import { SupplierIdentitySummary } from '../supplier-identity-summary.tsx'
import { suppliers } from '../supplier-labels.ts'
import { SupplierHistory } from './supplier-history.tsx'

interface SupplierDetailDialogProps {
  readonly supplierId: string
  /**
   * When false, the history tab gets no return handler and therefore shows no actions column.
   */
  readonly canReturn: boolean
  readonly onClose: () => void
  /** The dialog stays open and reloads itself. */
  readonly onReturned: () => void
}

/**
 * One page of this size is requested and the dialog has no paging, so a supplier with 60 documents
 * shows 50 of them here.
 */
const HISTORY_LENGTH = 50

/**
 * The dialog takes the results by position, so the order here must match its `[supplier, history,
 * statement]`. If one call fails the whole load fails, and no tab shows up with its data missing.
 */
const loadAccount = (supplierId: string) =>
  Promise.all([
    ipcClient.suppliers.get(supplierId),
    ipcClient.suppliers.purchaseHistory({ supplierId, page: 1, pageSize: HISTORY_LENGTH }),
    ipcClient.suppliers.statement(supplierId),
  ])

/** A supplier's identity, newest documents and account statement. A return can start from a purchase here. */
export function SupplierDetailDialog({
  supplierId,
  canReturn,
  onClose,
  onReturned,
}: SupplierDetailDialogProps) {
  const t = useT()
  // Kept outside `Loaded`, so the reload after a return leaves the user on the tab they were on.
  const [tab, setTab] = useState<'profile' | 'history' | 'statement'>('profile')
  // The purchase being returned; undefined while no return is being entered.
  const [returning, setReturning] = useState<SafePurchaseSummary>()
  const account = useRequest(() => loadAccount(supplierId), [supplierId])
  // Tracks the fetch that precedes a return, apart from the loading of the account, so its failure
  // doesn't replace the account on screen.
  const opening = useAction()
  // A history row holds a summary of the document, while the return dialog needs the purchase
  // itself, hence the fetch by id. If it fails, `setReturning` isn't reached and the message
  // appears in the alert above the tabs.
  const startReturn = (purchaseId: string) =>
    opening.run(async () => setReturning(await ipcClient.purchases.get(purchaseId)))
  // Both failures share one alert, and a failed load of the account takes precedence.
  const error = account.error ?? opening.error?.message
  const title = account.value?.[0].name ?? t(suppliers.supplierProfile)
  return (
    <Dialog open size="wide" title={title} onOpenChange={onClose}>
      {error && (
        <div ref={bringIntoView} className="pb-3">
          <Alert>{error}</Alert>
        </div>
      )}
      <Loaded request={account} label={t(common.loading)} className="min-h-[min(31rem,100dvh-8rem)]! *:gap-3">
        {([supplier, history, statement]) => (
          <>
            <SupplierIdentitySummary supplier={supplier} />
            <ChoiceButtons
              label={t(common.details)}
              className="self-start"
              options={[
                { value: 'profile', text: t(common.profile) },
                { value: 'history', text: t(suppliers.purchaseHistory) },
                { value: 'statement', text: t(suppliers.statement) },
              ]}
              value={tab}
              onValueChange={setTab}
            />
            {tab === 'profile' && <Profile supplier={supplier} />}
            {tab === 'history' && (
              <SupplierHistory documents={history.items} onReturn={canReturn ? startReturn : undefined} />
            )}
            {tab === 'statement' && <AccountStatement statement={statement} />}
          </>
        )}
      </Loaded>
      <PurchaseReturnDialog
        purchase={returning}
        onClose={() => setReturning(undefined)}
        onReturned={() => {
          // Clearing the purchase ends the return. The reload isn't awaited, so the caller hears
          // of the return without waiting for the new balance, history and statement.
          setReturning(undefined)
          void account.reload()
          onReturned()
        }}
      />
    </Dialog>
  )
}

/**
 * Phone and email use `||`, so an empty string gets the dash just as null does. Each `bdi` keeps
 * its value's writing direction from disturbing the Arabic or English text around it.
 */
function Profile({ supplier }: { readonly supplier: SupplierDetailSummary }) {
  const t = useT()
  const { phone, email, balance, purchaseCount, lastPurchaseAt, isActive } = supplier
  return (
    <FactTiles>
      <Fact label={t(common.phone)}>
        <bdi>{phone || '—'}</bdi>
      </Fact>
      <Fact label={t(common.email)}>
        <bdi>{email || '—'}</bdi>
      </Fact>
      <Fact label={t(common.balance)}>
        <bdi>{formatMoney(balance)}</bdi>
      </Fact>
      <Fact label={t(common.purchases)}>{purchaseCount}</Fact>
      <Fact label={t(suppliers.lastPurchase)}>
        <bdi>{formatOptionalTime(lastPurchaseAt)}</bdi>
      </Fact>
      <Fact label={t(common.status)}>
        <ActiveBadge isActive={isActive} />
      </Fact>
    </FactTiles>
  )
}

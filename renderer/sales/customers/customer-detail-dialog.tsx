/*
 * Loads a customer's profile, newest documents and account statement in one request and shows them
 * in three tabs. The request runs again when customerId changes, and its three answers travel as
 * one tuple, so the tabs switch without loading anything. Until it has arrived, the title is a
 * general one.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { CustomerDetailSummary } from '#contract/customers.ts'
import { AccountStatement } from '#renderer/ui/account-statement.tsx'
import { statementLabels } from '#renderer/ui/account-statement-labels.ts'
import { ActiveBadge } from '#renderer/ui/active-badge.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { Fact, FactTiles } from '#renderer/ui/fact.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { CustomerHistory } from './customer-history.tsx'
import { customers } from './customer-labels.ts'

interface CustomerDetailDialogProps {
  readonly customerId: string
  readonly onClose: () => void
}

/**
 * Just the first page is asked for; older documents aren't listed in this dialog.
 */
const HISTORY_LENGTH = 50

/**
 * The order of the answers counts: the title reads the name from the first, and the tabs take them
 * apart by position. If one request fails, Promise.all fails as a whole, so no tab is shown with
 * half of the data.
 */
const loadAccount = (customerId: string) =>
  Promise.all([
    ipcClient.customers.get(customerId),
    ipcClient.customers.salesHistory({ customerId, page: 1, pageSize: HISTORY_LENGTH }),
    ipcClient.customers.statement(customerId),
  ])

/** A customer's profile, newest documents and account statement. */
export function CustomerDetailDialog({ customerId, onClose }: CustomerDetailDialogProps) {
  const t = useT()
  // Kept out here rather than inside Loaded, so the chosen tab doesn't depend on whether the
  // content is on screen.
  const [tab, setTab] = useState<'profile' | 'history' | 'statement'>('profile')
  const account = useRequest(() => loadAccount(customerId), [customerId])
  // The name comes from the loaded account, as the caller hands over nothing but the id.
  const title = account.value?.[0].name ?? t(customers.customerProfile)
  return (
    <Dialog open size="large" title={title} onOpenChange={onClose}>
      {account.error && <Alert>{account.error}</Alert>}
      {/* one height for all tabs, so that their buttons stay under the pointer */}
      <Loaded request={account} label={t(common.loading)} className="h-[min(30rem,100dvh-8rem)] *:gap-3">
        {([customer, history, statement]) => (
          <>
            <ChoiceButtons
              label={t(common.details)}
              className="self-start"
              options={[
                { value: 'profile', text: t(common.profile) },
                { value: 'history', text: t(common.history) },
                { value: 'statement', text: t(statementLabels.statement) },
              ]}
              value={tab}
              onValueChange={setTab}
            />
            {tab === 'profile' && <Profile customer={customer} />}
            {tab === 'history' && <CustomerHistory documents={history.items} />}
            {tab === 'statement' && <AccountStatement statement={statement} />}
          </>
        )}
      </Loaded>
    </Dialog>
  )
}

function Profile({ customer }: { readonly customer: CustomerDetailSummary }) {
  const t = useT()
  // The phone may be null or an empty string; `||` turns both into a dash, where `??` would let
  // the empty one through. The sale count needs no such care: 0 is shown as it is.
  const { phone, creditLimit, balance, saleCount, lastSaleAt, isActive } = customer
  return (
    <FactTiles>
      <Fact label={t(common.phone)}>
        <bdi>{phone || '—'}</bdi>
      </Fact>
      <Fact label={t(customers.creditLimit)}>{formatMoney(creditLimit)}</Fact>
      <Fact label={t(common.balance)}>{formatMoney(balance)}</Fact>
      <Fact label={t(common.sales)}>{saleCount}</Fact>
      <Fact label={t(common.lastSale)}>
        <bdi>{formatOptionalTime(lastSaleAt)}</bdi>
      </Fact>
      <Fact label={t(common.status)}>
        <ActiveBadge isActive={isActive} />
      </Fact>
    </FactTiles>
  )
}

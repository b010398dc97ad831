/*
 * Asks for the active customers in one list request and filters them here while the cashier types,
 * so a keystroke costs no further call. The typed text lives in this component until the field is
 * left, while the chosen customer's id and name are read from the cart. A pick goes to the parent
 * through onPick; nothing here writes to the cart.
 */
import { UserRound } from 'lucide-react'
import { useEffect, useMemo, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { plainText } from '#common/plain-text.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { useT } from '#renderer/ui/language.ts'
import { MatchBox } from '#renderer/ui/match-box.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { CUSTOMER_FIELD_ID } from './register-fields.ts'
import { register } from './register-labels.ts'

interface CustomerBoxProps {
  readonly onPick: (customer: SafeCustomerSummary) => void
  readonly onError: (message: string) => void
}

const MAX_SHOWN = 50

/** Chooses among the active customers. A text field, because a scan into a dropdown would choose by itself. */
export function CustomerBox({ onPick, onError }: CustomerBoxProps) {
  const t = useT()
  const chosenId = useRegisterStore(cart => cart.customerId)
  const chosenName = useRegisterStore(cart => cart.customerName) ?? ''
  // Undefined means untouched, and the field shows the chosen name; an empty string means the
  // cashier emptied it, and it stays empty.
  const [typed, setTyped] = useState<string>()
  const [isOpen, setOpen] = useState(false)
  const {
    value: customers,
    error,
    reload,
  } = useRequest(() => ipcClient.customers.list({ search: '', status: 'active' }), [])
  // Reported from an effect, because the parent's state must not be set while this component
  // renders.
  useEffect(() => {
    if (error) onError(error)
  }, [error, onError])
  const part = plainText(typed ?? '')
  const matches = useMemo(() => {
    if (!isOpen || !customers) return undefined
    // An empty part fits every name. A customer without a phone can only be found by name.
    const fits = ({ name, phone }: SafeCustomerSummary) =>
      plainText(name).includes(part) || phone?.includes(part)
    const shown = customers.filter(fits).slice(0, MAX_SHOWN)
    // Keeps the chosen customer in an untouched list even beyond the limit: the 73rd of 200 is put
    // on top, which makes 51 rows.
    const chosen = part ? undefined : customers.find(({ id }) => id === chosenId)
    return !chosen || shown.includes(chosen) ? shown : [chosen, ...shown]
  }, [customers, part, chosenId, isOpen])
  // until a name is typed, Enter changes nothing: it would pick the first of the alphabet
  const firstHighlighted = part ? 0 : matches?.findIndex(({ id }) => id === chosenId)

  return (
    <MatchBox
      id={CUSTOMER_FIELD_ID}
      icon={<UserRound aria-hidden />}
      placeholder={t(register.selectCustomer)}
      value={typed ?? chosenName}
      onChange={event => {
        setTyped(event.target.value)
        setOpen(true)
      }}
      // the list stays closed, or the habitual Enter after F4 would choose the first customer
      onFocus={event => event.currentTarget.select()}
      onClick={() => {
        setOpen(true)
        if (error) void reload()
      }}
      onBlur={() => {
        // Drops an unfinished search, so that the field shows the chosen name again.
        setTyped(undefined)
        setOpen(false)
      }}
      matches={matches}
      firstHighlighted={firstHighlighted}
      noMatch={t(register.noMatchingCustomer)}
      onOpenChange={setOpen}
      onPick={onPick}
      onEnter={customer => customer && onPick(customer)}
      row={({ name, phone }) => (
        <>
          <p className="min-w-0 grow py-0.5 font-medium">
            <CutText>{name}</CutText>
          </p>
          <bdi dir="ltr" className="text-small text-quiet tabular-nums">
            {phone}
          </bdi>
        </>
      )}
    />
  )
}

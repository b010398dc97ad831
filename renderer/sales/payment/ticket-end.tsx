/*
 * Renders a warning once the cart has a `ticketEnd`, and nothing before that. The reason and two
 * line lists come from the register store; the goods added to the ticket are worked out from the
 * lists and decide the rest. With added goods the warning names them and a button hands over to
 * the store's `keepAddedLines`; without any, the text goes on to clearing the cart.
 */
import { useMemo } from 'react'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { addedLines } from '../cart/added-lines.ts'
import { registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { payment } from './payment-labels.ts'

interface TicketEndProps {
  /** Its display doesn't show what is sold without an online order. */
  readonly hasKitchen?: boolean
}

/** Stands at the register once the ticket in the cart can no longer be sold. */
export function TicketEnd({ hasKitchen = false }: TicketEndProps) {
  const t = useT()
  const ticketEnd = useRegisterStore(cart => cart.ticketEnd)
  const lines = useRegisterStore(cart => cart.lines)
  const orderedLines = useRegisterStore(cart => cart.orderedLines)
  // Worked out again only when one of the two lists is replaced, not when `ticketEnd` alone
  // changes.
  const added = useMemo(() => addedLines({ lines, orderedLines }), [lines, orderedLines])
  // Must stay below the hooks: React needs the same hooks in the same order in each render, also
  // while there is nothing to show.
  if (!ticketEnd) return null
  const hasAdded = added.length > 0
  return (
    <>
      <Alert>
        <p>
          {t(ticketEnd)} {t(payment.takeNoMoney)} {!hasAdded && t(payment.thenClear)}
        </p>
        {hasAdded && (
          <p className="max-h-16 overflow-y-auto">
            {t(hasKitchen ? payment.addedTellKitchen : payment.addedNotPaid)}{' '}
            {added.map(({ key, name, quantity }) => (
              <span key={key} className="me-2 inline-block font-semibold">
                <bdi>{name}</bdi> ×{quantity}
              </span>
            ))}
          </p>
        )}
      </Alert>
      {hasAdded && (
        <Button size="large" className="h-12!" onClick={registerStore.getState().keepAddedLines}>
          {t(payment.keepAdded)}
        </Button>
      )}
    </>
  )
}

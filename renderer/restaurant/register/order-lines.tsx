/*
 * Shows the cart's lines and the order note under them, or a centred placeholder while the cart
 * has no lines. Lines, selection and note are each read from the shared register store through a
 * selector of their own, and typing in the note writes straight back to that store, so nothing is
 * kept in local state. The page's line actions pass through to each line unchanged.
 */
import { Coffee } from 'lucide-react'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { useRegisterStore } from '#renderer/sales/cart/use-register-store.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { TextArea } from '#renderer/ui/text-area.tsx'
import { cafeRegister } from './cafe-register-labels.ts'
import { OrderLine, type OrderLineActions } from './order-line.tsx'

interface OrderLinesProps extends OrderLineActions {
  /**
   * The page derives this from the order tag, so it can differ from one order type or table to
   * another.
   */
  readonly noteLimit: number
}

/** The lines and the note under them: the one part of the cart that scrolls. */
export function OrderLines({ noteLimit, ...actions }: OrderLinesProps) {
  const t = useT()
  const lines = useRegisterStore(cart => cart.lines)
  const selectedLineId = useRegisterStore(cart => cart.selectedLineId)
  const note = useRegisterStore(cart => cart.orderNote)
  // With no lines the note field is gone too, but a note already in the store is left as it is.
  if (lines.length === 0)
    return (
      <p className="flex min-h-0 grow items-center justify-center gap-2.5 border-t p-3 text-large text-quiet">
        <Coffee className="size-5" aria-hidden />
        {t(cafeRegister.emptyCart)}
      </p>
    )
  return (
    <div className="min-h-24 grow overflow-y-auto border-t contain-strict [@media(max-height:45rem)]:min-h-16">
      <ul>
        {lines.map(line => (
          <OrderLine key={line.key} line={line} wasAddedLast={line.key === selectedLineId} {...actions} />
        ))}
      </ul>
      <Field label={t(cafeRegister.note)} hint={t(cafeRegister.noteHint)} className="p-3">
        {control => (
          <TextArea
            {...control}
            rows={2}
            maxLength={noteLimit}
            dir={note ? 'auto' : undefined}
            placeholder={t(cafeRegister.noteExample)}
            className="block"
            value={note}
            onChange={event => registerStore.getState().setOrderNote(event.target.value)}
          />
        )}
      </Field>
    </div>
  )
}

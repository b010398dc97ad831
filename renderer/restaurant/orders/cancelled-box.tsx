import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { orderLabels } from './order-labels.ts'

interface CancelledBoxProps {
  readonly isLocked: boolean
  /** Absent where the user may not let the order go. */
  readonly onNoPayment: (() => void) | undefined
}

/** The customer has cancelled what was served already. */
export function CancelledBox({ isLocked, onNoPayment }: CancelledBoxProps) {
  const t = useT()
  return (
    <div className="flex items-center gap-3 rounded-small border border-bad bg-bad-soft px-3 py-2">
      <div className="min-w-0 grow">
        <p className="font-semibold text-bad">{t(orderLabels.customerCancelled)}</p>
        <p className="text-[0.875em]/snug">{t(orderLabels.servedBefore)}</p>
      </div>
      {onNoPayment && (
        <Button size="large" disabled={isLocked} onClick={onNoPayment}>
          {t(orderLabels.noPayment)}
        </Button>
      )}
    </div>
  )
}

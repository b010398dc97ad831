import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { resolveProductDisplayName } from '#renderer/catalog/product-display-name.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { isUnanswered } from '#renderer/ui/is-unanswered.ts'
import { fill, useDirection, useT } from '#renderer/ui/language.ts'
import type { Fault } from './draft-faults.ts'
import { newPurchase } from './new-purchase-labels.ts'

/** An earlier attempt was recorded though its answer never came, and the form has been changed since. */
export const wasRecordedEarlier = (failure: DomainErrorPayload | undefined): boolean =>
  failure?.isRecorded === true

interface CompletionNoticeProps {
  readonly fault: Fault | undefined
  readonly failure: DomainErrorPayload | undefined
}

/** Why the purchase wasn't completed, and what to do when that isn't certain. */
export function CompletionNotice({ fault, failure }: CompletionNoticeProps) {
  const t = useT()
  const direction = useDirection()
  if (fault) {
    const name = fault.product && resolveProductDisplayName(fault.product, direction)
    // isolated: the name may be in the other script
    return <Alert>{fill(t(fault.message), { name: `\u2068${name}\u2069` })}</Alert>
  }
  if (!failure) return null
  if (wasRecordedEarlier(failure))
    return (
      <Alert tone="warn" title={failure.message}>
        {t(newPurchase.recordedEarlier)}
      </Alert>
    )
  if (isUnanswered(failure)) return <Alert title={failure.message}>{t(newPurchase.mayBeRecorded)}</Alert>
  return <Alert>{failure.message}</Alert>
}

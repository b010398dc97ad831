import { resolveProductDisplayName } from '#common/product-display-name.ts'
import { isolated } from '#common/unicode-text.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { fill, useDirection, useT } from '#renderer/ui/language.ts'
import type { Fault } from './draft-faults.ts'
import { newPurchase } from './new-purchase-labels.ts'

interface CompletionNoticeProps {
  readonly fault: Fault | undefined
  readonly failure: DomainErrorPayload | undefined
  /** An earlier attempt has no answer yet. */
  readonly isUnanswered: boolean
}

/** Why the purchase wasn't completed, and what to do when that isn't certain. */
export function CompletionNotice({ fault, failure, isUnanswered }: CompletionNoticeProps) {
  const t = useT()
  const direction = useDirection()
  if (fault) {
    const name = fault.product && resolveProductDisplayName(fault.product, direction)
    // isolated: the name may be in the other script
    return <Alert>{fill(t(fault.message), { name: isolated(name ?? '') })}</Alert>
  }
  if (failure?.isRecorded)
    return (
      <Alert tone="warn" title={failure.message}>
        {t(newPurchase.recordedEarlier)}
      </Alert>
    )
  if (isUnanswered)
    return (
      <Alert tone="warn" title={failure?.message}>
        {t(newPurchase.mayBeRecorded)}
      </Alert>
    )
  return failure && <Alert>{failure.message}</Alert>
}

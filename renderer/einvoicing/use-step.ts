import { useState } from 'react'
import type { ZatcaStepData, ZatcaStepResult } from '#contract/zatca-onboarding.ts'
import { useAction } from '#renderer/ui/use-action.ts'

/** An onboarding step or a renewal can fail in its answer as well as in its request; both end in `error`. */
export function useStep(fallback: string, onSuccess: (data: ZatcaStepData) => Promise<void>) {
  const action = useAction()
  const [refusal, setRefusal] = useState<string>()
  const run = (ask: () => Promise<ZatcaStepResult>) =>
    action.run(async () => {
      setRefusal(undefined)
      const result = await ask()
      if (result.success) await onSuccess(result.data)
      else setRefusal(result.error || fallback)
    })
  return { run, isBusy: action.isBusy, error: action.error?.message ?? refusal }
}

import { type FormEvent, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { ZATCA_PORTAL_ADDRESS } from '#common/deployment.ts'
import type { ZatcaStepResult } from '#contract/zatca-onboarding.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { isSandbox, type TabProps } from '../portal-status.ts'
import { ErrorLine } from './error-line.tsx'
import { onboarding } from './setup-labels.ts'

type StepProps = Pick<TabProps, 'status' | 'onRefresh'>

const OTP_HINT = [
  onboarding.otpSource,
  ZATCA_PORTAL_ADDRESS && `(${ZATCA_PORTAL_ADDRESS})`,
  onboarding.otpWay,
]
  .filter(Boolean)
  .join(' ')

export function ComplianceStep({ status, onRefresh }: StepProps) {
  const [otp, setOtp] = useState('')
  const step = useStep(onboarding.complianceFailed, onRefresh)
  function submit(event: FormEvent) {
    event.preventDefault()
    void step.run(async () =>
      otp.trim()
        ? await ipcClient.zatca.startOnboarding({ deviceId: status.device.id, otp })
        : { success: false, error: onboarding.otpMissing },
    )
  }
  return (
    <form noValidate onSubmit={submit} className="flex flex-col gap-3">
      <h3 className="font-semibold">{onboarding.firstStep}</h3>
      <p className="text-quiet">{isSandbox(status) ? onboarding.sandboxOtp : OTP_HINT}</p>
      <div className="flex flex-wrap gap-2">
        <Input
          aria-label={onboarding.otp}
          placeholder={onboarding.otp}
          dir="ltr"
          inputMode="numeric"
          autoComplete="off"
          className="max-w-48"
          value={otp}
          onChange={event => setOtp(event.target.value)}
        />
        <Button type="submit" look="primary" disabled={step.isBusy}>
          {step.isBusy ? onboarding.requestingCompliance : onboarding.requestCompliance}
        </Button>
      </div>
      <ErrorLine text={step.error} />
    </form>
  )
}

export function ProductionStep({ status, onRefresh }: StepProps) {
  const step = useStep(onboarding.productionFailed, onRefresh)
  const finish = () => step.run(() => ipcClient.zatca.finishOnboarding({ deviceId: status.device.id }))
  return (
    <>
      <h3 className="font-semibold">{onboarding.secondStep}</h3>
      <p className="text-quiet">{onboarding.secondStepText}</p>
      <Button look="primary" className="self-start" disabled={step.isBusy} onClick={finish}>
        {step.isBusy ? onboarding.requestingProduction : onboarding.requestProduction}
      </Button>
      <ErrorLine text={step.error} />
    </>
  )
}

/** A step can fail in its answer as well as in its request; both end in `error`. */
function useStep(fallback: string, onSuccess: () => Promise<void>) {
  const action = useAction()
  const [refusal, setRefusal] = useState<string>()
  const run = (ask: () => Promise<ZatcaStepResult>) =>
    action.run(async () => {
      setRefusal(undefined)
      const result = await ask()
      if (result.success) await onSuccess()
      else setRefusal(result.error || fallback)
    })
  return { run, isBusy: action.isBusy, error: action.error?.message ?? refusal }
}

/*
 * Makes the two requests that take a device from no certificate to a production one: the first
 * needs a one-time password, the second only the device's id. Both run through `useStep`, which
 * supplies the busy flag and the error text and is given `onRefresh`. Neither step opens the next;
 * that follows from the certificate in the refreshed status.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { ZATCA_PORTAL_ADDRESS } from '#common/deployment.ts'
import { Button } from '#renderer/ui/button.tsx'
import { OtpForm } from '../otp-form.tsx'
import { isSandbox, type TabProps } from '../portal-status.ts'
import { useStep } from '../use-step.ts'
import { ErrorLine } from './error-line.tsx'
import { onboarding } from './setup-labels.ts'

type StepProps = Pick<TabProps, 'status' | 'onRefresh'>

/**
 * An empty portal address is falsy and filtered out, so the hint doesn't show a pair of empty
 * brackets.
 */
const OTP_HINT = [
  onboarding.otpSource,
  ZATCA_PORTAL_ADDRESS && `(${ZATCA_PORTAL_ADDRESS})`,
  onboarding.otpWay,
]
  .filter(Boolean)
  .join(' ')

export function ComplianceStep({ status, onRefresh }: StepProps) {
  const step = useStep(onboarding.complianceFailed, onRefresh)
  // A blank password is answered here in the shape of a failed call, without asking the service.
  // The message thus takes the same way to `ErrorLine` as a refusal.
  const start = (otp: string) =>
    step.run(async () =>
      otp.trim()
        ? await ipcClient.zatca.startOnboarding({ deviceId: status.device.id, otp })
        : { success: false, error: onboarding.otpMissing },
    )
  return (
    <>
      <h3 className="font-semibold">{onboarding.firstStep}</h3>
      <p className="text-quiet">{isSandbox(status) ? onboarding.sandboxOtp : OTP_HINT}</p>
      <OtpForm
        label={onboarding.otp}
        button={step.isBusy ? onboarding.requestingCompliance : onboarding.requestCompliance}
        isBusy={step.isBusy}
        onSubmit={start}
      />
      <ErrorLine text={step.error} />
    </>
  )
}

export function ProductionStep({ status, onRefresh }: StepProps) {
  const step = useStep(onboarding.productionFailed, onRefresh)
  // The button is disabled while this runs, so a second click doesn't start the request again.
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

/*
 * Offers the renewal at any time and stresses it in the warning colours once `certificateLife`
 * calls it due. The password goes from `OtpForm` through `useStep` to the renew call, and the new
 * expiry date goes up as a text through `onRenewed`. The success line is read from the
 * `renewalMessage` prop, and gives way while a further attempt runs or has failed.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { InSight } from '../in-sight.tsx'
import { OtpForm } from '../otp-form.tsx'
import { OutcomeLine } from '../outcome-line.tsx'
import { isSandbox, type TabProps } from '../portal-status.ts'
import { useStep } from '../use-step.ts'
import { certificateLife, renewedText } from './renewal-texts.ts'

/** Renews the production certificate with a new one-time password. */
export function RenewCertificateBox({ status, renewalMessage, onRenewed }: TabProps) {
  const { run, isBusy, error } = useStep('فشل التجديد', ({ expiresAt }) => onRenewed(renewedText(expiresAt)))
  // A missing certificate and one without an expiry date both become null, which reads as unknown
  // and not due.
  const life = certificateLife(status.certificate?.expiresAt ?? null, Date.now())
  return (
    <div
      className={classes(
        'flex flex-col gap-3 rounded-medium border p-4',
        life.isDue && 'border-warn bg-warn-soft',
      )}
    >
      <h3 className="font-semibold">تجديد شهادة الجهاز (Renew production CSID)</h3>
      <p className={life.isDue ? 'text-warn' : 'text-quiet'}>
        {life.text}
        {isSandbox(status) && ' (بيئة الاختبار: أي رمز يُقبل)'}
      </p>
      <OtpForm
        key={status.certificate?.createdAt} // empty again after a renewal
        label="OTP"
        button={isBusy ? 'جارٍ التجديد…' : 'جدّد الشهادة'}
        isBusy={isBusy}
        isRequired
        onSubmit={otp => run(() => ipcClient.zatca.renew({ deviceId: status.device.id, otp: otp.trim() }))}
      />
      {error && (
        <InSight>
          <Alert>{error}</Alert>
        </InSight>
      )}
      {renewalMessage && !isBusy && !error && <OutcomeLine tone="good" text={renewalMessage} />}
    </div>
  )
}

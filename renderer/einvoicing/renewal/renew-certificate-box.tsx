import { type FormEvent, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { Input } from '#renderer/ui/input.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { OutcomeLine } from '../outcome-line.tsx'
import { isSandbox, type TabProps } from '../portal-status.ts'
import { certificateLife, renewedText } from './renewal-texts.ts'

/** Renews the production certificate with a new one-time password. */
export function RenewCertificateBox({ status, renewalMessage, onRenewed }: TabProps) {
  const [otp, setOtp] = useState('')
  const [refusal, setRefusal] = useState<string>()
  const { isBusy, error, run } = useAction()
  const life = certificateLife(status.certificate?.expiresAt ?? null, Date.now())
  const failure = error?.message ?? refusal

  function renew(event: FormEvent) {
    event.preventDefault()
    if (!otp.trim()) return
    void run(async () => {
      setRefusal(undefined)
      const result = await ipcClient.zatca.renew({ deviceId: status.device.id, otp: otp.trim() })
      if (!result.success) return setRefusal(result.error || 'فشل التجديد')
      setOtp('')
      await onRenewed(renewedText(result.data.expiresAt))
    })
  }
  return (
    <form
      noValidate
      onSubmit={renew}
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
      <div className="flex flex-wrap gap-2">
        <Input
          aria-label="OTP"
          placeholder="OTP"
          dir="ltr"
          inputMode="numeric"
          autoComplete="off"
          className="max-w-48"
          value={otp}
          onChange={event => setOtp(event.target.value)}
        />
        <Button type="submit" look="primary" disabled={isBusy || !otp.trim()}>
          {isBusy ? 'جارٍ التجديد…' : 'جدّد الشهادة'}
        </Button>
      </div>
      {failure && <Alert>{failure}</Alert>}
      {renewalMessage && !isBusy && !failure && <OutcomeLine tone="good" text={renewalMessage} />}
    </form>
  )
}

/*
 * Keeps the typed code in local state and hands it to the parent on submit. The field is not
 * cleared afterwards: the code stays until the form is mounted anew.
 */
import { type FormEvent, useState } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { Input } from '#renderer/ui/input.tsx'

interface OtpFormProps {
  readonly label: string
  readonly button: string
  readonly isBusy: boolean
  /** Disables the button while the field is blank. */
  readonly isRequired?: boolean
  readonly onSubmit: (otp: string) => void
}

/** The field for a one-time password, with the button that sends it. */
export function OtpForm({ label, button, isBusy, isRequired, onSubmit }: OtpFormProps) {
  const [otp, setOtp] = useState('')
  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page again. Enter in the
    // field also arrives here, unless the button is disabled.
    event.preventDefault()
    // The code is passed on as typed; only the check for a blank field trims it.
    onSubmit(otp)
  }
  return (
    <form noValidate onSubmit={submit} className="flex flex-wrap gap-2">
      <Input
        data-keeps-scan
        aria-label={label}
        placeholder={label}
        dir="ltr"
        inputMode="numeric"
        autoComplete="off"
        className="max-w-48"
        value={otp}
        onChange={event => setOtp(event.target.value)}
      />
      <Button type="submit" look="primary" disabled={isBusy || (isRequired && !otp.trim())}>
        {button}
      </Button>
    </form>
  )
}

/*
 * Collects the details of the first administrator and hands them to the caller. The inputs are
 * generated from a table, and their values live together in one form object. Submitting compares
 * the two passwords here first; errors from the caller and the local mismatch share the same
 * places on screen.
 */
import { type ComponentType, type FormEvent, useState } from 'react'
import type { BootstrapInput } from '#contract/access.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { Input, type InputProps } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { PasswordInput } from '#renderer/ui/password-input.tsx'
import { AuthErrorAlert } from './auth-error-alert.tsx'
import { auth } from './auth-labels.ts'
import { AuthPanel } from './auth-panel.tsx'

interface BootstrapPageProps {
  readonly error: DomainErrorPayload | undefined
  readonly isSubmitting: boolean
  /**
   * The returned promise is ignored here; progress and failure come back through "isSubmitting"
   * and "error".
   */
  readonly onSubmit: (form: BootstrapInput) => Promise<unknown>
}

/**
 * The name does several jobs: key of the form value, key of the label in "auth", and the value an
 * error's "field" is matched against. Renaming one means renaming all.
 */
interface FormField {
  readonly name: keyof BootstrapInput
  readonly Control: ComponentType<InputProps>
  readonly autoComplete: string
  readonly hint?: 'usernameHint' | 'passwordHint'
}

/**
 * The order here is the order on screen, read in pairs once there are two columns.
 */
const FIELDS: readonly FormField[] = [
  { name: 'username', Control: Input, autoComplete: 'username', hint: 'usernameHint' },
  { name: 'displayName', Control: Input, autoComplete: 'name' },
  { name: 'password', Control: PasswordInput, autoComplete: 'new-password', hint: 'passwordHint' },
  { name: 'confirmPassword', Control: PasswordInput, autoComplete: 'new-password' },
]
const EMPTY: BootstrapInput = { username: '', displayName: '', password: '', confirmPassword: '' }

/** Creates the first administrator. */
export function BootstrapPage({ error, isSubmitting, onSubmit }: BootstrapPageProps) {
  const t = useT()
  const [form, setForm] = useState(EMPTY)
  const [mismatch, setMismatch] = useState<DomainErrorPayload>()
  // The local mismatch wins over an error from the caller, as it concerns the latest attempt.
  const shown = mismatch ?? error

  // Without preventDefault the browser would submit the form itself and reload the page.
  const submit = (event: FormEvent) => {
    event.preventDefault()
    // The comparison is exact, so "Secret12" and "secret12" differ and nothing is sent. Two empty
    // passwords are equal, and as the form is marked noValidate, the browser does not stop an
    // empty form from reaching onSubmit.
    if (form.password === form.confirmPassword) void onSubmit(form)
    else
      setMismatch({
        code: 'VALIDATION_FAILED',
        message: t(auth.passwordsMismatch),
        field: 'confirmPassword',
      })
  }
  // An error is shown in the alert and, if it names a field, beside that input too: a mismatch
  // appears at "confirmPassword".
  return (
    <AuthPanel
      eyebrow={t(auth.firstRunSetup)}
      title={t(auth.createAdministrator)}
      description={t(auth.bootstrapDescription)}
    >
      <AuthErrorAlert error={shown} />
      <form noValidate onSubmit={submit} className="grid gap-4 sm:grid-cols-2">
        {FIELDS.map(({ name, Control, autoComplete, hint }) => (
          <Field
            key={name}
            label={t(auth[name])}
            isRequired
            hint={hint && t(auth[hint])}
            error={shown?.field === name ? shown.message : undefined}
          >
            {control => (
              <Control
                {...control}
                autoFocus={name === 'username'}
                autoComplete={autoComplete}
                value={form[name]}
                onChange={event => {
                  // Copies the other values and replaces the one named by this input; leaving out
                  // the copy would empty the rest of the form.
                  setForm({ ...form, [name]: event.target.value })
                  // Typing in any field withdraws the mismatch, which may no longer hold; it is
                  // checked again on the next submit.
                  setMismatch(undefined)
                }}
              />
            )}
          </Field>
        ))}
        <Button
          type="submit"
          look="primary"
          size="large"
          className="mt-1 sm:col-span-2"
          disabled={isSubmitting}
        >
          {t(isSubmitting ? auth.creatingAdministrator : auth.createAdministratorButton)}
        </Button>
        <p className="text-center text-small text-quiet sm:col-span-2">{t(auth.bootstrapOnce)}</p>
      </form>
    </AuthPanel>
  )
}

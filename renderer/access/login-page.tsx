/*
 * Renders the sign-in form and hands the typed username and password to `onSubmit`. The text of
 * both fields lives in local state, while the failure and the busy flag come in as props, so the
 * caller owns the request and its outcome. Before display the failure's message is either kept or
 * replaced by the text for its code, and that one result feeds both the alert and the password
 * field.
 */
import { type FormEvent, type ReactNode, useState } from 'react'
import { formatAuthErrorLocalized } from '#bridge/boundary-errors.ts'
import type { LoginInput } from '#contract/access.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { PasswordInput } from '#renderer/ui/password-input.tsx'
import { AuthErrorAlert } from './auth-error-alert.tsx'
import { auth } from './auth-labels.ts'
import { AuthPanel } from './auth-panel.tsx'

interface LoginPageProps {
  readonly error: DomainErrorPayload | undefined
  readonly isSubmitting: boolean
  /**
   * The result is ignored here, so a failed sign-in has to come back through `error`.
   */
  readonly onSubmit: (form: LoginInput) => Promise<unknown>
  /** What is wrong with the shop's data, and the way on. */
  readonly notice?: ReactNode
}

export function LoginPage({ error, isSubmitting, onSubmit, notice }: LoginPageProps) {
  const t = useT()
  const direction = useDirection()
  const [username, setUsername] = useState('')
  const [password, setPassword] = useState('')
  // a full disk and a lost connection are named as well; the others get their code's text
  const keepsMessage = error?.field || error?.code === 'DATABASE_UNAVAILABLE'
  // Stays undefined without an error. A failure whose `field` is 'password' keeps its own message,
  // which then appears in the alert and again under the password input.
  const shown = error && {
    ...error,
    message: keepsMessage ? error.message : formatAuthErrorLocalized(error.code, direction),
  }
  const submit = (event: FormEvent) => {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault()
    // Values go out as typed, neither trimmed nor checked, and `noValidate` below turns off the
    // browser's own checks.
    void onSubmit({ username, password })
  }
  return (
    <AuthPanel
      eyebrow={t(auth.operatorSignIn)}
      title={t(auth.signIn)}
      description={t(auth.signInDescription)}
    >
      {notice}
      <AuthErrorAlert error={shown} />
      <form noValidate onSubmit={submit} className="flex flex-col gap-4">
        <Field label={t(auth.username)} isRequired hint={t(auth.credentialsLocal)}>
          {control => (
            <Input
              {...control}
              autoFocus
              autoComplete="username"
              value={username}
              onChange={event => setUsername(event.target.value)}
            />
          )}
        </Field>
        <Field
          label={t(auth.password)}
          isRequired
          error={shown?.field === 'password' ? shown.message : undefined}
        >
          {control => (
            <PasswordInput
              {...control}
              autoComplete="current-password"
              value={password}
              onChange={event => setPassword(event.target.value)}
            />
          )}
        </Field>
        <Button type="submit" look="primary" size="large" className="mt-1 w-full" disabled={isSubmitting}>
          {t(isSubmitting ? auth.signingIn : auth.signIn)}
        </Button>
        {!notice && <p className="text-center text-small text-quiet">{t(auth.databaseReady)}</p>}
      </form>
    </AuthPanel>
  )
}

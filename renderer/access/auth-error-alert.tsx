/*
 * Shows an error's message in an alert, and renders nothing while there is no error.
 */
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { Alert } from '#renderer/ui/alert.tsx'

interface AuthErrorAlertProps {
  readonly error: Pick<DomainErrorPayload, 'message'> | undefined
}

export const AuthErrorAlert = ({ error }: AuthErrorAlertProps) =>
  error && <Alert title="Unable to continue">{error.message}</Alert>

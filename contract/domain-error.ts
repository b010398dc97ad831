import type { Label } from '#common/label.ts'
import type { AuthErrorCode, DomainErrorPayload, ErrorField } from './error-payload.ts'
import { authErrors } from './messages/auth-errors.ts'
import { type Detail, labelOf, type Message, textOf } from './messages/message.ts'

interface About {
  /** Takes the place of `{detail}` in the message. */
  readonly detail?: Detail
  readonly field?: ErrorField
  readonly isRecorded?: boolean
}

/** A refusal that a service decides itself. Anything else that is thrown is a bug or a system failure. */
export class AuthDomainError extends Error implements DomainErrorPayload {
  override readonly name = 'AuthDomainError'
  readonly code: AuthErrorCode
  readonly label: Label
  readonly field: ErrorField | undefined
  isRecorded: boolean | undefined

  constructor(
    code: AuthErrorCode,
    message: Message = authErrors[code],
    { detail, field, isRecorded }: About = {},
  ) {
    super(textOf(message, detail))
    this.code = code
    this.label = labelOf(message, detail)
    this.field = field
    this.isRecorded = isRecorded
  }
}

/** The compiler asks for the detail of a message that has a place for one. */
type AboutOf<Said extends Message> = Said['en'] extends `${string}{detail}${string}`
  ? [about: About & { readonly detail: Detail }]
  : [about?: About]

/** The request breaks a business rule. */
export const refusal = <const Said extends Message>(
  message: Said,
  ...[about]: AboutOf<Said>
): AuthDomainError => new AuthDomainError('VALIDATION_FAILED', message, about)

/** The request names a record that doesn't exist. */
export const notFound = <const Said extends Message>(
  message?: Said,
  ...[about]: AboutOf<Said>
): AuthDomainError => new AuthDomainError('AUTH_NOT_FOUND', message, about)

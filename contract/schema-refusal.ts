import type { z } from 'zod'
import { type DomainErrorPayload, type ErrorField, FORM_FIELDS } from './error-payload.ts'
import { authErrors } from './messages/auth-errors.ts'
import { schemaLabel } from './messages/schema-texts.ts'

/** The payload of a value that breaks its schema: the first rule that it breaks. */
export function schemaRefusal({ issues: [issue] }: z.ZodError): DomainErrorPayload {
  const message = issue?.message ?? authErrors.VALIDATION_FAILED.en
  const field = issue?.path[0]
  return {
    code: 'VALIDATION_FAILED',
    message,
    field: FORM_FIELDS.has(field) ? (field as ErrorField) : undefined,
    label: issue ? schemaLabel(message) : authErrors.VALIDATION_FAILED,
  }
}

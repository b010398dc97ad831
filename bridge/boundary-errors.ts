import './without-eval.ts'
import { z } from 'zod'
import { authErrors } from '#contract/auth-errors.ts'
import {
  type AuthErrorCode,
  type DomainErrorPayload,
  domainErrorPayloadSchema,
} from '#contract/error-payload.ts'
import { webFailures } from '#contract/web-failures.ts'
import { batchDateErrorAr } from './batch-date-errors.ts'

export { batchDateErrorAr }

export type Direction = 'ltr' | 'rtl'

const FORM_FIELDS: ReadonlySet<unknown> = new Set(['username', 'displayName', 'password', 'confirmPassword'])
/** What a host puts before the text of a failed request. */
const PREFIX = /^(?:Error invoking remote method (?:'[^']*'|"[^"]*"):\s*)?(?:Error:\s*)?/
const issueSchema = z.object({
  code: z.string(),
  path: z.array(z.unknown()),
  message: z.string().regex(/\S/),
})

/** Turns whatever a failed request raised into what the screen shows. */
export function toAuthError(failure: unknown, direction: Direction = 'ltr'): DomainErrorPayload {
  const payload = readBoundaryError(failure)
  if (payload) {
    const { code, message, field } = payload
    return {
      code,
      message: (direction === 'rtl' && batchDateErrorAr(message)) || message,
      field: FORM_FIELDS.has(field) ? field : undefined,
    }
  }
  const text = textOf(failure)
  const known = Object.values(webFailures).find(({ ar }) => ar === text)
  const code = known?.code ?? 'DATABASE_UNAVAILABLE'
  return { code, message: inLanguageOf(direction, known ?? authErrors[code]) }
}

export const formatAuthErrorLocalized = (code: AuthErrorCode, direction: Direction = 'ltr'): string =>
  inLanguageOf(direction, authErrors[code])
export const formatAuthError = formatAuthErrorLocalized

/** The payload that a failure carries, in whichever of its forms it arrives. */
export function readBoundaryError(failure: unknown): DomainErrorPayload | undefined {
  if (typeof failure !== 'object' || failure === null) return undefined
  return (
    payloadOf(failure) ??
    validationPayload('issues' in failure && failure.issues) ??
    readText(textOf(failure))
  )
}

/** The first issue of a schema's refusal. */
export function validationPayload(issues: unknown): DomainErrorPayload | undefined {
  const first = issueSchema.safeParse(Array.isArray(issues) ? issues[0] : undefined)
  return first.success ? { code: 'VALIDATION_FAILED', message: first.data.message } : undefined
}

function readText(text: string | undefined): DomainErrorPayload | undefined {
  if (text === undefined) return undefined
  try {
    const value: unknown = JSON.parse(text.replace(PREFIX, '').trim())
    return payloadOf(value) ?? validationPayload(value)
  } catch {
    return undefined // not a payload's text
  }
}

const payloadOf = (value: unknown): DomainErrorPayload | undefined =>
  domainErrorPayloadSchema.safeParse(value).data

const textOf = (failure: unknown): string | undefined =>
  typeof failure === 'object' &&
  failure !== null &&
  'message' in failure &&
  typeof failure.message === 'string'
    ? failure.message
    : undefined

const inLanguageOf = (direction: Direction, label: { readonly en: string; readonly ar: string }): string =>
  direction === 'rtl' ? label.ar : label.en

import { type Direction, shellLabel } from '#common/label.ts'
import {
  type AuthErrorCode,
  type DomainErrorPayload,
  FORM_FIELDS,
  readDomainErrorPayload,
} from '#contract/error-payload.ts'
import { authErrors } from '#contract/messages/auth-errors.ts'
import { schemaLabel } from '#contract/messages/schema-texts.ts'
import { webFailures } from '#contract/messages/web-failures.ts'

/** The prefix that a host adds to the message of a failed request. */
const PREFIX = /^(?:Error invoking remote method (?:'[^']*'|"[^"]*"):\s*)?(?:Error:\s*)?/

/** Converts any failure of a request to the error payload that the screen shows. */
export function toAuthError(failure: unknown, direction: Direction = 'ltr'): DomainErrorPayload {
  const payload = readBoundaryError(failure)
  if (payload) {
    const { code, message, field, label = schemaLabel(message), isRecorded } = payload
    return {
      code,
      message: shellLabel(label, direction),
      field: FORM_FIELDS.has(field) ? field : undefined,
      isRecorded,
    }
  }
  const known = webFailureOf(textOf(failure))
  const code = known?.code ?? 'DATABASE_UNAVAILABLE'
  return { code, message: shellLabel(known ?? authErrors[code], direction) }
}

/** As the message of `toAuthError`, but a failure of the page's own code keeps its text. */
export function failureMessage(failure: unknown, direction: Direction): string {
  const text = textOf(failure)
  const isKnown = readBoundaryError(failure) ?? webFailureOf(text)
  return isKnown ? toAuthError(failure, direction).message : (text ?? String(failure))
}

const webFailureOf = (text: string | undefined) => Object.values(webFailures).find(({ ar }) => ar === text)

export const formatAuthErrorLocalized = (code: AuthErrorCode, direction: Direction = 'ltr'): string =>
  shellLabel(authErrors[code], direction)

/** The payload that a failure carries, in whichever of its forms it arrives. */
function readBoundaryError(failure: unknown): DomainErrorPayload | undefined {
  if (typeof failure !== 'object' || failure === null) return undefined
  return (
    readDomainErrorPayload(failure) ??
    validationPayload('issues' in failure && failure.issues) ??
    readText(textOf(failure))
  )
}

/** The first issue of a schema's refusal. */
function validationPayload(issues: unknown): DomainErrorPayload | undefined {
  const issue: unknown = Array.isArray(issues) ? issues[0] : undefined
  const isIssue = typeof issue === 'object' && issue !== null && 'code' in issue && 'path' in issue
  const message = isIssue ? textOf(issue) : undefined
  return message?.trim() ? { code: 'VALIDATION_FAILED', message } : undefined
}

function readText(text: string | undefined): DomainErrorPayload | undefined {
  if (text === undefined) return undefined
  try {
    const value: unknown = JSON.parse(text.replace(PREFIX, '').trim())
    return readDomainErrorPayload(value) ?? validationPayload(value)
  } catch {
    return undefined // not a payload's text
  }
}

const textOf = (failure: unknown): string | undefined =>
  typeof failure === 'object' &&
  failure !== null &&
  'message' in failure &&
  typeof failure.message === 'string'
    ? failure.message
    : undefined

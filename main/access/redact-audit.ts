const REDACTED_VALUE = '[redacted]'

const SENSITIVE_KEY_PATTERN =
  /password|token|salt|secret|hash|refresh|lockout|lockeduntil|failedlogin|imagedata|imagemimetype/i

type AuditedObject = Record<string, unknown>

/** Parses a stored JSON object; null for anything else, so that one bad record can't fail the whole list. */
export function parseObject(text: string | null): AuditedObject | null {
  if (!text) return null
  try {
    const value: unknown = JSON.parse(text)
    return isObject(value) && !Array.isArray(value) ? value : null
  } catch {
    return null
  }
}

/** Hides what is stored under a sensitive key, at any depth. */
export function redactAuditValue<Value>(value: Value): Value
export function redactAuditValue(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(redactAuditValue)
  if (!isObject(value)) return value
  const fields = Object.entries(value).map(([key, field]) => [
    key,
    SENSITIVE_KEY_PATTERN.test(key) ? REDACTED_VALUE : redactAuditValue(field),
  ])
  return Object.fromEntries(fields)
}

const isObject = (value: unknown): value is AuditedObject => typeof value === 'object' && value !== null

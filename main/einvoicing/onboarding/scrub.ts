/** Whole field names, in lower case: "tokenSha256" and "otpMasked" are no secrets. */
const SECRET_KEYS: ReadonlySet<string> = new Set([
  'privatekey',
  'secret',
  'compliancesecret',
  'productionsecret',
  'binarysecuritytoken',
  'token',
  'otp',
  'password',
  'key',
])

const DEEPEST = 6
const MAX_TEXT_LENGTH = 600
const MAX_LIST_LENGTH = 50

/** A copy fit for the journal: without secrets, and of bounded size. */
export function scrub(value: unknown, depth = 0): unknown {
  if (depth > DEEPEST) return '[…]'
  if (typeof value === 'string')
    return value.length > MAX_TEXT_LENGTH ? `${value.slice(0, MAX_TEXT_LENGTH)}…` : value
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.slice(0, MAX_LIST_LENGTH).map(item => scrub(item, depth + 1))
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => [
      name,
      SECRET_KEYS.has(name.toLowerCase()) ? '[hidden]' : scrub(field, depth + 1),
    ]),
  )
}

/** Enough for the owner to tell two codes apart, and to see a digit too few. */
export const maskOtp = (otp: string): string =>
  otp ? `${'•'.repeat(otp.length - 1)}${otp.at(-1)} (${otp.length} خانات)` : '(empty)'

// no zod here: the page loads this file before the rest of the contract
import type { Label } from '#common/label.ts'

const AUTH_ERROR_CODES = [
  'AUTH_INVALID_CREDENTIALS',
  'AUTH_LOCKED',
  'AUTH_DISABLED',
  'AUTH_SESSION_EXPIRED',
  'AUTH_FORBIDDEN',
  'AUTH_BOOTSTRAP_CLOSED',
  'AUTH_SAFE_STORAGE_UNAVAILABLE',
  'VALIDATION_FAILED',
  'DATABASE_UNAVAILABLE',
  'AUTH_LAST_ADMIN',
  'AUTH_ROLE_PROTECTED',
  'AUTH_NOT_FOUND',
] as const
export type AuthErrorCode = (typeof AUTH_ERROR_CODES)[number]

/** The form fields that a refusal can point at. */
const ERROR_FIELDS = [
  'username',
  'displayName',
  'password',
  'confirmPassword',
  'sku',
  'name',
  'symbol',
  'barcodes',
  'parentId',
  'maxStock',
  'priceLevels',
  'lastInvoiceNumber',
] as const
export type ErrorField = (typeof ERROR_FIELDS)[number]

/** Those that a refusal by a schema points at, and that the screens' forms mark. */
export const FORM_FIELDS: ReadonlySet<unknown> = new Set<ErrorField>([
  'username',
  'displayName',
  'password',
  'confirmPassword',
  'lastInvoiceNumber',
])

export interface DomainErrorPayload {
  readonly code: AuthErrorCode
  readonly message: string
  readonly field?: ErrorField
  /** The message in both languages, for the screens. */
  readonly label?: Label
  /** Only said of a request key: it has recorded other content (true), or nothing (false). */
  readonly isRecorded?: boolean
}

/** Serialises an error payload for the boundary: its members in this order, without white space. */
export const wireFormOf = ({ code, message, field, label, isRecorded }: DomainErrorPayload): string =>
  JSON.stringify({ code, message, field, label, isRecorded })

/** Extracts the serialised payload from the end of an error message. */
export const wireFormIn = (text: string): string | undefined =>
  text.includes('{') && text.endsWith('}') ? text.slice(text.indexOf('{')) : undefined

/** Validates an unknown value as an error payload; undefined if any part is wrong. */
export function readDomainErrorPayload(value: unknown): DomainErrorPayload | undefined {
  if (typeof value !== 'object' || value === null) return undefined
  const { code, message, field, label, isRecorded } = value as Partial<
    Record<keyof DomainErrorPayload, unknown>
  >
  if (!isOneOf(AUTH_ERROR_CODES, code) || typeof message !== 'string' || !message) return undefined
  if (field !== undefined && !isOneOf(ERROR_FIELDS, field)) return undefined
  return {
    code,
    message,
    field,
    ...(isLabel(label) && { label }),
    ...(typeof isRecorded === 'boolean' && { isRecorded }),
  }
}

const isLabel = (value: unknown): value is Label =>
  typeof value === 'object' &&
  value !== null &&
  'en' in value &&
  typeof value.en === 'string' &&
  'ar' in value &&
  typeof value.ar === 'string'

const isOneOf = <Member extends string>(members: readonly Member[], value: unknown): value is Member =>
  (members as readonly unknown[]).includes(value)

import { z } from 'zod'

export const authErrorCodeSchema = z.enum([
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
])
export type AuthErrorCode = z.infer<typeof authErrorCodeSchema>

/** The form fields that a refusal can point at. */
export const errorFieldSchema = z.enum([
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
])
export type ErrorField = z.infer<typeof errorFieldSchema>

export const domainErrorPayloadSchema = z.object({
  code: authErrorCodeSchema,
  message: z.string().min(1),
  field: errorFieldSchema.optional(),
})
export type DomainErrorPayload = z.infer<typeof domainErrorPayloadSchema>

/** The text that carries a payload across the boundary: code, message, field, without white space. */
export const wireFormOf = ({ code, message, field }: DomainErrorPayload): string =>
  JSON.stringify({ code, message, field })

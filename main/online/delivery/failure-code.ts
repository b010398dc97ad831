import { AuthDomainError } from '#contract/domain-error.ts'
import { PlatformUserDisabled } from '#main/sales/index.ts'

const CODE = /^[A-Z][A-Z0-9_]+(?=$|: )/

/** The code that a failure's text is or begins with. */
export const codeOf = (failure: unknown): string | undefined =>
  failure instanceof Error ? CODE.exec(failure.message)?.[0] : undefined

/** The platform has understood what was asked, and won't do it. */
export const isRefusal = (failure: unknown): boolean =>
  /^DELIVERY_HTTP_4(?!08|29)/.test(codeOf(failure) ?? '')

/** Why an order could not be sold. */
export const saleError = (failure: unknown): string =>
  failure instanceof PlatformUserDisabled ? 'PLATFORM_USER_DISABLED' : (codeOf(failure) ?? 'SALE_REFUSED')

/** What may be stored and shown of a failure: any other text could hold what nobody may see. */
export const safeError = (failure: unknown): string =>
  codeOf(failure) ?? (failure instanceof AuthDomainError ? saleError(failure) : 'DELIVERY_CONNECTION_FAILED')

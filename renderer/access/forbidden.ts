import { type Direction, formatAuthErrorLocalized } from '#bridge/boundary-errors.ts'
import { wireFormOf } from '#contract/error-payload.ts'

/** A refusal before anything is sent, in the form of the service's own, so that it is shown alike. */
export const forbidden = (direction: Direction): Error =>
  new Error(
    wireFormOf({ code: 'AUTH_FORBIDDEN', message: formatAuthErrorLocalized('AUTH_FORBIDDEN', direction) }),
  )

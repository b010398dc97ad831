import { fromCents } from '#common/decimal.ts'

/** A figure that a shift or a session only has once it is closed, in riyals. */
export const closingAmount = (cents: number | null): number | null =>
  cents === null ? null : fromCents(cents)

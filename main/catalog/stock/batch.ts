export type BatchCondition = 'good' | 'damaged' | 'expired'

interface Dated {
  readonly expiresAt: string | null
}

/** An expiry that is just now isn't past yet. */
export const isPastExpiry = ({ expiresAt }: Dated, now: string): boolean =>
  expiresAt !== null && expiresAt < now

/** First expired, first out; undated goods last, and of equal ones those that came first. */
export const fefoOrder = <Batch extends Dated & { readonly receivedAt: string }>(
  batches: readonly Batch[],
): Batch[] =>
  batches.toSorted(
    (a, b) =>
      Number(a.expiresAt === null) - Number(b.expiresAt === null) ||
      compare(a.expiresAt ?? '', b.expiresAt ?? '') ||
      compare(a.receivedAt, b.receivedAt),
  )

// stored times are written alike, so their texts compare as times
const compare = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0)

export type BatchCondition = 'good' | 'damaged' | 'expired'

interface Dated {
  readonly expiresAt: string | null
}

/** A batch that expires exactly now has not expired yet. */
export const isPastExpiry = ({ expiresAt }: Dated, now: string): boolean =>
  expiresAt !== null && expiresAt < now

/** First expired, first out; undated batches last, ties by time of receipt. */
export const fefoOrder = <Batch extends Dated & { readonly receivedAt: string }>(
  batches: readonly Batch[],
): Batch[] =>
  batches.toSorted(
    (a, b) =>
      Number(a.expiresAt === null) - Number(b.expiresAt === null) ||
      compare(a.expiresAt ?? '', b.expiresAt ?? '') ||
      compare(a.receivedAt, b.receivedAt),
  )

// stored times share one ISO format, so they compare as strings
const compare = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0)

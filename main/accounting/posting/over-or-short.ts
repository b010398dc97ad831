import { sumOf } from '#common/sum-of.ts'
import type { uncountedCash } from '../tables.ts'

export interface UncountedCash
  extends Pick<typeof uncountedCash.$inferSelect, 'documentId' | 'kind' | 'amountCents'> {
  /** Another shift was open too, and its difference isn't posted yet. */
  readonly isShared: boolean
}

/** It passes through the drawer in use. Other cash may have come from the safe, a pocket or another till. */
const OVER_THE_COUNTER: ReadonlySet<UncountedCash['kind']> = new Set(['return', 'debit', 'customer_payment'])
/** All of such a kind lies in one place: the drawer, or a till or cash box without a shift. */
const IN_ONE_PLACE: ReadonlySet<UncountedCash['kind']> = new Set(['sale', 'cash_tx'])
/** They make 1024 combinations. */
const MAX_TRIED = 10

interface Explanation {
  /** The part of the counted difference that is left: what the drawer is over, or short if negative. */
  readonly cents: number
  readonly explainedBy: readonly (readonly UncountedCash[])[]
}

/**
 * Takes the cash that was in the drawer out of its counted difference. Where it may have been elsewhere, the count
 * decides: it was in the drawer if that leaves the smallest difference.
 */
export function overOrShort(differenceCents: number, uncounted: readonly UncountedCash[]): Explanation {
  const isKnown = ({ kind, isShared }: UncountedCash) => OVER_THE_COUNTER.has(kind) && !isShared
  const known = uncounted.filter(isKnown)
  const possible = Map.groupBy(
    uncounted.filter(cash => !isKnown(cash)),
    ({ kind, documentId }) => (IN_ONE_PLACE.has(kind) ? kind : documentId),
  )
  const largest = [...possible.values()]
    .sort((one, other) => Math.abs(amountOf(other)) - Math.abs(amountOf(one)))
    .slice(0, MAX_TRIED)
  const explanations = [withCash({ cents: differenceCents, explainedBy: [] }, known)]
  for (const cash of largest)
    explanations.push(...explanations.map(explanation => withCash(explanation, cash)))
  return explanations.reduce((best, next) => (Math.abs(next.cents) < Math.abs(best.cents) ? next : best))
}

const amountOf = (cash: readonly UncountedCash[]): number => sumOf(cash, ({ amountCents }) => amountCents)

const withCash = ({ cents, explainedBy }: Explanation, cash: readonly UncountedCash[]): Explanation => ({
  cents: cents - amountOf(cash),
  explainedBy: [...explainedBy, cash],
})

import { createHash } from 'node:crypto'
import { setImmediate } from 'node:timers/promises'
import { eq } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { PurchaseKind } from '#contract/supplier-accounts.ts'
import { jsonInPieces, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { purchases } from '../tables.ts'

/** What a document keeps of its request, to know it when it is sent again. */
export interface RequestIdentity {
  readonly requestKey: string | null
  readonly requestHash: string
}

export const identityOf = async (request: { readonly requestKey?: string }): Promise<RequestIdentity> => ({
  requestKey: request.requestKey ?? null,
  requestHash: await requestFingerprint(request),
})

/** The SHA-256 of a request without its key, whatever the order of its fields. Stored, so its form must not change. */
export async function requestFingerprint(request: object): Promise<string> {
  const sha256 = createHash('sha256')
  let count = 0
  for (const piece of jsonInPieces(canonical(request))) {
    // ten files make 70 MB of text
    if (count++ > 0) await setImmediate()
    sha256.update(piece)
  }
  return sha256.digest('hex')
}

const alphabetical = new Intl.Collator('en').compare

function canonical(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(canonical)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value)
      .filter(([key]) => key !== 'requestKey')
      .sort(([a], [b]) => alphabetical(a, b))
      .map(([key, field]) => [key, canonical(field)]),
  )
}

const KEY_REUSED = {
  purchase: procurementMessages.purchaseKeyReused,
  return: procurementMessages.returnKeyReused,
}

const selectByKey = prepared((db, requestKey: Slot<string>) =>
  db
    .select({ id: purchases.id, requestHash: purchases.requestHash })
    .from(purchases)
    .where(eq(purchases.requestKey, requestKey)),
)

/** The id of the document that this very request has written before. Refuses a key that another request used. */
export function replayedDocumentId(
  db: Reader,
  kind: PurchaseKind,
  { requestKey, requestHash }: RequestIdentity,
): string | undefined {
  const stored = requestKey === null ? undefined : selectByKey.get(db, requestKey)
  if (stored && stored.requestHash !== requestHash) throw refusal(KEY_REUSED[kind], { isRecorded: true })
  return stored?.id
}

/*
 * Sends the shop's menu to the ordering platform, one batch after the other, and adds up the
 * picture warnings from the answers. The next batch is built only once the previous one has been
 * answered, so no more than about one batch of pictures is in memory.
 */
import { z } from 'zod'
import type { MenuPublication } from '#contract/online.ts'
import { type Db, exchange, type ReceivedAnswer } from '#main/runtime/index.ts'
import { refusalIn, siteRefusal } from '../site-refusal.ts'
import { menuBatches } from './menu-batches.ts'
import { readMenu } from './read-menu.ts'

const TIMEOUT_MS = 120_000
const MAX_ANSWER_LENGTH = 1_000_000

const answerSchema = z.object({ image_warnings: z.array(z.unknown()) })

/** Each batch goes to the first of the servers that answers. A failure leaves the earlier ones published. */
export async function publishMenu(
  db: Db,
  servers: readonly string[],
  token: string,
): Promise<MenuPublication> {
  const { categories, products } = await readMenu(db)
  let warnings = 0
  for await (const batch of menuBatches(db, products)) {
    // Joined by hand from bytes, so the pictures never have to form one huge string. Each batch
    // repeats the full list of categories.
    const body = [
      Buffer.from(`{"categories":${JSON.stringify(categories)},"products":[`),
      ...batch.flatMap((json, index) => (index === 0 ? json : [Buffer.from(','), ...json])),
      Buffer.from(']}'),
    ]
    const answer = await sendBatch(servers, token, body)
    // An answer in another shape counts as no warnings, since the batch itself was accepted.
    warnings += answerSchema.safeParse(answer.json).data?.image_warnings.length ?? 0
  }
  return { products: products.length, categories: categories.length, warnings }
}

async function sendBatch(
  servers: readonly string[],
  token: string,
  body: readonly Uint8Array[],
): Promise<ReceivedAnswer> {
  for (const server of servers) {
    // A failed exchange becomes undefined, which moves the loop on to the next server.
    const answer = await exchange(`${server}/api/menu/sync`, {
      method: 'POST',
      headers: { 'x-pos-token': token },
      bodyInPieces: body,
      timeoutMs: TIMEOUT_MS,
      longestAnswer: MAX_ANSWER_LENGTH,
    }).catch(() => undefined)
    if (answer?.status === 401) throw siteRefusal('NOT_CONNECTED')
    if (answer && !answer.ok) throw refusalIn(answer)
    if (answer) return answer
  }
  // Also reached when the list of servers is empty.
  throw siteRefusal('PLATFORM_UNREACHABLE')
}

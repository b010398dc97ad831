import { sql } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import { isDamage, mustExist, openFinished, preparedSql, type Reader } from '#main/runtime/index.ts'
import { type GivenNumbers, givenNumbers } from '#main/settings/index.ts'

/** What a restore compares. */
export interface ShopState extends GivenNumbers {
  /** The same in every copy of one shop's database, and in no other. */
  readonly origin: string
}

// each database gave its first migration an id of its own
const selectOrigin = preparedSql(
  () => sql<{ id: string }>`SELECT "id" FROM "_schema_migrations" ORDER BY "migration_name" LIMIT 1`,
)

export const shopStateOf = (db: Reader): ShopState => ({
  origin: mustExist(selectOrigin.get(db)).id,
  ...givenNumbers(db),
})

/** Refuses a damaged database and one of another program, which the next start would fail on. */
export function readBackedUpShop(file: string): ShopState {
  using db = openFinished(file)
  try {
    return shopStateOf(db)
  } catch (failure) {
    throw refusal(isDamage(failure) ? backupMessages.backupDamaged : backupMessages.backupOfAnother)
  }
}

/** A shop knows the numbers given since its backup, unless it is another one or was itself brought back from an older. */
export const knowsNumbersSince = (backup: ShopState, open: ShopState): boolean =>
  open.origin === backup.origin &&
  open.lastInvoice.number >= backup.lastInvoice.number &&
  open.lastPurchase >= backup.lastPurchase

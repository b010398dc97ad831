import { and, eq } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { users } from '#main/access/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'

const selectActiveUser = prepared((db, id: Slot<string>) =>
  db
    .select({ id: users.id })
    .from(users)
    .where(and(eq(users.id, id), eq(users.isActive, true))),
)

/** Also refuses the system user, who has no row that a sale could name. */
export function assertActiveCashier(db: Reader, { id }: AuthenticatedUser): void {
  if (!selectActiveUser.get(db, id)) throw refusal(saleMessages.cashierInvalid, { detail: id })
}

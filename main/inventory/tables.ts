import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { SafeStocktakeSummary } from '#contract/stocktakes.ts'
import { createdAt, recordKeys, updatedAt } from '#main/runtime/index.ts'

export const stocktakeSessions = sqliteTable('StocktakeSession', {
  ...recordKeys(),
  label: text().notNull(),
  status: text().$type<SafeStocktakeSummary['status']>().notNull().default('open'),
  notes: text(),
  /** "system" where no person acted. */
  actorUserId: text(),
  /** The active products that got no line, because the stocktake was full. */
  leftOutCount: integer().notNull().default(0),
  completedAt: text(),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

export const stocktakeLines = sqliteTable('StocktakeLine', {
  ...recordKeys(),
  stocktakeId: text().notNull(),
  productId: text().notNull(),
  /** The balance when the stocktake began. */
  expectedQty: integer().notNull(),
  /** What was typed; null in a line that isn't counted yet, or was confirmed as expected: see `lineCount`. */
  countedQty: integer(),
  /** Stock moves while it is being counted: this is what the count is compared with. Null until then. */
  balanceWhenCounted: integer(),
})

import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { createdAt, recordKeys } from '#main/runtime/index.ts'
import type { BatchCondition } from './batch.ts'
import type { MovementType } from './movement-types.ts'

/** What the shop has of each product; negative when it sold more than it had. */
export const stockBalances = sqliteTable('StockBalance', {
  ...recordKeys(),
  productId: text().notNull(),
  quantityOnHand: integer().notNull().default(0),
})

/** Every change of stock, in the order in which they are valued and posted. */
export const inventoryMovements = sqliteTable('InventoryMovement', {
  ...recordKeys(),
  productId: text().notNull(),
  type: text().$type<MovementType>().notNull(),
  quantityDelta: integer().notNull(),
  unitCostCents: integer(),
  /** The change in stock value; written once, by `syncInventoryCostsTx`. */
  valueCents: integer(),
  purchaseLineId: text(),
  batchId: text(),
  referenceType: text(),
  referenceId: text(),
  /** "system" where no person acted. */
  actorUserId: text(),
  notes: text(),
  condition: text().$type<BatchCondition>(),
  expiresAt: text(),
  createdAt: createdAt(),
})

/** One row per receipt of goods, with the units that are left of it. */
export const productBatches = sqliteTable('ProductBatch', {
  ...recordKeys(),
  productId: text().notNull(),
  quantityOnHand: integer().notNull(),
  unitCostCents: integer(),
  condition: text().$type<BatchCondition>().notNull().default('good'),
  expiresAt: text(),
  producedAt: text(),
  batchNumber: text(),
  receivedAt: createdAt(),
})

/** Quantity and value of each product at moving-average cost, as far as the movements are valued. */
export const productCostStates = sqliteTable('ProductCostState', {
  ...recordKeys(),
  productId: text().notNull(),
  quantity: integer().notNull(),
  valueCents: integer().notNull(),
  /** Units returned while stock was negative; they carry no value. */
  returnedUnits: integer().notNull().default(0),
})

import type { z } from 'zod'
import { fromCents } from '#common/decimal.ts'
import { notFound } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import {
  type SafeSupplierSummary,
  safeSupplierSummarySchema,
  supplierProfileSchema,
} from '#contract/suppliers.ts'
import { findRow, type Reader, type Tx, updateRow, type WholeAnswer } from '#main/runtime/index.ts'
import { suppliers } from '../tables.ts'

export type Supplier = typeof suppliers.$inferSelect

export function existingSupplier(db: Reader, id: string): Supplier {
  const supplier = findRow(db, suppliers, id)
  if (!supplier) throw notFound(procurementMessages.supplierNotFound)
  return supplier
}

/** Raises what the shop owes the supplier, or lowers it where the change is negative. */
export function changeSupplierBalance(tx: Tx, supplierId: string, deltaCents: number): void {
  const balanceCents = existingSupplier(tx, supplierId).balanceCents + deltaCents
  updateRow(tx, suppliers, supplierId, { balanceCents })
}

type OwnFields = Omit<SafeSupplierSummary, 'productIds' | 'attachments' | 'payablesAccount'>

/** The summary without product links and attachments. A purchase keeps its JSON as the supplier's snapshot. */
export function mapSafeSupplier(supplier: Supplier): WholeAnswer<OwnFields> {
  const { id, supplierNumber, name, phone, email, isActive, createdAt } = supplier
  const profile = readStored(supplierProfileSchema, supplier.profileJson)
  return {
    id,
    supplierNumber: supplierNumber || undefined,
    profile,
    name,
    phone,
    email,
    balance: fromCents(supplier.balanceCents),
    isActive,
    createdAt,
  }
}

export const readSupplierSnapshot = (json: string | null): SafeSupplierSummary | null =>
  readStored(safeSupplierSummarySchema, json) ?? null

/** A text that is damaged or breaks today's rules counts as absent: one old row must not fail a whole list. */
function readStored<Value>(schema: z.ZodType<Value>, json: string | null): Value | undefined {
  if (!json) return undefined
  try {
    return schema.safeParse(JSON.parse(json)).data
  } catch (failure) {
    if (failure instanceof SyntaxError) return undefined
    throw failure
  }
}

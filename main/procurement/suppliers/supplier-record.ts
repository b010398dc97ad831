import { z } from 'zod'
import { fromCents } from '#common/decimal.ts'
import { notFound } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import {
  emptySupplierProfile,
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

const anyFieldsSchema = z.record(z.string(), z.unknown())

/** What a purchase says of its supplier where it was made before there was such a field. */
const NOT_STORED: SafeSupplierSummary = {
  id: '',
  name: '',
  phone: null,
  email: null,
  balance: 0,
  isActive: true,
  createdAt: new Date(0).toISOString(),
}

/** The supplier as an old purchase holds it. A field that is missing, or breaks a newer rule, hides no other. */
export function readSupplierSnapshot(json: string | null): SafeSupplierSummary | null {
  const whole = readStored(safeSupplierSummarySchema, json)
  if (whole) return whole // as most are, and a report reads thousands
  const stored = readStored(anyFieldsSchema, json) ?? {}
  const supplier = readFields(safeSupplierSummarySchema.shape, stored, NOT_STORED)
  if (!supplier.id || !supplier.name) return null
  const profile = stored.profile
    ? readFields(supplierProfileSchema.shape, Object(stored.profile), emptySupplierProfile())
    : undefined
  return { ...supplier, profile }
}

function readFields<Fields extends object>(
  schemas: { readonly [Name in keyof Fields]-?: z.ZodType<Fields[Name]> },
  stored: Readonly<Record<string, unknown>>,
  missing: Fields,
): Fields {
  const names = Object.keys(schemas) as (keyof Fields & string)[]
  const read = names.map(name => {
    const { success, data } = schemas[name].safeParse(stored[name])
    return [name, success ? data : missing[name]]
  })
  return Object.fromEntries(read) as Fields // the same names
}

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

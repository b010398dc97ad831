/*
 * Builds the full supplier answer by joining the row's own fields with two queries, one for
 * product links and one for attachments. A caller that already holds the row passes it in, while a
 * caller with only an id goes through a lookup that throws when the supplier is unknown.
 */
import { eq } from 'drizzle-orm'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { attachmentSelect } from '../attachments/stored-attachments.ts'
import { procurementAttachments, productSuppliers } from '../tables.ts'
import { existingSupplier, mapSafeSupplier, type Supplier } from './supplier-record.ts'

/**
 * Sorting by seq gives the product ids a fixed order, which the database would not otherwise
 * promise.
 */
const selectLinks = prepared((db, supplierId: Slot<string>) =>
  db
    .select({ productId: productSuppliers.productId })
    .from(productSuppliers)
    .where(eq(productSuppliers.supplierId, supplierId))
    .orderBy(productSuppliers.seq),
)

const selectAttachments = prepared((db, supplierId: Slot<string>) =>
  db
    .select(attachmentSelect)
    .from(procurementAttachments)
    .where(eq(procurementAttachments.supplierId, supplierId))
    .orderBy(procurementAttachments.seq),
)

/** The summary with the supplier's product links and attachments. */
export const supplierCard = (db: Reader, supplier: Supplier): SafeSupplierSummary => ({
  ...mapSafeSupplier(supplier),
  productIds: selectLinks.all(db, supplier.id).map(link => link.productId),
  attachments: selectAttachments.all(db, supplier.id),
})

export const existingSupplierCard = (db: Reader, id: string): SafeSupplierSummary =>
  supplierCard(db, existingSupplier(db, id))

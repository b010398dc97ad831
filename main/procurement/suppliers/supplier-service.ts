/*
 * Serves the supplier requests: listing, reading, creating, updating, enabling and paying
 * suppliers, plus their history, statement, report and files. Reads go straight to the database
 * handle. Each change runs in one transaction that also writes its audit record, so the data and
 * its trail commit or fail together. Files are prepared before the transaction opens, and changes
 * answer with a card read inside it.
 */
import { randomUUID } from 'node:crypto'
import { and, desc, eq, or, sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'
import type {
  RecordSupplierPaymentInput,
  SupplierPurchaseHistoryQuery,
  SupplierPurchaseHistoryResult,
  SupplierReportSummary,
  SupplierStatementSummary,
} from '#contract/supplier-accounts.ts'
import type {
  CreateSupplierInput,
  SafeSupplierSummary,
  SupplierDetailSummary,
  SupplierListQuery,
  UpdateSupplierInput,
} from '#contract/suppliers.ts'
import { recordChange } from '#main/access/index.ts'
import {
  contains,
  countRows,
  type Db,
  inSlices,
  insertRow,
  keepAnswer,
  nameContains,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { attachmentRecords, MAX_ATTACHMENTS } from '../attachments/attachment-records.ts'
import { readAttachment, storeAttachments } from '../attachments/stored-attachments.ts'
import type { ProcurementLedger } from '../ledger.ts'
import { procurementAttachments, productSuppliers, suppliers } from '../tables.ts'
import { supplierStatement } from './statement.ts'
import { existingSupplierCard, supplierCard } from './supplier-cards.ts'
import { purchaseActivity, purchaseHistory } from './supplier-documents.ts'
import { applySupplierPayment } from './supplier-payments.ts'
import { existingSupplier } from './supplier-record.ts'
import { supplierReport } from './supplier-report.ts'

/** Suppliers and what the shop owes them. A supplier is disabled, never deleted. */
export class SupplierService {
  readonly #db: Db
  /**
   * Supplies the payables account for a supplier's details and posts each payment.
   */
  readonly #ledger: ProcurementLedger

  constructor(db: Db, ledger: ProcurementLedger) {
    this.#db = db
    this.#ledger = ledger
  }

  async list({ search, status }: SupplierListQuery): Promise<SafeSupplierSummary[]> {
    const { isActive, name, phone, email, seq } = suppliers
    // Undefined conditions are dropped, so status "all" without a search filters nothing.
    const isWanted = and(
      status === 'all' ? undefined : eq(isActive, status === 'active'),
      search ? or(nameContains(name, search), contains(phone, search), contains(email, search)) : undefined,
    )
    // Active suppliers come first, then names without regard to ASCII case; seq settles equal
    // names.
    const found = this.#db
      .select()
      .from(suppliers)
      .where(isWanted)
      .orderBy(desc(isActive), sql`${name} COLLATE NOCASE`, seq)
      .all()
    // Cards are built 20 suppliers at a time. The loop awaits between slices, so links and
    // attachments may be read later than the supplier rows above.
    const cards: SafeSupplierSummary[] = []
    // each card brings up to 5,000 product links
    for await (const slice of inSlices(found, 20))
      cards.push(...slice.map(supplier => supplierCard(this.#db, supplier)))
    return cards
  }

  get(id: string): SupplierDetailSummary {
    // The card is read first, so an unknown id throws before the activity query could report zero
    // purchases.
    return {
      ...existingSupplierCard(this.#db, id),
      ...purchaseActivity(this.#db, id),
      payablesAccount: this.#ledger.payablesAccount(this.#db),
    }
  }

  async create(input: CreateSupplierInput, actor: AuthenticatedUser): Promise<SafeSupplierSummary> {
    const { attachments, productIds, ...card } = input
    // Awaited here because the transaction callback below is synchronous and cannot wait for
    // files.
    const files = await attachmentRecords(attachments)
    // random, not ordered by time: the supplier's number is the beginning of the id
    const id = randomUUID()
    // Supplier, links, files and audit record stand or fall together: a product id that does not
    // exist leaves no supplier behind.
    return this.#db.transaction(tx => {
      // The first 12 characters of the id include its first hyphen, so an id starting
      // 3f2a9c1e-7b4d gives SUP-3F2A9C1E-7B4.
      insertRow(tx, suppliers, {
        id,
        supplierNumber: `SUP-${id.slice(0, 12).toUpperCase()}`,
        ...cardData(card),
      })
      if (productIds) replaceLinks(tx, id, productIds)
      storeAttachments(tx, { supplierId: id }, files)
      return recordSupplierChange(tx, id, actor, 'create', { name: input.name })
    })
  }

  /** Phone and e-mail are replaced every time; an absent profile or product list stays; files are only added. */
  async update(input: UpdateSupplierInput, actor: AuthenticatedUser): Promise<SafeSupplierSummary> {
    // The id, files and product list are taken out because what remains is written to the
    // supplier's row.
    const { supplierId, attachments, productIds, ...card } = input
    const files = await attachmentRecords(attachments)
    return this.#db.transaction(tx => {
      // Refuses an unknown id before anything is counted or written.
      existingSupplier(tx, supplierId)
      const storedFiles = countRows(
        tx,
        procurementAttachments,
        eq(procurementAttachments.supplierId, supplierId),
      )
      // Stored and new files count together, since an update only adds. A supplier exactly at the
      // limit can still be updated without new files.
      if (storedFiles + files.length > MAX_ATTACHMENTS)
        throw refusal(procurementMessages.supplierAttachmentsFull)
      updateRow(tx, suppliers, supplierId, cardData(card))
      // An empty list is truthy and clears the links; only an absent one leaves them alone.
      if (productIds) replaceLinks(tx, supplierId, productIds)
      storeAttachments(tx, { supplierId }, files)
      return recordSupplierChange(tx, supplierId, actor, 'update', { name: input.name })
    })
  }

  setActive(id: string, isActive: boolean, actor: AuthenticatedUser): SafeSupplierSummary {
    return this.#db.transaction(tx => {
      const supplier = existingSupplier(tx, id)
      // Asking for the state the supplier already has writes nothing, so disabling twice leaves
      // one audit record.
      if (supplier.isActive === isActive) return supplierCard(tx, supplier)
      updateRow(tx, suppliers, id, { isActive })
      return recordSupplierChange(tx, id, actor, isActive ? 'enable' : 'disable')
    })
  }

  recordPayment(input: RecordSupplierPaymentInput, actor: AuthenticatedUser): SafeSupplierSummary {
    return this.#db.transaction(tx => {
      const paymentId = applySupplierPayment(tx, input, actor)
      // The posting is given the payment's id, so the payment must be stored first. If posting
      // throws, the shared transaction takes the payment back too.
      this.#ledger.postSupplierPaymentTx(tx, paymentId)
      keepAnswer(tx, undefined) // a card can list 5,000 products, so a repeated request reads it again
      return existingSupplierCard(tx, input.supplierId)
    })
  }

  purchaseHistory(query: SupplierPurchaseHistoryQuery): SupplierPurchaseHistoryResult {
    return purchaseHistory(this.#db, query)
  }

  statement(id: string): Promise<SupplierStatementSummary> {
    return supplierStatement(this.#db, id)
  }

  report(): SupplierReportSummary {
    return supplierReport(this.#db)
  }

  /** A file of a supplier's card, or of one of its purchases. */
  attachment(id: string, actor: AuthenticatedUser): ProcurementAttachmentInput {
    return readAttachment(this.#db, id, actor)
  }
}

/**
 * What is left of a create or update input once the parts kept in other tables, and the update's
 * id, are removed.
 */
type SupplierCard =
  | Omit<CreateSupplierInput, 'attachments' | 'productIds'>
  | Omit<UpdateSupplierInput, 'attachments' | 'productIds' | 'supplierId'>

/**
 * Phone and e-mail are always present in the result, as null when empty or absent, which is how an
 * update clears them. Without a profile the spread adds nothing, so profileJson and taxIdentity
 * keep their stored values. A registered profile with country AE and number 100 gives AE:100; any
 * other VAT status gives null.
 */
const cardData = ({ profile, phone, email, ...card }: SupplierCard) => ({
  ...card,
  phone: phone || null,
  email: email || null,
  ...(profile && {
    profileJson: JSON.stringify(profile),
    taxIdentity: profile.vatStatus === 'registered' ? `${profile.country}:${profile.vatNumber}` : null,
  }),
})

/**
 * Replaces the supplier's whole list, so callers must skip it when no list was sent.
 */
function replaceLinks(tx: Tx, supplierId: string, productIds: readonly string[]): void {
  tx.delete(productSuppliers).where(eq(productSuppliers.supplierId, supplierId)).run()
  // The set drops repeats but keeps first positions: milk, tea, milk is stored as milk, tea.
  for (const productId of new Set(productIds)) insertRow(tx, productSuppliers, { supplierId, productId })
}

/** Writes the audit record of a change, and returns the answer to its request. */
function recordSupplierChange(
  tx: Tx,
  id: string,
  actor: AuthenticatedUser,
  verb: 'create' | 'update' | 'enable' | 'disable',
  newValue?: object,
): SafeSupplierSummary {
  // The card is read after the write and through the same transaction, so the answer shows the new
  // state before it commits.
  recordChange(tx, { actor, action: `supplier.${verb}`, entity: 'Supplier', entityId: id, newValue })
  return existingSupplierCard(tx, id)
}

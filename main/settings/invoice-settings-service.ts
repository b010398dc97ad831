/*
 * Shows the prefixes and next numbers of sales and purchase invoices, and changes the prefixes.
 * Each kind has its own DocumentNumbering over its own table, and this class joins the two into
 * one answer.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { InvoiceSettingsSummary, UpdateInvoiceSettingsInput } from '#contract/settings.ts'
import { recordChange } from '#main/access/index.ts'
import type { Db, Handled } from '#main/runtime/index.ts'
import { DocumentNumbering } from './document-numbering.ts'
import { invoiceSequences, ONLY_ROW, purchaseInvoiceSequences } from './tables.ts'

type Prefixes = Handled<UpdateInvoiceSettingsInput, 'salePrefix' | 'purchasePrefix'>

export class InvoiceSettingsService {
  readonly #db: Db
  readonly #sales: DocumentNumbering
  readonly #purchases: DocumentNumbering

  constructor(db: Db) {
    this.#db = db
    // The prefixes given here apply only while a counter has no row yet.
    this.#sales = new DocumentNumbering(db, invoiceSequences, 'INV')
    this.#purchases = new DocumentNumbering(db, purchaseInvoiceSequences, 'PUR')
  }

  getInvoice(): InvoiceSettingsSummary {
    const sale = this.#sales.get()
    const purchase = this.#purchases.get()
    return {
      salePrefix: sale.prefix,
      saleNextNumber: sale.nextNumber,
      purchasePrefix: purchase.prefix,
      purchaseNextNumber: purchase.nextNumber,
    }
  }

  updateInvoice(input: Prefixes, actor: AuthenticatedUser): InvoiceSettingsSummary {
    const salePrefix = input.salePrefix.toUpperCase()
    const purchasePrefix = input.purchasePrefix.toUpperCase()
    // Both prefixes and the audit entry are saved together or not at all. The counters aren't
    // touched, so numbering goes on under the new prefix.
    return this.#db.transaction(tx => {
      this.#sales.setPrefix(tx, salePrefix)
      this.#purchases.setPrefix(tx, purchasePrefix)
      recordChange(tx, {
        actor,
        action: 'settings.invoice.update',
        entity: 'InvoiceSequence',
        entityId: ONLY_ROW,
        newValue: { salePrefix, purchasePrefix },
      })
      // Reads through the service's own handle, not tx, so it relies on both using one connection
      // to see the new prefixes.
      return this.getInvoice()
    })
  }
}

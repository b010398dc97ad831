/*
 * Gathers what the report needs to know of a batch of purchases and returns: settlement state,
 * supplier as recorded, recoverable tax, book values and journal entries. Records are read and
 * filtered first, then the ledger is asked once per source type for the whole batch, and finally
 * the entries are dealt out to their documents by source id.
 */
import { sumOf } from '#common/sum-of.ts'
import type { ProcurementReportQuery } from '#contract/purchase-documents.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import type { Reader } from '#main/runtime/index.ts'
import type { LedgerEntry, LedgerSourceType, ProcurementLedger } from '../ledger.ts'
import {
  findPurchases,
  type PurchaseLine,
  type PurchaseRecord,
  recoverableTaxOf,
} from '../purchases/purchase-record.ts'
import { readSupplierSnapshot } from '../suppliers/supplier-record.ts'
import { bookValuesOf } from './book-values.ts'

/**
 * The value 'all' is a choice of filter and not a state that a document can be in.
 */
export type PaymentState = Exclude<ProcurementReportQuery['paymentStatus'], 'all'>

/** A purchase or a return with all that the report says of it. */
export interface ReportedDocument extends PurchaseRecord {
  /** −1 on a return. */
  readonly sign: number
  readonly snapshot: SafeSupplierSummary | null
  readonly supplierName: string
  readonly paymentState: PaymentState
  readonly recoverableTaxCents: number
  /** In the order of the lines. */
  readonly bookValues: readonly (number | null)[]
  /** Its own journal entry and those of its payments. */
  readonly entries: readonly LedgerEntry[]
}

/** The documents among the ids that are in the payment state that is asked for. */
export function readReportedDocuments(
  db: Reader,
  ids: readonly string[],
  wanted: ProcurementReportQuery['paymentStatus'],
  ledger: ProcurementLedger,
): ReportedDocument[] {
  // The state follows from the settlement, so records must be read before they can be filtered.
  // Filtering here spares the rest the ledger and book value lookups.
  const records = findPurchases(db, ids).filter(
    record => wanted === 'all' || paymentStateOf(record) === wanted,
  )
  const entriesOf = (sourceType: LedgerSourceType, sources: readonly { id: string }[]) =>
    ledger.entriesOf(
      db,
      sourceType,
      sources.map(({ id }) => id),
    )
  // One map serves all three source types, so it relies on an id not being shared between a
  // document and a payment.
  const entries = Map.groupBy(
    [
      ...entriesOf(
        'purchase',
        records.filter(({ kind }) => kind === 'purchase'),
      ),
      ...entriesOf(
        'purchase_return',
        records.filter(({ kind }) => kind === 'return'),
      ),
      ...entriesOf(
        'supplier_payment',
        records.flatMap(({ payments }) => payments),
      ),
    ],
    entry => entry.sourceId,
  )
  return records.map(record => {
    const snapshot = readSupplierSnapshot(record.supplierSnapshotJson)
    return {
      ...record,
      sign: record.kind === 'return' ? -1 : 1,
      snapshot,
      supplierName: (snapshot ?? record.supplier).name,
      paymentState: paymentStateOf(record),
      recoverableTaxCents: record.additionalRecoverableTaxCents + sumOf(record.lines, recoverableTaxOf),
      bookValues: bookValuesOf(db, record),
      entries: [record, ...record.payments].flatMap(({ id }) => entries.get(id) ?? []),
    }
  })
}

function paymentStateOf({ kind, settlement, returns }: PurchaseRecord): PaymentState {
  const { paidCents, dueCents } = settlement
  // This check comes first so that a return with a total of 0 is a credit too, and not paid.
  if (kind === 'return' || dueCents < 0) return 'credit'
  if (dueCents === 0) return 'paid'
  // A return alone makes a purchase partial: of 100 with 20 returned and nothing paid, 80 is still
  // due.
  return paidCents > 0 || returns.length > 0 ? 'partial' : 'unpaid'
}

/** A line from before recovery was recorded cost its net. */
export const inventoryCostOf = (line: PurchaseLine): number =>
  line.inventoryCostCents ?? line.lineTotalCents - line.taxCents

/**
 * The entries include those of the payments, so the caller must say whose number it wants.
 */
export const entryNumberOf = ({ entries }: ReportedDocument, sourceId: string): number | undefined =>
  entries.find(entry => entry.sourceId === sourceId)?.number

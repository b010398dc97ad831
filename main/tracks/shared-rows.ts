import { type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { BusinessTrack } from '#contract/business-track.ts'
import { companyProfiles } from '#main/documents/tables.ts'
import { zatcaCertificates, zatcaConfigurations, zatcaDevices } from '#main/einvoicing/tables.ts'
import { type Db, type Reader, recordDiagnostic, type Tx } from '#main/runtime/index.ts'
import { invoiceSequences } from '#main/sales/tables.ts'
import { branchProfiles, systemSettings } from '#main/settings/tables.ts'

type Row = Readonly<Record<string, unknown>>

interface SharedRows {
  readonly table: SQLiteTable & { readonly id: SQLiteColumn }
  readonly label?: string
  /** Fields that each track keeps for itself, with their initial values; undefined means the column's default. */
  readonly own?: (track: BusinessTrack) => Row
  /** Fields computed from both rows when the track already has the row. */
  readonly merged?: Readonly<Record<string, SQL>>
}

/** What one track has retired stays retired, even if the other was restored from an older backup. */
const activeInBoth = (isActive: SQLiteColumn): SQL => sql`min(${isActive}, "excluded"."isActive")`

/** The rows that all tracks of a shop share, in foreign-key order. */
const SHARED_ROWS: readonly SharedRows[] = [
  { table: companyProfiles, label: 'company' },
  { table: systemSettings, label: 'tax' },
  { table: zatcaConfigurations, label: 'zatca-config' },
  {
    table: branchProfiles,
    label: 'branch',
    own: track => ({ templateLayout: track, returnPolicy: undefined, serviceChargePolicy: undefined }),
  },
  {
    table: zatcaDevices,
    label: 'zatca-device',
    merged: {
      // keep the higher counter, with its hash: they belong to the invoice signed last
      currentIcv: sql`max(${zatcaDevices.currentIcv}, "excluded"."currentIcv")`,
      lastPih: sql`iif("excluded"."currentIcv" >= ${zatcaDevices.currentIcv}, "excluded"."lastPih", ${zatcaDevices.lastPih})`,
      isActive: activeInBoth(zatcaDevices.isActive),
    },
  },
  { table: zatcaCertificates, merged: { isActive: activeInBoth(zatcaCertificates.isActive) } },
  {
    table: invoiceSequences,
    label: 'invoice-number',
    // an issued invoice number must never be reused
    merged: { nextNumber: sql`max(${invoiceSequences.nextNumber}, "excluded"."nextNumber")` },
  },
]

/** Copies the shared rows in one transaction. */
export function copySharedRows(source: Reader, target: Db, track: BusinessTrack): void {
  const labels = target.transaction(tx =>
    SHARED_ROWS.flatMap(shared => {
      const rows: Row[] = source.select().from(shared.table).all()
      for (const row of rows) copyRow(tx, shared, row, track)
      return rows.length > 0 && shared.label ? shared.label : []
    }),
  )
  recordDiagnostic('info', 'database', `shared rows into ${track}: ${labels.join(', ') || 'none'}`)
}

function copyRow(tx: Tx, { table, own, merged }: SharedRows, row: Row, track: BusinessTrack): void {
  const first = own?.(track) ?? {}
  const copied = strip(row, ['seq', 'updatedAt', ...Object.keys(first)])
  tx.insert(table)
    .values({ ...copied, ...first })
    .onConflictDoUpdate({
      target: table.id,
      set: { ...strip(copied, ['id', 'createdAt']), ...merged },
    })
    .run()
}

const strip = (row: Row, fields: readonly string[]): Row =>
  Object.fromEntries(Object.entries(row).filter(([field]) => !fields.includes(field)))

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
  /** Fields that every track has for itself, with what they begin with; the default where that is undefined. */
  readonly own?: (track: BusinessTrack) => Row
  /** Fields that come out of both rows where the track already has one. */
  readonly merged?: Readonly<Record<string, SQL>>
  /** When a row that the track already has gives way; always where this is absent. */
  readonly replacedIf?: SQL
}

/** What every track of a shop holds alike. A row stands after the rows that it refers to. */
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
    // its counter and the hash beside it belong to the invoice signed last
    replacedIf: sql`"excluded"."currentIcv" >= ${zatcaDevices.currentIcv}`,
  },
  { table: zatcaCertificates },
  {
    table: invoiceSequences,
    label: 'invoice-number',
    // a number that was issued once must never come again
    merged: { nextNumber: sql`max(${invoiceSequences.nextNumber}, "excluded"."nextNumber")` },
  },
]

/** Brings the shared rows over, all or none. */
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

function copyRow(
  tx: Tx,
  { table, own, merged, replacedIf }: SharedRows,
  row: Row,
  track: BusinessTrack,
): void {
  const first = own?.(track) ?? {}
  const copied = strip(row, ['seq', 'updatedAt', ...Object.keys(first)])
  tx.insert(table)
    .values({ ...copied, ...first })
    .onConflictDoUpdate({
      target: table.id,
      set: { ...strip(copied, ['id', 'createdAt']), ...merged },
      setWhere: replacedIf,
    })
    .run()
}

const strip = (row: Row, fields: readonly string[]): Row =>
  Object.fromEntries(Object.entries(row).filter(([field]) => !fields.includes(field)))

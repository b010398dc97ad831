/*
 * Builds the table of suppliers for an export, with texts already in the user's language and a
 * footer that sums the balances. The caller passes in the translator and the current time, so the
 * result depends on the arguments alone.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import { localDayOf } from '#common/local-day-of.ts'
import { sumOf } from '#common/sum-of.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import type { ExportTable } from '#contract/table-export.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { suppliers as labels } from '../supplier-labels.ts'

const AS_OF: Label = { en: 'as of', ar: 'كما في' }

/** The suppliers with their balances; nothing when there are none. */
export function buildSuppliersExport(
  suppliers: readonly SafeSupplierSummary[],
  t: (label: Label) => string,
  now: Date,
): ExportTable | undefined {
  if (suppliers.length === 0) return undefined
  // Rows and footer match these six columns by position, so a new or moved column has to be
  // changed in all three places.
  const columns = [
    { label: t(common.name) },
    { label: t(common.phone) },
    { label: t(common.email) },
    { label: t(common.balance), kind: 'money' as const },
    { label: t(common.status) },
    { label: t(labels.addedOn), kind: 'date' as const },
  ]
  const rows = suppliers.map(({ name, phone, email, balance, isActive, createdAt }) => [
    name,
    phone ?? '',
    email ?? '',
    balance,
    t(isActive ? common.active : common.disabled),
    localDayOf(new Date(createdAt)),
  ])
  // Summed in cents because decimals drift: 0.1 + 0.2 gives 0.30000000000000004, while 10 + 20
  // cents gives 0.3.
  const totalBalance = fromCents(sumOf(suppliers, ({ balance }) => toCents(balance)))
  return {
    title: t(labels.title),
    subtitle: `${t(labels.allSuppliers)} — ${t(AS_OF)} ${localDayOf(now)}`,
    fileName: 'suppliers',
    sections: [{ columns, rows, footer: [t(labels.totalBalance), '', '', totalBalance, '', ''] }],
  }
}

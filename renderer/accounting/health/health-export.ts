/*
 * Turns the loaded health answer into a table for export, with the sections in the order of the
 * screen: checks, then failures, then the history of closings. Cells are matched to columns by
 * position, so a column that is added or moved needs the same change in its rows. HealthAnswer is
 * imported as a type only, which keeps the mutual import with health.tsx out of the running code.
 */
import type { PostingFailureSummary } from '#contract/accounting-results.ts'
import type { ExportTable } from '#contract/table-export.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { checkName, monthName, type Translate } from '../names.ts'
import { amounts } from '../statements/statement.ts'
import type { HealthAnswer } from './health.tsx'

/**
 * The filter is ignored, since the answer does not depend on it here. Each check row spreads
 * `amounts` between name and mark, so it has to fill exactly the two money columns. The history
 * section stays even when there are no closings, unlike the failures. A closing that still stands
 * has an empty reopenedAt, which is passed on as it is instead of being formatted.
 */
export const healthExport = (
  { status: { lockedThrough }, integrity, failures, monthCloses }: HealthAnswer,
  _: Filter,
  t: Translate,
): ExportTable => ({
  title: t(accounting.tabHealth),
  subtitle: lockedThrough ? `${t(accounting.closedThrough)}: ${formatDate(lockedThrough)}` : undefined,
  fileName: 'ledger-integrity',
  sections: [
    {
      columns: [
        { label: t(accounting.description_) },
        { label: t(accounting.ledgerBalance), kind: 'money' },
        { label: t(accounting.expectedBalance), kind: 'money' },
        { label: t(common.status) },
      ],
      rows: integrity.checks.map(({ id, ledgerCents, expectedCents, ok }) => [
        checkName(id, t),
        ...amounts(ledgerCents, expectedCents),
        ok ? '✓' : '✗',
      ]),
    },
    // without them, a file of checks that all hold would hide what is missing
    ...(failures.length > 0 ? [failureSection(failures, t)] : []),
    {
      heading: t(accounting.closesHistory),
      columns: [
        { label: t(accounting.monthLabel) },
        { label: t(accounting.closedOn), kind: 'date' },
        { label: t(accounting.reopenedOn), kind: 'date' },
        { label: t(accounting.reopenReason) },
      ],
      rows: monthCloses.map(({ year, month, closedAt, reopenedAt, reopenReason }) => [
        `${monthName(month, t)} ${year}`,
        formatDate(closedAt),
        reopenedAt && formatDate(reopenedAt),
        reopenReason,
      ]),
    },
  ],
})

/**
 * Being a const, this is set only after healthExport is defined. That works because healthExport
 * calls it when an export is made, not while the module loads.
 */
const failureSection = (
  failures: readonly PostingFailureSummary[],
  t: Translate,
): ExportTable['sections'][number] => ({
  heading: t(accounting.failures),
  columns: [
    { label: t(accounting.source) },
    { label: t(accounting.ref) },
    { label: t(accounting.description_) },
  ],
  rows: failures.map(({ sourceType, sourceId, error }) => [sourceType, sourceId, error]),
})

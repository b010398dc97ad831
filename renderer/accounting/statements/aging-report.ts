/*
 * Builds the aging statement for customers or suppliers from one shared layout. BUCKETS drives
 * both the headings and the amounts, so each age group stays under its own label. The totals come
 * with the report and aren't added up here.
 */
import type { AgingBuckets, AgingReport } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import type { Translate } from '../names.ts'
import { asOfText } from '../period.ts'
import { amounts, amountsOrBlank, columnsOf, type Statement } from './statement.ts'

/**
 * The keys are the kinds that agingReport accepts; a new kind needs only an entry here.
 */
const REPORTS = {
  customer: { title: accounting.repArAging, fileName: 'receivables-aging' },
  supplier: { title: accounting.repApAging, fileName: 'payables-aging' },
}

/**
 * The order here is the order of the columns. The const assertion keeps the field names as
 * literals, which lets bucketsOf index the ages with them.
 */
const BUCKETS = [
  [accounting.current, 'currentCents'],
  [accounting.d30, 'd30Cents'],
  [accounting.d60, 'd60Cents'],
  [accounting.d90, 'd90Cents'],
  [accounting.over90, 'over90Cents'],
] as const
const bucketsOf = (ages: AgingBuckets): number[] => BUCKETS.map(([, bucket]) => ages[bucket])

/**
 * Takes the kind first and returns the builder for it. Each row has seven cells: the name, five
 * age groups and the total.
 */
export const agingReport =
  (kind: keyof typeof REPORTS) =>
  ({ parties, totals }: AgingReport, asked: Filter, t: Translate): Statement => ({
    title: t(REPORTS[kind].title),
    subtitle: asOfText(asked, t),
    fileName: REPORTS[kind].fileName,
    sheets: [
      {
        columns: columnsOf(t, [accounting.party], [...BUCKETS.map(([label]) => label), common.total]),
        rows: parties.map(party => ({
          cells: [party.name, ...amountsOrBlank(...bucketsOf(party)), ...amounts(party.totalCents)],
        })),
        footer: [t(common.total), ...amounts(...bucketsOf(totals), totals.totalCents)],
      },
    ],
  })

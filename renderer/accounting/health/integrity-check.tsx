/*
 * Shows the outcome of the integrity check: a banner with the overall verdict, and below it a
 * table with one row for each check. It only displays the report it is given and neither loads nor
 * changes anything.
 */
import { CircleAlert, CircleCheckBig } from 'lucide-react'
import type { IntegrityReport } from '#contract/accounting-results.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import { accounting } from '../accounting-labels.ts'
import { checkName } from '../names.ts'
import { moneyOf } from '../riyals.ts'

/** Each figure of the ledger beside the one that the shop's own records give. */
export function IntegrityCheck({ integrity }: { readonly integrity: IntegrityReport }) {
  // `healthy` is taken from the report and not worked out from the rows, so the banner follows the
  // report even where the marks below might suggest something else. The count of pending failures
  // is compared with 0 before it is shown, because React would print a bare 0.
  const { healthy, checks, pendingFailures } = integrity
  const t = useT()
  // The name needs its capital letter: JSX would take a lowercase `icon` for an HTML element.
  const Icon = healthy ? CircleCheckBig : CircleAlert
  return (
    <section>
      <p
        role="status"
        className={classes(
          'flex items-center gap-3 px-4 py-3.5 font-medium',
          healthy ? 'bg-good-soft text-good' : 'bg-warn-soft text-warn',
        )}
      >
        <Icon className="size-5 shrink-0" aria-hidden />
        {t(healthy ? accounting.healthOk : accounting.healthBad)}
        {pendingFailures > 0 && (
          <span className="ms-auto text-end text-small font-normal">
            {t(accounting.failures)}: {pendingFailures}
          </span>
        )}
      </p>
      <RecordTable
        className="rounded-none!"
        rows={checks}
        columns={[
          { title: t(accounting.description_), cell: ({ id }) => checkName(id, t) },
          { title: t(accounting.ledgerBalance), kind: 'money', cell: check => moneyOf(check.ledgerCents) },
          {
            title: t(accounting.expectedBalance),
            kind: 'money',
            cell: check => moneyOf(check.expectedCents),
          },
          {
            title: t(common.status),
            isTitleHidden: true,
            kind: 'status',
            // The mark differs as well as the tone, so the result can be read without telling
            // colours apart.
            cell: ({ ok }) => <Badge tone={ok ? 'good' : 'warn'}>{ok ? '✓' : '✗'}</Badge>,
          },
        ]}
      />
    </section>
  )
}

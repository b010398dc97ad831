/*
 * Draws the reports page around one desk: a run button, the list of reports, two date fields and
 * the result. The page makes the desk when it mounts and starts the first run itself. After that,
 * the inputs call the desk's methods and the page draws again from the new state. Result decides
 * whether the loaded content belongs to the current choice.
 */
import { RefreshCw } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import type { AuthenticatedUser } from '#contract/access.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { DateField } from '#renderer/ui/date-field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { ListCard, Page, PageHeader } from '#renderer/ui/page.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { createReportDesk, isMissing, type ReportDesk } from './report-desk.ts'
import { reportLabels, reports } from './report-labels.ts'
import { REPORT_IDS, REPORTS } from './report-views.tsx'

interface ReportsManagementPageProps {
  readonly actor: AuthenticatedUser
}

/** Runs one report at a time over a period that the user sets. */
export function ReportsManagementPage({ actor }: ReportsManagementPageProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  // Kept in state because a desk made anew on a render would lose its report and its count of
  // runs. The permission is asked here, when the desk is made.
  const [store] = useState(() =>
    createReportDesk((report, query) => REPORTS[report](query), may('reports.read')),
  )
  const desk = useStore(store)
  // void drops the promise, as an effect may return nothing but a cleanup function.
  useEffect(() => void store.getState().run(), [store])
  // The button is disabled during a run, but the list isn't: the desk copes with a new choice by
  // ignoring the older answer. A missing date is marked once a run has stopped at it, not while
  // the user is still emptying the field.
  return (
    <Page>
      <PageHeader title={t(reports.title)} description={t(reports.description)}>
        <Button disabled={desk.isLoading} onClick={desk.run}>
          <RefreshCw className={desk.isLoading ? 'animate-spin' : ''} />
          {t(reports.runReport)}
        </Button>
      </PageHeader>
      {desk.problem && <Alert>{t(desk.problem)}</Alert>}
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2.5">
        <Select
          aria-label={t(reports.reportType)}
          className="max-w-52"
          options={REPORT_IDS.map(value => ({ value, text: t(reportLabels[value]) }))}
          value={desk.chosen}
          onValueChange={desk.choose}
        />
        {(['from', 'to'] as const).map(end => (
          <DateField
            key={end}
            timeOfDay={end === 'from' ? '00:00' : '23:59'}
            label={t(common[end])}
            value={desk[end]}
            onValueChange={value => desk.setPeriod({ [end]: value })}
            error={desk.lacksDate && isMissing(desk[end]) ? t(formMessages.dayMissing) : undefined}
          />
        ))}
      </div>
      <ListCard>
        <Result desk={desk} />
      </ListCard>
    </Page>
  )
}

function Result({ desk: { chosen, shown, isLoading } }: { readonly desk: ReportDesk }) {
  const t = useT()
  // After a new choice, shown holds the former report until the run ends. Comparing ids keeps
  // purchases from standing under the name of another report. When the same report runs again, the
  // ids match and its content stays.
  const content = shown?.id === chosen ? shown.content : undefined
  // While loading, matching content turns invisible but keeps its space, with the busy line laid
  // over it. The hint appears when there is neither content nor a run, such as after a failure.
  return (
    <div aria-busy={isLoading} className="relative flex flex-col">
      {content && (
        <div
          className={classes(
            'flex min-h-0 grow flex-col',
            // not at once: a report that is there in a moment doesn't flicker
            isLoading && 'invisible transition-[visibility] delay-150',
          )}
        >
          {content}
        </div>
      )}
      {isLoading && (
        <div className="late absolute inset-0">
          <BusyLine>{t(reports.loadingReport)}</BusyLine>
        </div>
      )}
      {!content && !isLoading && (
        <p className="m-auto p-6 text-center text-quiet">{t(reports.selectReportHint)}</p>
      )}
    </div>
  )
}

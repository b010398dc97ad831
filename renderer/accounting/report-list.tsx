/*
 * Lists the reports as a choice and passes the chosen id up; the selection itself is held by the
 * parent.
 */
import { ChoiceList } from '#renderer/ui/choice-buttons.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from './accounting-labels.ts'
import { REPORTS, type ReportId } from './tabs.ts'

/**
 * Object.keys gives plain strings, hence the cast. The order in REPORTS is the order on the
 * screen.
 */
const REPORT_IDS = Object.keys(REPORTS) as ReportId[]

interface ReportListProps {
  readonly value: ReportId
  readonly onValueChange: (report: ReportId) => void
}

/** The reports beside the chosen one. */
export function ReportList(choice: ReportListProps) {
  const t = useT()
  return (
    <ChoiceList
      {...choice}
      label={t(accounting.tabReports)}
      options={REPORT_IDS.map(value => ({ value, text: t(REPORTS[value].label) }))}
      className="w-40 border-e lg:w-44"
    />
  )
}

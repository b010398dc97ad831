import { useT } from '#renderer/ui/language.ts'
import { accounting } from './accounting-labels.ts'
import { REPORTS, type ReportId } from './tabs.ts'

interface ReportListProps {
  readonly value: ReportId
  readonly onValueChange: (report: ReportId) => void
}

/** The reports beside the chosen one. */
export function ReportList({ value, onValueChange }: ReportListProps) {
  const t = useT()
  return (
    <fieldset
      aria-label={t(accounting.tabReports)}
      className="flex w-40 shrink-0 lg:w-44 flex-col gap-0.5 overflow-y-auto border-e p-2"
    >
      {(Object.keys(REPORTS) as ReportId[]).map(id => (
        <button
          key={id}
          type="button"
          aria-pressed={id === value}
          onClick={() => onValueChange(id)}
          className="rounded-small px-2.5 py-1.5 text-start text-quiet transition-colors hover:bg-sunken hover:text-ink focus-visible:outline-offset-0 aria-pressed:bg-accent-soft aria-pressed:font-medium aria-pressed:text-accent-text"
        >
          {t(REPORTS[id].label)}
        </button>
      ))}
    </fieldset>
  )
}

/*
 * Draws the controls that narrow the audit log: search, category and entity in one row, the two
 * date bounds in another. It is fully controlled: values come in through the filter, and each
 * control reports just its own field. Merging that field and asking for new entries is left to the
 * parent.
 */
import { Badge } from '#renderer/ui/badge.tsx'
import { DateField } from '#renderer/ui/date-field.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { Toolbar } from '#renderer/ui/page.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { Select } from '#renderer/ui/select.tsx'
import type { AuditFilter } from './audit-filter.ts'
import { formatAuditEntityLabel } from './audit-format.ts'
import { AUDIT_CATEGORY_OPTIONS, AUDIT_ENTITY_OPTIONS, auditUi } from './audit-labels.ts'

interface AuditFilterBarProps {
  readonly filter: AuditFilter
  /**
   * Number of matching entries across all pages, not of the rows on screen.
   */
  readonly total: number
  /**
   * Gets a single changed field, such as { search: 'tea' }. The parent must merge it into the
   * filter it holds, or the other fields would be lost.
   */
  readonly onChange: (part: Partial<AuditFilter>) => void
}

export function AuditFilterBar({ filter, total, onChange }: AuditFilterBarProps) {
  const t = useT()
  const direction = useDirection()
  // The date fields are given opposite ends of a day, 00:00 and 23:59. As queryOf stretches the
  // upper bound to the end of its minute, 23:59 covers the day's last 59 seconds too.
  return (
    <div className="flex flex-col gap-2.5">
      <Toolbar>
        <SearchField
          label={t(auditUi.searchAria)}
          placeholder={t(auditUi.searchPlaceholder)}
          value={filter.search}
          onValueChange={search => onChange({ search })}
        />
        <Select
          aria-label={t(auditUi.filterByCategory)}
          options={AUDIT_CATEGORY_OPTIONS.map(({ id, label }) => ({ value: id, text: t(label) }))}
          value={filter.category}
          onValueChange={category => onChange({ category })}
        />
        <Select
          aria-label={t(auditUi.filterByEntity)}
          options={[
            { value: 'all', text: t(auditUi.allEntities) },
            ...AUDIT_ENTITY_OPTIONS.map(entity => ({
              value: entity,
              text: formatAuditEntityLabel(entity, direction),
            })),
          ]}
          value={filter.entity}
          onValueChange={entity => onChange({ entity })}
        />
        <Badge>
          {total} {t(auditUi.records)}
        </Badge>
      </Toolbar>
      <Toolbar>
        <DateField
          timeOfDay="00:00"
          label={t(auditUi.dateFrom)}
          value={filter.from}
          onValueChange={from => onChange({ from })}
        />
        <DateField
          timeOfDay="23:59"
          label={t(auditUi.dateTo)}
          value={filter.to}
          onValueChange={to => onChange({ to })}
        />
      </Toolbar>
    </div>
  )
}

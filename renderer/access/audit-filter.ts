import type { AuditCategory, AuditListQuery } from '#contract/audit.ts'
import { defaultRange, fromLocalInputValue, toLocalInputValue } from './audit-format.ts'

export interface AuditFilter {
  readonly search: string
  readonly category: AuditCategory
  readonly entity: string
  /** Local time, as the fields hold it; empty for no bound. */
  readonly from: string
  readonly to: string
}

export function openingFilter(): AuditFilter {
  const { from, to } = defaultRange()
  return {
    search: '',
    category: 'all',
    entity: 'all',
    from: toLocalInputValue(from),
    to: toLocalInputValue(to),
  }
}

export const queryOf = (
  { search, category, entity, from, to }: AuditFilter,
  page: number,
): AuditListQuery => ({
  page,
  pageSize: 25,
  search: search.trim() || undefined,
  category: category === 'all' ? undefined : category,
  entity: entity === 'all' ? undefined : entity,
  dateFrom: fromLocalInputValue(from),
  // include the whole last minute, so that the newest entries show
  dateTo: fromLocalInputValue(`${to}:59.999`),
})

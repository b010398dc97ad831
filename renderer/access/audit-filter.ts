/*
 * Holds the filter as the form shows it and translates it into the query that is sent. The form
 * needs a value in every field, so "all" and empty text stand for no restriction; queryOf turns
 * them into undefined.
 */
import type { AuditCategory, AuditListQuery } from '#contract/audit.ts'
import { endOfMinute, fromLocalInputValue, lastDays } from '#renderer/ui/local-time.ts'

export interface AuditFilter {
  readonly search: string
  readonly category: AuditCategory
  readonly entity: string
  /** Local time, as the fields hold it; empty for no bound. */
  readonly from: string
  readonly to: string
}

export const openingFilter = (): AuditFilter => ({
  search: '',
  category: 'all',
  entity: 'all',
  ...lastDays(7),
})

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
  dateTo: endOfMinute(to),
})

import { formatDateTime } from '#renderer/ui/format-date.ts'
import { type Direction, type Label, labelIn, shellLabel } from '#renderer/ui/language.ts'
import { auditActionLabels, auditEntityLabels, FIELDS } from './audit-labels.ts'

export const formatAuditTimestamp = formatDateTime

export function formatAuditEntityLabel(entity: string, direction: Direction): string {
  const label = labelIn(auditEntityLabels, entity)
  return label ? shellLabel(label, direction) : entity
}

/** An action without a label falls back to its key: "sale.debit_note" becomes Sale · Debit note. */
export function formatAuditActionLabelLocalized(action: string, direction: Direction): string {
  const label = labelIn(auditActionLabels, action)
  return label ? shellLabel(label, direction) : action.split('.').map(inWords).join(' · ')
}

const inWords = (part: string): string => part.charAt(0).toUpperCase() + part.slice(1).replace(/[-_]/g, ' ')

export function auditFieldLabel(key: string, translate: (label: Label) => string): string {
  const label = labelIn(FIELDS, key)
  return label ? translate(label) : key
}

export const formatPageLabel = (page: number, totalPages: number, direction: Direction): string =>
  direction === 'rtl' ? `الصفحة ${page} من ${totalPages}` : `Page ${page} of ${totalPages}`

export const formatAuditPayload = (value: Readonly<Record<string, unknown>> | null): string =>
  value ? JSON.stringify(value, null, 2) : '—'

/** The last seven days, to the same time of day. */
export function defaultRange(now = new Date()): { from: string; to: string } {
  const from = new Date(now)
  from.setDate(from.getDate() - 7)
  return { from: from.toISOString(), to: now.toISOString() }
}

/** Formats an ISO timestamp for a `datetime-local` input. */
export function toLocalInputValue(iso: string): string {
  const date = new Date(iso)
  // shift by the zone's offset, so that `toISOString` prints local time
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16)
}

/** Returns undefined for an empty field, and for the five-digit years that the input lets through. */
export function fromLocalInputValue(local: string): string | undefined {
  const date = new Date(local)
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString()
}

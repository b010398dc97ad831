/*
 * Turns stored audit data into text for the screen. Entities, actions and fields are looked up in
 * label tables first; whatever has no label falls back to its stored key, so unknown entries still
 * show.
 */
import { auditActions } from '#common/audit-actions.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { type Direction, type Label, labelIn, shellLabel } from '#renderer/ui/language.ts'
import { auditEntityLabels, FIELDS } from './audit-labels.ts'

export const formatAuditTimestamp = formatDateTime

export function formatAuditEntityLabel(entity: string, direction: Direction): string {
  const label = labelIn(auditEntityLabels, entity)
  return label ? shellLabel(label, direction) : entity
}

/** An older version's action falls back to its key: "sale.debit_note" becomes Sale · Debit note. */
export function formatAuditActionLabelLocalized(action: string, direction: Direction): string {
  const label = labelIn(auditActions, action)
  return label ? shellLabel(label, direction) : action.split('.').map(inWords).join(' · ')
}

/**
 * Raises the first letter alone and turns hyphens and underscores into spaces: "re_issue" becomes
 * "Re issue".
 */
const inWords = (part: string): string => part.charAt(0).toUpperCase() + part.slice(1).replace(/[-_]/g, ' ')

export function auditFieldLabel(key: string, translate: (label: Label) => string): string {
  const label = labelIn(FIELDS, key)
  return label ? translate(label) : key
}

export const formatPageLabel = (page: number, totalPages: number, direction: Direction): string =>
  direction === 'rtl' ? `الصفحة ${page} من ${totalPages}` : `Page ${page} of ${totalPages}`

/**
 * Only null gives the dash; an empty object is still printed as "{}".
 */
export const formatAuditPayload = (value: Readonly<Record<string, unknown>> | null): string =>
  value ? JSON.stringify(value, null, 2) : '—'

/*
 * Shows a single audit entry in a dialog at the side: the action as title, time and actor beneath
 * it, then entity, id and both sets of values. All text goes through the formatters in
 * audit-format, so labels match those of the table the entry was opened from. The component holds
 * no state and fetches nothing.
 */
import type { AuditLogSummary } from '#contract/audit.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { Fact } from '#renderer/ui/fact.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { ScrollArea } from '#renderer/ui/scroll-area.tsx'
import {
  formatAuditActionLabelLocalized,
  formatAuditEntityLabel,
  formatAuditPayload,
  formatAuditTimestamp,
} from './audit-format.ts'
import { auditUi } from './audit-labels.ts'

interface AuditDetailSheetProps {
  readonly entry: AuditLogSummary
  /**
   * The dialog is rendered permanently open, so it disappears only when the parent stops rendering
   * this component in answer to this call.
   */
  readonly onClose: () => void
}

/** One audit entry with its old and new values. */
export function AuditDetailSheet({ entry, onClose }: AuditDetailSheetProps) {
  const t = useT()
  const direction = useDirection()
  const { action, entity, entityId, oldValue, newValue, createdAt, actorDisplayName } = entry
  return (
    <Dialog
      open
      atSide
      onOpenChange={onClose}
      title={formatAuditActionLabelLocalized(action, direction)}
      description={
        <>
          <bdi>{formatAuditTimestamp(createdAt)}</bdi> · {actorDisplayName ?? t(auditUi.system)}
        </>
      }
    >
      <dl className="flex flex-col gap-4">
        <Fact label={t(auditUi.entity)}>{formatAuditEntityLabel(entity, direction)}</Fact>
        <Fact label={t(auditUi.entityId)}>
          <span className="font-mono text-small wrap-anywhere">{entityId ?? '—'}</span>
        </Fact>
        <Fact label={t(auditUi.oldValue)}>
          <Values>{formatAuditPayload(oldValue)}</Values>
        </Fact>
        <Fact label={t(auditUi.newValue)}>
          <Values>{formatAuditPayload(newValue)}</Values>
        </Fact>
      </dl>
    </Dialog>
  )
}

/**
 * Stays left to right in Arabic too, because the content is indented JSON. Long lines scroll
 * sideways, since "pre" does not wrap them.
 */
const Values = ({ children }: { readonly children: string }) => (
  <ScrollArea dir="ltr" className="overflow-x-auto rounded-small bg-sunken p-3">
    <pre className="font-mono text-small">{children}</pre>
  </ScrollArea>
)

import type { AuthenticatedUser } from '#contract/access.ts'
import { useT } from '#renderer/ui/language.ts'
import { auditUi } from './audit-labels.ts'
import { AuditTrail } from './audit-trail.tsx'

interface AuditManagementPageProps {
  readonly actor: AuthenticatedUser
}

export function AuditManagementPage({ actor }: AuditManagementPageProps) {
  const t = useT()
  return actor.permissions.includes('audit.read') ? (
    <AuditTrail />
  ) : (
    <p className="flex h-full items-center justify-center p-6 text-center text-quiet">
      {t(auditUi.noPermission)}
    </p>
  )
}

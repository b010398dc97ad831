import { Badge } from './badge.tsx'
import { common } from './common-labels.ts'
import { useT } from './language.ts'

/** Whether a record is in use or disabled. */
export function ActiveBadge({ isActive }: { readonly isActive: boolean }) {
  const t = useT()
  return <Badge tone={isActive ? 'good' : 'neutral'}>{t(isActive ? common.active : common.disabled)}</Badge>
}

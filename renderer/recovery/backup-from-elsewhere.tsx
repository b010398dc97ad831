import type { RecoveryOffer } from '#contract/recovery.ts'
import { Fact } from '#renderer/ui/fact.tsx'
import { useT } from '#renderer/ui/language.ts'
import { recovery } from './recovery-labels.ts'

/** Inside a `dl`: where the offered backup lies, and whose it may be. The shop's own folder holds only its own. */
export function BackupFromElsewhere({ backupFolder, backupsFolder }: RecoveryOffer) {
  const t = useT()
  if (backupFolder === backupsFolder) return null
  return (
    <Fact label={t(recovery.folder)}>
      <bdi dir="ltr">{backupFolder}</bdi>
      <span className="mt-1 block">{t(recovery.maybeStrange)}</span>
    </Fact>
  )
}

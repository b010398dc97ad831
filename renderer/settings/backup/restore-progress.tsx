import { Dialog } from '#renderer/ui/dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { backups } from './backup-labels.ts'

/** Covers the window until the application starts again, because nothing can be sold or saved meanwhile. */
export function RestoreProgress({ isRestarting }: { readonly isRestarting: boolean }) {
  const t = useT()
  return (
    <Dialog open isBusy onOpenChange={() => undefined} title={t(backups.restore)}>
      <BusyLine>{t(isRestarting ? backups.restarting : backups.restoring)}</BusyLine>
    </Dialog>
  )
}

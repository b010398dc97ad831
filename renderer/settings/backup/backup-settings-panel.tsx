/*
 * Puts the backup screen together and decides by permission which parts of it appear. One
 * `useBackups` state serves all of them: the header, the form and the history start actions on it,
 * and its notice, error and running task are shown here. Selecting a backup in the history brings
 * up the restore form, and a running restore covers everything with a dialog.
 */
import { DatabaseBackup } from 'lucide-react'
import type { AuthenticatedUser } from '#contract/access.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { OutcomeBox } from '#renderer/ui/outcome-box.tsx'
import { Card } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { AutomaticBackupForm } from './automatic-backup-form.tsx'
import { BackupHistory } from './backup-history.tsx'
import { backups } from './backup-labels.ts'
import { RestoreForm } from './restore-form.tsx'
import { useBackups } from './use-backups.ts'

interface BackupSettingsPanelProps {
  readonly actor: AuthenticatedUser
}

/**
 * Checks the permission apart from `BackupPanel`, because hooks can't be called conditionally:
 * without 'backup.read' the inner component never mounts and its `useBackups` never runs.
 */
export function BackupSettingsPanel({ actor }: BackupSettingsPanelProps) {
  const t = useT()
  return actor.permissions.includes('backup.read') ? (
    <BackupPanel actor={actor} />
  ) : (
    <p className="text-quiet">{t(backups.noPermission)}</p>
  )
}

function BackupPanel({ actor: { permissions } }: BackupSettingsPanelProps) {
  const t = useT()
  const panel = useBackups()
  // Two busy flags: `stored.isBusy` belongs to the loading of the list and goes to the refresh
  // button, while `isBusy` disables the buttons that start an action.
  const { stored, isBusy, task, notice, error, selected } = panel
  // Guards both ends of a restore: the select buttons in the history and the form for the selected
  // backup. That form is keyed by the backup's id, so choosing another one mounts it afresh and
  // nothing entered for the first carries over.
  const mayRestore = permissions.includes('backup.restore')
  return (
    <div className="flex flex-col gap-4">
      <header className="flex flex-wrap items-center justify-between gap-3">
        <div className="min-w-60 flex-1">
          <h3 className="font-semibold">{t(backups.databaseBackup)}</h3>
          <p className="text-quiet">{t(backups.description)}</p>
        </div>
        <div className="flex gap-2">
          <RefreshButton request={{ isBusy: stored.isBusy, reload: panel.refresh }} />
          {permissions.includes('backup.create') && (
            <Button look="primary" disabled={isBusy} onClick={panel.create}>
              <DatabaseBackup />
              {t(task === 'create' ? backups.creating : backups.createBackup)}
            </Button>
          )}
        </div>
      </header>
      {/* sticky: the answer to a button far down the list must be seen from there */}
      <div className="sticky -top-3 z-20 flex flex-col gap-2 empty:hidden">
        {error && <Alert>{error}</Alert>}
        {notice && <OutcomeBox {...notice} />}
      </div>
      <Loaded request={stored} label={t(common.loading)}>
        {({ items, settings }) => (
          <div className="flex flex-col gap-4">
            {permissions.includes('backup.manage') && (
              <AutomaticBackupForm settings={settings} isBusy={isBusy} onSave={panel.save} />
            )}
            <Card className="overflow-hidden">
              <h3 className="border-b px-4 py-3 font-semibold">{t(backups.history)}</h3>
              <BackupHistory items={items} panel={panel} mayRestore={mayRestore} />
            </Card>
          </div>
        )}
      </Loaded>
      {mayRestore && selected && <RestoreForm key={selected.id} backup={selected} panel={panel} />}
      {(task === 'restore' || panel.isRestarting) && <RestoreProgress isRestarting={panel.isRestarting} />}
    </div>
  )
}

/** Covers the window until the application starts again, because nothing can be sold or saved meanwhile. */
function RestoreProgress({ isRestarting }: { readonly isRestarting: boolean }) {
  // The dialog can't be dismissed: `open` is fixed and `onOpenChange` ignores requests to close.
  // It goes only when the parent stops rendering it, which takes both the end of the 'restore'
  // task and `isRestarting` being false.
  const t = useT()
  return (
    <Dialog open isBusy onOpenChange={() => undefined} title={t(backups.restore)}>
      <BusyLine>{t(isRestarting ? backups.restarting : backups.restoring)}</BusyLine>
    </Dialog>
  )
}

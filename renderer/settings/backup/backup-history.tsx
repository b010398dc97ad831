/*
 * Lists the backups in a table and offers buttons to validate or select each one. It keeps no
 * state of its own: clicks go to the shared `panel`, and what that holds comes back as button
 * texts, a marked row and disabled buttons. Below the table stands the path of the other folder,
 * if a record has one.
 */
import { DatabaseBackup } from 'lucide-react'
import type { BackupRecord } from '#contract/backup.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import { backupKinds, backups } from './backup-labels.ts'
import { formatFileSize } from './format-file-size.ts'
import type { Backups } from './use-backups.ts'

interface BackupHistoryProps {
  readonly items: readonly BackupRecord[]
  readonly panel: Backups
  /**
   * False leaves out the select button; validating stays possible.
   */
  readonly mayRestore: boolean
}

export function BackupHistory({ items, panel, mayRestore }: BackupHistoryProps) {
  const t = useT()
  // `task` tells what is running: the id of the backup being validated, or a word such as 'create'
  // or 'restore', which the parent compares. So `task === id` changes the text in one row, while
  // `isBusy` disables the buttons in all rows.
  const { isBusy, task, selected } = panel
  if (items.length === 0) return <EmptyState icon={<DatabaseBackup />} title={t(backups.noBackupsYet)} />
  // The first record with a folder gives the path; without one this is undefined and the note
  // under the table is left out.
  const otherFolder = items.find(({ folder }) => folder)?.folder
  return (
    <>
      <RecordTable
        className="rounded-none! max-lg:[&_:is(td,th)]:px-2.5 [&_tr:has([aria-pressed=true])]:bg-accent-soft"
        minWidth={560}
        rows={items}
        columns={[
          { title: t(backups.createdAt), kind: 'date', cell: ({ createdAt }) => formatDateTime(createdAt) },
          {
            title: t(common.kind),
            kind: 'status',
            cell: ({ kind, folder }) => (
              <div className="flex flex-wrap gap-1">
                <Badge>{t(backupKinds[kind])}</Badge>
                {folder && <Badge tone="accent">{t(backups.otherFolder)}</Badge>}
              </div>
            ),
          },
          { title: t(backups.size), kind: 'numeric', cell: ({ sizeBytes }) => formatFileSize(sizeBytes) },
          {
            title: t(backups.by),
            // A backup without a maker's name is shown as made by the system.
            cell: ({ createdByName }) => <OwnDirection>{createdByName ?? t(backups.system)}</OwnDirection>,
          },
          {
            title: t(common.actions),
            isTitleHidden: true,
            kind: 'actions',
            // `aria-pressed` does more than inform screen readers: the table's class colours the
            // row that contains a pressed button, so removing it would also lose the mark on the
            // selected backup.
            cell: ({ id }) => (
              <div className="flex justify-end gap-2">
                <Button size="small" disabled={isBusy} onClick={() => panel.validate(id)}>
                  {t(task === id ? backups.validating : backups.validate)}
                </Button>
                {mayRestore && (
                  <Button
                    size="small"
                    aria-pressed={id === selected?.id}
                    disabled={isBusy}
                    onClick={() => panel.select(id)}
                  >
                    {t(common.select)}
                  </Button>
                )}
              </div>
            ),
          },
        ]}
      />
      {otherFolder && (
        <p className="px-4 py-3 text-quiet">
          {t(backups.otherFolderIs)}{' '}
          <bdi dir="ltr" className="inline-block max-w-full wrap-anywhere">
            {otherFolder}
          </bdi>
        </p>
      )}
    </>
  )
}

/*
 * Loads the backups with their settings and offers the actions on them as one object. The actions
 * that change or check something go through start, which notes the task, drops the old notice and
 * then runs the work under the one useAction. Results come back as a notice, a validation or the
 * restarting flag, and failures through the error of useAction.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type {
  BackupRecord,
  BackupValidationResult,
  RestoreBackupInput,
  UpdateBackupSettingsInput,
} from '#contract/backup.ts'
import { backupMessageLabel } from '#contract/messages/backup-messages.ts'
import { labelOf } from '#contract/messages/message.ts'
import { good, type Outcome } from '#renderer/ui/outcome-box.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { backups } from './backup-labels.ts'

/** A backup's id stands for its validation. */
type Task = 'create' | 'save' | 'restore' | BackupRecord['id']

export type Backups = ReturnType<typeof useBackups>

/** The backups with all that can be done to them, one thing at a time. */
export function useBackups() {
  // Both requests have to succeed before there is a value, so the list never appears without its
  // settings.
  const stored = useRequest(async () => {
    const [{ items }, settings] = await Promise.all([ipcClient.backup.list(), ipcClient.backup.getSettings()])
    return { items, settings }
  }, [])
  const { isBusy, error, run, clearError } = useAction()
  const [task, setTask] = useState<Task>()
  const [notice, setNotice] = useState<Outcome>()
  const [selectedId, setSelectedId] = useState<string>()
  const [validation, setValidation] = useState<BackupValidationResult>()
  const [isRestarting, setRestarting] = useState(false)

  // An error about this field is taken out of the general error below, so that it shows at the
  // field and not twice.
  const lastInvoiceError = error?.field === 'lastInvoiceNumber' ? error.message : undefined

  const start = (task: Task, work: () => Promise<void>) =>
    run(async () => {
      setTask(task)
      setNotice(undefined)
      await work()
    })

  return {
    stored,
    isBusy: isBusy || isRestarting,
    task: isBusy ? task : undefined,
    notice,
    // a request that the restart cuts off is no failure
    error: isRestarting || lastInvoiceError ? undefined : (error?.message ?? stored.error),
    /** The restore asks for the last printed invoice number, or refuses the one it got. */
    lastInvoiceError,
    selected: stored.value?.items.find(({ id }) => id === selectedId),
    select: (backupId: string) => {
      // both may be about another backup
      clearError()
      setNotice(undefined)
      setSelectedId(backupId)
    },
    validation,
    isRestarting,
    refresh: () => {
      clearError()
      return stored.reload()
    },
    create: () =>
      start('create', async () => {
        await ipcClient.backup.create()
        // Read after the backup is made, for the folder that the notice names.
        const { folder } = await ipcClient.backup.getSettings()
        setNotice(good(labelOf(backups.created, folder)))
        await stored.reload()
      }),
    save: (policy: UpdateBackupSettingsInput) =>
      start('save', async () => {
        await ipcClient.backup.updateSettings(policy)
        setNotice(good(backups.policySaved))
        await stored.reload()
      }),
    validate: (backupId: string) =>
      start(backupId, async () => {
        const result = await ipcClient.backup.validate(backupId)
        setValidation(result)
        setNotice({ isGood: result.valid, text: backupMessageLabel(result.message) })
        // Sets the id directly, because select would wipe the notice from the line above.
        setSelectedId(backupId)
      }),
    restore: (input: RestoreBackupInput) =>
      start('restore', async () => {
        await ipcClient.backup.restore(input)
        // Reached only when the restore was accepted. Nothing here sets it back, so isBusy stays
        // true until the window is loaded again.
        setRestarting(true)
      }),
  }
}

/*
 * Edits the policy for automatic backups. The stored settings fill the state when the form mounts;
 * from then on the checkbox and the two number boxes change that state, and each render builds a
 * policy from it and checks both numbers. Submitting hands the whole policy to the parent through
 * `onSave`, which does the storing.
 */
import { useState } from 'react'
import {
  type BackupSettingsSummary,
  type UpdateBackupSettingsInput,
  updateBackupSettingsInputSchema,
} from '#contract/backup.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { NumberField } from '#renderer/ui/form-fields.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { backups } from './backup-labels.ts'

/**
 * The contract's rules by setting, so that each number can be checked alone and its box shows its
 * own error.
 */
const ranges = updateBackupSettingsInputSchema.shape

interface AutomaticBackupFormProps {
  readonly settings: BackupSettingsSummary
  readonly isBusy: boolean
  readonly onSave: (policy: UpdateBackupSettingsInput) => void
}

/** When backups are made by themselves. What was typed outlives a refresh of the page. */
export function AutomaticBackupForm({ settings, isBusy, onSave }: AutomaticBackupFormProps) {
  const t = useT()
  const [autoBackupEnabled, setEnabled] = useState(settings.autoBackupEnabled)
  // Kept as text, so that a box may be empty or half typed during an edit. The setter hides the
  // global `setInterval` within this component.
  const [interval, setInterval] = useState(String(settings.autoBackupIntervalHours))
  const [retained, setRetained] = useState(String(settings.autoBackupRetainCount))
  // `Number` makes 24 of "24", 0 of an empty box and NaN of "abc"; the two checks below judge the
  // result.
  const policy = {
    autoBackupEnabled,
    autoBackupIntervalHours: Number(interval),
    autoBackupRetainCount: Number(retained),
  }
  const isIntervalValid = ranges.autoBackupIntervalHours.safeParse(policy.autoBackupIntervalHours).success
  const isRetainedValid = ranges.autoBackupRetainCount.safeParse(policy.autoBackupRetainCount).success
  return (
    <Card>
      <h3 className="border-b px-4 py-3 font-semibold">{t(backups.automaticBackup)}</h3>
      <form
        noValidate
        className="flex flex-col gap-4 p-4"
        onSubmit={event => {
          event.preventDefault()
          // Needs no check of its own: the submit button is disabled while a number is invalid,
          // and browsers then ignore Enter in the boxes too.
          onSave(policy)
        }}
      >
        <Checkbox checked={autoBackupEnabled} onCheckedChange={setEnabled}>
          {t(backups.runOnStartup)}
        </Checkbox>
        <div className="grid grid-cols-2 gap-4">
          <NumberField
            label={t(backups.intervalHours)}
            error={isIntervalValid ? undefined : t(backups.intervalRange)}
            value={interval}
            onValueChange={setInterval}
          />
          <NumberField
            label={t(backups.retainAutomatic)}
            error={isRetainedValid ? undefined : t(backups.retainRange)}
            value={retained}
            onValueChange={setRetained}
          />
        </div>
        <div className="flex flex-wrap items-center justify-between gap-3">
          <p className="text-quiet tabular-nums">
            {t(backups.lastAutomatic)}: <bdi>{formatOptionalTime(settings.lastAutomaticBackupAt)}</bdi>
          </p>
          <Button type="submit" disabled={isBusy || !isIntervalValid || !isRetainedValid}>
            {t(backups.savePolicy)}
          </Button>
        </div>
      </form>
    </Card>
  )
}

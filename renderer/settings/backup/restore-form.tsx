/*
 * Asks for the typed confirmation of one backup's restore and hands it to the shared panel state.
 * The form keeps the phrase and the last invoice number itself, while the request, its busy state
 * and its errors live in the panel from useBackups. When the panel reports a lastInvoiceError, the
 * invoice field appears and the user submits again with the number added.
 */
import { useState } from 'react'
import type { BackupRecord } from '#contract/backup.ts'
import { backupMessageLabel } from '#contract/messages/backup-messages.ts'
import { LastInvoiceField } from '#renderer/recovery/last-invoice-field.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { Field } from '#renderer/ui/field.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { backups } from './backup-labels.ts'
import { formatFileSize } from './format-file-size.ts'
import type { Backups } from './use-backups.ts'

/**
 * Has to stay in capitals, since the typed phrase is raised to capitals before it is compared with
 * this.
 */
const CONFIRMATION = 'RESTORE'

interface RestoreFormProps {
  readonly backup: BackupRecord
  readonly panel: Backups
}

/** Replaces the shop's data with a backup, once the word is typed. */
export function RestoreForm({ backup, panel }: RestoreFormProps) {
  const t = useT()
  const [phrase, setPhrase] = useState('')
  // Undefined means that the number was never asked for, which keeps the field hidden. The empty
  // string set below ends that state, so the update during rendering happens once and the field
  // stays when the error goes away.
  const [lastInvoiceNumber, setLastInvoiceNumber] = useState<string | null>()
  // from the first time that the service asks for it
  if (panel.lastInvoiceError && lastInvoiceNumber === undefined) setLastInvoiceNumber('')
  // The panel holds one validation result at a time, so a result for another backup must not show
  // here.
  const validation = panel.validation?.backupId === backup.id ? panel.validation : undefined
  // Spaces around the word and its case are forgiven, so " restore " passes. The request still
  // carries the phrase as it was typed.
  const isConfirmed = phrase.trim().toUpperCase() === CONFIRMATION
  return (
    <Card>
      <div ref={bringIntoView} className="flex flex-col gap-3 p-4">
        <div className="flex flex-wrap items-baseline justify-between gap-x-4">
          <h3 className="font-semibold">{t(backups.restoreConfirmation)}</h3>
          <p className="text-quiet tabular-nums">
            <bdi>{formatDateTime(backup.createdAt)}</bdi> · <bdi>{formatFileSize(backup.sizeBytes)}</bdi>
          </p>
        </div>
        {validation && (
          <p className={classes('font-medium', validation.valid ? 'text-good' : 'text-bad')}>
            {t(validation.valid ? backups.validationPassed : backupMessageLabel(validation.message))}
          </p>
        )}
        {lastInvoiceNumber !== undefined && (
          <LastInvoiceField
            value={lastInvoiceNumber}
            onValueChange={setLastInvoiceNumber}
            error={panel.lastInvoiceError}
          />
        )}
        <Field label={t(backups.restoreWarning)}>
          {control => (
            <div className="flex gap-2">
              <Input
                {...control}
                className="max-w-60 font-mono"
                autoComplete="off"
                spellCheck={false}
                placeholder={CONFIRMATION}
                value={phrase}
                onChange={event => setPhrase(event.target.value)}
              />
              <Button
                look="danger"
                disabled={panel.isBusy || !isConfirmed}
                onClick={() =>
                  panel.restore({ backupId: backup.id, confirmationPhrase: phrase, lastInvoiceNumber })
                }
              >
                {t(backups.restore)}
              </Button>
            </div>
          )}
        </Field>
      </div>
    </Card>
  )
}

/*
 * Asks for the name of a new dining area and saves it as an active one over IPC. The typed name is
 * the only state here; the sort order comes from the page, which onSaved tells to close the dialog
 * and load again.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { tableLabels } from './table-labels.ts'

interface NewAreaDialogProps {
  readonly open: boolean
  readonly sortOrder: number
  readonly onSaved: () => void
  readonly onClose: () => void
}

/** What was typed survives a cancel. */
export function NewAreaDialog({ open, sortOrder, onSaved, onClose }: NewAreaDialogProps) {
  const t = useT()
  const [name, setName] = useState('')
  // Closed, it draws nothing but stays mounted, and that is what keeps the name.
  if (!open) return null
  return (
    <FormDialog
      title={t(tableLabels.newArea)}
      submitLabel={t(common.save)}
      canSubmit={name.trim() !== ''}
      send={() => ipcClient.tables.saveArea({ name, sortOrder, isActive: true })}
      onSent={() => {
        // The state outlives the dialog, so without this the next area would open with the name
        // just saved.
        setName('')
        onSaved()
      }}
      onClose={onClose}
    >
      <div className="thumb-sized">
        <TextField
          label={t(tableLabels.areaName)}
          placeholder={t(tableLabels.areaNameHint)}
          maxLength={120}
          value={name}
          onValueChange={setName}
        />
      </div>
    </FormDialog>
  )
}

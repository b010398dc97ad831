/*
 * Takes a code and a name, creates a cost centre from them and names the result in the page's
 * notice. Both texts stay in state while the dialog is closed, as long as it is mounted, and are
 * emptied once a centre has been created.
 */
import { type ReactNode, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import { centerText } from '../names.ts'

interface CenterDialogProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly onSaved: () => void
  readonly showSaved: (what: ReactNode) => void
}

/** Adds a cost centre. */
export function CenterDialog({ open, onClose, onSaved, showSaved }: CenterDialogProps) {
  const t = useT()
  const [code, setCode] = useState('')
  const [name, setName] = useState('')
  // Below the hooks, since their number may not change between an open and a closed render.
  if (!open) return null
  return (
    <FormDialog
      title={t(accounting.newCenter)}
      submitLabel={t(common.save)}
      canSubmit={code.trim() !== '' && name.trim() !== ''}
      send={() => ipcClient.accounting.createCostCenter({ code, name })}
      onSent={center => {
        // Empty fields also turn `canSubmit` false, so the same centre is not ready to be sent
        // again.
        setCode('')
        setName('')
        onSaved()
        // Shows the centre as the answer returned it, not as typed. `bdi` keeps its text from
        // disturbing the order of the sentence around it when the two run in different directions.
        showSaved(<bdi>{centerText(center)}</bdi>)
      }}
      onClose={onClose}
    >
      <div className="grid grid-cols-[1fr_2fr] gap-4">
        <TextField label={t(accounting.code)} maxLength={20} value={code} onValueChange={setCode} />
        <TextField label={t(common.name)} maxLength={80} value={name} onValueChange={setName} />
      </div>
    </FormDialog>
  )
}

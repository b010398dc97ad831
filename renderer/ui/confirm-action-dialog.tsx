/*
 * Asks the user to confirm an action, with a cancel and a confirm button in the footer of a
 * dialog. The caller holds all the state: whether it is open, whether the request is running and
 * what error it gave. While submitting, both buttons are disabled and the dialog is told that it
 * is busy.
 */
import type { ReactNode } from 'react'
import { Alert } from './alert.tsx'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { Dialog } from './dialog.tsx'
import { useT } from './language.ts'

interface ConfirmActionDialogProps {
  readonly open: boolean
  readonly title: string
  readonly description: ReactNode
  readonly actionLabel: string
  /** The button's label while submitting. */
  readonly busyLabel?: string
  readonly destructive?: boolean
  readonly isSubmitting?: boolean
  /** Shown in the dialog, which covers the page's own alert. */
  readonly error?: string
  readonly onOpenChange: (open: boolean) => void
  /**
   * Confirming doesn't close the dialog; the caller does that, so an error can still be shown in
   * it.
   */
  readonly onConfirm: () => void
}

export function ConfirmActionDialog(props: ConfirmActionDialogProps) {
  const { open, title, description, destructive, isSubmitting, error, onOpenChange, onConfirm } = props
  const t = useT()
  // Taken from the props after `useT`, because the default label needs `t`.
  const { actionLabel, busyLabel = t(common.saving) } = props
  return (
    <Dialog
      open={open}
      onOpenChange={onOpenChange}
      isBusy={isSubmitting}
      title={title}
      description={description}
      footer={
        <>
          <Button disabled={isSubmitting} onClick={() => onOpenChange(false)}>
            {t(common.cancel)}
          </Button>
          <Button look={destructive ? 'danger' : 'primary'} disabled={isSubmitting} onClick={onConfirm}>
            {isSubmitting ? busyLabel : actionLabel}
          </Button>
        </>
      }
    >
      {error && <Alert>{error}</Alert>}
    </Dialog>
  )
}

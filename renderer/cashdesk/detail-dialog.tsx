/*
 * Wraps given content in a large dialog with a close button. It is open for as long as it is
 * mounted, so the parent decides when it goes.
 */
import type { ReactNode } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'

interface DetailDialogProps {
  readonly title: Label
  /**
   * Called by the button and by the dialog itself; the parent must then stop rendering this
   * component.
   */
  readonly onClose: () => void
  readonly children: ReactNode
}

/** One shift or cash session of the history. */
export function DetailDialog({ title, onClose, children }: DetailDialogProps) {
  const t = useT()
  return (
    <Dialog
      open
      size="large"
      title={t(title)}
      onOpenChange={onClose}
      footer={<Button onClick={onClose}>{t(common.close)}</Button>}
    >
      {children}
    </Dialog>
  )
}

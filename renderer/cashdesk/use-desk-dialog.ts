import { useState } from 'react'

/** How a dialog of the shifts page or the cash page ends. */
export interface DeskDialogEnds {
  /** Reloads the page before it closes the dialog, which then uncovers the new figures. */
  readonly onSent: () => Promise<void>
  readonly onClose: () => void
  readonly closeAndReload: () => void
}

/** Which of the page's dialogs is open. */
export function useDeskDialog<Name extends string>(reload: () => Promise<void>) {
  const [dialog, openDialog] = useState<Name>()
  const onClose = () => openDialog(undefined)
  const ends: DeskDialogEnds = {
    onSent: () => reload().then(onClose),
    onClose,
    closeAndReload() {
      onClose()
      void reload()
    },
  }
  return { dialog, openDialog, ends }
}

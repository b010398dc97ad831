/*
 * Shows the support dialog at the press of an icon button. Closing takes the dialog out of the
 * tree instead of hiding it, and `SupportDialog` relies on that to start afresh.
 */
import { LifeBuoy } from 'lucide-react'
import { useState } from 'react'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { SupportDialog } from './support-dialog.tsx'
import { support } from './support-labels.ts'

export function SupportButton() {
  const t = useT()
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <IconButton label={t(support.open)} className="rounded-full!" onClick={() => setOpen(true)}>
        <LifeBuoy aria-hidden />
      </IconButton>
      {isOpen && <SupportDialog onClose={() => setOpen(false)} />}
    </>
  )
}

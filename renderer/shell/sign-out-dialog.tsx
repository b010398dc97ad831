/*
 * Asks for confirmation before signing out and shows a busy state until `onLogout` settles. The
 * parent owns `open`, so the dialog closes by reporting false through `onOpenChange`.
 */
import { useState } from 'react'
import { auth } from '#renderer/access/auth-labels.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'

const question = { en: 'Do you want to sign out of this device?', ar: 'هل تريد تسجيل الخروج من هذا الجهاز؟' }
const loggingOut = { en: 'Logging out...', ar: 'جارٍ تسجيل الخروج...' }

interface SignOutDialogProps {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly onLogout: () => Promise<void>
}

export function SignOutDialog({ open, onOpenChange, onLogout }: SignOutDialogProps) {
  const t = useT()
  const [isBusy, setBusy] = useState(false)
  async function signOut() {
    setBusy(true)
    try {
      await onLogout()
    } finally {
      // Reached after a failure too: the dialog leaves its busy state and closes, and the
      // rejection goes on to whoever called `signOut`.
      setBusy(false)
      onOpenChange(false)
    }
  }
  return (
    <ConfirmActionDialog
      open={open}
      title={t(auth.logout)}
      description={t(question)}
      actionLabel={t(auth.logout)}
      busyLabel={t(loggingOut)}
      destructive
      isSubmitting={isBusy}
      onOpenChange={onOpenChange}
      onConfirm={signOut}
    />
  )
}

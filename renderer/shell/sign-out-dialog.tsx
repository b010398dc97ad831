import { auth } from '#renderer/access/auth-labels.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'

const question = { en: 'Do you want to sign out of this device?', ar: 'هل تريد تسجيل الخروج من هذا الجهاز؟' }
const loggingOut = { en: 'Logging out...', ar: 'جارٍ تسجيل الخروج...' }

interface SignOutDialogProps {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly onLogout: () => Promise<void>
}

export function SignOutDialog({ open, onOpenChange, onLogout }: SignOutDialogProps) {
  const t = useT()
  const { isBusy, error, run, clearError } = useAction()
  function change(isOpen: boolean) {
    clearError()
    onOpenChange(isOpen)
  }
  const signOut = async () => {
    if (await run(onLogout)) change(false)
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
      error={error?.message}
      onOpenChange={change}
      onConfirm={signOut}
    />
  )
}

import { useState } from 'react'
import { auth } from '#renderer/access/auth-labels.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { common } from './common-labels.ts'
import { useT } from './language.ts'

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
      setBusy(false)
      onOpenChange(false)
    }
  }
  return (
    <Dialog
      open={open}
      onOpenChange={onOpenChange}
      isBusy={isBusy}
      title={t(auth.logout)}
      description={t(question)}
      footer={
        <>
          <Button disabled={isBusy} onClick={() => onOpenChange(false)}>
            {t(common.cancel)}
          </Button>
          <Button look="danger" disabled={isBusy} onClick={signOut}>
            {t(isBusy ? loggingOut : auth.logout)}
          </Button>
        </>
      }
    />
  )
}

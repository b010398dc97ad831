/*
 * Words the confirmation for switching a user's access off or on and leaves the rest to
 * `ConfirmActionDialog`. The user's present state picks the direction.
 */
import type { SafeUserSummary } from '#contract/access.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { users } from './users-labels.ts'

interface UserStatusDialogProps {
  readonly user: SafeUserSummary
  readonly isSubmitting: boolean
  readonly error: string | undefined
  readonly onClose: () => void
  readonly onConfirm: () => void
}

/** Confirms disabling or re-enabling a user. */
export function UserStatusDialog({ user, onClose, ...others }: UserStatusDialogProps) {
  const t = useT()
  // The texts name what will happen, not what is: an active user gets the texts for disabling and
  // the destructive look, a disabled one those for re-enabling.
  const texts = user.isActive
    ? { title: users.disableUserTitle, description: users.disableUserDesc, action: users.disableUserTitle }
    : { title: users.reEnableUserTitle, description: users.reEnableUserDesc, action: users.reEnableUser }
  return (
    <ConfirmActionDialog
      open
      title={t(texts.title)}
      description={fill(t(texts.description), { name: user.displayName })}
      actionLabel={t(texts.action)}
      destructive={user.isActive}
      onOpenChange={onClose}
      {...others}
    />
  )
}

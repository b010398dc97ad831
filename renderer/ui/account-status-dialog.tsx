import { isolated } from '#common/unicode-text.ts'
import { common } from './common-labels.ts'
import { ConfirmActionDialog } from './confirm-action-dialog.tsx'
import { fill, type Label, useT } from './language.ts'
import { useAction } from './use-action.ts'

interface AccountStatusDialogProps {
  readonly account: { readonly id: string; readonly name: string; readonly isActive: boolean }
  /** The messages have a place for the name, which is `unnamed` when it is empty. */
  readonly labels: Record<'disable' | 'enable' | 'disableMessage' | 'enableMessage' | 'unnamed', Label>
  readonly requests: Record<'disable' | 'enable', (id: string) => Promise<unknown>>
  readonly onClose: () => void
  readonly onChanged: () => void
}

/** Confirms disabling or re-enabling a customer or a supplier. */
export function AccountStatusDialog(props: AccountStatusDialogProps) {
  const { account, labels, requests, onClose, onChanged } = props
  const t = useT()
  const toggling = useAction()
  const change = account.isActive ? 'disable' : 'enable'
  // isolated: the name may be in the other script than the sentence
  const name = isolated(account.name || t(labels.unnamed))
  return (
    <ConfirmActionDialog
      open
      title={t(labels[change])}
      description={fill(t(labels[`${change}Message`]), { name })}
      actionLabel={t(common[change])}
      destructive={account.isActive}
      isSubmitting={toggling.isBusy}
      error={toggling.error?.message}
      onOpenChange={onClose}
      onConfirm={async () => {
        if (await toggling.run(() => requests[change](account.id))) onChanged()
      }}
    />
  )
}

/*
 * Asks for confirmation before an item is deleted and leaves the deletion itself to `onConfirm`.
 * `useAction` runs it and supplies the busy state and the error that the dialog shows.
 */
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { menu } from './menu-labels.ts'

interface DeleteItemDialogProps {
  readonly item: SafeProductSummary
  readonly onConfirm: () => Promise<void>
  readonly onClose: () => void
}

export function DeleteItemDialog({ item, onConfirm, onClose }: DeleteItemDialogProps) {
  const t = useT()
  const direction = useDirection()
  const deleting = useAction()
  // A question like 'Delete {name}?' splits into 'Delete ' and '?', so that the name can stand in
  // its own `bdi` without disturbing the order of the text around it.
  const [before, after] = t(menu.deleteQuestion).split('{name}')
  return (
    <ConfirmActionDialog
      open
      destructive
      title={t(menu.deleteItem)}
      description={
        <span className="thumb-sized">
          {before}
          <bdi className="wrap-anywhere">{resolveProductDisplayName(item, direction)}</bdi>
          {after}
        </span>
      }
      actionLabel={t(menu.delete)}
      busyLabel={t(menu.deleting)}
      isSubmitting={deleting.isBusy}
      error={deleting.error?.message}
      onOpenChange={onClose}
      onConfirm={async () => {
        // A falsy result leaves the dialog open, with the error in view.
        if (await deleting.run(onConfirm)) onClose()
      }}
    />
  )
}

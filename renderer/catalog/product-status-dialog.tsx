import type { SafeProductSummary } from '#contract/products.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { products } from './product-labels.ts'

interface ProductStatusDialogProps {
  readonly product: SafeProductSummary
  readonly onClose: () => void
  readonly onConfirm: () => Promise<void>
}

/** Confirms disabling or re-enabling a product. */
export function ProductStatusDialog({ product, onClose, onConfirm }: ProductStatusDialogProps) {
  const t = useT()
  const toggling = useAction()
  const { name, isActive } = product
  const title = t(isActive ? products.disableProduct : products.reEnableProduct)
  return (
    <ConfirmActionDialog
      open
      title={title}
      description={
        <>
          <bdi>{name}</bdi> {t(isActive ? products.disableProductConfirm : products.enableProductConfirm)}
        </>
      }
      actionLabel={title}
      destructive={isActive}
      isSubmitting={toggling.isBusy}
      error={toggling.error?.message}
      onOpenChange={onClose}
      onConfirm={async () => {
        if (await toggling.run(onConfirm)) onClose()
      }}
    />
  )
}

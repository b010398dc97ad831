/*
 * Asks for confirmation before a product is switched between active and disabled, and runs the
 * caller's `onConfirm` once the user agrees. The product's current state picks the title, the
 * question and the destructive style. An active product with stock on hand also gets a warning,
 * which fetches the quantity and value itself if the user may see the value.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { products } from './product-labels.ts'

interface ProductStatusDialogProps {
  readonly product: SafeProductSummary
  /** For a user who may see what the stock is worth. */
  readonly showsValue: boolean
  readonly onClose: () => void
  readonly onConfirm: () => Promise<void>
}

/** Confirms disabling or re-enabling a product. */
export function ProductStatusDialog({ product, showsValue, onClose, onConfirm }: ProductStatusDialogProps) {
  const t = useT()
  const toggling = useAction()
  const { name, isActive, quantityOnHand } = product
  const title = t(isActive ? products.disableProduct : products.reEnableProduct)
  return (
    <ConfirmActionDialog
      open
      title={title}
      description={
        <>
          <bdi>{name}</bdi> {t(isActive ? products.disableProductConfirm : products.enableProductConfirm)}
          {isActive && quantityOnHand !== 0 && <LostStock product={product} showsValue={showsValue} />}
        </>
      }
      actionLabel={title}
      destructive={isActive}
      isSubmitting={toggling.isBusy}
      error={toggling.error?.message}
      onOpenChange={onClose}
      onConfirm={async () => {
        // Closes only if `run` comes back truthy. Otherwise the dialog stays open, so that the
        // message in `toggling.error` can be read and the action tried again.
        if (await toggling.run(onConfirm)) onClose()
      }}
    />
  )
}

function LostStock({ product, showsValue }: Pick<ProductStatusDialogProps, 'product' | 'showsValue'>) {
  const t = useT()
  const { id, quantityOnHand, unit } = product
  // Without `showsValue` nothing is requested, and the quantity comes from the product passed in.
  // The same quantity stands in while the request runs or when the list comes back empty.
  const stock = useRequest(
    async () => (showsValue ? (await ipcClient.inventory.list({ productId: id })).items[0] : undefined),
    [id, showsValue],
  )
  // Null leaves the value out of the text. A valuation of 0 is still shown, as the check below is
  // against null and not for truthiness.
  const valuation = stock.value?.valuation ?? null
  return (
    <span className="mt-2 block text-ink">
      {t(products.stockDisappears)}
      <span className="block font-semibold">
        {t(common.quantity)} <bdi>{stock.value?.quantityOnHand ?? quantityOnHand}</bdi>{' '}
        <bdi>{unit.symbol}</bdi>
        {valuation !== null && (
          <>
            {' · '}
            {t(products.stockValue)} <bdi>{formatMoney(valuation)}</bdi>
          </>
        )}
      </span>
    </span>
  )
}

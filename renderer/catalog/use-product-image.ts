/*
 * Keeps the image part of the product form: it loads the stored image, prepares a chosen file and
 * records the pending change as unchanged, selected or removed. Nothing is saved here; the form
 * sends `change` with its request. The preview and `isThere` are derived from that change and the
 * stored image.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import type { Label } from '#renderer/ui/language.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { imageErrorMessage, prepareProductImage } from './prepare-product-image.ts'
import type { ProductImageChange, SentImage } from './product-image-change.ts'

export type ProductImage = ReturnType<typeof useProductImage>

/** The product form's image: the stored one, and the pending change to it. */
export function useProductImage(
  product: Pick<SafeProductSummary, 'id' | 'hasImage'> | undefined,
  sent: readonly SentImage[],
) {
  const [change, setChange] = useState<ProductImageChange>({ status: 'unchanged' })
  const [isPreparing, setPreparing] = useState(false)
  const [error, setError] = useState<Label>()
  // Undefined for a new product or one without an image, and then no image is fetched.
  const storedId = product?.hasImage ? product.id : undefined
  const { value: stored } = useRequest(
    async () => (storedId ? ipcClient.products.getImage(storedId) : null),
    [storedId],
  )

  async function choose(file: File): Promise<void> {
    setError(undefined)
    setPreparing(true)
    try {
      // Set only once the file is prepared, so a file that fails leaves the earlier choice and its
      // preview in place.
      setChange({ status: 'selected', ...(await prepareProductImage(file)) })
    } catch (failure) {
      setError(imageErrorMessage(failure))
    }
    setPreparing(false)
  }
  function remove(): void {
    setError(undefined)
    // An image sent by an earlier attempt may have been stored although the product was opened
    // without one. Going back to unchanged would then leave it there.
    const mayBeStored = storedId !== undefined || sent.some(({ image }) => image.status === 'selected')
    setChange({ status: mayBeStored ? 'removed' : 'unchanged' })
  }
  // A selected image covers the stored one. After a removal this is false, so the preview goes
  // even though `stored` is still loaded.
  const shown = change.status === 'selected' ? change : change.status === 'unchanged' && stored
  return {
    change,
    isPreparing,
    error,
    /** True for a stored image even when fetching it fails. */
    isThere: change.status === 'selected' || (change.status === 'unchanged' && storedId !== undefined),
    preview: shown ? `data:${shown.mimeType};base64,${shown.data}` : undefined,
    choose,
    remove,
  }
}

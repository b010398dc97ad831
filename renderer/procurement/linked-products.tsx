/*
 * Lets the user search for products and tick those to link with a supplier. The search results
 * live in useFoundProducts, while the linked ids belong to the parent and change only through
 * `onChange`. A tick compares the two, so a new search changes which boxes are listed but not what
 * is linked.
 */
import { Alert } from '#renderer/ui/alert.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { nameAndSku, ProductFinder, useFoundProducts } from './product-finder.tsx'

interface LinkedProductsProps {
  readonly productIds: readonly string[]
  readonly onChange: (productIds: string[]) => void
}

/** Ticks the products that a supplier offers. Those that the search didn't find stay linked. */
export function LinkedProducts({ productIds, onChange }: LinkedProductsProps) {
  // `found` is undefined until a first search succeeds, which hides the list; an empty result
  // shows a message instead. After a failed search the earlier list stays, below the alert.
  const { found, hasFailed, find } = useFoundProducts()
  // Works on the full list of ids, not on the found ones: unticking "a" in ["a", "b"] gives ["b"],
  // even if "b" isn't on screen.
  const link = (productId: string, isLinked: boolean) =>
    onChange(isLinked ? [...productIds, productId] : productIds.filter(id => id !== productId))
  return (
    <fieldset className="flex min-w-0 flex-col gap-2">
      <legend className="mb-1.5 font-medium">المنتجات المرتبطة اختياريًا ({productIds.length})</legend>
      <ProductFinder placeholder="اسم المنتج أو SKU" onFind={find} />
      {hasFailed && <Alert>تعذر تحميل المنتجات.</Alert>}
      {found && (
        <div ref={bringIntoView} className="max-h-40 overflow-y-auto rounded-medium border px-3 py-1.5">
          {found.length === 0 && <p className="py-1 text-quiet">لا توجد منتجات مطابقة.</p>}
          {found.map(product => (
            <Checkbox
              key={product.id}
              className="py-1 wrap-anywhere"
              checked={productIds.includes(product.id)}
              onCheckedChange={isLinked => link(product.id, isLinked)}
            >
              {nameAndSku(product)}
            </Checkbox>
          ))}
        </div>
      )}
    </fieldset>
  )
}

/*
 * Renders a button that opens the catalog's reference lists in a side dialog. The lists come from
 * the `references` request, and `may` decides both whether the button exists and which add forms
 * the panel offers. After an addition the panel calls `references.reload`, so the same request
 * supplies the updated lists.
 */
import { Tags } from 'lucide-react'
import { useState } from 'react'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { CatalogReferencePanel } from './catalog-reference-panel.tsx'
import { products } from './product-labels.ts'
import type { ProductCatalog } from './use-product-catalog.ts'

interface CatalogReferencesProps extends Pick<ProductCatalog, 'references' | 'may'> {
  /**
   * Used for the button and the dialog title alike.
   */
  readonly label?: Label
}

/** Opens categories, brands and units in a side panel, leaving the page's height to the product list. */
export function CatalogReferences({
  references,
  may,
  label = products.catalogReferences,
}: CatalogReferencesProps) {
  const t = useT()
  const [isOpen, setOpen] = useState(false)
  // One readable list is enough to keep the button. The check stands after the hooks because React
  // needs the same hooks to run on every render, whatever the permissions are.
  if (!may('categories.read') && !may('brands.read') && !may('units.read')) return null
  return (
    <>
      <Button onClick={() => setOpen(true)}>
        <Tags />
        {t(label)}
      </Button>
      <Dialog atSide open={isOpen} onOpenChange={setOpen} title={t(label)}>
        {references.error && <Alert>{references.error}</Alert>}
        <Loaded request={references} label={t(common.loading)}>
          {lists => (
            <CatalogReferencePanel
              {...lists}
              canManageCategories={may('categories.create')}
              canManageBrands={may('brands.create')}
              canManageUnits={may('units.create')}
              onChanged={references.reload}
            />
          )}
        </Loaded>
      </Dialog>
    </>
  )
}

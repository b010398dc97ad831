/*
 * Connects the catalog hook with the list and its three dialogs. The hook supplies the filter, the
 * permissions and the save and load calls; the page itself holds just which dialog is open and for
 * which product. The list reports a product to edit or to toggle, that product opens a dialog, and
 * confirming it ends in save with the matching permission and IPC call. Buttons and the form are
 * rendered according to the permissions of the actor.
 */
import { Download, FileUp, LoaderCircle, Plus } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CreateProductInput, SafeProductSummary, UpdateProductInput } from '#contract/products.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { downloadExport } from '#renderer/ui/download-export.ts'
import { useT } from '#renderer/ui/language.ts'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { ProductFormDialog } from './product-form-dialog.tsx'
import { ProductImportWizard } from './product-import-wizard.tsx'
import { products } from './product-labels.ts'
import { ProductList } from './product-list.tsx'
import { ProductStatusDialog } from './product-status-dialog.tsx'
import { useProductCatalog } from './use-product-catalog.ts'

interface ProductManagementPageProps {
  readonly actor: AuthenticatedUser
}

/** The catalog page: search, edit, import and export products. */
export function ProductManagementPage({ actor }: ProductManagementPageProps) {
  const t = useT()
  const catalog = useProductCatalog(actor)
  const { filter, references, exporting, may, load, save } = catalog
  // Three states in one: undefined is closed, 'new' is an empty form, and a product is the one
  // being edited. The form dialog gets undefined as product in the first two cases and tells them
  // apart by open.
  const [edited, setEdited] = useState<SafeProductSummary | 'new'>()
  // Only opens and closes the wizard, which is rendered in either case so that a running import is
  // not cut off.
  const [isImporting, setImporting] = useState(false)
  const [pendingToggle, setPendingToggle] = useState<SafeProductSummary>()

  // Run through exporting, whose isBusy disables the button and shows the spinner until the file
  // has been handed to the download.
  const exportProducts = () =>
    exporting.run(async () => {
      // The page number is left out, so the export follows the search, status and brand of the
      // list and not the page being looked at.
      const { search, status, brandId } = filter
      const query = { search, status, brandId, categoryId: null, format: 'xlsx' } as const
      const { fileName, mimeType, dataBase64 } = await ipcClient.products.exportProducts(query)
      await downloadExport(fileName, mimeType, dataBase64)
    })
  // An update carries a productId and a new product does not, which is enough to choose both the
  // call and the permission.
  const saveProduct = (input: CreateProductInput | UpdateProductInput) =>
    'productId' in input
      ? save('products.update', () => ipcClient.products.update(input))
      : save('products.create', () => ipcClient.products.create(input))
  // The permission for disabling covers both directions. Which call is made depends on the product
  // as it was when the dialog opened: an active one is disabled, an inactive one enabled.
  const toggleActive = ({ id, isActive }: SafeProductSummary) =>
    save('products.disable', () =>
      isActive ? ipcClient.products.disable(id) : ipcClient.products.enable(id),
    )
  return (
    <Page>
      <PageHeader
        overline={t(products.catalogWorkspace)}
        title={t(products.productManagement)}
        description={t(products.managementDescription)}
      >
        {may('products.export') && !isWebClient && (
          <Button disabled={exporting.isBusy} onClick={exportProducts}>
            {exporting.isBusy ? <LoaderCircle className="animate-spin" /> : <Download />}
            {t(products.exportProducts)}
          </Button>
        )}
        {may('products.import') && (
          <Button onClick={() => setImporting(true)}>
            <FileUp />
            {t(products.importCsv)}
          </Button>
        )}
        {may('products.create') ? (
          <Button look="primary" onClick={() => setEdited('new')}>
            <Plus />
            {t(products.createProduct)}
          </Button>
        ) : (
          <Badge>{t(products.readOnlyAccess)}</Badge>
        )}
      </PageHeader>
      <ProductList catalog={catalog} onEdit={setEdited} onToggleActive={setPendingToggle} />
      {(may('products.create') || may('products.update')) && (
        <ProductFormDialog
          open={edited !== undefined}
          product={edited === 'new' ? undefined : edited}
          units={references.value?.units ?? []}
          onOpenChange={() => setEdited(undefined)}
          closeAndReload={() => {
            setEdited(undefined)
            // An earlier attempt may have been stored without an answer, so the list could be out
            // of date. The form closes at once and does not wait for the reload.
            void load()
          }}
          onSubmit={saveProduct}
        />
      )}
      <ProductImportWizard open={isImporting} onOpenChange={setImporting} onComplete={load} />
      {pendingToggle && (
        <ProductStatusDialog
          product={pendingToggle}
          showsValue={may('inventory.read')}
          onClose={() => setPendingToggle(undefined)}
          onConfirm={() => toggleActive(pendingToggle)}
        />
      )}
    </Page>
  )
}

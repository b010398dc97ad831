/*
 * Lays out the catalog state that the page passes in: toolbar, barcode lookup and references
 * above, table and pager below. Nothing is fetched or stored here. Changes to the filter or the
 * page go through catalog.change, and the answer returns in list. Editing and switching a product
 * on or off are handed to the parent, which opens the dialogs for them.
 */
import { PackageSearch } from 'lucide-react'
import type { SafeProductSummary } from '#contract/products.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard } from '#renderer/ui/page.tsx'
import { NO_PAGE, Pager } from '#renderer/ui/pager.tsx'
import { BarcodeLookup } from './barcode-lookup.tsx'
import { CatalogReferences } from './catalog-references.tsx'
import { products } from './product-labels.ts'
import { ProductTable } from './product-table.tsx'
import { ProductToolbar } from './product-toolbar.tsx'
import type { ProductCatalog } from './use-product-catalog.ts'

interface ProductListProps {
  readonly catalog: ProductCatalog
  readonly onEdit: (product: SafeProductSummary) => void
  readonly onToggleActive: (product: SafeProductSummary) => void
}

/** The product table with its filters, sorting and pager. */
export function ProductList({ catalog, onEdit, onToggleActive }: ProductListProps) {
  const t = useT()
  // The toolbar gets undefined for brands when the user may not read them, but an empty list while
  // the references have not arrived, so it can tell the two cases apart.
  const { filter, change, list, references, error, lookup, may } = catalog
  // NO_PAGE fills in until there is a first answer. The page here belongs to the answer and stands
  // in the pager text, while the pager itself is driven by filter.page, the page asked for; the
  // two can differ while a new page is loading.
  const { total, pageSize, page } = list.value ?? NO_PAGE
  return (
    <>
      <div className="flex flex-col gap-2.5">
        <ProductToolbar
          filter={filter}
          brands={may('brands.read') ? (references.value?.brands ?? []) : undefined}
          onChange={change}
        />
        <div className="flex items-center gap-2.5">
          <BarcodeLookup lookup={lookup} />
          <CatalogReferences references={catalog.references} may={catalog.may} />
          <Badge>
            {total} {t(products.productsCount)}
          </Badge>
        </div>
      </div>
      {error && <Alert>{error}</Alert>}
      <ListCard>
        <Loaded request={list} label={t(products.loadingProducts)}>
          {({ items }) =>
            items.length > 0 ? (
              <ProductTable
                products={items}
                canUpdate={may('products.update')}
                canDisable={may('products.disable')}
                onEdit={onEdit}
                onToggleActive={onToggleActive}
              />
            ) : (
              <EmptyState
                icon={<PackageSearch />}
                title={t(products.noProductsFound)}
                hint={t(products.noProductsHint)}
              />
            )
          }
        </Loaded>
        <Pager
          text={`${t(common.page)} ${page} · ${total} ${t(products.pageTotal)}`}
          page={filter.page}
          total={total}
          pageSize={pageSize}
          isBusy={list.isBusy}
          onPageChange={page => change({ page })}
        />
      </ListCard>
    </>
  )
}

/*
 * Draws the search, filter and sort controls above the product list. It keeps no filter state of
 * its own: the values come from `filter`, and a change goes out through `onChange` as a partial
 * filter, which the owner merges and sends back down. The brand filter is a component of its own,
 * so that it can skip renders that the other controls cause.
 */
import { memo } from 'react'
import type { SafeBrandSummary } from '#contract/catalog.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Toolbar } from '#renderer/ui/page.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { products } from './product-labels.ts'
import type { ProductFilter } from './use-product-catalog.ts'

interface ProductToolbarProps {
  /**
   * The single source for what the controls show. A change that the owner doesn't merge into it
   * won't appear in them.
   */
  readonly filter: ProductFilter
  /** Absent when the user may not read brands. */
  readonly brands?: readonly SafeBrandSummary[]
  /**
   * Gets just the fields that change, so the receiver must merge them into the current filter and
   * not replace it. Picking a status sends `{ status, page: 1 }` and leaves search, brand and
   * sorting alone.
   */
  readonly onChange: (part: Partial<ProductFilter>) => void
}

/** Changing a filter resets to page 1; changing the sort order doesn't. */
export function ProductToolbar({ filter, brands, onChange }: ProductToolbarProps) {
  const t = useT()
  return (
    <Toolbar>
      <SearchField
        label={t(products.searchProductsAria)}
        placeholder={t(products.searchPlaceholder)}
        value={filter.search}
        onValueChange={search => onChange({ search, page: 1 })}
      />
      <Select
        aria-label={t(products.filterByStatusAria)}
        options={[
          { value: 'all', text: t(products.allStatuses) },
          { value: 'active', text: t(common.active) },
          { value: 'disabled', text: t(common.disabled) },
        ]}
        value={filter.status}
        onValueChange={status => onChange({ status, page: 1 })}
      />
      {brands && <BrandFilter brandId={filter.brandId} brands={brands} onChange={onChange} />}
      <Select
        aria-label={t(products.sortProductsAria)}
        options={[
          { value: 'name', text: t(common.name) },
          { value: 'sku', text: t(common.sku) },
          { value: 'sellingPrice', text: t(products.sellingPrice) },
          { value: 'createdAt', text: t(products.createdDate) },
        ]}
        value={filter.sortBy}
        onValueChange={sortBy => onChange({ sortBy })}
      />
      <Select
        aria-label={t(products.sortDirectionAria)}
        options={[
          { value: 'asc', text: t(products.ascending) },
          { value: 'desc', text: t(products.descending) },
        ]}
        value={filter.sortDirection}
        onValueChange={sortDirection => onChange({ sortDirection })}
      />
    </Toolbar>
  )
}

/**
 * Takes the brand id and not the whole filter, which is a new object after each keystroke and
 * would defeat the memo. For the same reason, `brands` and `onChange` must keep their identity
 * between renders.
 */
interface BrandFilterProps extends Pick<ProductToolbarProps, 'onChange'> {
  readonly brandId: ProductFilter['brandId']
  readonly brands: readonly SafeBrandSummary[]
}

/** Memoized: thousands of brands needn't re-render on every keystroke in the search. */
const BrandFilter = memo(function BrandFilter({ brandId, brands, onChange }: BrandFilterProps) {
  const t = useT()
  return (
    <Select
      aria-label={t(products.filterByBrandAria)}
      options={[
        { value: ALL, text: t(products.allBrands) },
        ...brands.map(({ id, name }) => ({ value: id, text: name })),
      ]}
      value={brandId ?? ALL}
      onValueChange={id => onChange({ brandId: id === ALL ? null : id, page: 1 })}
    />
  )
})

/**
 * The option value for no brand filter. The filter itself holds null for that, so it is translated
 * both ways: null selects this option, and choosing it sends null. Being read only at render, it
 * may be declared below its user.
 */
const ALL = 'all'

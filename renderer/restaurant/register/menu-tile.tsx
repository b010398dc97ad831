import { memo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { resolveProductDisplayName } from '#renderer/catalog/product-display-name.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { ItemPicture } from '../item-picture.tsx'

interface MenuTileProps {
  readonly item: SafeProductSummary
  readonly onTap: (item: SafeProductSummary) => void
}

/** Memoized: neither a tap nor a key in the search box renders the tiles again. */
export const MenuTile = memo(function MenuTile({ item, onTap }: MenuTileProps) {
  const name = resolveProductDisplayName(item, useDirection())
  return (
    <button
      type="button"
      className="flex select-none flex-col overflow-hidden rounded-medium border bg-raised text-start hover:border-accent focus-visible:-outline-offset-2 active:border-accent active:bg-accent-soft"
      onClick={() => onTap(item)}
    >
      <ItemPicture item={item} />
      <span className="grow px-2.5 pt-2 text-large font-medium wrap-anywhere">
        <bdi>{name}</bdi>
      </span>
      <span className="flex flex-wrap items-baseline justify-between gap-x-2 px-2.5 pb-2">
        <span className="text-large font-semibold text-accent-text tabular-nums">
          {formatMoney(item.sellingPrice)}
        </span>
        {item.category && <bdi className="text-tiny text-quiet wrap-anywhere">{item.category.name}</bdi>}
      </span>
    </button>
  )
})

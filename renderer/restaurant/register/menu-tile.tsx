/*
 * Draws one menu item as a button with its picture, name, price and category. A press reaches the
 * shared entry object in two steps: touch when the pointer goes down, then tap on the click.
 */
import { memo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { ItemPicture } from '../item-picture.tsx'
import type { ItemEntry } from './item-entry.ts'

interface MenuTileProps {
  /**
   * Memo compares props by reference, so this object and entry must keep their identity between
   * renders for a tile to be skipped.
   */
  readonly item: SafeProductSummary
  /**
   * Touch and tap need not come in pairs: a keyboard press gives a tap without a touch, and a
   * press that turns into scrolling gives a touch without a tap.
   */
  readonly entry: ItemEntry
}

/** Memoized and contained: neither a tap nor a key in the search box renders or paints the other tiles again. */
export const MenuTile = memo(function MenuTile({ item, entry }: MenuTileProps) {
  const name = resolveProductDisplayName(item, useDirection())
  return (
    <button
      type="button"
      className="flex select-none flex-col rounded-medium border bg-raised text-start contain-content hover:border-accent focus-visible:-outline-offset-2 active:border-accent active:bg-accent-soft"
      onPointerDown={() => entry.touch(item)}
      onClick={() => entry.tap(item)}
    >
      <ItemPicture item={item} />
      <span className="grow px-2.5 pt-2 text-large font-medium wrap-anywhere">
        <bdi>{name}</bdi>
      </span>
      <span className="flex flex-col items-start px-2.5 pb-2">
        <span className="text-large font-semibold text-accent-text tabular-nums">
          {formatMoney(item.sellingPrice)}
        </span>
        {item.category && <bdi className="text-tiny text-quiet wrap-anywhere">{item.category.name}</bdi>}
      </span>
    </button>
  )
})

/*
 * Shows one menu item as a card: picture, name, price with its category, and the buttons to edit
 * or delete it. The card keeps no state and changes nothing itself; a button hands the item to the
 * callback it was given, and the parent opens the dialog.
 */
import { Pencil, Trash2 } from 'lucide-react'
import { memo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { ItemPicture } from '../item-picture.tsx'
import { menu } from './menu-labels.ts'
import './menu-card.css'

/**
 * The memoized card compares these props by identity. A callback created anew on each render of
 * the parent would make every card render again, so pass stable ones such as state setters.
 */
interface MenuCardProps {
  readonly item: SafeProductSummary
  /** Each is absent without its permission. */
  readonly onEdit?: (item: SafeProductSummary) => void
  /**
   * The items tab passes this with either the permission to disable products or the one to update
   * them.
   */
  readonly onDelete?: (item: SafeProductSummary) => void
}

/**
 * The slightly translucent ground keeps an icon readable on a picture of any colour. The `!` marks
 * the radius as important, so that it wins over one from the button's other classes.
 */
const OVER_PICTURE = 'rounded-full! bg-raised/90 shadow-low'

/** Memoized: hundreds of cards needn't re-render on every keystroke in the search. */
export const MenuCard = memo(function MenuCard({ item, onEdit, onDelete }: MenuCardProps) {
  const t = useT()
  // Follows the interface's direction, so a change of language renders the card again in spite of
  // the memo.
  const name = resolveProductDisplayName(item, useDirection())
  return (
    <li
      aria-label={name}
      className="menu-card relative flex flex-col overflow-hidden rounded-medium border bg-raised"
    >
      <ItemPicture item={item} />
      <div className="flex grow flex-col justify-between gap-1 px-3 py-2.5">
        <h2 className="text-large font-medium wrap-anywhere">
          <OwnDirection>{name}</OwnDirection>
        </h2>
        <p className="flex flex-wrap items-baseline justify-between gap-x-2">
          <span className="text-large font-semibold text-accent-text tabular-nums">
            {formatMoney(item.sellingPrice)}
          </span>
          {item.category && (
            <span className="min-w-0 text-small text-quiet">
              <CutText>{item.category.name}</CutText>
            </span>
          )}
        </p>
      </div>
      <div className="menu-card-buttons absolute inset-e-1.5 top-1.5 flex flex-col gap-1.5 transition-opacity">
        {onEdit && (
          <IconButton label={t(menu.editItem)} className={OVER_PICTURE} onClick={() => onEdit(item)}>
            <Pencil />
          </IconButton>
        )}
        {onDelete && (
          <IconButton label={t(menu.deleteItem)} className={OVER_PICTURE} onClick={() => onDelete(item)}>
            <Trash2 className="text-bad" />
          </IconButton>
        )}
      </div>
    </li>
  )
})

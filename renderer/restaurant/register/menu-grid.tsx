/*
 * Lays out the loaded menu items as tiles in a scrolling grid and shows the state of the list
 * around them. What appears comes from the flags of the menu prop: a loading line before the first
 * items, an empty state, or a retry button. The entry prop is handed unchanged to every tile.
 */
import { UtensilsCrossed } from 'lucide-react'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { LoadMoreButton } from '../load-more-button.tsx'
import type { ProductPages } from '../use-product-pages.ts'
import { cafeRegister } from './cafe-register-labels.ts'
import type { ItemEntry } from './item-entry.ts'
import { MenuTile } from './menu-tile.tsx'

interface MenuGridProps {
  readonly menu: ProductPages
  readonly entry: ItemEntry
}

export function MenuGrid({ menu, entry }: MenuGridProps) {
  const t = useT()
  // The key makes React mount a new scroll container when listKey changes, so a different list
  // starts at the top. Retry appears only when loading failed and hasMore is false; otherwise
  // LoadMoreButton stands alone below the tiles.
  return (
    <div key={menu.listKey} className="flex min-h-40 grow flex-col gap-3 overflow-y-auto contain-strict">
      <div className="grid grid-cols-[repeat(auto-fill,minmax(7.25rem,1fr))] gap-2.5 empty:hidden xl:grid-cols-[repeat(auto-fill,minmax(9.5rem,1fr))]">
        {menu.items.map(item => (
          <MenuTile key={item.id} item={item} entry={entry} />
        ))}
      </div>
      {menu.isBusy && menu.items.length === 0 && <BusyLine className="late">{t(common.loading)}</BusyLine>}
      {menu.isEmpty && (
        <EmptyState
          icon={<UtensilsCrossed />}
          title={t(cafeRegister.emptyMenu)}
          isNarrowed={menu.isNarrowed}
        />
      )}
      {menu.hasFailed && !menu.hasMore && (
        <Button size="large" className="self-center" onClick={menu.reload}>
          {t(common.retry)}
        </Button>
      )}
      <LoadMoreButton pages={menu} />
    </div>
  )
}

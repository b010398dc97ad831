/*
 * Stacks the search field, category buttons, tile grid and alerts that make up the menu side of
 * the register. Search text and chosen category live in the menu prop: the controls write through
 * its setters, and the grid reads the same object. Only the category list is requested here.
 */
import { Printer } from 'lucide-react'
import type { ReactNode } from 'react'
import { printing } from '#renderer/documents/printing-labels.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { CategoryButtons } from '../category-buttons.tsx'
import { menuSearch } from '../menu-search-labels.ts'
import type { ProductPages } from '../use-product-pages.ts'
import { cafeRegister } from './cafe-register-labels.ts'
import type { ItemEntry } from './item-entry.ts'
import { menuCategories } from './menu-categories.ts'
import { MenuGrid } from './menu-grid.tsx'

interface MenuPanelProps {
  readonly menu: ProductPages
  readonly entry: ItemEntry
  /**
   * Chooses the source of the category buttons: the category list itself, or the categories found
   * on the sale items.
   */
  readonly mayReadCategories: boolean
  /** Absent for a user who may not see the printer settings. */
  readonly onPrinting?: () => void
  /** The screen's alerts. They stand under the tiles, so that none moves under the thumb. */
  readonly children: ReactNode
}

export function MenuPanel({ menu, entry, mayReadCategories, onPrinting, children }: MenuPanelProps) {
  const t = useT()
  // Empty until the request has answered, so the panel renders without waiting. Without the right
  // to read categories, the request walks the items 100 at a time: 250 items take three calls,
  // ending when 3 × 100 reaches the total. A change of the permission asks again.
  const { value: categories = [] } = useRequest(() => menuCategories(mayReadCategories), [mayReadCategories])
  return (
    <div className="flex min-w-0 grow flex-col gap-2.5 max-md:min-h-full">
      <div className="flex gap-2">
        <SearchField
          label={t(menuSearch.label)}
          placeholder={t(menuSearch.placeholder)}
          className="grow text-large [&>input]:h-11"
          value={menu.search}
          onValueChange={menu.setSearch}
        />
        {onPrinting && (
          <Button size="large" title={t(printing.printing)} className="px-3.5!" onClick={onPrinting}>
            <Printer />
            <span className="max-xl:sr-only">{t(printing.printing)}</span>
          </Button>
        )}
      </div>
      <CategoryButtons categories={categories} value={menu.categoryId} onValueChange={menu.setCategoryId} />
      <MenuGrid menu={menu} entry={entry} />
      {menu.hasFailed && <Alert>{t(cafeRegister.loadFailed)}</Alert>}
      {children}
    </div>
  )
}

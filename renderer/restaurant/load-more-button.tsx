/*
 * Renders a button that asks `pages` for its next page, disabled and relabelled while a load is
 * running, so that a second click can't start another.
 */
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import type { ProductPages } from './use-product-pages.ts'

const LOAD_MORE = { en: 'Load more', ar: 'عرض المزيد' }
const LOADING = { en: 'Loading...', ar: 'جارٍ التحميل...' }

/** Under a list of products, while it has another page. */
export function LoadMoreButton({ pages }: { readonly pages: ProductPages }) {
  const t = useT()
  if (!pages.hasMore) return null
  return (
    <Button size="large" className="min-w-48 self-center" disabled={pages.isBusy} onClick={pages.loadMore}>
      {t(pages.isBusy ? LOADING : LOAD_MORE)}
    </Button>
  )
}

/*
 * Words the results of creating a site and of publishing its menu, with the counts put into both
 * languages.
 */
import type { MenuPublication } from '#contract/online.ts'
import type { Label } from '#renderer/ui/language.ts'

/** The answer to a new site. Its menu may still be missing. */
export const createdNotice = (menu: MenuPublication | null): Label =>
  menu
    ? {
        en: `Menu published: ${menu.products} items in ${menu.categories} sections.`,
        ar: `تم نشر المنيو على موقعك: ${menu.products} صنف في ${menu.categories} قسم.`,
      }
    : {
        en: 'Site created. The menu is not published yet — press "Sync menu".',
        ar: 'أُنشئ الموقع. لم يُنشر المنيو بعد — اضغط "مزامنة المنيو".',
      }

export function publishedNotice({ products, categories, warnings }: MenuPublication): Label {
  // Rejected photos are mentioned only if there are some: 40 products, 5 categories and 2 warnings
  // give "Menu published: 40 items in 5 sections (2 photos rejected)."
  const rejected =
    warnings > 0 ? { en: ` (${warnings} photos rejected)`, ar: ` (${warnings} صورة لم تُقبل)` } : NONE
  return {
    en: `Menu published: ${products} items in ${categories} sections${rejected.en}.`,
    ar: `تم نشر المنيو: ${products} صنف في ${categories} قسم${rejected.ar}.`,
  }
}

/**
 * Empty in both languages, so the sentence closes without a gap. It may stand below its user
 * because it is read only when the function is called, after the module has loaded.
 */
const NONE: Label = { en: '', ar: '' }

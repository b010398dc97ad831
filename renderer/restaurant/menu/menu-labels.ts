import type { Label } from '#renderer/ui/language.ts'

/** The texts of the menu page. */
export const menu = {
  restaurant: { en: 'Restaurant', ar: 'المطعم' },
  title: { en: 'Menu', ar: 'المنيو' },
  sections: { en: 'Menu sections', ar: 'أقسام المنيو' },
  items: { en: 'Items', ar: 'الأصناف' },
  supplies: { en: 'Supplies', ar: 'المستلزمات' },
  options: { en: 'Options', ar: 'الخيارات' },
} satisfies Record<string, Label>

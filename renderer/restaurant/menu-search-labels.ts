import type { Label } from '#renderer/ui/language.ts'

/** The search box over the menu, at the register and on the menu page. */
export const menuSearch = {
  label: { en: 'Search menu', ar: 'بحث المنيو' },
  placeholder: { en: 'Search menu...', ar: 'ابحث في المنيو...' },
} satisfies Record<string, Label>

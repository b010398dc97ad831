/*
 * Holds the English and Arabic texts for counting, and maps a stocktake's status to its label.
 */
import type { SafeStocktakeSummary } from '#contract/stocktakes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { inventory } from '../inventory-labels.ts'

/**
 * Words in braces are filled in by the caller under exactly those names, so both languages must
 * keep them: with total 500 and count 20, `leftOut` says that the first 500 products are held and
 * 20 left out. `satisfies` checks the shape of each entry yet keeps the keys known, so a misspelt
 * one fails to compile.
 */
export const counting = {
  progress: { en: '{count} of {total} counted', ar: 'تم عدّ {count} من {total}' },
  nextUncounted: { en: 'Next uncounted', ar: 'التالي غير المعدود' },
  notCounted: { en: 'Not counted', ar: 'لم يُعد' },
  notSavedYet: { en: 'Not saved yet', ar: 'لم يُحفظ بعد' },
  notSaved: { en: 'Not saved', ar: 'لم يُحفظ' },
  saved: { en: 'Saved', ar: 'محفوظ' },
  unsavedCounts: { en: 'Counts that were not saved: {count}', ar: 'كميات معدودة لم تُحفظ: {count}' },
  leftOut: {
    en: 'A stocktake holds the first {total} products by name. Products left out: {count}.',
    ar: 'يتسع الجرد لأول {total} منتج حسب الاسم. المنتجات التي بقيت خارجه: {count}.',
  },
  olderOpen: {
    en: 'Older stocktakes that are still open: {count}. When this one is completed or cancelled, “{name}” shows again with its counts.',
    ar: 'عمليات جرد أقدم ما زالت مفتوحة: {count}. عند إتمام هذا الجرد أو إلغائه يظهر «{name}» من جديد بكمياته المعدودة.',
  },
  cancelTitle: { en: 'Cancel this stocktake?', ar: 'إلغاء هذا الجرد؟' },
  cancelWarning: {
    en: 'What has been counted will not be applied to the stock, and the stocktake cannot be opened again.',
    ar: 'لن تُطبَّق الكميات المعدودة على المخزون، ولا يمكن فتح الجرد من جديد.',
  },
  cancelStocktake: { en: 'Cancel stocktake', ar: 'إلغاء الجرد' },
} satisfies Record<string, Label>

/**
 * Keyed by the contract's status type, so a status added there fails to compile until it has a
 * label here.
 */
export const stocktakeStatusLabels: Readonly<Record<SafeStocktakeSummary['status'], Label>> = {
  open: common.open,
  completed: inventory.stocktakeCompleted,
  cancelled: inventory.stocktakeCancelled,
}

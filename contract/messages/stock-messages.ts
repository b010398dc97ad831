/** What stock actions and stocktakes refuse. */
export const stockMessages = {
  stockShortToIssue: {
    en: 'Insufficient stock to issue.',
    ar: 'المخزون لا يكفي لصرف هذه الكمية.',
  },
  stockShortToWriteOff: {
    en: 'Insufficient stock to write off.',
    ar: 'المخزون لا يكفي لإتلاف هذه الكمية.',
  },
  stockShortToReturn: {
    en: 'Insufficient stock to return {detail}.',
    ar: 'المخزون لا يكفي لإرجاع {detail}.',
  },
  stockUnchanged: {
    en: 'Counted quantity matches current stock.',
    ar: 'الكمية المعدودة تطابق المخزون الحالي.',
  },
  stocktakeNotFound: { en: 'The requested stocktake was not found.', ar: 'الجرد المطلوب غير موجود.' },
  // the detail says in English what was tried, so the Arabic does without it
  stocktakeClosed: {
    en: 'Only open stocktakes can be {detail}.',
    ar: 'هذا الجرد مكتمل أو ملغى، ولا يمكن تغييره.',
  },
  stocktakeUncounted: {
    en: 'All stocktake lines must be counted before completion.',
    ar: 'يجب عدّ جميع بنود الجرد قبل إتمامه.',
  },
  notInStocktake: { en: 'Product is not part of this stocktake.', ar: 'هذا المنتج ليس ضمن هذا الجرد.' },
  batchStockShort: {
    en: 'Insufficient batch stock for this operation.',
    ar: 'لا تكفي الكمية المتوفرة بهذه الحالة لإتمام العملية.',
  },
} as const

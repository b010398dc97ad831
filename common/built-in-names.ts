/*
 * Turns the stored English name of a built-in record into the reader's language when it is shown.
 * A name that the table doesn't know, such as one a shop typed itself, comes back unchanged.
 */
import { type Label, labelIn } from './label.ts'

/** Translations for built-in records, keyed by their stored English name. */
const BUILT_IN_NAMES: Readonly<Record<string, Label>> = {
  Piece: { en: 'Piece', ar: 'قطعة' },
  Kilogram: { en: 'Kilogram', ar: 'كيلوغرام' },
  Liter: { en: 'Liter', ar: 'لتر' },
  Box: { en: 'Box', ar: 'كرتون' },
  'Main Branch': { en: 'Main Branch', ar: 'الفرع الرئيسي' },
  'Main Register': { en: 'Main Register', ar: 'الصندوق الرئيسي' },
  'Walk-in customer': { en: 'Walk-in customer', ar: 'عميل مباشر' },
  Administrator: { en: 'Administrator', ar: 'مدير النظام' },
  Manager: { en: 'Manager', ar: 'مدير' },
  Cashier: { en: 'Cashier', ar: 'كاشير' },
}

/**
 * The caller's `t` chooses the language, so what is stored stays English whoever reads it.
 */
export function builtInName(name: string, t: (label: Label) => string): string {
  const label = labelIn(BUILT_IN_NAMES, name)
  return label ? t(label) : name
}

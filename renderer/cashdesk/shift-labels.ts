/*
 * Pairs each shift text in English with its Arabic one.
 */
import type { Label } from '#renderer/ui/language.ts'

export const shifts = {
  notStarted: { en: 'Not started', ar: 'لم تبدأ' },
  openSince: { en: 'Open since', ar: 'مفتوحة منذ' },
} satisfies Record<string, Label>

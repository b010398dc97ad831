import type { readAccountingSettings } from '#main/accounting/index.ts'
import type { Period } from '../period.ts'

export type Books = ReturnType<typeof readAccountingSettings>

/** The part of a period that the books don't know: all that came before they were switched on. */
export function beforeBooks({ enabled, cutoverAt }: Books, { from, to }: Period): Period {
  if (!enabled || cutoverAt === null || to < cutoverAt) return { from, to }
  return { from, to: new Date(Date.parse(cutoverAt) - 1).toISOString() }
}

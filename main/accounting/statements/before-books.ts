import type { Reader } from '#main/runtime/index.ts'
import type { Period } from '../calendar.ts'
import { readAccountingSettings } from '../journal/books.ts'

/**
 * The part of a period whose documents aren't in the books: all of it in a shop without books, and an empty one, which ends
 * before it starts, once they have begun.
 */
export function beforeBooks(db: Reader, { from = '', to = '9999' }: Period): Required<Period> {
  const { cutoverAt } = readAccountingSettings(db)
  return { from, to: cutoverAt !== null && cutoverAt <= to ? momentBefore(cutoverAt) : to }
}

const momentBefore = (time: string): string => new Date(Date.parse(time) - 1).toISOString()

import { closeSync, openSync, writeSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { z } from 'zod'
import { isoDateTimeSchema } from '#contract/building-blocks.ts'
import { attempt, isoNow, replaceFile } from '#main/runtime/index.ts'
import type { ShopState } from '../backed-up-shop.ts'
import { readJsonFile } from '../json-file.ts'

const noteSchema = z.object({
  origin: z.string(),
  lastInvoice: z.object({ number: z.int().min(0), text: z.string() }),
  lastPurchase: z.int().min(0),
  at: isoDateTimeSchema,
})
export type NumberNote = z.infer<typeof noteSchema>

/** A shorter note then covers all of the one before. */
const LENGTH = 400

/** Beside its database, such as "brisk-counter-numbers.json". */
export const numberNoteOf = (databaseFile: string): string =>
  join(dirname(databaseFile), `${basename(databaseFile, '.db')}-numbers.json`)

/** Undefined where there is none, or nobody can read it. */
export const readNumberNote = (databaseFile: string): NumberNote | undefined =>
  attempt('missing-sales', () => readJsonFile(numberNoteOf(databaseFile), noteSchema))

/**
 * Notes the numbers that a shop has given, for the case that its database loses them with its log. It isn't flushed: a
 * sale would wait for the disk twice, and after a power cut the log is there.
 */
export function writeNumberNote(
  databaseFile: string,
  { origin, lastInvoice, lastPurchase }: ShopState,
): void {
  const path = numberNoteOf(databaseFile)
  const text = JSON.stringify({ origin, lastInvoice, lastPurchase, at: isoNow() }).padEnd(LENGTH)
  let file: number
  try {
    file = openSync(path, 'r+')
  } catch (failure) {
    // the till doesn't wait for a virus scanner that has the note open: the next number comes soon
    if (!(failure instanceof Error && 'code' in failure && failure.code === 'ENOENT')) throw failure
    replaceFile(path, text)
    return
  }
  try {
    writeSync(file, text)
  } finally {
    closeSync(file)
  }
}

import { z } from 'zod'
import { MAX_AMOUNT } from '#common/decimal.ts'

export const recordIdSchema = z
  .string()
  .trim()
  .min(1)
  .max(128)
  .regex(/^[A-Za-z0-9_-]+$/, 'Invalid id')

export const moneySchema = z.number().min(0).max(MAX_AMOUNT)
export const signedMoneySchema = z.number().min(-MAX_AMOUNT).max(MAX_AMOUNT)

// zod's default pattern requires seconds, which a stored or sent timestamp may omit.
const dateTimePatterns = [z.regexes.datetime({}), z.regexes.datetime({ precision: -1 })]
/** A timestamp in a result or a query: ISO-8601 in UTC. */
export const isoDateTimeSchema = z.stringFormat('datetime', text =>
  dateTimePatterns.some(pattern => pattern.test(text)),
)

/** The paging fields of a list query. */
export const pageFields = {
  page: z.int().min(1).default(1),
  pageSize: z.int().min(1).max(100).default(25),
}

/** A page of records with the count of all that match. */
export const pageOf = <Item extends z.ZodType>(item: Item) =>
  z.object({ items: z.array(item), total: z.int(), page: z.int(), pageSize: z.int() })

// Field rules that several groups of requests and results share.
import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'

/** A free text that may be left out. */
export const optionalText = (longest: number) => z.string().trim().max(longest).nullish()

export const emailSchema = z
  .string()
  .max(254, schemaText(formMessages.email))
  .pipe(z.email(schemaText(formMessages.emailForm)))

/** A share in hundredths of a percent. */
export const basisPointsSchema = z.int().min(0).max(10_000)

/** The place among others in a list that the user orders. */
export const sortOrderSchema = z.int().min(0).max(10_000).default(0)

/** The user who did something, as a result names them. */
export const actorSchema = z.object({ id: recordIdSchema, displayName: z.string() })

/** One line in the account of a customer or a supplier. */
export const statementLine = {
  date: isoDateTimeSchema,
  reference: z.string().nullable(),
  description: z.string(),
  debit: z.number(),
  credit: z.number(),
  /** After this line. */
  balance: z.number(),
}
export const statementTotals = {
  totalDebits: z.number(),
  totalCredits: z.number(),
  closingBalance: z.number(),
}

/** A trimmed text with one message for both too short and too long. */
export const trimmedText = (min: number, max: number, message: string) =>
  z.string().trim().min(min, message).max(max, message)

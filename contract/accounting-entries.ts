/*
 * Describes what can be asked about single journal entries: posting one by hand, reversing it, the
 * next number, and attaching or opening an invoice. Each zod schema gives both the run-time check
 * of a request and, through z.infer, its TypeScript type. The channel table at the end ties a
 * request schema to a result type. Results are typed only, so nothing here checks them at run
 * time.
 */
import { z } from 'zod'
import { isoDate, ledgerIdSchema, money } from './accounting.ts'
import type { JournalEntrySummary } from './accounting-results.ts'
import { defineChannels, typed } from './channel.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { optionalText } from './shared-fields.ts'

/**
 * The name is trimmed before its length is counted, so one of blanks alone is refused. Base64
 * turns 3 bytes into 4 characters: 5 MB (5,242,880 bytes) becomes 6,990,508 characters, which fits
 * under the limit of 7,200,000. The pattern allows "=" only at the end, at most twice, and no line
 * breaks.
 */
export const attachmentInputSchema = z.object({
  fileName: z.string().trim().min(1).max(200, schemaText(formMessages.invoiceFileName)),
  mimeType: z.enum(['application/pdf', 'image/png', 'image/jpeg', 'image/webp']),
  dataBase64: z
    .string()
    .min(4)
    .max(7_200_000)
    .regex(/^[A-Za-z0-9+/]+={0,2}$/),
})
export type AttachmentInput = z.infer<typeof attachmentInputSchema>

/**
 * This checks the shape only: whether debits equal credits is not compared here. Optional parts
 * may be absent or null. The description is trimmed, but a line's memo is kept as written.
 */
export const manualEntryInputSchema = z.object({
  date: isoDate,
  description: z.string().trim().min(1).max(300),
  reference: optionalText(80),
  attachment: attachmentInputSchema.nullish(),
  lines: z
    .array(
      z.object({
        accountId: ledgerIdSchema,
        debit: money,
        credit: money,
        memo: z.string().max(200).nullish(),
        costCenterId: ledgerIdSchema.nullish(),
      }),
    )
    .min(2)
    .max(100, schemaText(formMessages.entryLines)),
})
export type ManualEntryInput = z.infer<typeof manualEntryInputSchema>

/**
 * The reason has no minimum, so one of blanks alone passes and arrives trimmed to nothing.
 */
const reverseEntryInputSchema = z.object({
  entryId: ledgerIdSchema,
  reason: z.string().trim().max(300),
})
export type ReverseEntryInput = z.infer<typeof reverseEntryInputSchema>

const attachInputSchema = z.object({ entryId: ledgerIdSchema, attachment: attachmentInputSchema })
export type AttachInput = z.infer<typeof attachInputSchema>

const entryIdInputSchema = z.object({ entryId: ledgerIdSchema })
export type EntryIdInput = z.infer<typeof entryIdInputSchema>

/**
 * Posting and reversing carry takesKey, the two attachment channels don't. Those two are also
 * closed to browsers, and opening an attachment counts as a write.
 */
export const accountingEntriesChannels = defineChannels({
  accountingPostManual: {
    channel: 'accounting:post-manual',
    api: 'accounting.postManual',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: manualEntryInputSchema,
    result: typed<JournalEntrySummary>(),
  },
  accountingReverse: {
    channel: 'accounting:reverse',
    api: 'accounting.reverse',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: reverseEntryInputSchema,
    result: typed<JournalEntrySummary>(),
  },
  accountingNextNumber: {
    channel: 'accounting:next-number',
    api: 'accounting.nextNumber',
    does: 'reads',
    browsers: 'signed in',
    result: typed<number>(),
  },
  accountingAttach: {
    channel: 'accounting:attach',
    api: 'accounting.attach',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    request: attachInputSchema,
    result: typed<{ entryId: string; fileName: string; sizeBytes: number }>(),
  },
  accountingOpenAttachment: {
    channel: 'accounting:open-attachment',
    api: 'accounting.openAttachment',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    request: entryIdInputSchema,
    result: typed<{ opened: boolean }>(),
  },
})

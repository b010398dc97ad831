import { z } from 'zod'
import { isoDateTimeSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'

// What the owner is told when the database has lost its newest entries.

export const missingSalesSchema = z.object({
  /** When the newest sale was made that is still there; null if none is. */
  since: isoDateTimeSchema.nullable(),
  /** The invoice number above which the shop goes on. */
  lastInvoice: z.string(),
  /** False where the database came to this computer alone, and may be whole. */
  isCertain: z.boolean(),
})
export type MissingSales = z.infer<typeof missingSalesSchema>

export const missingSalesChannels = defineChannels({
  missingSalesFind: {
    channel: 'missing-sales:find',
    api: 'missingSales.find',
    does: 'reads',
    browsers: 'signed in',
    isQuiet: true,
    result: missingSalesSchema.nullable(),
  },
  missingSalesConfirm: {
    channel: 'missing-sales:confirm',
    api: 'missingSales.confirm',
    does: 'writes',
    browsers: 'signed in',
    mayRepeat: true,
    leavesNothingToPost: true,
    answer: 'nothing',
  },
})

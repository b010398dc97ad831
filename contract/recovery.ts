import { z } from 'zod'
import { lastInvoiceNumberSchema } from './backup.ts'
import { isoDateTimeSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'

// What the window can ask while the shop is closed because its database is damaged.

const recoveryOfferSchema = z.object({
  /** The database isn't damaged: its file is missing or empty. */
  isGone: z.boolean(),
  /** Where the damaged file is kept once another takes its place. */
  keptAs: z.string(),
  /** Where a backup from elsewhere can be put. */
  backupsFolder: z.string(),
  /** When the newest sound backup was made; null if there is none. */
  backupAt: isoDateTimeSchema.nullable(),
  backupFolder: z.string().nullable(),
  /** The highest invoice number that anything still holds; null while another database of the device knows them all. */
  lastInvoice: z.string().nullable(),
  /** The shop can also go on with the business that was open before this one was chosen. */
  mayReturn: z.boolean(),
})
export type RecoveryOffer = z.infer<typeof recoveryOfferSchema>

const damagedShopStateSchema = z.object({
  /** All of the shop's own file can be read after all. */
  isSound: z.boolean(),
  /** The shop was open, and can open again as it is. */
  mayReopen: z.boolean(),
})
export type DamagedShopState = z.infer<typeof damagedShopStateSchema>

const goBackInputSchema = z.object({ lastInvoiceNumber: lastInvoiceNumberSchema })
export type GoBackInput = z.infer<typeof goBackInputSchema>

export const recoveryChannels = defineChannels({
  recoveryExamine: {
    channel: 'recovery:examine',
    api: 'recovery.examine',
    does: 'reads',
    browsers: 'closed',
    result: damagedShopStateSchema,
  },
  recoveryReopen: {
    channel: 'recovery:reopen',
    api: 'recovery.reopen',
    does: 'writes',
    browsers: 'closed',
    answer: 'ok',
  },
  recoveryOffer: {
    channel: 'recovery:offer',
    api: 'recovery.offer',
    does: 'reads',
    browsers: 'closed',
    result: recoveryOfferSchema,
  },
  recoveryGoBack: {
    channel: 'recovery:go-back',
    api: 'recovery.goBack',
    does: 'writes',
    browsers: 'closed',
    request: goBackInputSchema,
    answer: 'ok',
  },
  recoveryBeginAnew: {
    channel: 'recovery:begin-anew',
    api: 'recovery.beginAnew',
    does: 'writes',
    browsers: 'closed',
    request: goBackInputSchema,
    answer: 'ok',
  },
  recoveryReturn: {
    channel: 'recovery:return',
    api: 'recovery.returnToOther',
    does: 'writes',
    browsers: 'closed',
    answer: 'ok',
  },
})

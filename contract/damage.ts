import { z } from 'zod'
import { defineChannels } from './channel.ts'

// What the screens of an open shop can ask once a part of its database can't be read.

const damageSchema = z.object({
  /** Whoever asks may close the shop and go back to a backup. */
  mayGoBack: z.boolean(),
  /** Otherwise, who may: their names. Browsers get none. */
  whoMay: z.array(z.string()),
})
export type Damage = z.infer<typeof damageSchema>

export const damageChannels = defineChannels({
  damageFind: {
    channel: 'damage:find',
    api: 'damage.find',
    // it tries who can still sign in, and takes that back
    does: 'writes',
    mayRepeat: true,
    leavesNothingToPost: true,
    browsers: 'signed in',
    isQuiet: true,
    result: damageSchema.nullable(),
  },
  damageRecover: {
    channel: 'damage:recover',
    api: 'damage.recover',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    answer: 'ok',
  },
})

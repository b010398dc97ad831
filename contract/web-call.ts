import { z } from 'zod'
import { requestKeySchema } from './request-key.ts'

/** One request of the desktop API as a browser posts it. */
export const webCallSchema = z.object({
  channel: z.string(),
  args: z.array(z.unknown()).max(10),
  key: requestKeySchema.optional(),
})
export type WebCall = z.infer<typeof webCallSchema>

/** Sent with every call, against CSRF: other origins can't add it without a CORS preflight. */
export const WEB_CALL_HEADER = 'X-KOLVENPOS-Request'

/** JSON has no `undefined`, and null means something else. */
export const packArgument = (value: unknown): unknown => (value === undefined ? { __undefined: true } : value)

export const unpackArgument = (value: unknown): unknown =>
  typeof value === 'object' &&
  value !== null &&
  '__undefined' in value &&
  value.__undefined === true &&
  Object.keys(value).length === 1
    ? undefined
    : value

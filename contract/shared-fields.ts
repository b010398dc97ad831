// Field rules that several groups of requests and results share.
import { z } from 'zod'
import { recordIdSchema } from './building-blocks.ts'

/** A free text that may be left out. */
export const optionalText = (longest: number) => z.string().trim().max(longest).nullish()

/** A share in hundredths of a percent. */
export const basisPointsSchema = z.int().min(0).max(10_000)

/** The user who did something, as a result names them. */
export const actorSchema = z.object({ id: recordIdSchema, displayName: z.string() })

/** Says the same for a text that is too short and one that is too long. */
export const trimmedText = (min: number, max: number, message: string) =>
  z.string().trim().min(min, message).max(max, message)

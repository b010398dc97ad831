import { z } from 'zod'
import { type AuthDomainError, refusal } from '#contract/domain-error.ts'
import type { ReceivedAnswer } from '#main/runtime/index.ts'

/** The screen has a text for each code. */
export const siteRefusal = (code: string): AuthDomainError => refusal(`ONLINE_SITE:${code}`)

const refusedSchema = z.object({ error: z.string().min(1).max(100) })

/** The ordering platform's own code, if its answer has one. */
export const refusalIn = ({ json, status }: ReceivedAnswer): AuthDomainError =>
  siteRefusal(refusedSchema.safeParse(json).data?.error ?? `HTTP_${status}`)

import { z } from 'zod'
import { type AuthDomainError, refusal } from '#contract/domain-error.ts'
import type { ReceivedAnswer } from '#main/runtime/index.ts'

/** No sentence: the screen has a text for each code, in both languages. */
const siteCode = { en: 'ONLINE_SITE:{detail}', ar: 'ONLINE_SITE:{detail}' } as const

export const siteRefusal = (code: string): AuthDomainError => refusal(siteCode, { detail: code })

const refusedSchema = z.object({ error: z.string().min(1).max(100) })

/** The ordering platform's own code, if its answer has one. */
export const refusalIn = ({ json, status }: ReceivedAnswer): AuthDomainError =>
  siteRefusal(refusedSchema.safeParse(json).data?.error ?? `HTTP_${status}`)
